#pragma once
#include <array>
#include <cstdint>

/// The tables behind the trigonometry of battle logic. Their values are part of the game's rules: every player's
/// machine must have exactly these.
namespace brelm {

/// Sines and cosines x 10000.
class SinCosLookupTable {
 public:
  static constexpr int32_t BITS = 12, MASK = 4095, COUNT = 4096, FACTOR = 10000, NOM_MUL = COUNT * FACTOR;
  /// One entry for each 4096th of a turn.
  static const std::array<int32_t, COUNT> sin_table, cos_table;
  /// The same tables read at whole degrees; coarser than the true sines.
  static const std::array<int32_t, 360> degree_sin_table, degree_cos_table;

  /// The entry for an angle of nom / den in radians.
  static int32_t getIndex(int64_t nom, int64_t den);
  /// The degrees brought into 0 to 359.
  static constexpr int32_t GetDegreeIndex(int32_t degrees) {
    const int32_t rest = degrees % 360;
    return rest < 0 ? rest + 360 : rest;
  }
};

/// The angles of all points from (0, 0) to (127, 127) in radians x 10000.
class Atan2LookupTable {
 public:
  static constexpr int32_t BITS = 7, BITS2 = BITS * 2, MASK = 16383, COUNT = MASK + 1, DIM = 128;
  /// Entry y * 128 + x.
  static const std::array<int32_t, COUNT> table;
};

/// Angles in radians x 10000 for 1025 values from -1 to 1. The arc cosines are rounded, the arc sines cut towards zero.
class AcosLookupTable {
 public:
  static constexpr int32_t COUNT = 1024, HALF_COUNT = 512;
  static const std::array<int32_t, COUNT + 1> table;
};
class AsinLookupTable {
 public:
  static constexpr int32_t COUNT = 1024, HALF_COUNT = 512;
  static const std::array<int32_t, COUNT + 1> table;
};

}  // namespace brelm
