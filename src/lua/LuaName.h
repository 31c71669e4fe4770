#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace brelm {

/// The name of a system or function of the scripts, ready to be looked up: the compiler has done the work for names
/// that stand in the source.
struct LuaName {
  template <size_t N>
  consteval LuaName(const char (&name)[N]) : text(name, N - 1), hash(HashOf(text)) {}
  LuaName(std::string_view name) : text(name), hash(HashOf(name)) {}
  LuaName(const std::string& name) : LuaName(std::string_view(name)) {}

  std::string_view text;
  uint64_t hash;

 private:
  static constexpr uint64_t HashOf(std::string_view name) {
    uint64_t hash = 14695981039346656037u;
    for (const char letter : name) hash = (hash ^ static_cast<unsigned char>(letter)) * 1099511628211u;
    return hash;
  }
};

}  // namespace brelm
