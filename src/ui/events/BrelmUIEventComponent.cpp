/*
 * Leads the touch hooks of the widget library to rectangles on the screen. Components put their
 * areas into one process-wide list, and the hooks search it for the first area that has a fitting
 * callback, belongs to the top window and lies under the pointer. Presses and drags also note the
 * area found under the touch's id, so that the end is delivered without another search. Init
 * clears older areas from the node before it adds the new one, and onDestroy removes the area that
 * is left.
 */
#include "ui/events/BrelmUIEventComponent.h"

#include "engine/device/Input.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/UiHooks.h"
#include "engine/ui/touch/UiCamera.h"
#include "engine/ui/touch/UiTouch.h"
#include "ui/BrelmUILayerMgr.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/events/WindowEventLister.h"
#include "ui/windows/BaseUIViewComponent.h"

namespace brelm {
namespace {

/// It slides in and out, and its area stays where it was first.
constexpr char kChatWindow[] = "ChatUIWindow";

using Area = BrelmUIEventListener;

// The cheap tests come first: CheckInRect is last because it usually projects the rectangle anew.
// Areas are tried in the order in which they were added.
template <class Kind>
Ptr<Area> firstArea(const Kind& isOfKind) {
  for (const Ptr<Area>& area : walk(BrelmUIEventComponent::m_listeners())) {
    if (isOfKind(*area) && area->IsOnTop() && area->CheckInRect()) return area;
  }
  return nullptr;
}

template <auto callback, class... A>
void tellFirstArea(const Ptr<SceneObject>& go, A... arguments) {
  const Ptr<Area> area = firstArea([](const Area& one) { return bool(one.*callback); });
  // The callback is copied before it is called, because a handler may release its own area and so
  // clear the member.
  if (const auto call = area ? *area.*callback : nullptr) call(go, arguments...);
}

/// The areas that hold a touch, by its id. They hear of its end, wherever the finger has gone, and whatever has opened
/// above it meanwhile.
struct HeldTouches {
  using ByTouch = OrderedMap<int, Ptr<Area>>;
  static Ptr<Area>& Current(ByTouch HeldTouches::*kind) {
    const Ptr<UiTouch>& touch = UiCamera::currentTouch();
    // Looking up an unknown id makes an empty entry, and the reference lets the caller fill or
    // clear it. Without a current touch, id 0 is used.
    return (processState<HeldTouches>().*kind)[touch ? touch->id : 0];
  }
  ByTouch presses, drags;
};

void pressInArea(const Ptr<SceneObject>& go, bool pressed) {
  Ptr<Area>& holder = HeldTouches::Current(&HeldTouches::presses);
  if (pressed) holder = firstArea([](const Area& one) { return bool(one.m_pressCB); });
  // A release does not look at rectangles: a finger pressed in one area and lifted outside still
  // reports false to that area. The entry is emptied at the same time, so an end is told once. If
  // the press found no area, nobody is called.
  const Ptr<Area> area = pressed ? holder : std::exchange(holder, nullptr);
  if (const auto call = area ? area->m_pressCB : nullptr) call(go, pressed);
}

void startDrag(const Ptr<SceneObject>& go) {
  // Any of the three drag callbacks is enough to hold the drag, so an area with only m_dragEndCB
  // still hears of the end.
  const Ptr<Area> area = firstArea([](const Area& one) { return one.IsForDrags(); });
  // Stored even when no area was found, which overwrites whatever an earlier drag with this id may
  // have left.
  HeldTouches::Current(&HeldTouches::drags) = area;
  if (const auto call = area ? area->m_dragStartCB : nullptr) call(go);
}

void endDrag(const Ptr<SceneObject>& go) {
  const Ptr<Area> area = std::exchange(HeldTouches::Current(&HeldTouches::drags), nullptr);
  if (const auto call = area ? area->m_dragEndCB : nullptr) call(go);
}

void dragInArea(const Ptr<SceneObject>& go, const Vector2& delta) {
  // Each movement is searched for afresh under the pointer and needs m_dragCB. Outside the
  // rectangle the holding area hears no movements, only the end.
  tellFirstArea<&BrelmUIEventListener::m_dragCB>(go, delta);
  // Told of every drag, whether or not an area took it.
  WindowEventLister::PlayPressSound(go, delta);
}

}  // namespace

// ---- An area

BrelmUIEventListener::BrelmUIEventListener(const Ptr<BaseUIViewComponent>& view, const Ptr<Transform>& rootTrans,
                                           const Vector2& size)
    : m_view(view), m_rootTrans(rootTrans), m_size(size) {
  SetRect();
}

// Takes the corners half the size away from the node's origin: 200 by 100 gives (-100, 50) and
// (100, -50) before projection. The window manager must have its camera by now, as it is used
// without a check.
void BrelmUIEventListener::SetRect() {
  const Ptr<Camera>& camera = BrelmWindowMgr::Instance()->m_uicamera;
  const Vector3 topLeft = camera->worldToScreen(m_rootTrans->toWorldPoint({-m_size.x / 2, m_size.y / 2, 0}));
  const Vector3 bottomRight = camera->worldToScreen(m_rootTrans->toWorldPoint({m_size.x / 2, -m_size.y / 2, 0}));
  m_rect = {topLeft.x, topLeft.y, bottomRight.x, bottomRight.y};
}

bool BrelmUIEventListener::IsOnTop() const {
  return !m_view || m_view->m_curWindowName == BrelmUILayerMgr::Instance()->GetTopWindowName();
}

bool BrelmUIEventListener::CheckInRect() {
  if (!m_rootTrans || !m_rootTrans->object()->isActive()) return false;
  // Nodes move, so the rectangle is normally measured at each test. The chat window's areas keep
  // the one from the constructor.
  if (!m_view || m_view->object()->name() != kChatWindow) SetRect();
  const Vector2 pointer = Input::mousePosition();
  // Screen y grows upwards, so w, the bottom, is the smaller bound. The edges do not count: with
  // {100, 300, 400, 200} the point (250, 250) is inside and (100, 250) is not.
  return m_rect.x < pointer.x && pointer.x < m_rect.z && m_rect.w < pointer.y && pointer.y < m_rect.y;
}

// With no callbacks left the area matches no search, so it takes no touches from others although
// it is still listed.
void BrelmUIEventListener::Release() {
  m_clickCB = m_dragStartCB = m_dragEndCB = nullptr;
  m_dragCB = nullptr;
  m_pressCB = nullptr;
}

// ---- Its component

Ptr<BrelmUIEventComponent> BrelmUIEventComponent::Add(const View& view, const Ptr<Transform>& rootTrans,
                                                      const Vector2& size) {
  const auto listener = make<BrelmUIEventListener>(view, rootTrans, size);
  const auto component = rootTrans->object()->addComponent<BrelmUIEventComponent>();
  component->Init(view, rootTrans, size, listener);
  return component;
}

Ptr<BrelmUIEventComponent> BrelmUIEventComponent::Create(const View& view, const Ptr<Transform>& rootTrans,
                                                         const Vector2& size, const VectorCallback& drag,
                                                         const VoidCallback& dragStart, const VoidCallback& dragEnd) {
  const auto component = Add(view, rootTrans, size);
  // Only areas for drags are also put into m_currentDragLister; it is the same object as
  // m_listener.
  BrelmUIEventListener& listener = *(component->m_currentDragLister = component->m_listener);
  listener.m_dragCB = drag;
  listener.m_dragStartCB = dragStart;
  listener.m_dragEndCB = dragEnd;
  return component;
}

Ptr<BrelmUIEventComponent> BrelmUIEventComponent::Create(const View& view, const std::string& transName,
                                                         const Vector2& size, const VectorCallback& drag,
                                                         const VoidCallback& dragStart, const VoidCallback& dragEnd) {
  // The view resolves the name, so unlike the overloads that take a node this one cannot do
  // without a view.
  return Create(view, view->GetTrans(transName), size, drag, dragStart, dragEnd);
}

Ptr<BrelmUIEventComponent> BrelmUIEventComponent::Create(const View& view, const Ptr<Transform>& rootTrans,
                                                         const Vector2& size, const VoidCallback& click) {
  const auto component = Add(view, rootTrans, size);
  component->m_listener->m_clickCB = click;
  return component;
}

Ptr<BrelmUIEventComponent> BrelmUIEventComponent::CreatePress(const View& view, const Ptr<Transform>& rootTrans,
                                                              const Vector2& size, const BoolCallback& press) {
  const auto component = Add(view, rootTrans, size);
  component->m_listener->m_pressCB = press;
  return component;
}

void BrelmUIEventComponent::Init(const View&, const Ptr<Transform>& rootTrans, const Vector2& size,
                                 const Ptr<BrelmUIEventListener>& listener) {
  const Ptr<SceneObject>& gb = rootTrans->object();
  Leave();
  // Older components stay on the node but lose their areas, so that two do not compete for the
  // same touches.
  for (const auto& older : gb->components<BrelmUIEventComponent>()) older->Leave();
  // Those of nodes that have never been active have gone without a word.
  Shared().m_listeners.removeIf([](const auto& area) { return !area->m_rootTrans; });
  InitCBs();
  // Without a listener the component stays on the node but has no area.
  if (listener) Shared().m_listeners.add(m_listener = listener);
  // A box that is already there keeps its own size; the area's rectangle does not depend on it.
  if (!gb->component<BoxCollider>()) gb->addComponent<BoxCollider>()->size = {size.x, size.y, 0};
}

// Only empty hooks are filled, so repeated calls change nothing and a hook set elsewhere stays in
// force.
void BrelmUIEventComponent::InitCBs() {
  UiHooks& hooks = UiCamera::hooks();
  if (!hooks.click) hooks.click = &tellFirstArea<&Area::m_clickCB>;
  if (!hooks.press) hooks.press = &pressInArea;
  if (!hooks.dragStart) hooks.dragStart = &startDrag;
  if (!hooks.drag) hooks.drag = &dragInArea;
  if (!hooks.dragEnd) hooks.dragEnd = &endDrag;
}

void BrelmUIEventComponent::Release() {
  if (m_listener) m_listener->Release();
}

void BrelmUIEventComponent::Leave() {
  Release();
  // The member is emptied along with the removal, so leaving again, as Init and onDestroy may do,
  // finds no area to release.
  Shared().m_listeners.remove(std::exchange(m_listener, nullptr));
}

void BrelmUIEventComponent::onDestroy() {
  Leave();
  m_currentDragLister = nullptr;
  BrMonobehaviour::onDestroy();
}

}  // namespace brelm
