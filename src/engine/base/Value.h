#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <type_traits>
#include <typeindex>
#include <variant>

#include "engine/base/Box.h"
#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"
#include "engine/base/MaybeText.h"

namespace engine {

/// A value on its way between C++ and something that knows no C++ types: a script, an asset file, a call by name.
/// What is neither number, bool nor text travels as an object, plain structs in a box.
class Value {
 public:
  enum class Kind { None, Bool, Integer, Number, Text, Object };

  Value() = default;
  Value(std::nullptr_t) {}
  Value(bool value) : content_(value) {}
  template <class T, std::enable_if_t<std::is_integral_v<T> && !std::is_same_v<T, bool>, int> = 0>
  Value(T value) : content_(static_cast<int64_t>(value)) {}
  Value(double value) : content_(value) {}
  Value(std::string value) : content_(std::move(value)) {}
  Value(const char* value) : content_(std::string(value)) {}
  Value(Ptr<Object> value) {
    if (value.raw()) content_ = std::move(value);
  }
  template <class T>
  Value(const Ptr<T>& value) : Value(Ptr<Object>(value)) {}

  Kind kind() const noexcept { return static_cast<Kind>(content_.index()); }
  bool isNone() const noexcept { return kind() == Kind::None; }

  /// The content as exactly this kind; throws InvalidCast otherwise.
  bool boolean() const { return get<bool>("bool"); }
  int64_t integer() const { return get<int64_t>("integer"); }
  const std::string& text() const { return get<std::string>("text"); }
  /// None for an empty value.
  Ptr<Object> object() const { return isNone() ? Ptr<Object>() : get<Ptr<Object>>("object"); }
  /// An integer or a number.
  double number() const { return kind() == Kind::Integer ? static_cast<double>(integer()) : get<double>("number"); }

