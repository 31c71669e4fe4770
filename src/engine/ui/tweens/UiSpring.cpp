/*
 * Covers a share of the remaining way in each frame, then snaps onto the target and switches
 * itself off.
 */
#include "engine/ui/tweens/UiSpring.h"

#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"
#include "engine/ui/tweens/Springs.h"

namespace engine {
namespace {

/// Nearer than this counts as there.
constexpr float kNear = 0.01f;

}  // namespace

void UiSpring::moveTo(const Vector3& place) { transform()->setLocalPosition(place); }

void UiSpring::onFrame() {
  const Vector3 end = localTarget(), way = end - transform()->localPosition();
  const Vector3 left = way * (1 - springShare(strength, ignoresTimeScale ? Clock::unscaledDelta() : Clock::delta()));
  const bool isThere = left.length() < kNear;
  moveTo(isThere ? end : end - left);
  if (!isThere) return;
  // Comes before the callback, so that a spring started again in there stays enabled.
  setEnabled(false);
  if (onFinished) onFinished();
}

}  // namespace engine
