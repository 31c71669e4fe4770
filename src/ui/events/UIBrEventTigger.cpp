/*
 * Passes a widget's touch events to all registered listeners, together with its object and the
 * data set by SetEventData. The event methods share Dispatch, which handles one event at a time.
 * Before the widget goes, PreDestroy tells the listeners, and onDestroy makes up for it if that
 * has not happened.
 */
#include "ui/events/UIBrEventTigger.h"

#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

void UIBrEventTigger::SetEventData(int64_t intParam, const MaybeText& strParam, const Ptr<Object>& objParam) {
  // The same data object is refilled on later calls, so whoever holds it sees the new values.
  if (!m_data) m_data = make<UIEventData>();
  m_data->IntParam = intParam;
  m_data->StrParam = strParam;
  m_data->ObjParam = objParam;
}

bool UIBrEventTigger::isColliderEnabled() const {
  const Ptr<Collider> collider = object() ? object()->component<Collider>() : nullptr;
  return collider && collider->enabled();
}

template <class Operation, class... A>
void UIBrEventTigger::Dispatch(bool isEnd, Operation operation, const A&... arguments) {
  State& shared = Shared();
  // An event raised while another is being handled is dropped, whichever widget it comes from.
  // Ends pass even with the collider disabled, so that a press or drag begun earlier can finish.
  if (shared.current || !(isEnd || isColliderEnabled())) return;
  // A handler may destroy the widget.
  const Ptr<SceneObject> gb = object();
  const Ptr<UIEventData> data = m_data;
  shared.current = this;
  guard(
      [&] {
        // The count is read again in each round, so a listener added by a handler is called too.
        for (int i = 0; i < shared.m_listenerrs.count(); ++i)
          (shared.m_listenerrs[i]->*operation)(gb, arguments..., data);
      },
      gb);
  // Unless this is cleared, no later event of any widget would get through.
  shared.current = nullptr;
}

void UIBrEventTigger::onPress(bool pressed) { Dispatch(/*isEnd=*/!pressed, &Listener::OnPress, pressed); }
void UIBrEventTigger::onClick() { Dispatch(/*isEnd=*/false, &Listener::OnClick); }
void UIBrEventTigger::onHover(bool hovered) { Dispatch(/*isEnd=*/!hovered, &Listener::OnHover, hovered); }
void UIBrEventTigger::onSelect(bool selected) { Dispatch(/*isEnd=*/!selected, &Listener::OnSelect, selected); }
void UIBrEventTigger::onDragStart() { Dispatch(/*isEnd=*/false, &Listener::OnDragStart); }
void UIBrEventTigger::onDrag(const Vector2& delta) { Dispatch(/*isEnd=*/false, &Listener::OnDrag, delta); }
void UIBrEventTigger::onDragEnd() { Dispatch(/*isEnd=*/true, &Listener::OnDragEnd); }

void UIBrEventTigger::PreDestroy() {
  m_destroyed = true;
  for (UIBrWindowEventInterface* listener : walk(Shared().m_listenerrs)) listener->OnGBDestroy(object());
}

void UIBrEventTigger::onDestroy() {
  if (!m_destroyed) PreDestroy();
  m_data = nullptr;
}

}  // namespace brelm
