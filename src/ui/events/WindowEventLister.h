#pragma once
#include "core/systems/TSingleton.h"
#include "ui/events/UIBrEventTigger.h"

namespace brelm {

/// The handlers of widgets, by object:
///
///   WindowEventLister::Instance()->RegisterOnClick(button, weakly(this, &Shop::OnBuy));
///
/// A click or press that has none goes to the nearest view above the widget. Handlers go with their object. Clicks that
/// follow another one too closely are dropped, whatever they are on.
class WindowEventLister : public TSingleton<WindowEventLister>, public UIBrWindowEventInterface {
 public:
  using VoidDelegate = Delegate<void(const Ptr<SceneObject>& gb, const Ptr<UIEventData>& data)>;
  using BoolDelegate = Delegate<void(const Ptr<SceneObject>& gb, bool state, const Ptr<UIEventData>& data)>;
  using VectorDelegate = Delegate<void(const Ptr<SceneObject>& gb, const Vector2& delta, const Ptr<UIEventData>& data)>;

  /// Begins to listen to the triggers.
  void Init();
  void Dispose() override;
  /// While this is off, events are dropped. Only the ends of presses and drags get through: whoever holds a stick or a
  /// button would otherwise go on for ever.
  static void ReceiveUIEvent(bool canReceive) { Shared().m_canReceiveUIEvent = canReceive; }
  static bool m_canReceiveUIEvent() { return Shared().m_canReceiveUIEvent; }
  /// What the last press or release said.
  bool m_inPress = false;

  // ---- Handlers. The object gets a trigger if it has none; each takes the place of the earlier one.
  void RegisterOnClick(Widget gb, const VoidDelegate& handler);
  void RegisterOnPress(Widget gb, const BoolDelegate& handler);
  void RegisterOnSelect(Widget gb, const BoolDelegate& handler);
  void RegisterOnDragStart(Widget gb, const VoidDelegate& handler);
  void RegisterOnDragEnd(Widget gb, const VoidDelegate& handler);
  /// These alone add up.
  void RegisterOnDrag(Widget gb, const VectorDelegate& handler);
  void UnRegisterClick(Widget gb);
  void UnRegisterDrag1(Widget gb);
  /// Drops all handlers of the object, if there is a registry at all.
  static void Forget(Widget gb);

  // ---- Events
  /// Without `bFrameCount` the time since the last click does not matter, and the click does not count as one.
  void OnClickWithFrameCount(Widget gb, Data data, bool bFrameCount);
  void OnClick(Widget gb, Data data) override;
  void OnPress(Widget gb, bool pressed, Data data) override;
  void OnSelect(Widget gb, bool selected, Data data) override;
  void OnDragStart(Widget gb, Data data) override;
  void OnDragEnd(Widget gb, Data data) override;
  void OnDrag(Widget gb, const Vector2& delta, Data data) override;
  void OnHover(Widget, bool, Data) override {}
  void OnGBDestroy(Widget gb) override { m_handlers.remove(gb); }

  /// The sound that a widget lists for a drag that has not moved.
  static void PlayPressSound(Widget gb, const Vector2& delta);

 private:
  struct State {
    bool m_canReceiveUIEvent = true;
  };
  static State& Shared() { return processState<State>(); }
  struct Handlers {
    VoidDelegate click, dragStart, dragEnd;
    BoolDelegate press, select;
    VectorDelegate drag;
  };
  Handlers& HandlersOf(Widget gb);
  /// A copy, so that a handler may change them.
  template <class Handler>
  Handler Find(Widget gb, Handler Handlers::*kind) const;

  OrderedMap<Ptr<SceneObject>, Handlers> m_handlers;
  bool m_Init = false;
  /// Real seconds.
  double m_lastClickTime = 0;
  int m_sweepAt = 0;
};

}  // namespace brelm
