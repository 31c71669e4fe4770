#pragma once
#include <string>

#include "engine/animation/TimelineBehaviour.h"
#include "engine/assets/Asset.h"
#include "engine/base/Containers.h"

namespace engine {

class SceneObject;

/// A stretch of a track. The game derives what it wants to happen there.
class TimelineClip : public Object {
 public:
  float start = 0, length = 1;
  /// Seconds at the beginning and at the end in which the weight grows and falls.
  float blendIn = 0, blendOut = 0;

  /// None: nothing happens, but the clip still counts for the length of the timeline.
  virtual Ptr<TimelineBehaviour> createBehaviour(const Ptr<SceneObject>& director);

  bool covers(double time) const { return time >= start && time < end(); }
  double end() const { return static_cast<double>(start) + static_cast<double>(length); }
  float weightAt(double time) const;
};

/// A clip whose behaviour is a copy of the one that its file describes:
///
///   registered with .field("template", &LightControlClip::original)
template <class Behaviour>
class TimelineClipOf : public TimelineClip {
 public:
  Ptr<Behaviour> original = make<Behaviour>();
  Ptr<TimelineBehaviour> createBehaviour(const Ptr<SceneObject>&) override { return make<Behaviour>(*original); }
};

/// Clips that belong together, and the kind of thing that they are about.
class TimelineTrack : public Object {
 public:
  /// By this name the director binds an object to it.
  std::string name;
  List<Ptr<TimelineClip>> clips;

  /// None unless the track mixes.
  virtual Ptr<TimelineBehaviour> createMixer() { return nullptr; }
};

/// The script of a scene: what happens when, on several tracks. Tracks and clips are registered classes:
///
///   timeline: opening
///   hold: true                        # stays at its end instead of ending
///   tracks:
///     - LightControlTrack:
///         name: sun
///         clips:
///           - LightControlClip: {start: 1, length: 4, blendIn: 0.5, template: {intensity: 3}}
class Timeline : public Asset {
 public:
  bool holds = false;
  List<Ptr<TimelineTrack>> tracks;

  /// Seconds until the last clip ends, or as set.
  double duration() const;
  void setDuration(double seconds) { duration_ = seconds; }

 protected:
  void readText(const TextNode& text) override;

 private:
  double duration_ = 0;
};

}  // namespace engine
