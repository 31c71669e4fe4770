#pragma once
#include <optional>

#include "Ground.h"
#include "engine/base/Value.h"

namespace brelm {

/// One of the two parameters of an event. Scripts post events too, so a handler asks what it has got. What each event
/// carries stands in schema/enums/EEventType.tsv.
using EventArg = const Ptr<Object>&;

/// Null for anything else.
template <class T>
T* argAs(EventArg arg) {
  return dynamic_cast<T*>(arg.get());
}

/// A whole number of any width.
inline std::optional<int64_t> argNumber(EventArg arg) {
  const Box* box = argAs<Box>(arg);
  if (!box || box->content() != Box::Content::Integer) return std::nullopt;
  return box->toInt64();
}

/// Any kind of number; 0 for anything else.
inline float argFloat(EventArg arg) {
  const Box* box = argAs<Box>(arg);
  return box && box->isNumber() ? static_cast<float>(box->toDouble()) : 0;
}

inline const std::string* argText(EventArg arg) {
  const auto* box = argAs<Boxed<std::string>>(arg);
  return box ? &box->value : nullptr;
}

/// Scripts send truth values as such or as text.
inline std::optional<bool> argFlag(EventArg arg) {
  if (holds<bool>(arg)) return unbox<bool>(arg);
  const std::string text = argText(arg) ? lowerText(trimText(*argText(arg))) : "";
  return text == "true" || text == "false" ? std::optional(text == "true") : std::nullopt;
}
inline bool isTrue(EventArg arg) { return argFlag(arg).value_or(false); }

/// The elements of a list or of a table of the scripts; none for anything else.
template <class T>
std::optional<List<T>> argList(EventArg arg) {
  if (!argAs<ValueCollection>(arg)) return std::nullopt;
  return Convert<List<T>>::from(arg);
}

}  // namespace brelm
