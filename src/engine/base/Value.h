#pragma once
#include <cstdint>
#include <new>
#include <span>
#include <string>
#include <type_traits>
#include <typeindex>

#include "engine/base/Box.h"
#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"
#include "engine/base/MaybeText.h"

namespace engine {

/// A value on its way between C++ and something that knows no C++ types: a script, an asset file, a call by name.
/// What is neither number, bool nor text travels as an object, plain structs in a box.
///
/// Every call between scripts and C++ makes a few of these, so numbers and bools are copied and dropped inline.
class Value {
  template <class T>
  static constexpr bool kIsWhole = (std::is_integral_v<T> && !std::is_same_v<T, bool>) || std::is_enum_v<T>;

 public:
  enum class Kind : uint8_t { None, Bool, Integer, Number, Text, Object };

  Value() noexcept : plain_{} {}
  Value(std::nullptr_t) noexcept : Value() {}
  /// A template, so that no pointer slips in as a bool.
  template <class T, std::enable_if_t<std::is_same_v<T, bool>, int> = 0>
  Value(T value) noexcept : kind_(Kind::Bool), plain_{.boolean = value} {}
  template <class T, std::enable_if_t<kIsWhole<T>, int> = 0>
  Value(T value) noexcept : kind_(Kind::Integer), plain_{.integer = static_cast<int64_t>(value)} {}
  Value(double value) noexcept : kind_(Kind::Number), plain_{.number = value} {}
  Value(std::string value) noexcept : kind_(Kind::Text), text_(std::move(value)) {}
  Value(std::string_view value) : Value(std::string(value)) {}
  Value(const char* value) : Value(std::string(value)) {}
  Value(Ptr<Object> value) noexcept : plain_{} {
    if (!value.raw()) return;
    new (&object_) Ptr<Object>(std::move(value));
    kind_ = Kind::Object;
  }
  template <class T>
  Value(const Ptr<T>& value) noexcept : Value(Ptr<Object>(value)) {}

  Value(const Value& other) : kind_(other.kind_), plain_(other.plain_) {
    if (kind_ >= Kind::Text) [[unlikely]]
      copyWhole(other);
  }
  Value(Value&& other) noexcept : kind_(other.kind_), plain_(other.plain_) {
    if (kind_ >= Kind::Text) [[unlikely]]
      moveWhole(other);
  }
  Value& operator=(Value other) noexcept {
    this->~Value();
    return *new (this) Value(std::move(other));
  }
  ~Value() {
    if (kind_ >= Kind::Text) [[unlikely]]
      destroyWhole();
  }

  Kind kind() const noexcept { return kind_; }
  bool isNone() const noexcept { return kind_ == Kind::None; }
  bool isNumber() const noexcept { return kind_ == Kind::Integer || kind_ == Kind::Number; }

  /// The content as exactly this kind; throws InvalidCast otherwise.
  bool boolean() const { return want(Kind::Bool), plain_.boolean; }
  int64_t integer() const { return want(Kind::Integer), plain_.integer; }
  const std::string& text() const { return want(Kind::Text), text_; }
  /// None for an empty value.
  Ptr<Object> object() const { return isNone() ? Ptr<Object>() : (want(Kind::Object), object_); }
  /// An integer or a number.
  double number() const {
    return kind_ == Kind::Integer ? static_cast<double>(plain_.integer) : (want(Kind::Number), plain_.number);
  }
  /// An integer, or a number without its fraction; one too large for an integer gives the smallest integer.
  int64_t wholeNumber() const {
    if (kind_ == Kind::Integer) return plain_.integer;
    const double value = number();
    return value >= -0x1p63 && value < 0x1p63 ? static_cast<int64_t>(value) : INT64_MIN;
  }
  /// The object, also when it is gone, or nullptr for anything else.
  Object* objectOrNull() const noexcept { return kind_ == Kind::Object ? object_.raw() : nullptr; }

  /// Numbers and texts are equal by what they say, objects by identity.
  friend bool operator==(const Value& a, const Value& b) noexcept;

 private:
  union Plain {
    int64_t integer;
    double number;
    bool boolean;
  };
  void want(Kind kind) const {
    if (kind_ != kind) [[unlikely]]
      throwWrongKind(kind);
  }
  [[noreturn]] void throwWrongKind(Kind wanted) const;
  void copyWhole(const Value& other);
  void moveWhole(Value& other) noexcept;
  void destroyWhole() noexcept;

