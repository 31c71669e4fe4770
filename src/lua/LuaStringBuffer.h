#pragma once
#include "Ground.h"
#include "engine/base/Value.h"

namespace brelm {

/// Bytes that a script hands to the system; for the script they are a string.
struct LuaStringBuffer {
  LuaStringBuffer() = default;
  LuaStringBuffer(const char* source, int length) : buffer(std::string(source, static_cast<size_t>(length))) {}
  explicit LuaStringBuffer(std::string bytes) : buffer(std::move(bytes)) {}

  int Length() const { return static_cast<int>(buffer.size()); }

  MaybeText buffer;
};

}  // namespace brelm

template <>
struct engine::Convert<brelm::LuaStringBuffer> {
  static Fit fit(const Value& value) { return Convert<MaybeText>::fit(value); }
  static brelm::LuaStringBuffer from(const Value& value) {
    brelm::LuaStringBuffer result;
    result.buffer = Convert<MaybeText>::from(value);
    return result;
  }
  static Value to(const brelm::LuaStringBuffer& value) { return Convert<MaybeText>::to(value.buffer); }
};
