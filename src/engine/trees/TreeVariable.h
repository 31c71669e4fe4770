#pragma once
#include <cmath>
#include <string>
#include <type_traits>

#include "engine/base/TypeRegistry.h"

namespace engine {

/// A value that tasks read and write: a named one of a tree, which all its tasks share, a global one, or the nameless
/// one of a single field.
class TreeVariable : public Object {
 public:
  std::string name;

  virtual Ptr<TreeVariable> copy() const = 0;
  /// Takes over the value of a variable of the same type; throws InvalidCast for another.
  virtual void assign(const TreeVariable& other) = 0;
};

template <class T>
class TreeVariableOf final : public TreeVariable {
 public:
  TreeVariableOf() = default;
  explicit TreeVariableOf(T content) : value(std::move(content)) {}

  Ptr<TreeVariable> copy() const override { return Ptr<TreeVariable>(new TreeVariableOf(*this)); }
  void assign(const TreeVariable& other) override {
    const auto* same = dynamic_cast<const TreeVariableOf*>(&other);
    if (!same) throwWrongBox(typeid(TreeVariableOf).name(), &other);
    value = same->value;
  }

  T value{};
};

/// A parameter of a task that a tree file sets to a value or to one of its variables ("$name"). So it does
/// each item of a list of them.
///
/// A copy shares the variable; setting it from a plain value begins a new one. `*shared` reads and writes.
template <class T>
class Shared {
 public:
  Shared() : Shared(T()) {}
  Shared(T value) : variable_(make<TreeVariableOf<T>>(std::move(value))) {}
  explicit Shared(Ptr<TreeVariableOf<T>> variable) : variable_(std::move(variable)) {}

  T& operator*() const { return variable_->value; }
  T* operator->() const { return &variable_->value; }
  const Ptr<TreeVariableOf<T>>& variable() const { return variable_; }

 private:
  Ptr<TreeVariableOf<T>> variable_;
};

template <class T>
struct Convert<Shared<T>> {
  static Fit fit(const Value& value) { return variable(value) ? Fit::Exact : Convert<T>::fit(value); }
  static Shared<T> from(const Value& value) {
    if (auto* found = variable(value)) return Shared<T>(Ptr<TreeVariableOf<T>>(found));
    if constexpr (std::is_integral_v<T>) {
      if (value.kind() == Value::Kind::Number && value.number() != std::trunc(value.number()))
        throw InvalidCast("a whole number is wanted");
    }
    return Shared<T>(T(Convert<T>::from(value)));
  }
  static Value to(const Shared<T>& shared) { return Ptr<Object>(shared.variable()); }

 private:
  static TreeVariableOf<T>* variable(const Value& value) {
    return value.kind() == Value::Kind::Object ? dynamic_cast<TreeVariableOf<T>*>(value.object().raw()) : nullptr;
  }
};

/// Makes variables of this type known to tree files under the name, for instance "SharedInt".
template <class T>
void registerTreeVariable(const std::string& name) {
  TypeBuilder<TreeVariableOf<T>>(name).template base<TreeVariable>().field("value", &TreeVariableOf<T>::value);
}

}  // namespace engine
