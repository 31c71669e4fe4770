#pragma once
#include <optional>

#include "Ground.h"
#include "engine/base/Text.h"

namespace brelm {

/// Scripts send truth values as such or as text. None for anything else.
inline std::optional<bool> TruthOf(const Ptr<Object>& parameter) {
  if (holds<bool>(parameter)) return unbox<bool>(parameter);
  const std::string text = holds<std::string>(parameter) ? lowerText(trimText(toText(parameter))) : "";
  return text == "true" || text == "false" ? std::optional(text == "true") : std::nullopt;
}

inline bool IsTrue(const Ptr<Object>& parameter) { return TruthOf(parameter).value_or(false); }
/// Of any kind of number; 0 for none.
inline float FloatOf(const Ptr<Object>& parameter) { return parameter ? static_cast<float>(toDouble(parameter)) : 0; }
inline std::string TextOf(const Ptr<Object>& parameter) { return parameter ? toText(parameter) : ""; }

}  // namespace brelm
