#include "view/input/WidgetDragCamera.h"

#include "core/events/EventSys.h"
#include "engine/math/Vector2.h"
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
}

}  // namespace brelm
