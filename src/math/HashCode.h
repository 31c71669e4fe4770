#pragma once
#include <cstdint>

/// The hashes of battle values. The logs of a lockstep battle hold them, to be compared between players' machines.
namespace brelm {

constexpr int32_t HashOf(int64_t raw) { return static_cast<int32_t>(raw) ^ static_cast<int32_t>(raw >> 32); }

/// Of the low 32 bits of three raw values.
constexpr int32_t HashOf(int64_t x, int64_t y, int64_t z) {
  return static_cast<int32_t>(x) * 73856093 ^ static_cast<int32_t>(y) * 19349663 ^ static_cast<int32_t>(z) * 83492791;
}

}  // namespace brelm
