#pragma once

#include "Ground.h"
#include "engine/scene/Component.h"
#include "engine/ui/touch/UiEventReceiver.h"

namespace brelm {

/// One for each event. They get the listener's object, what the event has to tell, and the listener's `m_data`.
struct VerUpdateUIHandlers {
  template <class... Value>
  using Handler = Delegate<void(const Ptr<SceneObject>& object, Value..., const Ptr<Object>& data)>;
  using VoidDelegate = Handler<>;
  using BoolDelegate = Handler<bool>;
  using FloatDelegate = Handler<float>;
  using VectorDelegate = Handler<const Vector2&>;
  using ObjectDelegate = Handler<const Ptr<SceneObject>&>;
  using KeyCodeDelegate = Handler<Key>;

  VoidDelegate onSubmit, onClick, onDoubleClick, onDragStart, onDragOver, onDragOut, onDragEnd;
  BoolDelegate onHover, onPress, onSelect, onTooltip;
  FloatDelegate onScroll;
  VectorDelegate onDrag;
  ObjectDelegate onDrop;
  KeyCodeDelegate onKey;
};

/// Hands on what happens to its object, in the time before the window framework. Without a collider that is switched on
/// only a drag of the object itself gets through.
class VerUpdateUIEventListener : public Component, public UiEventReceiver, public VerUpdateUIHandlers {
 public:
  static void Register();

  /// Adds one if need be.
  static Ptr<VerUpdateUIEventListener> Get(const Ptr<SceneObject>& object);
  /// In place of the handler and the data that it had.
  static void RegisterOnClick(const Ptr<SceneObject>& object, const Ptr<Object>& data, const VoidDelegate& handler);

  VerUpdateUIHandlers& Handlers() { return *this; }
  /// The handlers alone.
  void Clear() { Handlers() = {}; }
  bool isColliderEnabled() const;

  Ptr<Object> m_data, parameter;

  void onSubmit() override { Forward(Handlers().onSubmit); }
  void onClick() override { Forward(Handlers().onClick); }
  void onDoubleClick() override { Forward(Handlers().onDoubleClick); }
  void onHover(bool hovered) override { Forward(Handlers().onHover, hovered); }
  void onPress(bool pressed) override { Forward(Handlers().onPress, pressed); }
  void onSelect(bool selected) override { Forward(Handlers().onSelect, selected); }
  void onScroll(float wheel) override { Forward(Handlers().onScroll, wheel); }
  void onDragOver() override { Forward(Handlers().onDragOver); }
  void onDragOut() override { Forward(Handlers().onDragOut); }
  void onDrop(const Ptr<SceneObject>& dropped) override { Forward(Handlers().onDrop, dropped); }
  void onKey(Key key) override { Forward(Handlers().onKey, key); }
  void onTooltip(bool shown) override { Forward(Handlers().onTooltip, shown); }
  void onDragStart() override { Call(Handlers().onDragStart); }
  void onDrag(const Vector2& way) override { Call(Handlers().onDrag, way); }
  void onDragEnd() override { Call(Handlers().onDragEnd); }
  void onDestroy() override;

 private:
  /// On a copy, since a handler may put another in its place.
  void Call(auto handler, const auto&... values) {
    if (handler) handler(object(), values..., Ptr<Object>(m_data));
  }
  void Forward(const auto& handler, const auto&... values) {
    if (isColliderEnabled()) Call(handler, values...);
  }
};

}  // namespace brelm
