#pragma once
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/base/Value.h"

namespace engine {

class TypeInfo;

/// Tells how well a value fits one parameter or field.
using FitTest = Fit (*)(const Value&);

/// The type of a field, taken apart for who brings files into objects.
struct FieldType {
  FitTest fit;
  /// The class behind a reference, for everything else the type itself.
  const std::type_info* type;
  /// The types of what a list or map holds and of a map's keys, otherwise nullptr.
  const FieldType* item = nullptr;
  const FieldType* key = nullptr;
};

/// One field or property of a registered class.
struct FieldInfo {
  std::string name;
  Delegate<Value(Object&)> get;
  /// Empty when the field cannot be written.
  Delegate<void(Object&, const Value&)> set;
  FitTest fit;
  const FieldType* type;
};

/// A property of the class itself.
struct StaticFieldInfo {
  Delegate<Value()> get;
  /// Empty when the property cannot be written.
  Delegate<void(const Value&)> set;
  FitTest fit;
};

/// One form of a method. Static ones take no object.
class MethodInfo : public Object {
 public:
  /// Values of the last parameters when a call leaves them out.
  std::vector<Value> defaults;

  virtual std::span<const FitTest> parameters() const = 0;
  virtual bool hasResult() const = 0;
  /// Takes exactly as many arguments as there are parameters.
  virtual Value invoke(Object* self, std::span<const Value> arguments) const = 0;
};

/// All forms of a method that share one name.
class MethodGroup : public Object {
 public:
  MethodGroup(std::string className, std::string name, bool isStatic);

  const std::string& name() const { return name_; }
  /// "Class.method"
  std::string fullName() const { return className_ + "." + name_; }
  bool isStatic() const { return isStatic_; }
  bool hasResult() const { return hasResult_; }
  const std::vector<Ptr<MethodInfo>>& forms() const { return forms_; }

  /// A method of one form without defaults takes what `relax` makes of the arguments; missing ones are none, those
  /// too many are dropped. Otherwise the first form counts that fits by the number and kinds of the arguments, and
  /// forms that would take a plain number for a member of an enumeration come last.
  /// Throws InvalidArgument "invalid arguments to Class.method!".
  Value call(Object* self, std::span<const Value> arguments) const {
    if (const MethodInfo* only = only_; only && arguments.size() == onlyParameters_.size()) [[likely]] {
      size_t i = 0;
      while (i < arguments.size() && onlyParameters_[i](arguments[i]) != Fit::No) ++i;
      if (i == arguments.size()) [[likely]]
        return only->invoke(self, arguments);
    }
    return only_ ? callLoosely(self, arguments) : callBest(self, arguments);
  }

 private:
  template <class T>
  friend class TypeBuilder;
  void add(Ptr<MethodInfo> form);
  Value callLoosely(Object* self, std::span<const Value> arguments) const;
  Value callBest(Object* self, std::span<const Value> arguments) const;
  [[noreturn]] void refuse(const std::string& reason = "") const;

  std::string className_, name_;
  bool isStatic_, hasResult_ = false;
  std::vector<Ptr<MethodInfo>> forms_;
  const MethodInfo* only_ = nullptr;
  std::span<const FitTest> onlyParameters_;
};

/// A registered class: how it is called, made, copied and reached by name. Scripts can hold it like any object.
class TypeInfo : public Object {
 public:
  const std::string& name() const { return name_; }
  /// The name behind the last dot.
  const std::string& shortName() const { return shortName_; }
  const TypeInfo* base() const { return base_; }

  /// This class itself, one derived from the other, or one that implements it.
  bool isA(const TypeInfo& other) const;
  /// Whether the object is of this class, a derived one or an implementer.
  bool isInstance(const Object* object) const { return object && isInstance_(*object); }

  bool isEnumeration() const { return isEnumeration_; }
  bool canCreate() const { return create_; }
  /// Throws InvalidOperation for abstract classes.
  Ptr<Object> create() const;

