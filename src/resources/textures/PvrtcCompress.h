#pragma once
#include <span>
#include <vector>

#include "Ground.h"
#include "engine/math/Color.h"

namespace brelm {

/// Encodes a square picture, whose side is a power of two, as PVRTC of 4 bits a pixel. From any thread.
///
/// Each block of 4 by 4 pixels gets the lowest and the highest of its colours. A decoder blends those of the four
/// nearest blocks; the second pass does the same, and chooses for each pixel where between the two it lies.
class PvrtcCompress {
 public:
  /// Row by row; pixels that are missing count as zero. The result has half as many bytes as the square has pixels.
  static std::vector<uint8_t> EncodeRgba4Bpp(std::span<const Color> colors, int size);
  /// Another shape is logged, and taken for a square of that width.
  static std::vector<uint8_t> EncodeRgb4Bpp(std::span<const Color> colors, int width, int height);

  /// The place of a block: the bits of y and x in turn.
  static uint32_t GetMortonNumber(int x, int y);
};

}  // namespace brelm
