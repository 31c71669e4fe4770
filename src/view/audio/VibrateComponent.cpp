/*
 * Compares the acceleration of successive frames while armed; a change above the threshold runs
 * the callback and disarms.
 */
#include "view/audio/VibrateComponent.h"

#include "engine/device/Input.h"

namespace brelm {

void VibrateComponent::Init(float threshold, const Delegate<void()>& action) {
  dis = threshold;
  callback = action;
}

void VibrateComponent::SetNeedCheck(bool needsCheck) {
  // A fresh reading keeps movement from before the arming out of the first comparison.
  preVec = Input::sensors().acceleration;
  needCheck = needsCheck;
}

void VibrateComponent::onFrame() {
  if (!needCheck) return;
  const Vector3 now = Input::sensors().acceleration;
  const float change = Vector3::distance(now, std::exchange(preVec, now));
  if (dis <= 0 || change <= dis) return;
  if (callback) callback();
  SetNeedCheck(false);
}

}  // namespace brelm