  /// Own fields and those of the bases, bases first.
  std::vector<const FieldInfo*> fields() const;
  /// The nearest field of that name, or nullptr.
  const FieldInfo* field(std::string_view name) const;
  /// Own methods, static ones included, without those of the bases.
  const OrderedMap<std::string, Ptr<MethodGroup>>& methods() const { return methods_; }
  /// That of the nearest class that has the name, or nullptr.
  const MethodGroup* method(const std::string& name) const;
  const OrderedMap<std::string, StaticFieldInfo>& staticFields() const { return staticFields_; }
  /// Names of an enumeration, or constants of a class.
  const OrderedMap<std::string, Value>& constants() const { return constants_; }

  /// What a module of the layer adds to a class, for instance its frame callbacks.
  template <class T>
  T* facet() const {
    const auto* found = facets_.get(std::type_index(typeid(T)));
    return found ? static_cast<T*>(found->raw()) : nullptr;
  }

  /// Calls the method as MethodGroup::call says. Throws KeyMissing when there is none of that name.
  Value call(Object* self, const std::string& method, std::span<const Value> arguments) const;

 private:
  friend class TypeRegistry;
  template <class T>
  friend class TypeBuilder;

  std::string name_, shortName_;
  bool isEnumeration_ = false;
  const TypeInfo* base_ = nullptr;
  std::vector<const TypeInfo*> interfaces_;
  bool (*isInstance_)(const Object&) = nullptr;
  Ptr<Object> (*create_)() = nullptr;
  std::vector<FieldInfo> fields_;
  OrderedMap<std::string, Ptr<MethodGroup>> methods_;
  OrderedMap<std::string, StaticFieldInfo> staticFields_;
  OrderedMap<std::string, Value> constants_;
  OrderedMap<std::type_index, Ptr<Object>> facets_;
};

/// A facet for a family of classes that knows its members by name itself, where registering thousands would not pay.
class NamedMembers : public Object {
 public:
  /// None when there is no such member.
  virtual Value read(Object& owner, const std::string& name) const = 0;
  /// Throws KeyMissing, and InvalidCast for a value that does not fit.
  virtual void write(Object& owner, const std::string& name, const Value& value) const = 0;
};

/// All classes that can be reached by name.
class TypeRegistry {
 public:
  /// By full or short name; of equal short names the class registered first. nullptr when unknown.
  static const TypeInfo* find(std::string_view name);
  /// nullptr when the class is not registered.
  static const TypeInfo* find(std::type_index type);
  template <class T>
  static const TypeInfo* find() {
    return find(std::type_index(typeid(T)));
  }
  /// The exact class of the object, or the one of the value in a box.
  static const TypeInfo* of(const Object& object);
  /// The same for an object whose own class is not registered: the nearest class that is, or nullptr.
  static const TypeInfo* nearest(const Object& object);
  static std::vector<const TypeInfo*> all();

 private:
  template <class T>
  friend class TypeBuilder;
  /// Throws InvalidOperation when the name is taken by another class.
  static TypeInfo& add(std::type_index type, std::string name);
};

namespace detail {

template <class F>
struct FieldTypeOf {
  static constexpr FieldType value{&Convert<F>::fit, &typeid(F)};
};
template <class T>
struct FieldTypeOf<Ptr<T>> {
  static constexpr FieldType value{&Convert<Ptr<T>>::fit, &typeid(T)};
};
template <class T>
struct FieldTypeOf<List<T>> {
  static constexpr FieldType value{&Convert<List<T>>::fit, &typeid(List<T>), &FieldTypeOf<T>::value};
};
template <class K, class V>
struct FieldTypeOf<OrderedMap<K, V>> {
  static constexpr FieldType value{&Convert<OrderedMap<K, V>>::fit, &typeid(OrderedMap<K, V>), &FieldTypeOf<V>::value,
                                   &FieldTypeOf<K>::value};
};

/// The object as its own class, the interface that it implements, or what lies in the box.
template <class C>
C& contentOf(Object& object) {
  if constexpr (std::is_base_of_v<Object, C>) {
    return static_cast<C&>(object);
  } else if constexpr (std::is_polymorphic_v<C>) {
    return dynamic_cast<C&>(object);
  } else {
    return static_cast<Boxed<C>&>(object).value;
  }
}

template <class C, class Function, class R, class... A>
class Method : public MethodInfo {
 public:
  explicit Method(Function function) : function_(function) {}
  std::span<const FitTest> parameters() const override {
    static constexpr FitTest kFits[] = {&Convert<std::decay_t<A>>::fit..., nullptr};
    return {kFits, sizeof...(A)};
  }
  bool hasResult() const override { return !std::is_void_v<R>; }
  Value invoke(Object* self, std::span<const Value> arguments) const override {
    return apply(self, arguments, std::index_sequence_for<A...>());
  }

