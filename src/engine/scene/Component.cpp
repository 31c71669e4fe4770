/*
 * Joins a component to what manages it: switching goes on to ObjectLife, routines to
 * RoutineRunner, and calls by name to the type registry. The part of ComponentClass below keeps
 * the graph of needed classes free of cycles and makes instances.
 */
#include "engine/scene/Component.h"

#include <algorithm>

#include "engine/scene/ComponentClass.h"
#include "engine/scene/ObjectLife.h"
#include "engine/scene/RoutineRunner.h"

namespace engine {

Component::Component() = default;
Component::~Component() = default;

void Component::setEnabled(bool enabled) {
  if (enabled_ == enabled) return;
  // Set before the call, because ObjectLife is handed only the component and no new value.
  enabled_ = enabled;
  ObjectLife::updateEnabled(*this);
}

bool Component::isActive() const noexcept {
  // May be null for a component without an object, which then simply counts as inactive.
  const SceneObject* object = object_.raw();
  return enabled_ && object && object->isActive() && !isGone();
}

const ComponentClass& Component::componentClass() const { return *class_; }

bool Component::overrides(Callback callback) const noexcept {
  return class_.raw() && class_.raw()->overrides(callback);
}

Routine Component::startRoutine(Routine routine) {
  RoutineRunner::start(*this, routine, "");
  return routine;
}
Routine Component::startRoutine(const std::string& method, std::span<const Value> arguments) {
  // The method is called first and yields the routine; an unknown name throws here, before
  // anything is started. The name goes along so that `stopRoutine` can find the routine again.
  auto routine = unbox<Routine>(callMethod(method, arguments).object());
  RoutineRunner::start(*this, routine, method);
  return routine;
}
Routine Component::startRoutine(const std::string& method, const Value& argument) {
  return startRoutine(method, {&argument, 1});
}
Routine Component::startRoutine(const std::string& method) { return startRoutine(method, std::span<const Value>()); }
void Component::stopRoutine(const std::string& method) { RoutineRunner::stopAll(*this, &method); }
void Component::stopAllRoutines() { RoutineRunner::stopAll(*this); }

bool Component::hasMethod(const std::string& name) const {
  const TypeInfo* type = TypeRegistry::nearest(*this);
  return type && type->method(name);
}

Value Component::callMethod(const std::string& name, std::span<const Value> arguments) {
  const TypeInfo* type = TypeRegistry::nearest(*this);
  if (!type) throw KeyMissing(concat(readableName(typeid(*this).name()), " has no method ", name));
  return type->call(this, name, arguments);
}

// Out of line because their parameters are only declared in the header.
void Component::onTriggerEnter(const Ptr<Collider>&) {}
void Component::onTriggerStay(const Ptr<Collider>&) {}
void Component::onTriggerExit(const Ptr<Collider>&) {}
void Component::onImagePass(const Ptr<RenderTexture>&, const Ptr<RenderTexture>&) {}
void Component::onWillBeDrawn(const Ptr<Camera>&) {}
void Component::onApplicationPause(bool) {}
void Component::onApplicationFocus(bool) {}

// A class depends on itself, so `addNeed` also refuses a class that needs itself. The recursion
// ends because no cycle ever gets into `needs_`.
bool ComponentClass::dependsOn(const ComponentClass& other) const {
  return this == &other || std::any_of(needs_.begin(), needs_.end(),
                                       [&](const ComponentClass* needed) { return needed->dependsOn(other); });
}

void ComponentClass::addNeed(const ComponentClass& other) {
  // Asks the opposite direction before adding: if Door already needs Lock, even through other
  // classes, Lock cannot need Door.
  if (other.dependsOn(*this)) throw InvalidOperation(concat(name_, " and ", other.name_, " need each other"));
  needs_.push_back(&other);
}

Ptr<Component> ComponentClass::create() const {
  // `create_` is also null for a class without a default constructor.
  if (!create_) throw InvalidOperation(name_ + " is abstract and cannot be added");
  return create_();
}

}  // namespace engine
