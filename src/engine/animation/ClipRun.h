#pragma once
#include <vector>

#include "engine/animation/AnimationClip.h"

namespace engine {

class SceneObject;

/// A clip that is being played: how far it is, and what it does on its way. Inner part of this folder.
class ClipRun {
 public:
  ClipRun() = default;
  /// Begins after so many rounds of the clip. None stands still and is over at once.
  ClipRun(const Ptr<AnimationClip>& clip, bool looping, double rounds);

  const Ptr<AnimationClip>& clip() const noexcept { return clip_; }
  bool isLooping() const noexcept { return looping_; }
  /// How many times it was played: 0.5 in the middle, and on beyond 1.
  double rounds() const noexcept { return rounds_; }
  /// The place in the clip.
  float seconds() const { return clip_.raw() ? clip_.raw()->secondsAt(rounds_, looping_) : 0; }

  /// Seconds of the clip; below 0 it runs backwards and makes no calls. Adds the calls that have become due.
  void advance(double seconds, std::vector<AnimationEvent>& due);

  /// Makes the calls. They may do anything, also end the object.
  static void send(const std::vector<AnimationEvent>& due, Ptr<SceneObject> object);

 private:
  void findDue(double before, std::vector<AnimationEvent>& due);

  Ptr<AnimationClip> clip_;
  bool looping_ = false;
  /// Calls at the very place where it begins are still to be made.
  bool fresh_ = true;
  double rounds_ = 0;
};

}  // namespace engine