 private:
  template <size_t... I>
  Value apply(Object* self, std::span<const Value> arguments, std::index_sequence<I...>) const {
    (void)arguments;
    if constexpr (std::is_void_v<R>) {
      call(self, Convert<std::decay_t<A>>::from(arguments[I])...);
      return {};
    } else {
      return Convert<std::decay_t<R>>::to(call(self, Convert<std::decay_t<A>>::from(arguments[I])...));
    }
  }
  template <class... V>
  R call(Object* self, V&&... values) const {
    if constexpr (std::is_void_v<C>) {
      (void)self;
      return function_(std::forward<V>(values)...);
    } else {
      return (target(self)->*function_)(std::forward<V>(values)...);
    }
  }
  static auto target(Object* self) {
    if constexpr (!std::is_void_v<C>) {
      if (!self || self->isDead()) throwNullReference(typeid(C).name());
      return &contentOf<C>(*self);
    }
  }
  Function function_;
};

template <class T>
bool isInstanceOf(const Object& object) {
  if constexpr (std::is_polymorphic_v<T>) {
    return dynamic_cast<const T*>(&object);
  } else {
    return dynamic_cast<const Boxed<T>*>(&object);
  }
}

}  // namespace detail

/// Registers one class. Written once, together with the class, in its module's `registerAll`:
///
///   TypeBuilder<Door>("Door").base<Component>().field("speed", &Door::speed).method("open", &Door::open, true);
///
/// The last arguments of `method` and `function` are the defaults of the last parameters.
template <class T>
class TypeBuilder {
 public:
  explicit TypeBuilder(std::string name) : info_(TypeRegistry::add(typeid(T), std::move(name))) {
    info_.isEnumeration_ = std::is_enum_v<T>;
    info_.isInstance_ = &detail::isInstanceOf<T>;
    if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>) {
      info_.create_ = []() -> Ptr<Object> {
        if constexpr (std::is_base_of_v<Object, T>) {
          return make<T>();
        } else {
          return box(T());
        }
      };
    }
  }

  /// The base must be registered before.
  template <class B>
  TypeBuilder& base() {
    static_assert(std::is_base_of_v<B, T>);
    info_.base_ = required<B>();
    return *this;
  }
  template <class I>
  TypeBuilder& implements() {
    static_assert(std::is_base_of_v<I, T>);
    info_.interfaces_.push_back(required<I>());
    return *this;
  }

