#pragma once
#include <array>
#include <cstddef>
#include <cstdint>

namespace brelm {

/// Tables that bring colour channels from one width to another: the entry for each value of the old width. Used where
/// textures are compressed while the game runs.
class BitScale {
  template <size_t kFrom, size_t kTo, size_t kRoundUp = 0>
  static constexpr std::array<uint8_t, kFrom + 1> Table() {
    std::array<uint8_t, kFrom + 1> table{};
    for (size_t i = 0; i <= kFrom; ++i) table[i] = static_cast<uint8_t>((i * kTo + kRoundUp * (kFrom - 1)) / kFrom);
    return table;
  }

 public:
  static const std::array<uint8_t, 32> BITSCALE_5_TO_8;
  static const std::array<uint8_t, 16> BITSCALE_4_TO_8;
  static const std::array<uint8_t, 8> BITSCALE_3_TO_8;
  static const std::array<uint8_t, 256> BITSCALE_8_TO_5_FLOOR, BITSCALE_8_TO_4_FLOOR, BITSCALE_8_TO_3_FLOOR;
  static const std::array<uint8_t, 256> BITSCALE_8_TO_5_CEIL, BITSCALE_8_TO_4_CEIL, BITSCALE_8_TO_3_CEIL;
};
inline constexpr std::array<uint8_t, 32> BitScale::BITSCALE_5_TO_8 = Table<31, 255>();
inline constexpr std::array<uint8_t, 16> BitScale::BITSCALE_4_TO_8 = Table<15, 255>();
inline constexpr std::array<uint8_t, 8> BitScale::BITSCALE_3_TO_8 = Table<7, 255>();
inline constexpr std::array<uint8_t, 256> BitScale::BITSCALE_8_TO_5_FLOOR = Table<255, 31>();
inline constexpr std::array<uint8_t, 256> BitScale::BITSCALE_8_TO_4_FLOOR = Table<255, 15>();
inline constexpr std::array<uint8_t, 256> BitScale::BITSCALE_8_TO_3_FLOOR = Table<255, 7>();
inline constexpr std::array<uint8_t, 256> BitScale::BITSCALE_8_TO_5_CEIL = Table<255, 31, 1>();
inline constexpr std::array<uint8_t, 256> BitScale::BITSCALE_8_TO_4_CEIL = Table<255, 15, 1>();
inline constexpr std::array<uint8_t, 256> BitScale::BITSCALE_8_TO_3_CEIL = Table<255, 7, 1>();

}  // namespace brelm
