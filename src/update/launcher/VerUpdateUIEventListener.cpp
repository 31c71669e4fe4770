/*
 * Passes the UI events of one scene object to replaceable delegates and makes them available to
 * the script. An event arrives at an override in the header, which goes through Forward(), where
 * an enabled collider is required, or straight to Call() for the object's own drag. Call() adds
 * the object and the shared m_data to the event's value.
 */
#include "update/launcher/VerUpdateUIEventListener.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/physics/BoxCollider2D.h"
#include "engine/physics/Collider.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Transform.h"

namespace brelm {
namespace {

/// The name under which the launcher's script asks for clicks.
struct VerUpdateUIeventListenerHelper : Object {
  static void RegisterOnClick(const Ptr<Transform>& node, const Ptr<Object>& data,
                              const VerUpdateUIHandlers::VoidDelegate& handler) {
    // Takes the transform's scene object, so the node must not be null.
    VerUpdateUIEventListener::RegisterOnClick(node->object(), data, handler);
  }
};

}  // namespace

void VerUpdateUIEventListener::Register() {
  using Self = VerUpdateUIEventListener;
  using On = VerUpdateUIHandlers;
  // The handler fields are named through On, because in Self the same names mean the overriding
  // event methods: &Self::onClick would be a function and not the delegate.
  registerComponent<Self>("VerUpdateUIEventListener")
      .function("Get", &Get)
      .function("RegisterOnClick", &RegisterOnClick)
      .method("Clear", &Self::Clear)
      .property("isColliderEnabled", &Self::isColliderEnabled)
      .field("m_data", &Self::m_data)
      .field("parameter", &Self::parameter)
      .field("onSubmit", &On::onSubmit)
      .field("onClick", &On::onClick)
      .field("onDoubleClick", &On::onDoubleClick)
      .field("onHover", &On::onHover)
      .field("onPress", &On::onPress)
      .field("onSelect", &On::onSelect)
      .field("onScroll", &On::onScroll)
      .field("onDragStart", &On::onDragStart)
      .field("onDrag", &On::onDrag)
      .field("onDragOver", &On::onDragOver)
      .field("onDragOut", &On::onDragOut)
      .field("onDragEnd", &On::onDragEnd)
      .field("onDrop", &On::onDrop)
      .field("onKey", &On::onKey)
      .field("onTooltip", &On::onTooltip);
  // Two overloads under one script name: the first takes a SceneObject, the second a Transform.
  TypeBuilder<VerUpdateUIeventListenerHelper>("VerUpdateUIeventListenerHelper")
      .function("RegisterOnClick", &RegisterOnClick)
      .function("RegisterOnClick", &VerUpdateUIeventListenerHelper::RegisterOnClick);
}

Ptr<VerUpdateUIEventListener> VerUpdateUIEventListener::Get(const Ptr<SceneObject>& object) {
  return BrelmTools::GetOrAddComponent<VerUpdateUIEventListener>(object);
}

void VerUpdateUIEventListener::RegisterOnClick(const Ptr<SceneObject>& object, const Ptr<Object>& data,
                                               const VoidDelegate& handler) {
  const Ptr<VerUpdateUIEventListener> listener = Get(object);
  // There is one m_data for the whole listener, so new data for the click also reaches the hover,
  // press and other handlers.
  listener->m_data = data;
  listener->Handlers().onClick = handler;
}

bool VerUpdateUIEventListener::isColliderEnabled() const {
  // One enabled collider of either kind is enough: a disabled Collider beside an enabled
  // BoxCollider2D still gives true.
  const Ptr<Component> solid = object()->component<Collider>(), flat = object()->component<BoxCollider2D>();
  return (solid && solid->enabled()) || (flat && flat->enabled());
}

void VerUpdateUIEventListener::onDestroy() {
  Clear();
  // Clear() leaves these two alone, so their references are dropped here.
  m_data = parameter = nullptr;
}

}  // namespace brelm
