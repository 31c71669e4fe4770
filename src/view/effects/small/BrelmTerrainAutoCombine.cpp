/*
 * Packs each group of four splat textures, and their normal maps, into one texture of two by two
 * quadrants without decoding a block. RefreshCombine runs on waking, or in the editor when Refresh
 * is set, and passes each group to CombineGroup. Combine1 builds the texture and picks the copy
 * routine that suits the format's block order, and the results go to the shared material. Waking
 * empties the source lists afterwards, so a later refresh finds no first texture and changes
 * nothing until they are filled again.
 */
#include "view/effects/small/BrelmTerrainAutoCombine.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/DeviceFacts.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

namespace {

// Texels along a block. PVRTC at 2 bits has blocks of 8 by 4 texels in 8 bytes, which the table
// counts as 4 by 4 in 4 bytes; the sizes of whole levels come out the same.
constexpr int kBlockSide = 4;

struct BlockFormat {
  PixelFormat format;
  int bytes;
  bool isInterleaved = false;
};
constexpr BlockFormat kBlockFormats[] = {
    {PixelFormat::Dxt1, 8},
    {PixelFormat::Dxt5, 16},
    {PixelFormat::PvrtcRgb2, 4, true},
    {PixelFormat::PvrtcRgba2, 4, true},
    {PixelFormat::PvrtcRgb4, 8, true},
    {PixelFormat::PvrtcRgba4, 8, true},
    {PixelFormat::Etc1Rgb, 8},
    {PixelFormat::Etc2Rgb, 8},
    {PixelFormat::Etc2Rgba8, 16},
    {PixelFormat::Astc4x4, 16},
};

template <class T>
T entryOrNone(const List<T>& list, int index) {
  // A list that is too short yields a default value, so groups may be filled in part.
  return index < list.count() ? list[index] : T();
}

/// `place` says, for the log, where the combine stood.
template <class Place>
bool copyBlocks(BrelmTerrainAutoCombine::Source src, size_t from, BrelmTerrainAutoCombine::Target dst, size_t to,
                size_t count, Place place) {
  // Both ranges are checked before a byte is written. The place is a callable, so its text is
  // built only on failure.
  if (from + count <= src.size() && to + count <= dst.size()) {
    std::ranges::copy(src.subspan(from, count), dst.subspan(to).begin());
    return true;
  }
  Log::error(place());
  Log::error(concat("src lencth:", src.size(), ", srcIndex:", from, ", dst lenth:", dst.size(), ", dstIndex:", to));
  return false;
}

}  // namespace

void BrelmTerrainAutoCombine::onWake() {
  // Has to come before the lists are emptied, because CombineGroup reads the sources from them.
  RefreshCombine();
  // The store unloads them with all that is unused: another piece of terrain may not have combined them yet.
  _Splat.clear();
  _SplatNormal.clear();
}

void BrelmTerrainAutoCombine::onFrame() {
  if (Refresh && DeviceFacts::current().isEditor()) {
    Refresh = false;
    RefreshCombine();
  }
}

void BrelmTerrainAutoCombine::RefreshCombine() {
  CombineGroup(0, m_SplatCombine1Texture, m_SplatNormalCombine1Texture);
  CombineGroup(1, m_SplatCombine2Texture, m_SplatNormalCombine2Texture);
}

void BrelmTerrainAutoCombine::CombineGroup(int group, Ptr<Texture>& splat, Ptr<Texture>& normal) {
  // Group 1 takes entries 4 to 7, while its material properties count from one and end in 2.
  const int first = group * 4;
  // A group without its first splat keeps its previous textures and material values.
  if (!entryOrNone(_Splat, first)) return;
  const auto combine = [first](const List<Ptr<Texture>>& all) {
    return Combine1(entryOrNone(all, first), entryOrNone(all, first + 1), entryOrNone(all, first + 2),
                    entryOrNone(all, first + 3));
  };
  splat = combine(_Splat);
  // Null if the first normal map is missing, and the material is then given null.
  normal = combine(_SplatNormal);

  Material& material = *object()->component<Renderer>()->sharedMaterial();
  material.setTexture(concat("_SplatCombine", group + 1), splat);
  material.setTexture(concat("_SplatNormalCombine", group + 1), normal);
  material.setTexture(concat("_ControlCombine", group + 1), entryOrNone(_Control, group));
  // Group 1 sets _Tiling3 and _Tiling4 from entries 2 and 3.
  for (const int pair : {group * 2, group * 2 + 1})
    material.setVector(concat("_Tiling", pair + 1), entryOrNone(_SplatTilling, pair));
}

