#pragma once
#include <span>
#include <vector>

#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/math/Vector4.h"
#include "engine/scene/Component.h"

namespace engine {
class Texture;
}  // namespace engine

namespace brelm {

/// Saves the terrain's shader samplers: each group of four splat textures, and of their normal maps, becomes one
/// texture of twice the size. Compressed blocks are copied as they are, level by level.
///
/// The textures of a group are square, of one size and format, and have all their levels.
class BrelmTerrainAutoCombine : public Component {
 public:
  using Source = std::span<const uint8_t>;
  using Target = std::span<uint8_t>;

  /// Combines both groups and hands them to the renderer's shared material.
  void RefreshCombine();
  /// None without the first; the quadrant of another missing one stays empty.
  static Ptr<Texture> Combine1(const Ptr<Texture>& tex1, const Ptr<Texture>& tex2, const Ptr<Texture>& tex3,
                               const Ptr<Texture>& tex4);

  // Both copies end, with two lines in the log, where they would leave either buffer.

  /// Blocks stored row by row. Places and widths are in texels; `length` is the width of the target.
  static void CombineBlocks(Source src, Target dst, int dstx, int dsty, int width, int block, int bytes, int length);
  /// Blocks stored interleaved, so that a quadrant of a level is one run of bytes.
  static void iOSCombineBlocks(Source src, Target dst, int width, int block, int bytes, int blockOffset);
  /// Bytes of the largest level of a source.
  static int BlcokOffset(int length, int blockBytes) {
    return blockBytes > 0 ? length / (16 / blockBytes) * length : 0;
  }

  void onWake() override;
  void onFrame() override;

  /// Two groups of four.
  List<Ptr<Texture>> _Splat, _SplatNormal;
  /// One for each group.
  List<Ptr<Texture>> _Control;
  /// Two for each group.
  List<Vector4> _SplatTilling;
  /// In the editor: combine again.
  bool Refresh = false;
  Ptr<Texture> m_SplatCombine1Texture, m_SplatNormalCombine1Texture;
  Ptr<Texture> m_SplatCombine2Texture, m_SplatNormalCombine2Texture;

 private:
  void CombineGroup(int group, Ptr<Texture>& splat, Ptr<Texture>& normal);
};

}  // namespace brelm
