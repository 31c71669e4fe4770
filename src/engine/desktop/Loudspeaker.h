#pragma once
#include <atomic>
#include <list>
#include <memory>

#include "engine/base/Containers.h"
#include "engine/base/Ptr.h"

struct Mix_Chunk;

namespace engine {

class AudioClip;
class AudioSource;

/// Lets the sources that play be heard. It only follows them: they keep their own time, so the game observes the same
/// with and without a sound device.
class Loudspeaker {
 public:
  /// Silent for good when there is no device.
  Loudspeaker();
  ~Loudspeaker();

  /// Once after every frame.
  void follow();

 private:
  using Samples = std::shared_ptr<Mix_Chunk>;
  /// A source that has a channel of the device.
  struct Voice {
    int channel;
    Ptr<AudioClip> clip;
    /// The whole sound, and the rest of it from where the source stood.
    Samples whole, rest;
    float time;
    bool loops;
  };

  /// A channel that no source cares for any more.
  struct Ending {
    Voice voice;
    /// Samples until it is silent; below 0 for a sound that plays to its end.
    std::atomic<int> left;
  };

  /// Whether the channel still plays what the source does.
  static bool agrees(const Voice& voice, const AudioSource& source);
  /// Whether the source has come to the end of its clip since the last frame, by the clock of the game. The ear may be
  /// behind that by any time.
  static bool hasEnded(const Voice& voice, const Ptr<AudioSource>& source);
  void leave(Voice voice, bool playsOut);
  bool isTaken(int channel) const;
  void start(const Ptr<AudioSource>& source);
  /// None for a clip that has only a length.
  Samples samplesOf(const Ptr<AudioClip>& clip);

  bool isOpen_ = false;
  OrderedMap<Ptr<AudioSource>, Voice> voices_;
  std::list<Ending> endings_;
  OrderedMap<Ptr<AudioClip>, Samples> decoded_;
};

}  // namespace engine