  template <class F, class C>
  TypeBuilder& field(std::string name, F C::* member) {
    info_.fields_.push_back(
        {std::move(name), [member](Object& self) { return Convert<F>::to(self_(self).*member); },
         [member](Object& self, const Value& value) { self_(self).*member = Convert<F>::from(value); },
         &Convert<F>::fit, &detail::FieldTypeOf<F>::value});
    return *this;
  }
  template <class F, class C>
  TypeBuilder& readOnly(std::string name, F C::* member) {
    info_.fields_.push_back({std::move(name),
                             [member](Object& self) { return Convert<F>::to(self_(self).*member); },
                             {},
                             &Convert<F>::fit,
                             &detail::FieldTypeOf<F>::value});
    return *this;
  }
  /// A list that is read in place instead of being copied at every access.
  template <class F, class C>
  TypeBuilder& sharedList(std::string name, List<F> C::* member) {
    info_.fields_.push_back({std::move(name),
                             [member](Object& self) { return Value(make<SharedList<F>>(&self, self_(self).*member)); },
                             {},
                             &Convert<List<F>>::fit,
                             &detail::FieldTypeOf<List<F>>::value});
    return *this;
  }
  /// Setter nullptr: read only.
  template <class G, class C, class S = std::nullptr_t>
  TypeBuilder& property(std::string name, G (C::*getter)() const, S setter = nullptr) {
    FieldInfo field{std::move(name),
                    [getter](Object& self) { return Convert<std::decay_t<G>>::to((self_(self).*getter)()); },
                    {},
                    &Convert<std::decay_t<G>>::fit,
                    &detail::FieldTypeOf<std::decay_t<G>>::value};
    if constexpr (!std::is_same_v<S, std::nullptr_t>) {
      field.set = [setter](Object& self, const Value& value) {
        (self_(self).*setter)(Convert<std::decay_t<G>>::from(value));
      };
    }
    info_.fields_.push_back(std::move(field));
    return *this;
  }

  /// A property of the class itself. Setter nullptr: read only.
  template <class G, class S = std::nullptr_t>
  TypeBuilder& staticProperty(const std::string& name, G (*getter)(), S setter = nullptr) {
    StaticFieldInfo& field = info_.staticFields_[name];
    field.get = [getter] { return Convert<std::decay_t<G>>::to(getter()); };
    field.fit = &Convert<std::decay_t<G>>::fit;
    if constexpr (!std::is_same_v<S, std::nullptr_t>) {
      field.set = [setter](const Value& value) { setter(Convert<std::decay_t<G>>::from(value)); };
    }
    return *this;
  }

  template <class R, class C, class... A, class... Defaults>
  TypeBuilder& method(std::string name, R (C::*function)(A...), Defaults... defaults) {
    return add(new detail::Method<T, R (C::*)(A...), R, A...>(function), std::move(name), false,
               {toValue(defaults)...});
  }
  template <class R, class C, class... A, class... Defaults>
  TypeBuilder& method(std::string name, R (C::*function)(A...) const, Defaults... defaults) {
    return add(new detail::Method<T, R (C::*)(A...) const, R, A...>(function), std::move(name), false,
               {toValue(defaults)...});
  }
  template <class R, class... A, class... Defaults>
  TypeBuilder& function(std::string name, R (*function)(A...), Defaults... defaults) {
    return add(new detail::Method<void, R (*)(A...), R, A...>(function), std::move(name), true, {toValue(defaults)...});
  }
  /// A member of an enumeration or a constant of the class.
  template <class V>
  TypeBuilder& constant(std::string name, V value) {
    info_.constants_[name] = Convert<V>::to(value);
    return *this;
  }
  template <class F>
  TypeBuilder& facet(Ptr<F> facet) {
    info_.facets_[std::type_index(typeid(F))] = facet;
    return *this;
  }

 private:
  static T& self_(Object& self) { return detail::contentOf<T>(self); }
  template <class B>
  static const TypeInfo* required() {
    const TypeInfo* info = TypeRegistry::find<B>();
    if (!info)
      throw InvalidOperation(readableName(typeid(B).name()) + " must be registered before " +
                             readableName(typeid(T).name()));
    return info;
  }
  TypeBuilder& add(MethodInfo* form, const std::string& name, bool isStatic, std::vector<Value> defaults) {
    form->defaults = std::move(defaults);
    Ptr<MethodGroup>& group = info_.methods_[name];
    if (!group) group = make<MethodGroup>(info_.shortName(), name, isStatic);
    group->add(form);
    return *this;
  }
  TypeInfo& info_;
};

/// Registers an enumeration whose members count up from the first.
template <class E>
void registerEnum(std::string name, std::initializer_list<const char*> members, int first = 0) {
  TypeBuilder<E> builder(std::move(name));
  for (const char* member : members) builder.constant(member, static_cast<E>(first++));
}

}  // namespace engine
