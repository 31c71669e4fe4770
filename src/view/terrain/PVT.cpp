/*
 * Bakes the ground around the hero into layers of two texture arrays, and tells the terrain's
 * shader through a page texture which layer holds which chunk. In late frames the structures are
 * built if needed; then, when the camera enters another sector, the wanted sectors are gathered
 * and each asks its level for a tile. The resulting tasks are drawn in one batch, and the pages
 * are uploaded after it. The coarsest level is baked whole at the start, so the finer levels are
 * the ones whose tiles change hands.
 */
#include "view/terrain/PVT.h"

#include "core/tools/M2Util.h"
#include "engine/device/DeviceFacts.h"
#include "engine/render/Camera.h"
#include "engine/render/CommandBuffer.h"
#include "engine/render/Graphics.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/QualitySettings.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "view/terrain/MipLevel.h"

namespace brelm {
namespace {

constexpr char kVirtualTextureKeyword[] = "_VIRTUAL_TEXTURE";
const PropertyId TileIdxID = "_Tile_Idx", TileSTID = "_Tile_ST";
// The coarsest level has 8 chunks a side whatever the size of the ground.
constexpr int kTileSide = 204, kCoarsestChunks = 8;

Ptr<RenderTexture> makeTileArray(const char* name, int layers) {
  const auto tiles =
      make<RenderTexture>(kTileSide, kTileSide, 0, PixelFormat::Argb32, true, Texture::Shape::Array, layers);
  tiles->setName(name);
  tiles->isLinear = true;
  // Clamping keeps filtering at one rim of a tile from mixing in the opposite rim.
  tiles->wrap = Texture::Wrap::Clamp;
  tiles->filter = Texture::Filter::Trilinear;
  return tiles;
}

}  // namespace

// What exists only while the virtual texture is in use: `InitializeOnce` builds it, `onDisable`
// drops it, and a null `m_baked` makes the other steps return early.
struct PVT::Baked {
  List<MipLevel> pageMipLevelTable;
  int totalTileCount = 0;
  Ptr<Texture> pageTableTexture;
  Ptr<RenderTexture> albedoTextureArray, normalTextureArray;
  Ptr<Material> mRenderTextureMaterial;
  Ptr<Mesh> mQuad = make<Mesh>();
  /// The pages have changed since they were uploaded.
  bool isDirty = false;
};

// Defined here, where `Baked` is complete, because its owning pointer has to be able to delete it.
PVT::PVT() = default;
PVT::~PVT() = default;

// ---- Life

bool PVT::CheckSupport() {
  const Platform platform = DeviceFacts::current().platform;
  const GraphicsDevice& device = GraphicsDevice::current();
  return (platform == Platform::Android || platform == Platform::Windows || platform == Platform::WindowsEditor) &&
         device.supportsInstancing && QualitySettings::current().shaderLevel >= 160 &&
         (device.shaderLevel == 40 || device.shaderLevel == 46 || device.shaderLevel == 50);
}

void PVT::InitializeOnce() {
  // On a device without support this turns the shared switch off for all, and nothing here turns
  // it on again.
  Shared().enablePVT = Shared().enablePVT && CheckSupport();
  if (!Shared().enablePVT || m_baked || !mTerrainRender || !mTerrainRender->sharedMaterial()) return;
  m_baked = std::make_unique<Baked>();
  // The order matters: the textures need the total of tiles that the levels add up, and the
  // terrain is told of both.
  CreateLevels();
  CreateTextures();
  TellTerrain();
  // Gives each of the 64 coarsest chunks its tile at once. `ProcessTask` then draws them without a
  // limit.
  for (int chunk = 0; chunk < kCoarsestChunks * kCoarsestChunks; ++chunk)
    m_baked->pageMipLevelTable.back().DistributeTile(chunk);
  ProcessTask(-1);
}

void PVT::CreateLevels() {
  tileCounts.resize(mipLevelMax + 1);
  // As many tiles as chunks, so no chunk of this level ever has to give way to another.
  tileCounts[mipLevelMax] = kCoarsestChunks * kCoarsestChunks;
  // The inner assignment stores the corrected count before it is added; negative counts become 0.
  for (int& tiles : tileCounts) m_baked->totalTileCount += tiles = std::max(tiles, 0);
  Log::plain(concat("totalTileCount:", m_baked->totalTileCount));
  // The step adds the count of the level just done and then moves on, so counts of 10 and 20 make
  // the levels start at layers 0, 10 and 30.
  for (int level = 0, firstLayer = 0; level <= mipLevelMax; firstLayer += tileCounts[level++]) {
    const auto chunks = [&](int sectors, int perTile) {
      // Each level doubles the sectors per chunk: 64 sectors with one per tile give 64, 32 and 16
      // chunks for levels 0, 1 and 2. The coarsest level ignores this.
      return level == mipLevelMax ? kCoarsestChunks : std::max(1, sectors / (std::max(perTile, 1) << level));
    };
    m_baked->pageMipLevelTable.emplace_back(chunks(SectorCount().x, sectorPerTileX),
                                            chunks(SectorCount().z, sectorPerTileY), tileCounts[level], firstLayer,
                                            m_baked->totalTileCount);
    Log::plain(concat("mip ", level, " tile count : ", tileCounts[level]));
  }
}

void PVT::CreateTextures() {
  Baked& baked = *m_baked;
  baked.mQuad->setVertices({{-1, 1, 0.1f}, {-1, -1, 0.1f}, {1, -1, 0.1f}, {1, 1, 0.1f}});
  baked.mQuad->setUv({{0, 1}, {0, 0}, {1, 0}, {1, 1}});
  baked.mQuad->setTriangles({0, 1, 2, 2, 3, 0});
  // A copy, so that the baking shader works with the terrain's own settings without changing the
  // visible ground. It is taken before `TellTerrain` switches that material to reading the baked
  // arrays.
  baked.mRenderTextureMaterial = mTerrainRender->material()->clone();
  baked.mRenderTextureMaterial->setShader(M2Util::FindShader("trvn/TerrainRenderToTexture"));

  baked.pageTableTexture = make<Texture>(MipLevel::kPageSide, MipLevel::kPageSide, PixelFormat::Rgba32, false,
                                         Texture::Shape::Array, mipLevelMax + 1);
  baked.pageTableTexture->setName("PageTableTexture");
  baked.pageTableTexture->isLinear = true;
  // Entries must not be blended: a mix of two encoded layers would decode to one that neither of
  // them means.
  baked.pageTableTexture->filter = Texture::Filter::Point;
  baked.albedoTextureArray = makeTileArray("AbedoArray", baked.totalTileCount);
  baked.normalTextureArray = makeTileArray("NormalArray", baked.totalTileCount);
}

void PVT::TellTerrain() const {
  // Packs one count of levels 0 to 3 into a vector, so the table needs at least four levels.
  const auto ofLevels = [&](const int MipLevel::* count) {
    const auto of = [&](int level) { return static_cast<float>(m_baked->pageMipLevelTable[level].*count); };
    return Vector4(of(0), of(1), of(2), of(3));
  };
  Material& terrain = *mTerrainRender->material();
  terrain.enableKeyword(kVirtualTextureKeyword);
  terrain.setVector("_LodStartDist", lodStartDist);
  // Each ring ends where the next one starts; the last, which has no next one, gets 1000 more than
  // its start.
  terrain.setVector("_LodEndDist", {lodStartDist.y, lodStartDist.z, lodStartDist.w, lodStartDist.w + 1000});
  // The same weights as in `MipLevel::DecodeFloatRGBA`, so the two have to change together.
  terrain.setVector("_DecodeConst", {1, 1.0f / 255, 1.0f / 65025, 0});
  terrain.setTexture("_TextureArray", m_baked->albedoTextureArray);
  terrain.setTexture("_NormalArray", m_baked->normalTextureArray);
  terrain.setTexture("_PageTableArray", m_baked->pageTableTexture);
  terrain.setInt("_TileCount", m_baked->totalTileCount);
  // The border as a share of the tile's side. `TileRectangle` widens the baked area by the same
  // border, so both must use the same numbers.
  terrain.setFloat("_BorderScaleX", borderOffset / kTileSide);
  terrain.setFloat("_BorderScaleY", borderOffset / kTileSide);
  terrain.setInt("_SectorCountX", SectorCount().x);
  terrain.setInt("_SectorCountY", SectorCount().z);
  terrain.setVector("_PageTableTileCountX", ofLevels(&MipLevel::countX));
  terrain.setVector("_PageTableTileCountY", ofLevels(&MipLevel::countY));
  terrain.setInt("_MipLevelMax", mipLevelMax);
}

void PVT::onLateFrame() {
  if (!mTerrainRender || !mTerrainRender->sharedMaterial()) return;
  if (Shared().enablePVT) InitializeOnce();
  // Stays false when the setup could not be made, and then the terrain is drawn without the
  // keyword.
  const bool isOn = Shared().enablePVT && m_baked;
  if (mTerrainRender->sharedMaterial()->isKeywordEnabled(kVirtualTextureKeyword) != isOn)
    mTerrainRender->material()->setKeyword(kVirtualTextureKeyword, isOn);
  if (!isOn) return;
  // Stops one sector short of where the coarsest level begins, because that level is already
  // baked: a start of 8 gives radius 7. A result below 1 would mean the whole ground.
  GenerateTask(truncateTo<int>(lodStartDist.w) - 1, true);
  ProcessTask(-1);
}

void PVT::onDisable() {
  if (!m_baked) return;
  // The keyword goes first, so that the terrain no longer draws from the arrays destroyed below.
  if (mTerrainRender) mTerrainRender->material()->disableKeyword(kVirtualTextureKeyword);
  const std::unique_ptr<Baked> baked = std::move(m_baked);
  destroy(baked->albedoTextureArray);
  destroy(baked->normalTextureArray);
  destroy(baked->pageTableTexture);
}

// ---- Sectors

PVT::Sector PVT::SectorCount() const {
  // At least 1 each way, since chunk sizes and sector positions are worked out from these counts.
  return {std::max(terrainCountX * sectorCountXPerTerrain, 1), std::max(terrainCountZ * sectorCountZPerTerrain, 1)};
}

// Places a point by its share of the ground's bounds: 230 into a ground of 1000 with 50 sectors is
// 11.5, so sector 11. Points outside give sectors outside the grid, which callers have to expect.
PVT::Sector PVT::GetSector(const Vector3& position) const {
  const Bounds ground = mTerrainRender->bounds();
  const Vector3 way = position - ground.min();
  // Far enough outside for any radius, and near enough for sums and products.
  const auto sector = [](float share, int count) {
    return std::clamp(truncateTo<int>(share * static_cast<float>(count)), -10000, 10000);
  };
  return {sector(way.x / ground.size().x, SectorCount().x), sector(way.z / ground.size().z, SectorCount().z)};
}

int PVT::DistanceToHero(Sector sector) const {
  // The larger of the two offsets, so rings around the hero are squares: 3 across and 1 along is
  // distance 3.
  return std::max(std::abs(sector.x - heroSector.x), std::abs(sector.z - heroSector.z));
}

int PVT::LevelOf(Sector sector) const {
  const auto distance = static_cast<float>(DistanceToHero(sector));
  // With starts of 2, 4 and 8 in y, z and w, distance 3 is level 1 and distance 8 is the coarsest.
  // The x part is not read here.
  return distance < lodStartDist.y ? 0 : distance < lodStartDist.z ? 1 : distance < lodStartDist.w ? 2 : mipLevelMax;
}

// Divides the sectors evenly among the chunks and leaves the remainder to the last one. For 64
// sectors and 32 chunks, sector 5 lies in chunk 2; for 10 and 8, sector 9 would be chunk 9 and is
// held at 7.
int PVT::SectorIndexToChunkIndex(Sector sector, int level) const {
  const MipLevel& cache = m_baked->pageMipLevelTable[level];
  const auto chunk = [](int at, int sectors, int chunks) {
    return std::min(at / std::max(sectors / chunks, 1), chunks - 1);
  };
  return chunk(sector.x, SectorCount().x, cache.countX) + cache.countX * chunk(sector.z, SectorCount().z, cache.countY);
}

List<PVT::Sector> PVT::UpdateSectors(Sector camera, int radius) {
  // Points from the camera to the hero. When both stand in one sector there is no direction, so
  // the last one is kept.
  if (camera != heroSector) prevLookDir = {heroSector.x - camera.x, heroSector.z - camera.z};
  const auto isWanted = [&](Sector sector) {
    const int distance = DistanceToHero(sector);
    // The sign of the dot product tells ahead from behind. Looking along z with the hero at (5,
    // 5), sector (5, 2) gives -3 and is left out, while (5, 4) gives -1 but stays as a direct
    // neighbour.
    const bool isAhead = prevLookDir.x * (sector.x - heroSector.x) + prevLookDir.z * (sector.z - heroSector.z) >= 0;
    return radius < 1 || (distance <= radius && (distance < 2 || isAhead));
  };
  // Larger than any clamped sector, yet small enough that adding it to one cannot overflow.
  const int reach = radius < 1 ? INT16_MAX : radius;
  List<Sector> wanted;
  for (int x = std::max(heroSector.x - reach, 0); x < std::min(heroSector.x + reach + 1, SectorCount().x); ++x) {
    for (int z = std::max(heroSector.z - reach, 0); z < std::min(heroSector.z + reach + 1, SectorCount().z); ++z) {
      if (isWanted({x, z})) wanted.add({x, z});
    }
  }
  // Nearest first, so that within a level the chunks close to the hero are queued, and drawn,
  // before those farther out.
  wanted.sort([&](Sector a, Sector b) { return DistanceToHero(a) < DistanceToHero(b); });
  return wanted;
}

// ---- Tiles

void PVT::GenerateTask(int radius, bool clearPreviousTask) {
  const Ptr<Camera> camera = Camera::main();
  // A hero position of exactly zero counts as not set.
  if (!m_baked || !camera || Shared().heroPostion == Vector3::zero) return;
  const Sector cameraSector = GetSector(camera->transform()->position());
  // Only a change of the camera's sector leads to new work; the hero's sector is refreshed at the
  // same moment and not in between.
  if (std::exchange(lastSector, cameraSector) == cameraSector) return;
  heroSector = GetSector(Shared().heroPostion);

  for (MipLevel& cache : m_baked->pageMipLevelTable) {
    // Hands back the tiles held by outdated tasks, so that the new wishes can use them.
    if (clearPreviousTask) cache.ClearTasks();
    cache.chunkIds.clear();
  }
  const List<Sector> wanted = UpdateSectors(cameraSector, radius);
  const auto cacheOf = [&](Sector sector) -> MipLevel& { return m_baked->pageMipLevelTable[LevelOf(sector)]; };
  // All wishes are entered before the first tile is given out. In a single pass, a near sector
  // could take the tile of a chunk that a later sector still wants. Sectors of the same chunk
  // simply meet in the set.
  for (const Sector sector : wanted) cacheOf(sector).chunkIds.insert(SectorIndexToChunkIndex(sector, LevelOf(sector)));
  for (const Sector sector : wanted) {
    const int level = LevelOf(sector), chunk = SectorIndexToChunkIndex(sector, level);
    if (!cacheOf(sector).DistributeTile(chunk))
      Log::warning(concat("MipLevel:", level, " tile space is not enough for sector ", chunk));
  }
  // Set even without new tasks, as `DistributeTile` may have rewritten entries of chunks that
  // already had a tile.
  m_baked->isDirty = true;
}

// Carries out up to `tilePerFrame` tasks, the finest level first. With -1 there is no limit,
// because the number gathered never equals it.
void PVT::ProcessTask(int tilePerFrame) {
  if (!m_baked) return;
  std::vector<float> layers;
  std::vector<Vector4> rectangles;
  int waiting = 0;
  for (int level = 0; level <= mipLevelMax; ++level) {
    MipLevel& cache = m_baked->pageMipLevelTable[level];
    while (cache.TaskCount() > 0 && static_cast<int>(layers.size()) != tilePerFrame) {
      const int chunk = cache.RenderAndUpdateTile().chunk;
      // Valid only after `RenderAndUpdateTile`, which gives the chunk its tile; before that the
      // layer would be `kNone`.
      layers.push_back(static_cast<float>(cache.LayerOf(chunk)));
      rectangles.push_back(TileRectangle(level, chunk));
    }
    waiting += cache.TaskCount();
  }
  // The exchange stands first so that the flag is cleared even when there are tiles to draw.
  if (!std::exchange(m_baked->isDirty, false) && layers.empty()) return;
  DrawTiles(layers, rectangles);
  for (int level = 0; level <= mipLevelMax; ++level)
    m_baked->pageTableTexture->setPixels(m_baked->pageMipLevelTable[level].texture32, 0, level);
  m_baked->pageTableTexture->apply(false);
  // The shader moves its rings only once all their tiles are there.
  if (waiting > 0) return;
  mTerrainRender->material()->setInt("_CurrentSectorX", heroSector.x);
  mTerrainRender->material()->setInt("_CurrentSectorY", heroSector.z);
}

// Finds the part of its terrain piece that a chunk covers, as scale in x and z followed by offset
// in x and z. Chunks are counted anew within each piece.
Vector4 PVT::TileRectangle(int level, int chunk) const {
  const MipLevel& cache = m_baked->pageMipLevelTable[level];
  const auto along = [&](int at, int chunks, int pieces) {
    // With 32 chunks over 2 pieces there are 16 to a piece: chunk 19 has size 1/16 and begins at
    // 3/16, before the border.
    const int perPiece = std::max(chunks / std::max(pieces, 1), 1);
    const float size = static_cast<float>(pieces) / static_cast<float>(chunks),
                border = borderOffset * size / kTileSide;
    // The border is added on both sides, hence twice to the size and once off the start. It lets
    // filtering at a tile's rim find the neighbouring ground.
    return Vector2(size + 2 * border, static_cast<float>(at % perPiece) / static_cast<float>(perPiece) - border);
  };
  const auto [column, row] = cache.ChunkToXZ(chunk);
  const Vector2 x = along(column, cache.countX, terrainCountX);
  const Vector2 z = along(row, cache.countY, terrainCountZ);
  return {x.x, z.x, x.y, z.y};
}

// Draws one copy of the quad for each tile, all in one call. A copy finds its layer and rectangle
// by its index, so both lists must be equally long and in the same order.
void PVT::DrawTiles(const std::vector<float>& layers, const std::vector<Vector4>& rectangles) const {
  constexpr int kAllLayers = -1;
  const auto block = make<PropertyBlock>();
  block->setFloats(TileIdxID, layers);
  block->setVectors(TileSTID, rectangles);
  const auto commands = make<CommandBuffer>("Bake tiles");
  // Both arrays are bound with all their layers, so a single pass writes colour and normal for
  // tiles in different layers.
  commands->setTargets({m_baked->albedoTextureArray, m_baked->normalTextureArray}, m_baked->albedoTextureArray,
                       kAllLayers);
  commands->drawCopies(m_baked->mQuad, std::vector<Matrix4>(layers.size()), m_baked->mRenderTextureMaterial, 0, 0,
                       block);
  Graphics::execute(*commands);
}

}  // namespace brelm
