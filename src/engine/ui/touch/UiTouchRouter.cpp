/*
 * Turns the input of one frame into calls on components and hooks. The screen size comes first,
 * then fingers, mouse and keys. Fingers and mouse buttons share one path: follow keeps a UiTouch
 * for each id from press to release and passes moves on in between. What objects are told goes
 * through tell, components first and the hook after them. Selection, hover and tooltip exist once
 * for all touches together.
 */
#include "engine/ui/touch/UiTouchRouter.h"

#include "engine/base/Log.h"
#include "engine/base/ProcessState.h"
#include "engine/device/DeviceFacts.h"
#include "engine/scene/Clock.h"
#include "engine/ui/touch/UiEventReceiver.h"

namespace engine {
namespace {

/// Pixels that a touch may move and still be a click.
constexpr float kDragBegins = 10;
/// Seconds.
constexpr double kDoubleClick = 0.35, kTooltipDelay = 1;

using Receiver = UiEventReceiver;

/// Tells all components of the object, then the hook. What goes wrong in one does not keep it from the others.
template <class... P, class... A>
void tell(const Ptr<SceneObject>& object, void (Receiver::*event)(P...), const UiHooks::Hook<P...>& hook,
          const A&... values) {
  if (!object) return;
  // The parameter may refer to a member such as hovered_, which a handler can change; the copy
  // stays with the same object until the hook has run.
  const Ptr<SceneObject> held = object;
  for (const Ptr<Component>& component : held->components<Component>()) {
    // One may have gone because of another.
    if (auto* receiver = as<Receiver>(component)) guard([&] { (receiver->*event)(values...); }, held);
  }
  if (hook) guard([&] { hook(held, values...); }, held);
}

}  // namespace

UiTouchRouter& UiTouchRouter::current() { return processState<UiTouchRouter>(); }

void UiTouchRouter::run() {
  followScreen();
  // A handler may put new touches on their way; those are for the next frame.
  for (const Touch& finger : List<Touch>(Input::touches())) follow(finger.finger, finger.phase, finger.position);
  followMouse();
  sendKeys();
}

void UiTouchRouter::followScreen() {
  const DeviceFacts& device = DeviceFacts::current();
  if (device.screenWidth == screenWidth_ && device.screenHeight == screenHeight_) return;
  // The width is 0 until the first call, which only notes the size, as nothing has changed yet.
  const bool isFirst = screenWidth_ == 0;
  screenWidth_ = device.screenWidth;
  screenHeight_ = device.screenHeight;
  if (isFirst) return;
  for (const Ptr<UiCamera>& camera : List<Ptr<UiCamera>>(cameras)) camera->fitTexture();
  if (resizeNotice) guard([&] { resizeNotice(); });
}

// ---- Touches

void UiTouchRouter::follow(int id, TouchPhase phase, const Vector2& position) {
  if (phase == TouchPhase::Began) {
    touch = touches_[id] = make<UiTouch>();
    touch->id = id;
    touch->position = touch->start_ = position;
    press(*touch);
    return;
  }
  const Ptr<UiTouch> followed = touches_.valueOr(id, nullptr);
  if (!followed) return;
  touch = followed;
  move(*followed, position);
  if (phase != TouchPhase::Ended && phase != TouchPhase::Canceled) return;
  // Taken out before any handler of the release runs, so that a new touch begun there under the
  // same id stays in the map.
  touches_.remove(id);
  release(*followed, phase == TouchPhase::Canceled);
}

void UiTouchRouter::press(UiTouch& touch) {
  // Comes before the search for the object, so what a listener changes in the scene already counts
  // for this press.
  if (pressNotice) guard([&] { pressNotice(); });
  const UiCamera::Hit hit = UiCamera::hit(touch.position);
  touch.object = hit.object;
  touch.camera = hit.camera;
  showTooltip(false);
  // A press on nothing ends the selection too. A new one is made only by click.
  if (selected != touch.object) select(nullptr);
  tell(touch.object, &Receiver::onPress, hooks.press, true);
}

void UiTouchRouter::move(UiTouch& touch, const Vector2& position) {
  touch.delta = position - touch.position;
  touch.position = position;
  if (!touch.isDragging) {
    if (!touch.object || (position - touch.start_).length() <= kDragBegins) return;
    touch.isDragging = true;
    // The first step holds all that went unreported. Down at x = 100, 106 is still within the
    // limit; at 112 the drag begins with a delta of 12, not 6.
    touch.delta = position - touch.start_;
    tell(touch.object, &Receiver::onDragStart, hooks.dragStart);
  }
  // While the finger rests, neither onDrag nor a change of what lies under it is told.
  if (touch.delta == Vector2()) return;
  dragOver(touch, UiCamera::hit(position).object);
  tell(touch.object, &Receiver::onDrag, hooks.drag, touch.delta);
}

void UiTouchRouter::dragOver(UiTouch& touch, const Ptr<SceneObject>& object) {
  if (touch.over == object) return;
  // By the time the old object hears onDragOut, over already holds the new one. Either may be
  // null, which tell passes over.
  tell(std::exchange(touch.over, object), &Receiver::onDragOut, hooks.dragOut);
  tell(object, &Receiver::onDragOver, hooks.dragOver);
}

void UiTouchRouter::release(UiTouch& touch, bool isCanceled) {
  // Looked up before any handler runs, so what onDragEnd or onPress moves or hides does not change
  // where the drop or click goes.
  const Ptr<SceneObject> object = touch.object, under = UiCamera::hit(touch.position).object;
  const bool wasDragging = touch.isDragging;
  if (wasDragging) {
    dragOver(touch, nullptr);
    tell(object, &Receiver::onDragEnd, hooks.dragEnd);
    touch.isDragging = false;
  }
  tell(object, &Receiver::onPress, hooks.press, false);
  // A canceled touch has ended its drag and its press by now, but it neither drops nor clicks.
  if (isCanceled || !object || !under) return;
  if (wasDragging) {
    if (under != object) tell(under, &Receiver::onDrop, hooks.drop, object);
  } else if (under == object) {
    click(object);
  }
}

void UiTouchRouter::click(const Ptr<SceneObject>& object) {
  const double now = Clock::unscaledTime();
  const bool isSecond = clicked_ == object && now - clickedAt_ < kDoubleClick;
  // Emptied after a double click, so that the next click counts as a first one again: clicks at 0,
  // 0.2 and 0.4 seconds give single, double, single.
  clicked_ = isSecond ? nullptr : object;
  clickedAt_ = now;
  // Selects first, so that onClick finds the object selected already.
  select(object);
  tell(object, &Receiver::onClick, hooks.click);
  if (isSecond) tell(object, &Receiver::onDoubleClick, hooks.doubleClick);
}

// ---- Mouse

void UiTouchRouter::followMouse() {
  const Vector2 position = Input::mousePosition();
  bool isHeld = false;
  for (int button = 0; button < 3; ++button) {
    const Key key = static_cast<Key>(static_cast<int>(Key::MouseLeft) + button);
    const int id = UiTouch::kMouseButtons[button];
    if (Input::wentDown(key)) {
      follow(id, TouchPhase::Began, position);
    } else if (Input::isHeld(key) || Input::wentUp(key)) {
      follow(id, Input::wentUp(key) ? TouchPhase::Ended : TouchPhase::Moved, position);
    }
    isHeld = isHeld || Input::isHeld(key);
  }

  const float wheel = Input::axis("Mouse ScrollWheel");
  const bool isMoved = position != mouse_;
  mouse_ = position;
  if (isMoved && !isHeld && Input::touches().empty()) {
    // Must come before hovered_ changes, so that the object that was told of its tooltip also
    // hears that it goes.
    showTooltip(false);
    const Ptr<SceneObject> under = UiCamera::hit(position).object;
    if (under != hovered_) {
      tell(std::exchange(hovered_, under), &Receiver::onHover, hooks.hover, false);
      tell(under, &Receiver::onHover, hooks.hover, true);
    }
  }
  if (wheel != 0) tell(UiCamera::hit(position).object, &Receiver::onScroll, hooks.scroll, wheel);
  // A held button starts the wait anew just as a move does, so after a click the tooltip needs a
  // full delay of rest.
  if (isMoved || isHeld) {
    mouseRestsSince_ = Clock::unscaledTime();
  } else if (hovered_ && !hasTooltip_ && Clock::unscaledTime() - mouseRestsSince_ >= kTooltipDelay) {
    showTooltip(true);
  }
}

void UiTouchRouter::showTooltip(bool isShown) {
  if (hasTooltip_ == isShown) return;
  hasTooltip_ = isShown;
  tell(hovered_, &Receiver::onTooltip, hooks.tooltip, isShown);
}

// ---- Keys

void UiTouchRouter::select(const Ptr<SceneObject>& object) {
  if (object == selected) return;
  // The member changes before anyone is told: both objects find the new selection in place, and
  // selecting it once more from a handler ends at the check above.
  tell(std::exchange(selected, object), &Receiver::onSelect, hooks.select, false);
  tell(object, &Receiver::onSelect, hooks.select, true);
}

void UiTouchRouter::sendKeys() {
  if (!selected || !selected->isActive()) return;
  // Stops below the first mouse button, so buttons are not sent as keys.
  for (int i = 0; i < static_cast<int>(Key::MouseLeft); ++i) {
    const Key key = static_cast<Key>(i);
    if (!Input::wentDown(key)) continue;
    // onKey may change or empty the selection. onSubmit still goes to the object that got the key;
    // later keys of this frame go to the new selection.
    const Ptr<SceneObject> receiver = selected;
    tell(receiver, &Receiver::onKey, hooks.key, key);
    if (key == Key::Return) tell(receiver, &Receiver::onSubmit, hooks.submit);
  }
}

}  // namespace engine
