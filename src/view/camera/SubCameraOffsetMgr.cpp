#include "view/camera/SubCameraOffsetMgr.h"

#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "ui/BrelmWindowMgr.h"

namespace brelm {

void SubCameraOffsetMgr::Init() {
  if (const Ptr<Camera> windows = BrelmWindowMgr::Instance()->m_uicamera)
    m_maxZOffset = windows->transform()->position().z + windows->far + 1;
}

Vector3 SubCameraOffsetMgr::ApplyCameraOffset(const Ptr<Camera>& camera) {
  const Vector3 position = camera->transform()->position();
  const Vector3 offset(0, 0, m_maxZOffset - camera->near - position.z);
  camera->transform()->setPosition(position + offset);
  m_maxZOffset += camera->far - camera->near + 1;
  return offset;
}

}  // namespace brelm
