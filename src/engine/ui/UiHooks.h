#pragma once
#include "engine/base/Delegate.h"
#include "engine/device/Input.h"

namespace engine {

class SceneObject;

/// One callback for each kind of event of `UiEventReceiver`, called with the object that was meant after its components
/// have been told. It hears of the events of all objects.
struct UiHooks {
  template <class... A>
  using Hook = Delegate<void(const Ptr<SceneObject>& object, A...)>;

  Hook<bool> press;
  Hook<> click, doubleClick;
  Hook<> dragStart, dragEnd, dragOver, dragOut;
  Hook<const Vector2&> drag;
  Hook<const Ptr<SceneObject>&> drop;
  Hook<bool> hover, tooltip;
  Hook<float> scroll;
  Hook<bool> select;
  Hook<Key> key;
  Hook<> submit;
};

}  // namespace engine