  Kind kind_ = Kind::None;
  union {
    Plain plain_;
    std::string text_;
    Ptr<Object> object_;
  };
};

/// "integer", "text" and so on, for messages.
const char* kindName(Value::Kind kind);

/// Something that can be called with values: a function of a script.
class Callable : public Object {
 public:
  virtual Value call(std::span<const Value> arguments) = 0;
  /// Where it was written, for messages: "CardSys.lua:12".
  virtual std::string place() const { return readableName(typeid(*this).name()); }

  /// Calls it with C++ values: `function->invoke<int>(card, 3)`. No result reads as the neutral value of R, and so does
  /// one of another kind where R is a text, an object or something else that may be none. Any result is true or false
  /// where a bool is wanted. Otherwise a result that is no R throws InvalidCast.
  template <class R = void, class... A>
  R invoke(const A&... arguments);
};

/// Values under keys: a list, whose keys count from 0, a map, or a table of a script.
class ValueCollection : public Object {
 public:
  virtual int count() const = 0;
  /// Throws IndexOutOfRange or KeyMissing.
  virtual Value at(const Value& key) const = 0;
  virtual void each(const Delegate<void(const Value& key, const Value& value)>& visit) const = 0;
};

/// A list of values, for instance a sequence in an asset file.
class ValueList : public ValueCollection {
 public:
  List<Value> items;

  int count() const override { return items.count(); }
  Value at(const Value& key) const override { return items[key.wholeNumber()]; }
  void each(const Delegate<void(const Value&, const Value&)>& visit) const override;
};

}  // namespace engine

template <>
struct std::hash<engine::Value> {
  size_t operator()(const engine::Value& value) const noexcept;
};

namespace engine {

class ValueMap : public ValueCollection {
 public:
  OrderedMap<Value, Value> entries;

  int count() const override { return entries.count(); }
  Value at(const Value& key) const override { return entries.at(key); }
  void each(const Delegate<void(const Value&, const Value&)>& visit) const override;
};

/// How well a value fits a parameter. `Converted` fits only where no other overload does better.
enum class Fit { No, Converted, Exact };

/// Conversion between a C++ type and Value:
///   static Fit fit(const Value&);   static T from(const Value&);   static Value to(const T&);
/// Types without a conversion of their own travel in a box.
template <class T, class = void>
struct Convert {
  static Fit fit(const Value& value) {
    return dynamic_cast<const Boxed<T>*>(value.objectOrNull()) ? Fit::Exact : Fit::No;
  }
  static T from(const Value& value) { return unbox<T>(value.object()); }
  static Value to(const T& value) { return box(value); }
};

template <>
struct Convert<Value> {
  static Fit fit(const Value&) { return Fit::Exact; }
  static const Value& from(const Value& value) { return value; }
  static Value to(const Value& value) { return value; }
};

template <>
struct Convert<bool> {
  static Fit fit(const Value& value) { return value.kind() == Value::Kind::Bool ? Fit::Exact : Fit::No; }
  static bool from(const Value& value) { return value.boolean(); }
  static Value to(bool value) { return value; }
};

template <class T>
struct Convert<T, std::enable_if_t<std::is_integral_v<T> && !std::is_same_v<T, bool>>> {
  static Fit fit(const Value& value) { return value.isNumber() ? Fit::Exact : Fit::No; }
  static T from(const Value& value) { return static_cast<T>(value.wholeNumber()); }
  static Value to(T value) { return value; }
};

/// The member of that name of a registered enumeration, or nullptr.
const Value* findConstant(std::type_index type, const std::string& name);

/// An enumeration is a number that can also be given by the name of its member. Numbers and texts mean other things as
/// well, so an overload that wants just those goes first.
template <class T>
struct Convert<T, std::enable_if_t<std::is_enum_v<T>>> {
  static Fit fit(const Value& value) { return value.isNumber() || constantOf(value) ? Fit::Converted : Fit::No; }
  static T from(const Value& value) {
    const Value* constant = constantOf(value);
    return static_cast<T>((constant ? *constant : value).wholeNumber());
  }
  static Value to(T value) { return value; }

