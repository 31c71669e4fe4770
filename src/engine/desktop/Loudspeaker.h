#pragma once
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

  /// Whether the channel still plays what the source does.
  static bool agrees(const Voice& voice, const AudioSource& source);
  void start(const Ptr<AudioSource>& source);
  /// None for a clip that has only a length.
  Samples samplesOf(const Ptr<AudioClip>& clip);

  bool isOpen_ = false;
  OrderedMap<Ptr<AudioSource>, Voice> voices_;
  OrderedMap<Ptr<AudioClip>, Samples> decoded_;
};

}  // namespace engine
