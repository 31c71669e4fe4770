/*
 * Keeps a set of handlers for each registered object and routes trigger events to them.
 * Registering puts a trigger on the object, and the events of the triggers arrive here once Init
 * has added this listener. A click or press without a handler falls back to the view that
 * viewAround finds, while the other kinds then reach nobody.
 */
#include "ui/events/WindowEventLister.h"

#include "core/settings/ConstantsData.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/scene/Clock.h"
#include "ui/windows/BaseUIViewComponent.h"
#include "view/audio/AudioButtonExpand.h"
#include "view/audio/PlayAudio.h"

namespace brelm {
namespace {

/// Seconds that must lie between two clicks.
constexpr int kClickIntervalConstant = 30017;

Ptr<BaseUIViewComponent> viewAround(const Ptr<SceneObject>& gb) {
  return gb ? gb->componentInParents<BaseUIViewComponent>(true) : nullptr;
}

}  // namespace

void WindowEventLister::Init() {
  // The flag is set before anything else, so a second call only logs and cannot add the listener
  // twice. Dispose clears it, after which Init can run again.
  if (std::exchange(m_Init, true)) return Log::error("WindowEventLister has init, Please Keep it Single");
  UIBrEventTigger::RigisterListener(this);
}

void WindowEventLister::Dispose() {
  UIBrEventTigger::UnRigisterListener(this);
  m_Init = false;
  m_handlers.clear();
  TSingleton::Dispose();
}

// ---- Handlers

WindowEventLister::Handlers& WindowEventLister::HandlersOf(Widget gb) {
  // An object that has never been active goes without a word.
  if (m_handlers.count() >= m_sweepAt) {
    // m_sweepAt starts at 0, so the first registration sweeps an empty table and sets the mark to
    // 16. If 20 entries survive a later sweep, the next is due at 56, which keeps sweeps rare as
    // the table grows. It runs before the lookup below, so it cannot remove the entry whose
    // reference is returned.
    for (const auto& [widget, handlers] : m_handlers) {
      if (!widget) m_handlers.remove(widget);
    }
    m_sweepAt = 2 * m_handlers.count() + 16;
  }
  BrelmTools::GetOrAddComponent<UIBrEventTigger>(gb);
  return m_handlers[gb];
}

void WindowEventLister::RegisterOnClick(Widget gb, const VoidDelegate& handler) {
  if (gb) HandlersOf(gb).click = handler;
}
void WindowEventLister::RegisterOnPress(Widget gb, const BoolDelegate& handler) {
  if (gb) HandlersOf(gb).press = handler;
}
void WindowEventLister::RegisterOnSelect(Widget gb, const BoolDelegate& handler) {
  if (gb) HandlersOf(gb).select = handler;
}
void WindowEventLister::RegisterOnDragStart(Widget gb, const VoidDelegate& handler) {
  if (gb) HandlersOf(gb).dragStart = handler;
}
void WindowEventLister::RegisterOnDragEnd(Widget gb, const VoidDelegate& handler) {
  if (gb) HandlersOf(gb).dragEnd = handler;
}
void WindowEventLister::RegisterOnDrag(Widget gb, const VectorDelegate& handler) {
  if (gb) HandlersOf(gb).drag += handler;
}

// Empties this kind only: the entry, its other handlers and the trigger stay, and later clicks go
// to the view.
void WindowEventLister::UnRegisterClick(Widget gb) {
  if (Handlers* handlers = m_handlers.get(gb)) handlers->click = nullptr;
}
// Drops all drag handlers of the object at once, since they were added up in a single delegate.
void WindowEventLister::UnRegisterDrag1(Widget gb) {
  if (Handlers* handlers = m_handlers.get(gb)) handlers->drag = nullptr;
}

void WindowEventLister::Forget(Widget gb) {
  if (const auto& registry = InstanceIfExists()) registry->OnGBDestroy(gb);
}

template <class Handler>
Handler WindowEventLister::Find(Widget gb, Handler Handlers::*kind) const {
  const Handlers* handlers = m_handlers.get(gb);
  return handlers ? handlers->*kind : Handler();
}

// ---- Events

void WindowEventLister::OnClick(Widget gb, Data data) {
  if (m_canReceiveUIEvent()) OnClickWithFrameCount(gb, data, true);
}

void WindowEventLister::OnClickWithFrameCount(Widget gb, Data data, bool bFrameCount) {
  if (bFrameCount) {
    const double now = Clock::realTime();
    // With an interval of 0.5 and a last click at 10, a click at 10.5 is still dropped. A dropped
    // click leaves m_lastClickTime alone, so steady tapping cannot block clicks for good.
    if (now <= m_lastClickTime + ConstantsData::GetValue(kClickIntervalConstant)) return;
    m_lastClickTime = now;
  }
  if (const VoidDelegate handler = Find(gb, &Handlers::click)) {
    handler(gb, data);
  } else if (const auto view = viewAround(gb)) {
    view->BaseHandleWidgetClick(gb, data);
  }
}

void WindowEventLister::OnPress(Widget gb, bool pressed, Data data) {
  if (pressed && !m_canReceiveUIEvent()) return;
  // Set before the handler runs, so that a handler already reads the new state.
  m_inPress = pressed;
  if (const BoolDelegate handler = Find(gb, &Handlers::press)) {
    handler(gb, pressed, data);
  } else if (const auto view = viewAround(gb)) {
    pressed ? view->HandleWidgetPressed(gb, data) : view->HandleWidgetReleased(gb, data);
  }
  // Follows each accepted press, whether a handler, a view or nobody took it.
  if (pressed) BaseUIViewComponent::BaseHandleWidgetPress(gb, data);
}

void WindowEventLister::OnSelect(Widget gb, bool selected, Data data) {
  if (const auto handler = Find(gb, &Handlers::select); handler && m_canReceiveUIEvent()) handler(gb, selected, data);
}

void WindowEventLister::OnDragStart(Widget gb, Data data) {
  if (const auto handler = Find(gb, &Handlers::dragStart); handler && m_canReceiveUIEvent()) handler(gb, data);
}

// The start may have been dropped while events were off, so a handler must cope with an end whose
// start it never heard.
void WindowEventLister::OnDragEnd(Widget gb, Data data) {
  if (const auto handler = Find(gb, &Handlers::dragEnd)) handler(gb, data);
}

void WindowEventLister::OnDrag(Widget gb, const Vector2& delta, Data data) {
  if (!m_canReceiveUIEvent()) return;
  if (const auto handler = Find(gb, &Handlers::drag)) handler(gb, delta, data);
  PlayPressSound(gb, delta);
}

void WindowEventLister::PlayPressSound(Widget gb, const Vector2& delta) {
  const Ptr<PlayAudio> sounds = gb && delta == Vector2() ? gb->component<PlayAudio>() : nullptr;
  if (sounds && sounds->ClickType == PlayAudio::AudioType::UIPress) AudioButtonExpand::OnPress(*sounds);
}

}  // namespace brelm
