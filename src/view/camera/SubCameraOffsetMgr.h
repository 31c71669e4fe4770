#pragma once
#include "core/systems/TSingleton.h"
#include "engine/math/Vector3.h"

namespace engine {
class Camera;
}  // namespace engine

namespace brelm {

/// Lines further cameras up behind that of the windows, so that none sees what belongs to another.
class SubCameraOffsetMgr : public TSingleton<SubCameraOffsetMgr> {
 public:
  /// Begins anew behind the camera of the windows.
  void Init();
  /// Moves the camera to the next free depth; tells by how much.
  Vector3 ApplyCameraOffset(const Ptr<Camera>& camera);

 private:
  float m_maxZOffset = 0;
};

}  // namespace brelm
