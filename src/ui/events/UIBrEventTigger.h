#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/touch/UiEventReceiver.h"
#include "ui/events/UIEventData.h"

namespace brelm {

/// Hears of what happens to every widget that has a trigger. `data` may be none.
class UIBrWindowEventInterface {
 public:
  using Widget = const Ptr<SceneObject>&;
  using Data = const Ptr<UIEventData>&;

  virtual void OnPress(Widget gb, bool pressed, Data data) = 0;
  virtual void OnClick(Widget gb, Data data) = 0;
  virtual void OnHover(Widget gb, bool hovered, Data data) = 0;
  virtual void OnDragStart(Widget gb, Data data) = 0;
  virtual void OnDragEnd(Widget gb, Data data) = 0;
  virtual void OnDrag(Widget gb, const Vector2& delta, Data data) = 0;
  virtual void OnSelect(Widget gb, bool selected, Data data) = 0;
  virtual void OnGBDestroy(Widget gb) = 0;

 protected:
  ~UIBrWindowEventInterface() = default;
};

/// A note for whoever builds templates; a trigger passes on all kinds.
enum class BrelmUIEventTiggerType { None, Click, Press, ClickAndPress, Drag, ClickAndDrag, PressAndDrag, All };

/// On every widget that answers to the finger: passes its events on to the listeners, while its collider is enabled.
/// The end of what has begun is always told. An event that is caused inside the handler of another reaches nobody.
class UIBrEventTigger : public Component, public UiEventReceiver {
 public:
  /// A listener leaves before it goes.
  static void RigisterListener(UIBrWindowEventInterface* listener) { Shared().m_listenerrs.add(listener); }
  static void UnRigisterListener(UIBrWindowEventInterface* listener) { Shared().m_listenerrs.remove(listener); }
  /// The one whose event is being passed on, or nullptr.
  static UIBrEventTigger* current() { return Shared().current; }

  /// None until it is set.
  Ptr<UIEventData> m_data;
  BrelmUIEventTiggerType eventTiggerType = BrelmUIEventTiggerType::Click;
  void SetEventData(int64_t intParam, const MaybeText& strParam = nullptr, const Ptr<Object>& objParam = nullptr);
  bool isColliderEnabled() const;
  /// The listeners forget the object now, and not only at its end.
  void PreDestroy();

  void onPress(bool pressed) override;
  void onClick() override;
  void onHover(bool hovered) override;
  void onSelect(bool selected) override;
  void onDragStart() override;
  void onDrag(const Vector2& delta) override;
  void onDragEnd() override;
  void onDestroy() override;

 private:
  using Listener = UIBrWindowEventInterface;
  struct State {
    UIBrEventTigger* current = nullptr;
    List<UIBrWindowEventInterface*> m_listenerrs;
  };
  static State& Shared() { return processState<State>(); }
  template <class Operation, class... A>
  void Dispatch(bool isEnd, Operation operation, const A&... arguments);

  bool m_destroyed = false;
};

}  // namespace brelm
