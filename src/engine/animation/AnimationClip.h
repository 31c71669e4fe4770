#pragma once
#include <string>

#include "engine/animation/MotionTrack.h"
#include "engine/assets/Asset.h"
#include "engine/base/Containers.h"

namespace engine {

/// A call that a clip makes when it has come to a certain place.
struct AnimationEvent {
  /// Seconds from the beginning of the clip.
  float time = 0;
  /// A registered method of any component on the object that the clip plays on. It gets the text, or nothing if it
  /// takes nothing.
  std::string method;
  std::string text;

  friend bool operator==(const AnimationEvent& a, const AnimationEvent& b) = default;
};

/// What a clip does to one object below the one that it plays on. What has no keys is left alone.
struct BoneMotion {
  MotionTrack<Vector3> position;
  MotionTrack<Rotation> rotation;
  MotionTrack<Vector3> scale;
};

/// A piece of movement, shared by all who play it. Its file:
///
///   clip: run_in
///   length: 0.8                     # seconds; 1 unless given
///   loop: false
///   rate: 30                        # frames a second, for who counts in frames
///   move: [0, 0, 2]                 # how far it carries the model, evenly or by keys: {0: [0, 0, 0], 0.3: [0, 0, 2]}
///   bones:
///     hips/spine: {rot: {0: [0, 0, 0], 0.4: [0, 15, 0]}}       # also pos and scale; "." is the object itself
///   events:
///     - {time: 0.2, method: PlayAudio, text: step}
class AnimationClip : public Asset {
 public:
  float length = 1;
  float frameRate = 30;
  bool loops = false;
  MotionTrack<Vector3> move;
  /// By path. Whoever plays the clip relies on them: they are complete before it is first played.
  OrderedMap<std::string, BoneMotion> bones;

  /// By time. Whoever plays the clip makes the calls that are here at that moment.
  const List<AnimationEvent>& events() const noexcept { return events_; }
  void setEvents(const List<AnimationEvent>& events);
  void addEvent(const AnimationEvent& event);
  void clearEvents() { events_.clear(); }

  /// The place in the clip, in seconds, after it was played so many times.
  float secondsAt(double rounds, bool looping) const;
  /// How far it has carried the model by then.
  Vector3 movedAt(double rounds, bool looping) const;

 protected:
  void readText(const TextNode& text) override;

 private:
  List<AnimationEvent> events_;
};

}  // namespace engine
