/*
 * Makes scenes, scene objects, components and transforms known by name, so that code which holds
 * only a string can read their properties and call their methods. registerScene is the entry
 * point, and the helpers in the unnamed namespace run as part of it. Each one hands member
 * pointers to a builder: a property with one accessor can be read only, one with two can be set as
 * well.
 */
#include "engine/scene/Engine.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

// component, addComponent and sendMessage are overloaded, so their bare address would be
// ambiguous. The three aliases name the signature that is meant; each must match its declaration
// exactly, const included, or the cast does not compile.
void registerSceneObject() {
  using GetByName = Ptr<Component> (SceneObject::*)(std::string_view) const;
  using AddByName = Ptr<Component> (SceneObject::*)(std::string_view);
  using Send = bool (SceneObject::*)(const std::string&, const Value&) const;
  // The values after a function pointer belong to its last parameters: nullptr to the parent of
  // clone, the text and nullptr to the name and parent of create. A function pointer carries no
  // default arguments, so they have to be given here.
  TypeBuilder<SceneObject>("SceneObject")
      .property("name", &SceneObject::name, &SceneObject::setName)
      .property("tag", &SceneObject::tag, &SceneObject::setTag)
      .property("layer", &SceneObject::layer, &SceneObject::setLayer)
      .property("instanceId", &SceneObject::instanceId)
      .property("transform", &SceneObject::transform)
      .property("activeSelf", &SceneObject::activeSelf, &SceneObject::setActive)
      .property("isActive", &SceneObject::isActive)
      .property("scene", &SceneObject::scene)
      .method("setActive", &SceneObject::setActive)
      .method("clone", &SceneObject::clone, nullptr)
      .method("component", static_cast<GetByName>(&SceneObject::component))
      .method("addComponent", static_cast<AddByName>(&SceneObject::addComponent))
      .method("sendMessage", static_cast<Send>(&SceneObject::sendMessage))
      .function("create", &SceneObject::create, "", nullptr)
      .function("find", &SceneObject::find)
      .function("findByTag", &SceneObject::findByTag)
      .function("findAllByTag", &SceneObject::findAllByTag);
}

void registerTransform() {
  // The parent can be read as a property but is changed through setParent, since that takes a
  // second argument. The same split holds for scale, which has a getter alone, while localScale
  // can be set.
  registerComponent<Transform>("Transform")
      .property("position", &Transform::position, &Transform::setPosition)
      .property("localPosition", &Transform::localPosition, &Transform::setLocalPosition)
      .property("rotation", &Transform::rotation, &Transform::setRotation)
      .property("localRotation", &Transform::localRotation, &Transform::setLocalRotation)
      .property("eulerAngles", &Transform::eulerAngles, &Transform::setEulerAngles)
      .property("localEulerAngles", &Transform::localEulerAngles, &Transform::setLocalEulerAngles)
      .property("scale", &Transform::scale)
      .property("localScale", &Transform::localScale, &Transform::setLocalScale)
      .property("forward", &Transform::forward, &Transform::setForward)
      .property("right", &Transform::right)
      .property("up", &Transform::up)
      .property("parent", &Transform::parent)
      .property("childCount", &Transform::childCount)
      .method("setParent", &Transform::setParent, true)
      .method("child", &Transform::child)
      .method("find", &Transform::find)
      .method("siblingIndex", &Transform::siblingIndex)
      .method("setSiblingIndex", &Transform::setSiblingIndex)
      .method("setAsFirstSibling", &Transform::setAsFirstSibling)
      .method("setAsLastSibling", &Transform::setAsLastSibling)
      .method("lookAt", &Transform::lookAt, Convert<Vector3>::to(Vector3::up))
      .method("toWorldPoint", &Transform::toWorldPoint)
      .method("toLocalPoint", &Transform::toLocalPoint);
}

}  // namespace

void registerScene() {
  TypeBuilder<Scene>("Scene").property("name", &Scene::name).property("isOpen", &Scene::isOpen);
  registerSceneObject();
  // Of these four, enabled alone has a setter.
  ComponentBuilder<Component>("Component")
      .property("enabled", &Component::enabled, &Component::setEnabled)
      .property("isActive", &Component::isActive)
      .property("object", &Component::object)
      .property("transform", &Component::transform);
  registerTransform();
}

}  // namespace engine