 private:
  static const Value* constantOf(const Value& value) {
    return value.kind() == Value::Kind::Text ? findConstant(typeid(T), value.text()) : nullptr;
  }
};

template <class T>
struct Convert<T, std::enable_if_t<std::is_floating_point_v<T>>> {
  static Fit fit(const Value& value) { return value.isNumber() ? Fit::Exact : Fit::No; }
  static T from(const Value& value) { return static_cast<T>(value.number()); }
  static Value to(T value) { return static_cast<double>(value); }
};

template <class T>
struct ConvertText {
  static Fit fit(const Value& value) {
    return value.kind() == Value::Kind::Text || value.isNone() ? Fit::Exact : Fit::No;
  }
  static T from(const Value& value) { return value.isNone() ? T() : T(value.text()); }
  static Value to(const T& value) { return value; }
};
template <>
struct Convert<std::string> : ConvertText<std::string> {
  /// The text in the value itself, or an empty one.
  static const std::string& from(const Value& value);
};
template <>
struct Convert<std::string_view> : ConvertText<std::string_view> {};
/// The one text that keeps "missing" apart from "empty" on its way.
template <>
struct Convert<MaybeText> : ConvertText<MaybeText> {
  static Value to(const MaybeText& value) { return value.isMissing() ? Value() : Value(value.str()); }
};
template <>
struct Convert<const char*> : ConvertText<const char*> {
  static const char* from(const Value& value) { return value.isNone() ? nullptr : value.text().c_str(); }
  static Value to(const char* value) { return value ? Value(value) : Value(); }
};
template <>
struct Convert<std::nullptr_t> {
  static Value to(std::nullptr_t) { return {}; }
};

/// What a script still holds of an object whose life has ended. It fits wherever an object does and counts as none, but
/// who takes a `Value` can tell it from nothing.
class Gone final : public Object {};

/// A plain pointer to an object, or to an interface that objects implement.
template <class T>
struct Convert<T*, std::enable_if_t<std::is_polymorphic_v<T>>> {
  static Fit fit(const Value& value) { return isNobody(value) || find(value.objectOrNull()) ? Fit::Exact : Fit::No; }
  static T* from(const Value& value) {
    if (isNobody(value)) return nullptr;
    T* found = find(value.objectOrNull());
    if (!found) throwWrongBox(typeid(T).name(), value.object().raw());
    return found;
  }
  static Value to(T* value) { return Ptr<Object>(dynamic_cast<Object*>(const_cast<std::remove_const_t<T>*>(value))); }

 private:
  static bool isNobody(const Value& value) { return value.isNone() || dynamic_cast<Gone*>(value.objectOrNull()); }
  static T* find(Object* object) {
    if constexpr (std::is_same_v<std::remove_const_t<T>, Object>) {
      return object;
    } else {
      return dynamic_cast<T*>(object);
    }
  }
};
template <class T>
struct Convert<Ptr<T>> {
  static Fit fit(const Value& value) { return Convert<T*>::fit(value); }
  static Ptr<T> from(const Value& value) { return Convert<T*>::from(value); }
  static Value to(const Ptr<T>& value) { return value; }
};

template <class T>
struct Convert<LifePtr<T>> {
  static Fit fit(const Value& value) { return Convert<T*>::fit(value); }
  static LifePtr<T> from(const Value& value) { return Convert<T*>::from(value); }
  static Value to(const LifePtr<T>& value) { return Ptr<Object>(value ? value.identity() : nullptr); }
};

/// Where any object will do, a bool, number or text goes into a box: an integer into that of an int if it fits there.
Ptr<Object> boxed(const Value& value);
/// A value in a box as itself if it is a bool, number or text; anything else as it is.
Value unboxed(const Value& value);

template <>
struct Convert<Ptr<Object>> {
  static Fit fit(const Value&) { return Fit::Exact; }
  static Ptr<Object> from(const Value& value) { return boxed(value); }
  static Value to(const Ptr<Object>& value) { return value; }
};

/// Any collection gives a list of its values.
template <class T>
struct Convert<List<T>> {
  static Fit fit(const Value& value) { return Convert<ValueCollection*>::fit(value); }
  static List<T> from(const Value& value) {
    List<T> result;
    if (const auto* values = Convert<ValueCollection*>::from(value)) {
      values->each([&](const Value&, const Value& item) { result.add(Convert<T>::from(item)); });
    }
    return result;
  }
  static Value to(const List<T>& list) {
    const auto result = make<ValueList>();
    for (const T& item : list) result->items.add(Convert<T>::to(item));
    return result;
  }
};
/// A list that is a member of an object, as it is at the moment of asking: who holds this sees it change.
template <class T>
class SharedList : public ValueCollection {
 public:
  SharedList(const Object* owner, const List<T>& list) : owner_(owner), list_(list) {}
  int count() const override { return list_.count(); }
  Value at(const Value& key) const override { return Convert<T>::to(list_[key.wholeNumber()]); }
  void each(const Delegate<void(const Value&, const Value&)>& visit) const override {
    for (int i = 0; i < list_.count(); ++i) visit(i, Convert<T>::to(list_[i]));
  }

