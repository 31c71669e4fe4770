#include "resources/textures/PvrtcCompress.h"

#include <bit>

#include "math/BitScale.h"

namespace brelm {
namespace {

/// Red, green, blue, alpha.
using PvrtcColor = std::array<int, 4>;

/// One of the two colours of a block: its bits, the flag for opaque on top, and what a decoder makes of them.
struct PvrtcEnd {
  uint32_t bits = 0;
  PvrtcColor expanded{};
};

struct PvrtcPacket {
  uint32_t modulationData = 0;
  PvrtcEnd colorA, colorB;
};

int narrowed(int value, int bits, bool roundsUp) {
  static constexpr const std::array<uint8_t, 256>* kTables[2][3] = {
      {&BitScale::BITSCALE_8_TO_3_FLOOR, &BitScale::BITSCALE_8_TO_4_FLOOR, &BitScale::BITSCALE_8_TO_5_FLOOR},
      {&BitScale::BITSCALE_8_TO_3_CEIL, &BitScale::BITSCALE_8_TO_4_CEIL, &BitScale::BITSCALE_8_TO_5_CEIL}};
  return (*kTables[roundsUp][bits - 3])[value];
}

int widened(int value, int bits) {
  if (bits == 5) return BitScale::BITSCALE_5_TO_8[value];
  return bits == 4 ? BitScale::BITSCALE_4_TO_8[value] : BitScale::BITSCALE_3_TO_8[value];
}

/// Colour A is rounded down and has a bit less of blue; colour B is rounded up.
PvrtcEnd endOf(const PvrtcColor& color, bool isB) {
  const int alpha = narrowed(color[3], 3, isB);
  const bool isOpaque = alpha == 7;
  PvrtcEnd end{isOpaque ? 1u : static_cast<uint32_t>(alpha), {0, 0, 0, widened(alpha, 3)}};
  for (int c = 0; c < 3; ++c) {
    const int bits = (isOpaque ? 5 : 4) - (c == 2 && !isB);
    const int value = narrowed(color[c], bits, isB);
    end.bits = end.bits << bits | static_cast<uint32_t>(value);
    end.expanded[c] = widened(value, bits);
  }
  return end;
}

class PvrtcEncoder {
 public:
  PvrtcEncoder(std::span<const Color> colors, int size, bool hasAlpha)
      : m_colors(colors),
        m_size(size),
        m_blocks(size / 4),
        m_hasAlpha(hasAlpha),
        m_packets(m_blocks > 0 ? PvrtcCompress::GetMortonNumber(m_blocks - 1, m_blocks - 1) + 1 : 0) {}

  std::vector<uint8_t> Encode() {
    EachBlock(&PvrtcEncoder::FindEnds);
    EachBlock(&PvrtcEncoder::Modulate);
    std::vector<uint8_t> bytes;
    for (const PvrtcPacket& packet : m_packets) {
      for (const uint32_t word : {packet.modulationData, packet.colorA.bits << 1 | packet.colorB.bits << 16}) {
        for (int shift = 0; shift < 32; shift += 8) bytes.push_back(static_cast<uint8_t>(word >> shift));
      }
    }
    bytes.resize(static_cast<size_t>(m_size) * static_cast<size_t>(m_size) / 2);
    return bytes;
  }

 private:
  void EachBlock(void (PvrtcEncoder::*pass)(int x, int y)) {
    for (int y = 0; y < m_blocks; ++y) {
      for (int x = 0; x < m_blocks; ++x) (this->*pass)(x, y);
    }
  }

  PvrtcPacket& Packet(int x, int y) { return m_packets[PvrtcCompress::GetMortonNumber(x, y)]; }

  /// Pixel i of a block, counted row by row.
  PvrtcColor Pixel(int x, int y, int i) const {
    const auto index = static_cast<size_t>((4 * y + i / 4) * m_size + 4 * x + i % 4);
    const auto bytes = index < m_colors.size() ? m_colors[index].bytes() : std::array<uint8_t, 4>{};
    return {bytes[0], bytes[1], bytes[2], m_hasAlpha ? bytes[3] : 255};
  }

  void FindEnds(int x, int y) {
    PvrtcColor low{255, 255, 255, 255}, high{};
    for (int i = 0; i < 16; ++i) {
      const PvrtcColor pixel = Pixel(x, y, i);
      for (int c = 0; c < 4; ++c) {
        low[c] = std::min(low[c], pixel[c]);
        high[c] = std::max(high[c], pixel[c]);
      }
    }
    Packet(x, y) = {0, endOf(low, false), endOf(high, true)};
  }

  void Modulate(int x, int y) {
    // How much the left, or lower, of the two nearest blocks counts at each place of a block, in quarters.
    constexpr int kWeights[] = {2, 1, 4, 3};
    const int mask = m_blocks - 1;
    for (int i = 0; i < 16; ++i) {
      const int px = i % 4, py = i / 4;
      const int x0 = (x - (px < 2)) & mask, y0 = (y - (py < 2)) & mask;
      PvrtcColor a{}, b{};
      for (int corner = 0; corner < 4; ++corner) {
        const int right = corner % 2, up = corner / 2;
        const int factor = (right ? 4 - kWeights[px] : kWeights[px]) * (up ? 4 - kWeights[py] : kWeights[py]);
        const PvrtcPacket& near = Packet((x0 + right) & mask, (y0 + up) & mask);
        for (int c = 0; c < 4; ++c) {
          a[c] += factor * near.colorA.expanded[c];
          b[c] += factor * near.colorB.expanded[c];
        }
      }

      const PvrtcColor pixel = Pixel(x, y, i);
      int projection = 0, lengthSquared = 0;
      for (int c = 0; c < (m_hasAlpha ? 4 : 3); ++c) {
        projection += 16 * (16 * pixel[c] - a[c]) * (b[c] - a[c]);
        lengthSquared += (b[c] - a[c]) * (b[c] - a[c]);
      }
      // The decoder blends by 0, 3/8, 5/8 or 1; the borders lie half way between.
      const int modulation =
          (projection > 3 * lengthSquared) + (projection > 8 * lengthSquared) + (projection > 13 * lengthSquared);
      Packet(x, y).modulationData |= static_cast<uint32_t>(modulation) << 2 * i;
    }
  }

  std::span<const Color> m_colors;
  int m_size, m_blocks;
  bool m_hasAlpha;
  std::vector<PvrtcPacket> m_packets;
};

}  // namespace

uint32_t PvrtcCompress::GetMortonNumber(int x, int y) {
  uint32_t number = 0;
  for (int bit = 0; (x | y) >> bit != 0 && bit < 16; ++bit)
    number |= static_cast<uint32_t>((x >> bit & 1) << 1 | (y >> bit & 1)) << 2 * bit;
  return number;
}

std::vector<uint8_t> PvrtcCompress::EncodeRgba4Bpp(std::span<const Color> colors, int size) {
  return PvrtcEncoder(colors, std::max(size, 0), true).Encode();
}

std::vector<uint8_t> PvrtcCompress::EncodeRgb4Bpp(std::span<const Color> colors, int width, int height) {
  if (height != width) Log::error("Texture isn't square!");
  if (!std::has_single_bit(static_cast<unsigned>(height))) Log::error("Texture resolution must be 2^N!");
  return PvrtcEncoder(colors, std::max(width, 0), false).Encode();
}

}  // namespace brelm
