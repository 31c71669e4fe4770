#include "ui/models/lists/BrScrollViewMono.h"

#include "core/events/EventSys.h"
#include "core/settings/LayerConstants.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "ui/models/lists/Brelm3DScrollViewCamera.h"
#include "ui/windows/BrWindow.h"

namespace brelm {

BrScrollViewMono::BrScrollViewMono() = default;
BrScrollViewMono::~BrScrollViewMono() = default;

bool BrScrollViewMono::TakeArea(const Ptr<Transform>& area) {
  m_rootTrans = area;
  m_boxCollider = area->object()->component<BoxCollider>();
  if (!m_boxCollider) Log::error("scrollview need a boxcollider");
  return bool(m_boxCollider);
}

Vector2 BrScrollViewMono::AreaSize() const { return m_boxCollider->size.xy(); }

void BrScrollViewMono::InitLayer() { m_layerMask = LayerConstants::BrelmUI(); }

void BrScrollViewMono::InitCamera() {
  const Vector2 size = AreaSize();
  if (m_camera) destroy(m_camera->object());
  m_3DScrollViewCamera = make<Brelm3DScrollViewCamera>();
  m_3DScrollViewCamera->Init(m_rootTrans, size, m_mask, m_layerMask);
  m_camera = m_3DScrollViewCamera->m_camera;
  SetScrollViewCameraDepth();
}

void BrScrollViewMono::SetScrollViewCameraDepth() {
  const Ptr<BrWindow> window = m_rootTrans->object()->componentInParents<BrWindow>(true);
  if (!window) return;
  m_windowName = window->object()->name();
  EventSys::AddHandler(EEventType::UIViewOpenClose, weakly(this, &BrScrollViewMono::OnUIViewOpenClose));
}

void BrScrollViewMono::OnUIViewOpenClose(const Ptr<Object>& isOpen, const Ptr<Object>& windowName) {
  if (m_camera && toText(windowName) == m_windowName) m_camera->object()->setActive(unbox<bool>(isOpen));
}

void BrScrollViewMono::onLateFrame() {
  // The area may have grown or moved with its window.
  if (m_camera && m_camera->isActive()) m_3DScrollViewCamera->InitCameraRect();
}

void BrScrollViewMono::onDestroy() {
  EventSys::RemoveHander(this);
  Release();
}

}  // namespace brelm