Ptr<Texture> BrelmTerrainAutoCombine::Combine1(const Ptr<Texture>& tex1, const Ptr<Texture>& tex2,
                                               const Ptr<Texture>& tex3, const Ptr<Texture>& tex4) {
  if (!tex1) return nullptr;
  const int width = tex1->width();
  const auto combined = make<Texture>(width * 2, tex1->height() * 2, tex1->format(), /*mipmaps=*/true);
  combined->isLinear = true;
  // Zero-filled and large enough for all levels, so the quadrant of a missing source stays zero.
  std::vector<uint8_t> data(combined->data().size());

  const auto format = std::ranges::find(kBlockFormats, tex1->format(), &BlockFormat::format);
  if (format == std::end(kBlockFormats)) {
    // The texture is still uploaded and returned, filled with zeros.
    Log::error("Not supported.");
  } else {
    const Ptr<Texture> sources[] = {tex1, tex2, tex3, tex4};
    for (int k = 0; k < 4; ++k) {
      if (!sources[k]) continue;
      if (format->isInterleaved) {
        // Quadrant k starts k source levels into the target level. For a width of 16 and 8 bytes a
        // block, that is k * 128.
        iOSCombineBlocks(sources[k]->data(), data, width, kBlockSide, format->bytes,
                         k * BlcokOffset(width, format->bytes));
      } else {
        // The second texture goes to the second half of the rows, the third to the second half of
        // the columns, the fourth to both.
        CombineBlocks(sources[k]->data(), data, k / 2 * width, k % 2 * width, width, kBlockSide, format->bytes,
                      width * 2);
      }
    }
  }
  combined->setData(data);
  // The smaller levels were copied from the sources, so they must not be generated anew.
  combined->apply(/*updateMipmaps=*/false, /*keepReadable=*/false);
  return combined;
}

void BrelmTerrainAutoCombine::CombineBlocks(Source src, Target dst, int dstx, int dsty, int width, int block, int bytes,
                                            int length) {
  size_t column = dstx / block, row = dsty / block, level = 0;
  for (; width >= block; width /= 2, length /= 2, column /= 2, row /= 2) {
    const size_t blocks = width / block, targetBlocks = length / block, rowBytes = blocks * bytes;
    for (size_t i = 0; i < blocks; ++i) {
      // Each target level is four times as large as the source level, so target levels begin at
      // level * 4. With a width of 16 and 8 bytes a block, level 0 takes 128 bytes in the source
      // and 512 in the target. The fourth texture has column and row 4, so its first row goes to
      // (4 + 8 * 4) * 8 = 288.
      const size_t to = level * 4 + (column + targetBlocks * (row + i)) * bytes;
      if (!copyBlocks(src, level + i * rowBytes, dst, to, rowBytes,
                      [&] { return concat("i:", i, ",minwidth:", width); }))
        return;
    }
    level += blocks * rowBytes;
  }
}

void BrelmTerrainAutoCombine::iOSCombineBlocks(Source src, Target dst, int width, int block, int bytes,
                                               int blockOffset) {
  size_t level = 0;
  // The offset shrinks by four because each level has a quarter of the blocks, which keeps it at k
  // times the level's size. For k = 1, width 16 and 8 bytes, it goes 128, 32, 8, just as size
  // does.
  for (; width >= block; width /= 2, blockOffset /= 4) {
    const size_t blocks = width / block, size = blocks * blocks * bytes;
    // A level goes in one piece, from its first block on.
    const auto place = [&] { return concat("i:0,j:0,minwidth:", width, ",blockoffset:", blockOffset); };
    if (!copyBlocks(src, level, dst, level * 4 + blockOffset, size, place)) return;
    level += size;
  }
}

}  // namespace brelm
