#include "resources/textures/EtcPack.h"

#include <algorithm>
#include <array>
#include <limits>

namespace brelm {
namespace {

using EtcPixel = std::array<int, 4>;
/// Column by column, as the formats count them.
using EtcBlock = std::array<EtcPixel, 16>;

/// One way to write a block, or a part of it.
struct EtcChoice {
  uint64_t bits = 0;
  int error = std::numeric_limits<int>::max();

  void consider(const EtcChoice& other) {
    if (other.error < error) *this = other;
  }
};

int clampedByte(int value) { return std::clamp(value, 0, 255); }
int squared(int value) { return value * value; }
uint64_t atBit(int value, int bit) { return static_cast<uint64_t>(value) << bit; }

// ---- Colours: two halves, each a base colour that every pixel makes lighter or darker by one of four steps

constexpr int kEtcSteps[8][2] = {{2, 8}, {5, 17}, {9, 29}, {13, 42}, {18, 60}, {24, 80}, {33, 106}, {47, 183}};

bool isHole(const EtcPixel& pixel) { return pixel[3] < 128; }
int halfOf(int pixel, bool flip) { return (flip ? pixel % 4 : pixel / 4) / 2; }

/// The table of steps for one half, and the step of each of its pixels.
EtcChoice encodeHalf(const EtcBlock& block, bool flip, int half, const EtcPixel& base, bool hasHoles) {
  constexpr int kHoleIndex = 2;
  EtcChoice best;
  for (int table = 0; table < 8; ++table) {
    // A block with holes gives up the small steps: one index means none, the other the hole.
    const int small = hasHoles ? 0 : kEtcSteps[table][0], large = kEtcSteps[table][1];
    const int steps[] = {small, large, -small, -large};
    EtcChoice whole{atBit(table, half == 0 ? 37 : 34), 0};
    for (int i = 0; i < 16; ++i) {
      if (halfOf(i, flip) != half) continue;
      EtcChoice pixel;
      for (int index = 0; index < 4; ++index) {
        if (hasHoles && isHole(block[i]) != (index == kHoleIndex)) continue;
        int error = 0;
        for (int c = 0; c < 3; ++c) error += squared(clampedByte(base[c] + steps[index]) - block[i][c]);
        pixel.consider({atBit(index >> 1, 16 + i) | atBit(index & 1, i), hasHoles && index == kHoleIndex ? 0 : error});
      }
      whole = {whole.bits | pixel.bits, whole.error + pixel.error};
    }
    best.consider(whole);
  }
  return best;
}

/// The mean colour of a half, in channels from 0 to `top`.
EtcPixel meanOf(const EtcBlock& block, bool flip, int half, bool hasHoles, int top) {
  EtcPixel sum{};
  int count = 0;
  for (int i = 0; i < 16; ++i) {
    if (halfOf(i, flip) != half || (hasHoles && isHole(block[i]))) continue;
    for (int c = 0; c < 3; ++c) sum[c] += block[i][c];
    ++count;
  }
  const int full = std::max(count, 1) * 255;
  for (int& channel : sum) channel = (channel * top + full / 2) / full;
  return sum;
}

/// The base colours have four bits a channel each, or five for the first and three for the way to the second.
EtcChoice encodeColors(const EtcBlock& block, bool flip, bool isDifferential, bool hasHoles) {
  const int top = isDifferential ? 31 : 15;
  EtcPixel first = meanOf(block, flip, 0, hasHoles, top), second = meanOf(block, flip, 1, hasHoles, top);
  uint64_t bits = atBit(isDifferential && !hasHoles, 33) | atBit(flip, 32);
  for (int c = 0; c < 3; ++c) {
    const int way = std::clamp(second[c] - first[c], -4, 3);
    if (isDifferential) second[c] = first[c] + way;
    bits |= atBit(isDifferential ? first[c] << 3 | (way & 7) : first[c] << 4 | second[c], 56 - 8 * c);
    for (int* value : {&first[c], &second[c]}) *value = isDifferential ? *value << 3 | *value >> 2 : *value * 17;
  }
  const EtcChoice one = encodeHalf(block, flip, 0, first, hasHoles),
                  other = encodeHalf(block, flip, 1, second, hasHoles);
  return {bits | one.bits | other.bits, one.error + other.error};
}

uint64_t encodeColors(const EtcBlock& block, bool mayHaveHoles) {
  const bool hasHoles = mayHaveHoles && std::ranges::any_of(block, isHole);
  EtcChoice best;
  for (const bool flip : {false, true}) {
    best.consider(encodeColors(block, flip, true, hasHoles));
    // Where there may be holes, the bit that would choose this mode tells whether there are.
    if (!mayHaveHoles) best.consider(encodeColors(block, flip, false, false));
  }
  return best.bits;
}

// ---- One channel: a base value, and eight steps from it, stretched by a factor

/// The steps downwards; those upwards are each one shorter.
constexpr int kEacSteps[16][4] = {{3, 6, 9, 15}, {3, 7, 10, 13}, {2, 5, 8, 13}, {2, 4, 6, 13},
                                  {3, 6, 8, 12}, {3, 7, 9, 11},  {4, 7, 8, 11}, {3, 5, 8, 11},
                                  {2, 6, 8, 10}, {2, 5, 8, 10},  {2, 4, 8, 10}, {2, 5, 7, 10},
                                  {3, 4, 7, 10}, {1, 2, 3, 10},  {4, 6, 8, 9},  {3, 5, 7, 9}};

uint64_t encodeChannel(const EtcBlock& block, int channel) {
  const auto [lowest, highest] = std::ranges::minmax(block, {}, [&](const EtcPixel& pixel) { return pixel[channel]; });
  const int low = lowest[channel], high = highest[channel];
  EtcChoice best;
  for (int table = 0; table < 16 && best.error > 0; ++table) {
    const int span = 2 * kEacSteps[table][3] - 1;
    const int factor = std::clamp((high - low + span - 1) / span, 1, 15), base = clampedByte((low + high + factor) / 2);
    EtcChoice whole{atBit(base, 56) | atBit(factor, 52) | atBit(table, 48), 0};
    for (int i = 0; i < 16; ++i) {
      EtcChoice pixel;
      for (int index = 0; index < 8; ++index) {
        const int step = index < 4 ? -kEacSteps[table][index] : kEacSteps[table][index - 4] - 1;
        pixel.consider({atBit(index, 45 - 3 * i), squared(clampedByte(base + step * factor) - block[i][channel])});
      }
      whole = {whole.bits | pixel.bits, whole.error + pixel.error};
    }
    best.consider(whole);
  }
  return best.bits;
}

uint64_t encodePlane(const EtcBlock& block, EtcPack::Plane plane) {
  switch (plane) {
    case EtcPack::Plane::Color:
      return encodeColors(block, false);
    case EtcPack::Plane::ColorWithHoles:
      return encodeColors(block, true);
    case EtcPack::Plane::Red:
      return encodeChannel(block, 0);
    case EtcPack::Plane::Green:
      return encodeChannel(block, 1);
    case EtcPack::Plane::Alpha:
      return encodeChannel(block, 3);
  }
  return 0;
}

}  // namespace

void EtcPack::compressImageData(std::span<const uint8_t> rgba, int width, int height, std::span<const Plane> planes,
                                std::vector<uint8_t>& output) {
  for (int top = 0; top < height; top += 4) {
    for (int left = 0; left < width; left += 4) {
      EtcBlock block;
      for (int i = 0; i < 16; ++i) {
        const int x = std::min(left + i / 4, width - 1), y = std::min(top + i % 4, height - 1);
        std::ranges::copy(rgba.subspan(static_cast<size_t>(4 * (y * width + x)), 4), block[i].begin());
      }
      for (const Plane plane : planes) {
        const uint64_t bits = encodePlane(block, plane);
        for (int shift = 56; shift >= 0; shift -= 8) output.push_back(static_cast<uint8_t>(bits >> shift));
      }
    }
  }
}

}  // namespace brelm
