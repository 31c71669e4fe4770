/*
 * Translates between colours and the bytes of a pixel, and computes how much memory a picture
 * takes. Each uncompressed layout is a template or struct with a `read`, a `write` and a `kCodec`
 * that bundles both with the pixel's size; `pixelCodec` picks one from a table by the number of
 * the format. Compressed formats have no codec and take part in `pictureSize` alone, which counts
 * their blocks.
 */
#include "engine/render/surfaces/PixelFormat.h"

#include <bit>
#include <cstring>

#include "engine/base/Error.h"

namespace engine {
namespace {

/// Channels by their place among the bytes, -1 for one that is missing.
template <int kR, int kG, int kB, int kA, int kSize>
struct Bytes {
  static float channel(const uint8_t* pixel, int place) { return place < 0 ? 0 : pixel[place] / 255.0f; }
  static Color read(const uint8_t* pixel) {
    // Missing colour channels read as 0 but missing alpha as 1, so a picture without alpha is
    // opaque.
    return {channel(pixel, kR), channel(pixel, kG), channel(pixel, kB), kA < 0 ? 1 : channel(pixel, kA)};
  }
  static void write(uint8_t* pixel, const Color& color) {
    const auto bytes = color.bytes();
    constexpr int kPlaces[] = {kR, kG, kB, kA};
    for (int i = 0; i < 4; ++i) {
      if (kPlaces[i] >= 0) pixel[kPlaces[i]] = bytes[i];
    }
  }
  static constexpr PixelCodec kCodec{kSize, &read, &write};
};

/// Channels as bits of one number of 16 bits, the first in the highest.
template <int kR, int kG, int kB, int kA>
struct Bits {
  static Color read(const uint8_t* pixel) {
    uint16_t word;
    std::memcpy(&word, pixel, 2);
    // The lambda keeps its shift between calls, so channels must be taken in the order r, g, b, a.
    // For 5, 6, 5 bits the shifts are 11, 5 and 0.
    auto next = [&, shift = 16](int bits) mutable {
      shift -= bits;
      const int most = (1 << bits) - 1;
      // A channel of no bits reads as 1, which gives opaque alpha and avoids dividing 0 by 0.
      return bits == 0 ? 1.0f : static_cast<float>(word >> shift & most) / static_cast<float>(most);
    };
    const float r = next(kR), g = next(kG), b = next(kB);
    return {r, g, b, next(kA)};
  }
  static void write(uint8_t* pixel, const Color& color) {
    unsigned word = 0;
    const auto put = [&](float value, int bits) {
      // Each call pushes the earlier channels up, so red ends highest. With 5, 6, 5 bits and the
      // default rounding, 0.5 gives 15.5, 31.5 and 15.5, rounded to the even 16, 32 and 16: the
      // word 0x8410. A channel of no bits changes nothing.
      word = word << bits | static_cast<unsigned>(std::nearbyint(clamp01(value) * static_cast<float>((1 << bits) - 1)));
    };
    put(color.r, kR);
    put(color.g, kG);
    put(color.b, kB);
    put(color.a, kA);
    const auto low = static_cast<uint16_t>(word);
    std::memcpy(pixel, &low, 2);
  }
  static constexpr PixelCodec kCodec{2, &read, &write};
};

/// Numbers with a point, of half the length: 5 bits of exponent and 10 of fraction.
struct Half {
  uint16_t bits;
  static Half from(float value) {
    const uint32_t whole = std::bit_cast<uint32_t>(value);
    const auto sign = static_cast<uint16_t>(whole >> 16 & 0x8000);
    // NaN has to be caught first, since the comparison with the limit below is false for it.
    if (value != value) return {static_cast<uint16_t>(sign | 0x7e00)};
    const float size = std::abs(value);
    // The largest finite half is 65504; from 65520 on, halfway to the next step, rounding leads to
    // infinity.
    if (size >= 65520) return {static_cast<uint16_t>(sign | 0x7c00)};
    // Adding a number of the right size leaves the wanted bits at the end, rounded to even.
    const float base = std::ldexp(1.0f, std::max(std::ilogb(size), -14) + 13);
    const uint32_t fraction = std::bit_cast<uint32_t>(size + base) - std::bit_cast<uint32_t>(base);
    // The exponent is one short of the usual bias of 15 because `fraction` still contains the
    // leading 1, which adds the missing step. For 1.0 the base is 8192, the fraction 1024 and the
    // exponent 14: 0x3800 + 0x400 = 0x3c00. Adding also lets a fraction that rounds up to 2048
    // carry into the exponent. Below 2^-14 the exponent stays 0 and the leading 1 is absent.
    const int exponent = std::max(std::ilogb(size), -14) + 14;
    return {static_cast<uint16_t>(sign | ((static_cast<uint32_t>(exponent) << 10) + fraction))};
  }
  float number() const {
    const int exponent = bits >> 10 & 31, fraction = bits & 1023;
    // The fraction counts as a whole number, hence 25 instead of 15: 0x3c00 gives 1024 * 2^(15 -
    // 25) = 1. Exponent 0 has no leading 1 and shares the scale of exponent 1.
    float size = std::ldexp(static_cast<float>(exponent == 0 ? fraction : fraction + 1024), std::max(exponent, 1) - 25);
    if (exponent == 31) size = fraction == 0 ? INFINITY : NAN;
    return bits & 0x8000 ? -size : size;
  }
};
struct Single {
  float value;
  static Single from(float value) { return {value}; }
  float number() const { return value; }
};

template <class Number, int kChannels>
struct Numbers {
  static Color read(const uint8_t* pixel) {
    Number numbers[kChannels];
    std::memcpy(numbers, pixel, sizeof numbers);
    // Channels that the format lacks keep these values, so a format of one channel reads as red
    // with full alpha.
    float channels[4] = {0, 0, 0, 1};
    for (int i = 0; i < kChannels; ++i) channels[i] = numbers[i].number();
    return {channels[0], channels[1], channels[2], channels[3]};
  }
  static void write(uint8_t* pixel, const Color& color) {
    const float channels[] = {color.r, color.g, color.b, color.a};
    Number numbers[kChannels];
    for (int i = 0; i < kChannels; ++i) numbers[i] = Number::from(channels[i]);
    std::memcpy(pixel, numbers, sizeof numbers);
  }
  static constexpr PixelCodec kCodec{kChannels * sizeof(Number), &read, &write};
};

/// Halves that have lost their sign and the last bits of their fraction: 11 bits for red, 11 for green, 10 for blue.
struct ShortHalves {
  static Color read(const uint8_t* pixel) {
    uint32_t word;
    std::memcpy(&word, pixel, 4);
    const auto channel = [&](int shift, int lost) {
      // Shifting back up restores the layout of a half; the mask drops the bits of the next
      // channel and leaves the sign 0.
      return Half{static_cast<uint16_t>((word >> shift) << lost & 0x7fff)}.number();
    };
    return {channel(0, 4), channel(11, 4), channel(22, 5)};
  }
  static void write(uint8_t* pixel, const Color& color) {
    const auto bits = [](float value, int lost) {
      // Negative values become 0, as there is no sign bit. Half of the last kept step is added
      // before the cut, so it rounds to the nearest: 1.0 is 0x3c00 and becomes 0x3c0 for red.
      return (uint32_t{Half::from(std::max(value, 0.0f)).bits} + (1u << (lost - 1))) >> lost;
    };
    const uint32_t word = bits(color.r, 4) | bits(color.g, 4) << 11 | bits(color.b, 5) << 22;
    std::memcpy(pixel, &word, 4);
  }
  static constexpr PixelCodec kCodec{4, &read, &write};
};

/// By the number of the format.
constexpr PixelCodec kCodecs[] = {
    Bytes<-1, -1, -1, 0, 1>::kCodec, Bytes<0, -1, -1, -1, 1>::kCodec, Bytes<0, 1, 2, -1, 3>::kCodec,
    Bytes<0, 1, 2, 3, 4>::kCodec,    Bytes<1, 2, 3, 0, 4>::kCodec,    Bytes<2, 1, 0, 3, 4>::kCodec,
    Bits<5, 6, 5, 0>::kCodec,        Bits<4, 4, 4, 4>::kCodec,        Numbers<Half, 1>::kCodec,
    Numbers<Half, 2>::kCodec,        Numbers<Half, 4>::kCodec,        Numbers<Single, 1>::kCodec,
    Numbers<Single, 2>::kCodec,      Numbers<Single, 4>::kCodec,      ShortHalves::kCodec,
    Numbers<Single, 1>::kCodec,      Numbers<Single, 1>::kCodec,
};

struct Blocks {
  // Edge length in pixels and size in bytes of one block.
  int side, size;
};
Blocks blocksOf(PixelFormat format) {
  switch (format) {
    case PixelFormat::PvrtcRgb2:
    case PixelFormat::PvrtcRgba2:
      return {4, 4};
    case PixelFormat::Dxt5:
    case PixelFormat::Etc2Rgba8:
    case PixelFormat::EacRg:
    case PixelFormat::Astc4x4:
      return {4, 16};
    case PixelFormat::Astc6x6:
      return {6, 16};
    case PixelFormat::Astc8x8:
      return {8, 16};
    default:
      // Formats not listed above count as 4 by 4 pixels in 8 bytes.
      return {4, 8};
  }
}

}  // namespace

const PixelCodec& pixelCodec(PixelFormat format) {
  // The check must come before the lookup, because the table covers uncompressed formats alone and
  // must keep the order of their numbers.
  if (isCompressed(format)) throw InvalidOperation("a compressed texture has no single pixels");
  return kCodecs[static_cast<int>(format)];
}

size_t pictureSize(PixelFormat format, int width, int height) {
  // The cast comes first so that the product is computed in `size_t` and not in `int`.
  if (!isCompressed(format)) return static_cast<size_t>(pixelCodec(format).size) * width * height;
  const Blocks blocks = blocksOf(format);
  const int side = blocks.side;
  // Partly filled blocks count in full: 5 by 5 pixels with side 4 take 2 * 2 blocks, at 8 bytes
  // each 32 bytes.
  return static_cast<size_t>((width + side - 1) / side) * ((height + side - 1) / side) * blocks.size;
}

}  // namespace engine
