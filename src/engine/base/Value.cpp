#include "engine/base/Value.h"

namespace engine {

const char* kindName(Value::Kind kind) {
  static constexpr const char* kNames[] = {"nothing", "bool", "integer", "number", "text", "object"};
  return kNames[static_cast<size_t>(kind)];
}

void Value::throwWrongKind(Kind wanted) const {
  throw InvalidCast(concat("wanted ", kindName(wanted), ", found ", kindName(kind_)));
}

void Value::copyWhole(const Value& other) {
  if (kind_ == Kind::Text) {
    kind_ = Kind::None;
    new (&text_) std::string(other.text_);
    kind_ = Kind::Text;
  } else {
    new (&object_) Ptr<Object>(other.object_);
  }
}

void Value::moveWhole(Value& other) noexcept {
  if (kind_ == Kind::Text) {
    new (&text_) std::string(std::move(other.text_));
  } else {
    new (&object_) Ptr<Object>(std::move(other.object_));
    other.destroyWhole();
    other.kind_ = Kind::None;
  }
}

void Value::destroyWhole() noexcept {
  if (kind_ == Kind::Text) {
    text_.~basic_string();
  } else {
    object_.~Ptr();
  }
}

bool operator==(const Value& a, const Value& b) noexcept {
  if (a.isNumber() && b.isNumber()) {
    return a.kind_ == b.kind_ && a.kind_ == Value::Kind::Integer ? a.plain_.integer == b.plain_.integer
                                                                 : a.number() == b.number();
  }
  if (a.kind_ != b.kind_) return false;
  switch (a.kind_) {
    case Value::Kind::Bool:
      return a.plain_.boolean == b.plain_.boolean;
    case Value::Kind::Text:
      return a.text_ == b.text_;
    case Value::Kind::Object:
      return a.object_.raw() == b.object_.raw();
    default:
      return true;
  }
}

void ValueList::each(const Delegate<void(const Value&, const Value&)>& visit) const {
  for (int i = 0; i < items.count(); ++i) visit(i, items[i]);
}

void ValueMap::each(const Delegate<void(const Value&, const Value&)>& visit) const {
  for (const auto& [key, value] : entries) visit(key, value);
}

Ptr<Object> boxed(const Value& value) {
  switch (value.kind()) {
    case Value::Kind::Bool:
      return box(value.boolean());
    case Value::Kind::Integer:
      return value.integer() == static_cast<int32_t>(value.integer()) ? box(static_cast<int32_t>(value.integer()))
                                                                      : box(value.integer());
    case Value::Kind::Number:
      return box(value.number());
    case Value::Kind::Text:
      return box(value.text());
    default:
      return dynamic_cast<Gone*>(value.objectOrNull()) ? nullptr : value.object();
  }
}

Value unboxed(const Value& value) {
  const auto* box = dynamic_cast<const Box*>(value.objectOrNull());
  switch (box ? box->content() : Box::Content::Struct) {
    case Box::Content::Bool:
      return box->toInt64() != 0;
    case Box::Content::Integer:
      return box->toInt64();
    case Box::Content::Number:
      return box->toDouble();
    case Box::Content::Text:
      return box->toText();
    default:
      return value;
  }
}

const std::string& Convert<std::string>::from(const Value& value) {
  static const std::string none;
  return value.isNone() ? none : value.text();
}

bool relax(Value& value, Fit (*fit)(const Value&)) {
  const auto fits = [&](Value other) {
    if (fit(other) == Fit::No) return false;
    value = std::move(other);
    return true;
  };
  if (fit(value) != Fit::No) return true;
  // To whoever wants no object, one that has gone is nothing.
  if (dynamic_cast<const Gone*>(value.objectOrNull())) return relax(value = Value(), fit);
  if (fits(value.kind() != Value::Kind::None && (value.kind() != Value::Kind::Bool || value.boolean()))) return true;
  if (value.isNone()) return fits(0);
  if (value.kind() == Value::Kind::Integer) return fits(numberText(value.integer()));
  if (value.kind() == Value::Kind::Number) return fits(numberText(value.number()));
  if (value.kind() != Value::Kind::Text) return false;
  int64_t integer;
  double number;
  return (parseNumber(value.text(), integer) && fits(integer)) || (parseNumber(value.text(), number) && fits(number));
}

void throwWrongResult(const Callable& function, const Value& result, const char* wanted) {
  throw InvalidCast(concat("the function at ", function.place(), " returned ", kindName(result.kind()), ", wanted ",
                           readableName(wanted)));
}

}  // namespace engine

size_t std::hash<engine::Value>::operator()(const engine::Value& value) const noexcept {
  using Kind = engine::Value::Kind;
  switch (value.kind()) {
    case Kind::Bool:
      return std::hash<bool>()(value.boolean());
    case Kind::Integer:
    case Kind::Number:
      return std::hash<double>()(value.number());
    case Kind::Text:
      return std::hash<std::string>()(value.text());
    case Kind::Object:
      return std::hash<const void*>()(value.objectOrNull());
    default:
      return 0;
  }
}
