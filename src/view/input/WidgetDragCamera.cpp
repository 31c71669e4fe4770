#include "view/input/WidgetDragCamera.h"

#include "core/events/EventSys.h"
#include "engine/physics/Collider.h"
#include "engine/ui/touch/UiCamera.h"
#include "engine/ui/touch/UiTouch.h"
#include "ui/events/WindowEventLister.h"

namespace brelm {

void WidgetDragCamera::onEnable() {
  if (std::exchange(m_isRegistered, true)) return;
  WindowEventLister::Instance()->RegisterOnDrag(
      object(), [](const Ptr<SceneObject>&, const Vector2& way, const Ptr<UIEventData>&) {
        EventSys::AddEventNow(EEventType::UI_Msg_DragPos, box(way), box(true));
      });
  WindowEventLister::Instance()->RegisterOnDragEnd(object(), [](const Ptr<SceneObject>&, const Ptr<UIEventData>&) {
    EventSys::AddEventNow(EEventType::UI_Msg_DragPos, box(Vector2::zero), box(false));
  });
  WindowEventLister::Instance()->RegisterOnClick(
      object(), weakly(this, [this](const Ptr<SceneObject>&, const Ptr<UIEventData>&) { PassTapOn(); }));
}

void WidgetDragCamera::PassTapOn() const {
  const Ptr<Collider> area = object()->component<Collider>();
  area->setEnabled(false);
  const Ptr<SceneObject> behind = UiCamera::hit(UiCamera::currentTouch()->position).object;
  area->setEnabled(true);
  if (behind) WindowEventLister::Instance()->OnClickWithFrameCount(behind, nullptr, /*bFrameCount=*/false);
}

}  // namespace brelm