 private:
  template <class T>
  const T& get(const char* wanted) const {
    if (const T* found = std::get_if<T>(&content_)) return *found;
    throwWrongKind(wanted);
  }
  [[noreturn]] void throwWrongKind(const char* wanted) const;
  std::variant<std::monostate, bool, int64_t, double, std::string, Ptr<Object>> content_;
};

/// Something that can be called with values: a function of a script.
class Callable : public Object {
 public:
  virtual Value call(std::span<const Value> arguments) = 0;
};

/// A list of values, for instance a sequence in an asset file or a table of a script.
class ValueList : public Object {
 public:
  List<Value> items;
};

/// How well a value fits a parameter; the best sum decides between overloads.
enum class Fit { No, Converted, Exact };

/// Conversion between a C++ type and Value:
///   static Fit fit(const Value&);   static T from(const Value&);   static Value to(const T&);
/// Types without a conversion of their own travel in a box.
template <class T, class = void>
struct Convert {
  static Fit fit(const Value& value) {
    return value.kind() == Value::Kind::Object && holds<T>(value.object()) ? Fit::Exact : Fit::No;
  }
  static T from(const Value& value) { return unbox<T>(value.object()); }
  static Value to(const T& value) { return box(value); }
};

template <>
struct Convert<Value> {
  static Fit fit(const Value&) { return Fit::Converted; }
  static const Value& from(const Value& value) { return value; }
  static Value to(const Value& value) { return value; }
};

template <>
struct Convert<bool> {
  static Fit fit(const Value& value) { return value.kind() == Value::Kind::Bool ? Fit::Exact : Fit::No; }
  static bool from(const Value& value) { return value.boolean(); }
  static Value to(bool value) { return value; }
};

/// The member of that name of a registered enumeration, or nullptr.
const Value* findConstant(std::type_index type, const std::string& name);

/// An enumeration is a number that can also be given by the name of its member.
template <class T>
struct Convert<T, std::enable_if_t<(std::is_integral_v<T> && !std::is_same_v<T, bool>) || std::is_enum_v<T>>> {
  static Fit fit(const Value& value) {
    if (value.kind() == Value::Kind::Integer) return Fit::Exact;
    if (std::is_enum_v<T> && value.kind() == Value::Kind::Text)
      return findConstant(typeid(T), value.text()) ? Fit::Converted : Fit::No;
    return value.kind() == Value::Kind::Number ? Fit::Converted : Fit::No;
  }
  static T from(const Value& value) {
    if (std::is_enum_v<T> && value.kind() == Value::Kind::Text) {
      if (const Value* constant = findConstant(typeid(T), value.text())) return from(*constant);
    }
    return static_cast<T>(value.kind() == Value::Kind::Integer ? value.integer()
                                                               : static_cast<int64_t>(value.number()));
  }
  static Value to(T value) { return static_cast<int64_t>(value); }
};

template <class T>
struct Convert<T, std::enable_if_t<std::is_floating_point_v<T>>> {
  static Fit fit(const Value& value) {
    if (value.kind() == Value::Kind::Number) return Fit::Exact;
    return value.kind() == Value::Kind::Integer ? Fit::Converted : Fit::No;
  }
  static T from(const Value& value) { return static_cast<T>(value.number()); }
  static Value to(T value) { return static_cast<double>(value); }
};

template <class T>
struct ConvertText {
  static Fit fit(const Value& value) {
    if (value.kind() == Value::Kind::Text) return Fit::Exact;
    return value.isNone() ? Fit::Converted : Fit::No;
  }
  static T from(const Value& value) { return value.isNone() ? T() : T(value.text()); }
};
template <>
struct Convert<std::string> : ConvertText<std::string> {
  static Value to(const std::string& value) { return value; }
};
template <>
struct Convert<std::string_view> : ConvertText<std::string_view> {
  static Value to(std::string_view value) { return std::string(value); }
};
/// The one text that keeps "missing" apart from "empty" on its way.
template <>
struct Convert<MaybeText> : ConvertText<MaybeText> {
  static Value to(const MaybeText& value) { return value.isMissing() ? Value() : Value(value.str()); }
};

template <class T>
struct Convert<Ptr<T>> {
  static Fit fit(const Value& value) {
    if (value.isNone()) return Fit::Converted;
    return value.kind() == Value::Kind::Object && dynamic_cast<T*>(value.object().raw()) ? Fit::Exact : Fit::No;
  }
  static Ptr<T> from(const Value& value) {
    const Ptr<Object> object = value.object();
    auto* found = dynamic_cast<T*>(object.raw());
    if (object.raw() && !found) throwWrongBox(typeid(T).name(), object.raw());
    return found;
  }
  static Value to(const Ptr<T>& value) { return value; }
};
template <class T>
struct Convert<T*, std::enable_if_t<std::is_base_of_v<Object, T>>> : Convert<Ptr<std::remove_const_t<T>>> {
  static T* from(const Value& value) { return Convert<Ptr<std::remove_const_t<T>>>::from(value).raw(); }
  static Value to(T* value) { return Ptr<Object>(const_cast<std::remove_const_t<T>*>(value)); }
};

template <class T>
struct Convert<List<T>> {
  static Fit fit(const Value& value) {
    if (value.isNone()) return Fit::Converted;
    return value.kind() == Value::Kind::Object && dynamic_cast<ValueList*>(value.object().raw()) ? Fit::Exact : Fit::No;
  }
  static List<T> from(const Value& value) {
    List<T> result;
    if (value.isNone()) return result;
    for (const Value& item : Convert<Ptr<ValueList>>::from(value)->items) result.add(Convert<T>::from(item));
    return result;
  }
  static Value to(const List<T>& list) {
    const auto result = make<ValueList>();
    for (const T& item : list) result->items.add(Convert<T>::to(item));
    return result;
  }
};

/// A callable as a delegate: equal to every other delegate made from the same callable.
template <class R, class... A>
struct Convert<Delegate<R(A...)>> {
  static Fit fit(const Value& value) {
    if (value.isNone()) return Fit::Converted;
    return value.kind() == Value::Kind::Object && dynamic_cast<Callable*>(value.object().raw()) ? Fit::Exact : Fit::No;
  }
  static Delegate<R(A...)> from(const Value& value) {
    if (value.isNone()) return {};
    return Delegate<R(A...)>(Ptr<typename Delegate<R(A...)>::Entry>(new Entry(Convert<Ptr<Callable>>::from(value))));
  }
  static Value to(const Delegate<R(A...)>& value) {
    if (!value) return {};
    return Ptr<Object>(new Wrapped(value));
  }

 private:
  class Entry : public Delegate<R(A...)>::Entry {
   public:
    explicit Entry(Ptr<Callable> callable) : callable_(std::move(callable)) {}
    R call(A... args) const override {
      const Value values[sizeof...(A) + 1] = {Convert<std::decay_t<A>>::to(args)...};
      const Value result = callable_->call({values, sizeof...(A)});
      if constexpr (!std::is_void_v<R>) return Convert<std::decay_t<R>>::from(result);
    }
    bool equals(const typename Delegate<R(A...)>::Entry& other) const override {
      const auto* same = dynamic_cast<const Entry*>(&other);
      return same && same->callable_.raw() == callable_.raw();
    }
    Object* target() const override { return callable_.raw(); }

   private:
    Ptr<Callable> callable_;
  };
  class Wrapped : public Callable {
   public:
    explicit Wrapped(Delegate<R(A...)> function) : function_(std::move(function)) {}
    Value call(std::span<const Value> values) override { return apply(values, std::index_sequence_for<A...>()); }

   private:
    template <size_t... I>
    Value apply(std::span<const Value> values, std::index_sequence<I...>) {
      const auto at = [&](size_t i) { return i < values.size() ? values[i] : Value(); };
      (void)at;
      if constexpr (std::is_void_v<R>) {
        function_(Convert<std::decay_t<A>>::from(at(I))...);
        return {};
      } else {
        return Convert<std::decay_t<R>>::to(function_(Convert<std::decay_t<A>>::from(at(I))...));
      }
    }
    Delegate<R(A...)> function_;
  };
};

}  // namespace engine
