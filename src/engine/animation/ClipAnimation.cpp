/*
 * Plays one clip at a time on the objects below its own. Starting a clip binds the pose to that
 * clip alone, which is why it is mixed as number 0.
 */
#include "engine/animation/ClipAnimation.h"

#include "engine/render/Active.h"
#include "engine/scene/Clock.h"

namespace engine {

void ClipAnimation::onEnable() { Active<ClipAnimation>::add(this); }
void ClipAnimation::onDisable() { Active<ClipAnimation>::remove(this); }

Ptr<AnimationClip> ClipAnimation::clip(const std::string& name) const {
  for (const Ptr<AnimationClip>& clip : clips) {
    if (clip && clip->name() == name) return clip;
  }
  return nullptr;
}

bool ClipAnimation::play(const std::string& name) {
  const Ptr<AnimationClip> found = clip(name);
  if (!found) return false;
  run_ = ClipRun(found, found->loops, 0);
  pose_.bind(transform(), make<ClipPaths>(List{found}));
  return true;
}

bool ClipAnimation::isPlaying() const { return run_.clip() && (run_.isLooping() || run_.rounds() < 1); }

void ClipAnimation::setNormalizedTime(float part) {
  if (!run_.clip()) return;
  // A new run instead of a step, so events between the two places aren't sent.
  run_ = ClipRun(run_.clip(), run_.isLooping(), static_cast<double>(part));
  // Frames pass over a clip that is at its end.
  pose_.mix(0, run_.seconds(), 1);
  pose_.show();
}

void ClipAnimation::passFrame() {
  // The frame in which a clip without looping reaches its end is still shown and sends its events;
  // the frames after it return here.
  if (!isPlaying()) return;
  std::vector<AnimationEvent> due;
  run_.advance(static_cast<double>(Clock::delta()), due);
  pose_.mix(0, run_.seconds(), 1);
  pose_.show();
  ClipRun::send(due, object());
}

}  // namespace engine
