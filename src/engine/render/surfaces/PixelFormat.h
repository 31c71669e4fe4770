#pragma once
#include <cstddef>
#include <cstdint>

#include "engine/math/Color.h"

namespace engine {

/// How the pixels of a texture are stored.
enum class PixelFormat : uint8_t {
  Alpha8,
  R8,
  Rgb24,
  Rgba32,
  Argb32,
  Bgra32,
  Rgb565,
  Rgba4444,
  RHalf,
  RgHalf,
  RgbaHalf,
  RFloat,
  RgFloat,
  RgbaFloat,
  /// Short numbers with a point but no sign, in 32 bits together.
  R11G11B10Float,
  Depth,
  ShadowMap,
  // ---- From here on in blocks, which are kept as they come
  Dxt1,
  Dxt5,
  PvrtcRgb2,
  PvrtcRgba2,
  PvrtcRgb4,
  PvrtcRgba4,
  Etc1Rgb,
  Etc2Rgb,
  Etc2Rgba1,
  Etc2Rgba8,
  EacR,
  EacRg,
  Astc4x4,
  Astc6x6,
  Astc8x8,
};

constexpr bool isCompressed(PixelFormat format) { return format >= PixelFormat::Dxt1; }
/// Bytes of a picture of that size. Compressed ones are made of whole blocks.
size_t pictureSize(PixelFormat format, int width, int height);

/// How single pixels are read and written; only formats without blocks have it.
struct PixelCodec {
  int size;
  Color (*read)(const uint8_t* pixel);
  void (*write)(uint8_t* pixel, const Color& color);
};
const PixelCodec& pixelCodec(PixelFormat format);

}  // namespace engine
