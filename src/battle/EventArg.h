#pragma once
#include <optional>

#include "Ground.h"
#include "engine/base/Value.h"

namespace brelm {

/// One of the two parameters of an event. Scripts post events too, so a handler asks what it has got.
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

inline std::optional<bool> argFlag(EventArg arg) {
  return holds<bool>(arg) ? std::optional(unbox<bool>(arg)) : std::nullopt;
}

inline const std::string* argText(EventArg arg) {
  const auto* box = argAs<Boxed<std::string>>(arg);
  return box ? &box->value : nullptr;
}

/// The elements of a list or of a table of the scripts; none for anything else.
template <class T>
std::optional<List<T>> argList(EventArg arg) {
  if (!argAs<ValueCollection>(arg)) return std::nullopt;
  return Convert<List<T>>::from(arg);
}

}  // namespace brelm
