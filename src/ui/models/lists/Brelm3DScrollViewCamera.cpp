/*
 * Draws one list's items with an orthographic camera of their own, whose viewport is fitted to the
 * area's place on the screen, and fitted again whenever `InitCameraRect` is called.
 */
#include "ui/models/lists/Brelm3DScrollViewCamera.h"

#include "engine/device/DeviceFacts.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/touch/UiCamera.h"
#include "ui/BrelmWindowMgr.h"

namespace brelm {

Brelm3DScrollViewCamera::Brelm3DScrollViewCamera() = default;
Brelm3DScrollViewCamera::~Brelm3DScrollViewCamera() = default;

void Brelm3DScrollViewCamera::Init(const Ptr<Transform>& root, const Vector2& size, int itemLayer, int eventLayer) {
  m_rootTrans = root;
  m_size = size;
  const Ptr<SceneObject> object = SceneObject::create("camera", root);
  object->transform()->setLocalPosition({0, 0, -1000});
  m_camera = object->addComponent<Camera>();
  // Clearing only the depth keeps what the UI camera has drawn visible behind the items; the
  // higher `depth` below makes this camera draw after it.
  m_camera->clearMode = Camera::ClearMode::Depth;
  m_camera->cullingMask = 1u << itemLayer;
  m_camera->orthographic = true;
  m_camera->orthographicSize = 1;
  m_camera->depth = BrelmWindowMgr::Instance()->m_uicamera->depth + 1;
  m_camera->hdr = false;
  object->addComponent<UiCamera>()->receiverMask = 1u << (eventLayer & 31);
  // Needs the camera, root and size from above, and replaces the provisional `orthographicSize` of
  // 1.
  InitCameraRect();
}

void Brelm3DScrollViewCamera::InitCameraRect() {
  const Camera& uiCamera = *BrelmWindowMgr::Instance()->m_uicamera;
  const Vector2 half = m_size / 2;
  m_screenTopLeft = uiCamera.worldToScreen(m_rootTrans->toWorldPoint({-half.x, half.y}));
  m_screenBotRight = uiCamera.worldToScreen(m_rootTrans->toWorldPoint({half.x, -half.y}));

  const float width = static_cast<float>(DeviceFacts::current().screenWidth);
  const float height = static_cast<float>(DeviceFacts::current().screenHeight);
  // In fractions of the screen: an edge at pixel 480 of 1920 lies at 0.25.
  m_camera->viewport = Rect::fromCorners({m_screenTopLeft.x / width, m_screenBotRight.y / height},
                                         {m_screenBotRight.x / width, m_screenTopLeft.y / height});
  // Keeps a unit as large on the screen as under the UI camera: an area half as high as the screen
  // gets half that camera's size.
  m_camera->orthographicSize = m_camera->viewport.height * uiCamera.orthographicSize;
  m_camera->setEnabled(true);
}

}  // namespace brelm
