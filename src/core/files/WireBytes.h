#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

namespace brelm {

/// Integers as the game server's protocols write them: lowest byte first, whatever the host does.
template <class T>
void appendLittleEndian(std::string& bytes, T value) {
  for (size_t i = 0; i < sizeof(T); ++i) {
    bytes += static_cast<char>(static_cast<std::make_unsigned_t<T>>(value) >> (8 * i));
  }
}

/// The caller must know that there are enough bytes from `offset` on.
template <class T>
T readLittleEndian(std::string_view bytes, size_t offset = 0) {
  std::make_unsigned_t<T> value = 0;
  for (size_t i = 0; i < sizeof(T); ++i) {
    value |= static_cast<std::make_unsigned_t<T>>(static_cast<uint8_t>(bytes[offset + i])) << (8 * i);
  }
  return static_cast<T>(value);
}

}  // namespace brelm
