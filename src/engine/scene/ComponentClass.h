#pragma once
#include <string>
#include <type_traits>
#include <vector>

#include "engine/base/ProcessState.h"
#include "engine/base/TypeRegistry.h"
#include "engine/scene/Component.h"

namespace engine {

/// What the scene knows about a class of components: the callbacks that it overrides, its place in the order of a
/// frame, and the components that it cannot be without.
///
/// It is derived from the class itself at its first use, so that a class which nobody registered works from C++ too.
class ComponentClass : public Object {
 public:
  template <class T>
  static ComponentClass& of();
  /// nullptr when the type was not registered as a component.
  static const ComponentClass* of(const TypeInfo& type) { return type.facet<ComponentClass>(); }

  const std::string& name() const noexcept { return name_; }
  bool overrides(Callback callback) const noexcept { return callbacks_ >> static_cast<int>(callback) & 1; }
  /// Frame callbacks run by ascending order number, then by creation. 0 unless registered otherwise.
  int order() const noexcept { return order_; }
  /// Added before a component of this class when the object has none of them.
  const std::vector<const ComponentClass*>& needs() const noexcept { return needs_; }
  bool isInstance(const Component& component) const { return isInstance_(component); }
  /// Throws InvalidOperation for abstract classes.
  Ptr<Component> create() const;

 private:
  template <class T>
  friend class ComponentBuilder;
  /// Throws InvalidOperation when the two would need each other.
  void addNeed(const ComponentClass& other);
  bool dependsOn(const ComponentClass& other) const;

  std::string name_;
  unsigned callbacks_ = 0;
  int order_ = 0;
  std::vector<const ComponentClass*> needs_;
  bool (*isInstance_)(const Object&) = nullptr;
  Ptr<Component> (*create_)() = nullptr;
};

/// Registers a class of components; a TypeBuilder that also knows what only components have:
///
///   registerComponent<Door>("Door").order(5).needs<Lock>().field("speed", &Door::speed);
///
/// `order` and `needs` come first. The base must be registered before and passes its needs on.
template <class T>
class ComponentBuilder : public TypeBuilder<T> {
 public:
  explicit ComponentBuilder(std::string name) : TypeBuilder<T>(std::move(name)), class_(ComponentClass::of<T>()) {
    this->facet(Ptr<ComponentClass>(&class_));
  }
  ComponentBuilder& order(int order) {
    class_.order_ = order;
    return *this;
  }
  template <class... Needed>
  ComponentBuilder& needs() {
    (class_.addNeed(ComponentClass::of<Needed>()), ...);
    return *this;
  }
  template <class Base>
  ComponentBuilder& extends() {
    this->template base<Base>();
    if constexpr (std::is_base_of_v<Component, Base>) {
      for (const ComponentClass* needed : ComponentClass::of<Base>().needs_) class_.addNeed(*needed);
    }
    return *this;
  }

 private:
  ComponentClass& class_;
};

template <class T, class Base = Component>
ComponentBuilder<T> registerComponent(std::string name) {
  ComponentBuilder<T> builder(std::move(name));
  builder.template extends<Base>();
  return builder;
}

namespace detail {

/// Naming an inherited member gives a pointer to a member of the class that wrote it. A member that cannot be named,
/// because it is private or overloaded, was certainly written anew.
#define ENGINE_IS_INHERITED(NAME) requires { requires std::is_same_v<decltype(&T::NAME), decltype(&Component::NAME)>; }

/// One bit for each Callback, in its order.
template <class T>
constexpr unsigned overriddenCallbacks() {
  const bool inherited[] = {
      ENGINE_IS_INHERITED(onFixedStep),    ENGINE_IS_INHERITED(onFrame),        ENGINE_IS_INHERITED(onLateFrame),
      ENGINE_IS_INHERITED(onDebugGui),     ENGINE_IS_INHERITED(onTriggerEnter), ENGINE_IS_INHERITED(onTriggerStay),
      ENGINE_IS_INHERITED(onTriggerExit),  ENGINE_IS_INHERITED(onAnimatorMove), ENGINE_IS_INHERITED(onBeforeCull),
      ENGINE_IS_INHERITED(onBeforeRender), ENGINE_IS_INHERITED(onAfterRender),  ENGINE_IS_INHERITED(onWillBeDrawn),
      ENGINE_IS_INHERITED(onImagePass),
  };
  unsigned bits = 0;
  for (unsigned i = 0; i < std::size(inherited); ++i) bits |= static_cast<unsigned>(!inherited[i]) << i;
  return bits;
}
#undef ENGINE_IS_INHERITED

}  // namespace detail

template <class T>
ComponentClass& ComponentClass::of() {
  struct Known {
    Ptr<ComponentClass> facts = make<ComponentClass>();
    Known() {
      facts->name_ = readableName(typeid(T).name());
      facts->callbacks_ = detail::overriddenCallbacks<T>();
      facts->isInstance_ = &detail::isInstanceOf<T>;
      if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>) {
        facts->create_ = []() -> Ptr<Component> { return make<T>(); };
      }
    }
  };
  return *processState<Known>().facts;
}

}  // namespace engine
