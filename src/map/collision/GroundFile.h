#pragma once
#include "map/collision/Grid.h"
#include "math/VInt2.h"

namespace brelm {

/// The ground of a map as its two files hold it. All numbers are 32 bits, lengths raw fixed-point values.
///
/// "<name>.mhd": from and to along x, the same along z, then the height of every vertex, for each x all z; a hole is
/// followed by the number of further holes. Then the same four limits of the blocked cells, and up to the end of the
/// file pairs of first and past-the-last number of each run of them, counted with x fastest.
///
/// "<name>_Area.mhd": the area type of every cell of the height grid; one of 0 or less is followed by the number of
/// further cells without a type.
struct GroundFile {
  static constexpr VInt kHeightCell = VInt::PointFive, kColliderCell = VInt::One;
  /// The raw height of a vertex without ground.
  static constexpr int32_t kHole = -5'000'000;

  /// Both throw FormatError.
  static GroundFile Decode(std::string_view heightFile);
  Grid<int32_t> DecodeAreas(std::string_view areaFile) const;

  std::string Encode() const;
  static std::string EncodeAreas(const Grid<int32_t>& areas);

  VInt2 heightStart, colliderStart;
  Grid<int32_t> heights;
  Grid<uint8_t> blocked;
};

}  // namespace brelm
