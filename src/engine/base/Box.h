#pragma once
#include <cstdint>
#include <string>
#include <type_traits>
#include <typeinfo>

#include "engine/base/Error.h"
#include "engine/base/Ptr.h"
#include "engine/base/Text.h"

namespace engine {

/// How a type is read as a number or text when it travels as an untyped object. Numbers, bools and texts are known
/// here; the game adds its own number type by specialising this.
template <class T, class = void>
struct ValueTraits {
  static constexpr bool isNumber = false;
};
template <class T>
struct ValueTraits<T, std::enable_if_t<std::is_arithmetic_v<T> || std::is_enum_v<T>>> {
  static constexpr bool isNumber = true;
  static int64_t toInt64(T value) { return static_cast<int64_t>(value); }
  static double toDouble(T value) {
    if constexpr (std::is_enum_v<T>) {
      return static_cast<double>(static_cast<int64_t>(value));
    } else {
      return static_cast<double>(value);
    }
  }
  static std::string toText(T value) { return concat(value); }
};

/// A value that travels as an object. Every box has an identity of its own: equality of references never looks at
/// the value inside.
class Box : public Object {
 public:
  /// What the value is to those who know no C++ types.
  enum class Content : uint8_t { Struct, Bool, Integer, Number, Text };

  virtual const std::type_info& type() const noexcept = 0;
  virtual Content content() const noexcept = 0;
  virtual bool isNumber() const noexcept = 0;
  virtual int64_t toInt64() const = 0;
  virtual double toDouble() const = 0;
  virtual std::string toText() const = 0;
  /// Another box with the same value; none when the value cannot be copied.
  virtual Ptr<Object> copy() const = 0;
};

[[noreturn]] void throwWrongBox(const char* wanted, const Object* found);

template <class T>
class Boxed final : public Box {
 public:
  explicit Boxed(T content) : value(std::move(content)) {}
  const std::type_info& type() const noexcept override { return typeid(T); }
  Content content() const noexcept override {
    if constexpr (std::is_same_v<T, bool>) return Content::Bool;
    if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) return Content::Integer;
    if constexpr (std::is_floating_point_v<T>) return Content::Number;
    if constexpr (std::is_same_v<T, std::string>) return Content::Text;
    return Content::Struct;
  }
  bool isNumber() const noexcept override { return ValueTraits<T>::isNumber; }
  int64_t toInt64() const override {
    if constexpr (ValueTraits<T>::isNumber) return ValueTraits<T>::toInt64(value);
    throwWrongBox("number", this);
  }
  double toDouble() const override {
    if constexpr (ValueTraits<T>::isNumber) return ValueTraits<T>::toDouble(value);
    throwWrongBox("number", this);
  }
  std::string toText() const override {
    if constexpr (std::is_same_v<T, std::string>) {
      return value;
    } else {
      if constexpr (ValueTraits<T>::isNumber) return ValueTraits<T>::toText(value);
      if constexpr (requires { value.ToString(); }) return value.ToString();
      throwWrongBox("text", this);
    }
  }
  Ptr<Object> copy() const override {
    if constexpr (std::is_copy_constructible_v<T>) return new Boxed(value);
    return nullptr;
  }

  T value;
};

template <class T>
Ptr<Object> box(T value) {
  return Ptr<Object>(new Boxed<T>(std::move(value)));
}
inline Ptr<Object> box(const char* text) { return box(std::string(text)); }

/// The value in the box. Anything but a box of exactly this type throws InvalidCast, none throws NullReference.
template <class T>
T unbox(const Ptr<Object>& object) {
  if (!object.raw()) throwNullReference(typeid(T).name());
  const auto* boxed = dynamic_cast<const Boxed<T>*>(object.raw());
  if (!boxed) throwWrongBox(typeid(T).name(), object.raw());
  return boxed->value;
}
/// Tells whether the object is a box of exactly this type.
template <class T>
bool holds(const Ptr<Object>& object) {
  return dynamic_cast<const Boxed<T>*>(object.raw());
}

/// The number in a box, whatever its width. Throws NullReference and InvalidCast as `unbox` does.
int64_t toInt64(const Ptr<Object>& object);
double toDouble(const Ptr<Object>& object);
/// The text or number in a box as text; none is the empty text.
std::string toText(const Ptr<Object>& object);

}  // namespace engine
