#include "view/camera/effects/CameraModeManager.h"

#include "engine/render/Camera.h"

namespace brelm {

CameraModeManager::CameraWrapper* CameraModeManager::GetOrAddCameraWrapper(const Ptr<Camera>& camera, bool add) {
  for (CameraWrapper& wrapper : m_camList) {
    if (wrapper.targetCam.identity() == camera.identity()) return &wrapper;
  }
  return add ? &m_camList.emplace_back(CameraWrapper{camera}) : nullptr;
}

void CameraModeManager::AddDepthTextureMode(const Ptr<Camera>& camera, CamModeSetFlag flag) {
  GetOrAddCameraWrapper(camera, true)->camDepthFlag |= static_cast<uint32_t>(flag);
  camera->depthTextures |= Camera::Depth;
}

void CameraModeManager::RemoveDepthTextureMode(const Ptr<Camera>& camera, CamModeSetFlag flag) {
  CameraWrapper* wrapper = GetOrAddCameraWrapper(camera, false);
  if (!wrapper) return;
  wrapper->camDepthFlag &= ~static_cast<uint32_t>(flag);
  if (wrapper->camDepthFlag == 0 && camera) camera->depthTextures &= ~Camera::Depth;
}

}  // namespace brelm