 private:
  Ptr<const Object> owner_;
  const List<T>& list_;
};

template <class K, class V>
struct Convert<OrderedMap<K, V>> {
  static Fit fit(const Value& value) { return Convert<ValueCollection*>::fit(value); }
  static OrderedMap<K, V> from(const Value& value) {
    OrderedMap<K, V> result;
    if (const auto* values = Convert<ValueCollection*>::from(value)) {
      values->each(
          [&](const Value& key, const Value& item) { result[Convert<K>::from(key)] = Convert<V>::from(item); });
    }
    return result;
  }
  static Value to(const OrderedMap<K, V>& map) {
    const auto result = make<ValueMap>();
    for (const auto& [key, value] : map) result->entries[Convert<K>::to(key)] = Convert<V>::to(value);
    return result;
  }
};

template <class T>
Value toValue(const T& value) {
  return Convert<std::decay_t<const T&>>::to(value);
}

/// What a caller without types may have meant: none is 0 or false, anything is true or false, and a number and the
/// text that names it stand for each other. Leaves a value that fits already; tells whether it fits in the end.
bool relax(Value& value, Fit (*fit)(const Value&));

[[noreturn]] void throwWrongResult(const Callable& function, const Value& result, const char* wanted);

template <class R, class... A>
R Callable::invoke(const A&... arguments) {
  const Value values[sizeof...(A) + 1] = {toValue(arguments)...};
  Value result = call({values, sizeof...(A)});
  if constexpr (!std::is_void_v<R>) {
    using Result = std::decay_t<R>;
    if (Convert<Result>::fit(result) == Fit::No) [[unlikely]] {
      if (result.isNone()) return R();
      if (!relax(result, &Convert<Result>::fit)) {
        if (Convert<Result>::fit(Value()) != Fit::No) return R();
        throwWrongResult(*this, result, typeid(R).name());
      }
    }
    return Convert<Result>::from(result);
  }
}

/// A callable as a delegate: equal to every other delegate made from the same callable.
template <class R, class... A>
struct Convert<Delegate<R(A...)>> {
  static Fit fit(const Value& value) { return Convert<Callable*>::fit(value); }
  static Delegate<R(A...)> from(const Value& value) {
    Callable* callable = Convert<Callable*>::from(value);
    if (!callable) return {};
    return Delegate<R(A...)>(Ptr<typename Delegate<R(A...)>::Entry>(new Entry(callable)));
  }
  /// A delegate that was made from a callable gives that same callable back.
  static Value to(const Delegate<R(A...)>& value) {
    if (!value) return {};
    if (auto* callable = dynamic_cast<Callable*>(value.target()); callable && value.count() == 1) {
      if (from(Ptr<Object>(callable)) == value) return Ptr<Object>(callable);
    }
    return Ptr<Object>(new Wrapped(value));
  }

 private:
  class Entry : public Delegate<R(A...)>::Entry {
   public:
    explicit Entry(Callable* callable) : callable_(callable) {}
    R call(A... args) const override { return callable_.raw()->template invoke<R>(args...); }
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
        function_(argument<A>(at(I))...);
        return {};
      } else {
        return Convert<std::decay_t<R>>::to(function_(argument<A>(at(I))...));
      }
    }
    template <class T>
    static std::decay_t<T> argument(Value value) {
      relax(value, &Convert<std::decay_t<T>>::fit);
      return Convert<std::decay_t<T>>::from(value);
    }
    Delegate<R(A...)> function_;
  };
};

}  // namespace engine
