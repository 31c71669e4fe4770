#pragma once
#include "Ground.h"

namespace engine {
class Camera;
}  // namespace engine

namespace brelm {

/// Who needs a camera's depth texture; one bit each.
enum class CamModeSetFlag : uint32_t {
  None = 0,
  DepthWater = 1,
  DOFPostEffect = 2,
  AOPostEffect = 4,
  FogPostEffect = 8,
  MotionBlurPostEffect = 16,
  SSRPostEffect = 32,
  TaaPostEffect = 64,
};

/// Keeps a camera's depth texture on for as long as anybody needs it.
class CameraModeManager {
 public:
  struct CameraWrapper {
    Ptr<Camera> targetCam;
    uint32_t camDepthFlag = 0;
  };

  static CameraModeManager* Instance() { return &processState<CameraModeManager>(); }
  void AddDepthTextureMode(const Ptr<Camera>& camera, CamModeSetFlag flag);
  void RemoveDepthTextureMode(const Ptr<Camera>& camera, CamModeSetFlag flag);
  /// Good until the next one is added.
  CameraWrapper* GetOrAddCameraWrapper(const Ptr<Camera>& camera, bool add);
  void Clean() { m_camList.clear(); }

 private:
  List<CameraWrapper> m_camList;
};

}  // namespace brelm
