#include "view/camera/effects/CameraEffectScaleFit.h"

#include "engine/device/DeviceFacts.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

void CameraEffectScaleFit::onStart() {
  if (!scaleTargetTrans) return;
  m_offsetZ = scaleTargetTrans->localPosition().z;
  if (const Ptr<Transform>& parent = transform()->parent()) m_camera = parent->object()->component<Camera>();
  const DeviceFacts& device = DeviceFacts::current();
  screenRate = static_cast<float>(device.screenWidth) / static_cast<float>(device.screenHeight);
  Fit();
}

void CameraEffectScaleFit::onFrame() {
  if (m_camera && scaleTargetTrans && std::abs(m_camera->fieldOfView - m_lastCameraFieldView) >= 0.01f) Fit();
}

void CameraEffectScaleFit::Fit() {
  if (m_camera) {
    m_lastCameraFieldView = m_camera->fieldOfView;
    currScaleY = std::tan(m_lastCameraFieldView / 2 * kDegreesToRadians) * m_offsetZ;
  }
  scaleTargetTrans->setLocalScale({screenRate * currScaleY, currScaleY, 1});
}

}  // namespace brelm
