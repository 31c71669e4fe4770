#pragma once
#include <cstdint>
#include <span>
#include <vector>

namespace brelm {

/// Encodes pictures in the block formats of the ETC family. It uses the two modes that ETC1 and ETC2 have in common,
/// with the mean colour of each half of a block: quick, and good enough for the skins of a crowd. From any thread.
class EtcPack {
 public:
  /// What a block of 4 by 4 pixels holds, in 8 bytes each.
  enum class Plane { Color, ColorWithHoles, Red, Green, Alpha };

  /// Appends the blocks, row by row, each with those planes in that order. `rgba` has four bytes a pixel; a block that
  /// reaches beyond the picture repeats its edge.
  static void compressImageData(std::span<const uint8_t> rgba, int width, int height, std::span<const Plane> planes,
                                std::vector<uint8_t>& output);
};

}  // namespace brelm
