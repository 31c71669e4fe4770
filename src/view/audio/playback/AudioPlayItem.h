#pragma once
#include <optional>
#include <string>

#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/media/AudioSource.h"
#include "math/VInt.h"

namespace brelm {

/// What happens when a fade has reached its target.
enum class AudioFadeType { None = 0, FadeComplete = 1, Callback = 2, SetPause = 3 };

/// The linear fade of one item's volume.
struct AudioFadeItem {
  /// Moves the volume on by this frame's time; the step that ends the fade sets the target exactly.
  bool UpdateAndCheckEnd(AudioSource& source) const;

  /// The target, and the change in a second.
  float right, diff;
  AudioFadeType fadeType;
  Delegate<void()> callback;
  bool hasEnded = false;
};

/// An audio source on an object of its own, which plays one clip at a time. The pool lends it out for one sound, or for
/// as long as somebody keeps it.
class AudioPlayItem : public Object {
 public:
  explicit AudioPlayItem(const Ptr<Transform>& root);

  /// It is heard, or will be as soon as its clip has come.
  bool IsSounding() const { return m_source && (m_source->isPlaying() || (m_isLoading && !m_isPauseAsked)); }
  /// It fades out for good.
  bool IsLeaving() const { return m_fade && m_fade->fadeType == AudioFadeType::FadeComplete; }
  /// Whatever clip is on its way is no longer wanted.
  void DropRequest() {
    ++m_request;
    m_isLoading = false;
  }

  Ptr<Transform> m_trans;
  Ptr<AudioSource> m_source;
  /// Somebody keeps it: a stop does not give it back to the pool.
  bool m_allways = false;

  // ---- What was attached last
  std::string m_key, m_group;
  Vector3 m_pos;
  /// The group's volume multiplies it.
  float m_volume = 1;
  /// Seconds from the moment at which the clip was set, on the actors' clock.
  float m_delayTime = 0;
  VInt m_startTime;
  /// Only a clip that was asked for under this number is played.
  uint32_t m_request = 0;
  bool m_isLoading = false;
  /// It was told to pause since then, and not to go on.
  bool m_isPauseAsked = false;

  // ---- What the managers note
  /// Paused, or turned down by the game's pause: the group's volume passes it over.
  bool m_isPause = false;
  /// Its group lists it.
  bool m_isPlaying = false;
  std::optional<AudioFadeItem> m_fade;
  /// It is watched: when it falls silent it is stored, and the completion runs.
  bool m_isDisableAudio = false;
  Delegate<void()> m_completion;
};

}  // namespace brelm
