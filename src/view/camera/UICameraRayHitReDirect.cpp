#include "view/camera/UICameraRayHitReDirect.h"

#include "engine/device/DeviceFacts.h"

namespace brelm {

void UICameraRayHitReDirect::onWake() {
  const DeviceFacts& device = DeviceFacts::current();
  if (m_renderTargetSize == Vector2::zero)
    m_renderTargetSize = {static_cast<float>(device.screenWidth), static_cast<float>(device.screenHeight)};
}

}  // namespace brelm
