/*
 * Counts how far a clip has run in rounds and collects the events passed on the way. The owner
 * sends them afterwards, when its own work is done.
 */
#include "engine/animation/ClipRun.h"

#include "engine/base/Log.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

/// Somebody who makes a model this fast has no use for its footsteps.
constexpr double kMostRoundsInAStep = 1000;

}  // namespace

ClipRun::ClipRun(const Ptr<AnimationClip>& clip, bool looping, double rounds)
    : clip_(clip), looping_(looping), rounds_(rounds) {}

void ClipRun::advance(double seconds, std::vector<AnimationEvent>& due) {
  const double before = rounds_;
  const float length = clip_.raw() ? clip_.raw()->length : 0;
  if (length > 0) {
    rounds_ += seconds / static_cast<double>(length);
  } else if (seconds > 0) {
    // Without a length there is nothing to divide by, so the first step forward ends it.
    rounds_ = std::max(rounds_, 1.0);
  }
  if (seconds >= 0 && clip_.raw() && !clip_.raw()->events().empty()) findDue(before, due);
}

void ClipRun::findDue(double before, std::vector<AnimationEvent>& due) {
  // Put as a negation so that a NaN returns here too.
  if (!(rounds_ - before <= kMostRoundsInAStep)) return;
  const AnimationClip& clip = *clip_.raw();
  const auto length = static_cast<double>(clip.length);
  const double last = looping_ && length > 0 ? std::floor(rounds_) : 0;
  // A step from 0.9 to 2.2 looks at rounds 0, 1 and 2: an event at a tenth of the clip is due at
  // 1.1 and 2.1, not at 0.1.
  for (double round = looping_ && length > 0 ? std::floor(before) : 0; round <= last; ++round) {
    for (const AnimationEvent& event : clip.events()) {
      // Relies on the events being in order of time.
      if (event.time > clip.length) break;
      const double at = round + (length > 0 ? static_cast<double>(event.time) / length : 0);
      // The start is left out and the end counts, so an event on the border of two steps comes
      // once.
      if ((at > before || (fresh_ && at == before)) && at <= rounds_) due.push_back(event);
    }
  }
  fresh_ = false;
}

void ClipRun::send(const std::vector<AnimationEvent>& due, Ptr<SceneObject> object) {
  for (const AnimationEvent& event : due) {
    if (!object) return;
    guard([&] { object->sendMessage(event.method, event.text); }, object);
  }
}

}  // namespace engine
