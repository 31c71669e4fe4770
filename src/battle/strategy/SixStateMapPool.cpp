/*
 * Keeps the ground under the camera: each drag first takes away the tiles that are too far from
 * the focus, then lays those that are wanted near it. Models go round through one pool for inner
 * tiles and one for the ring, and are loaded when the pool has none. Both ways end in
 * SetMapItemPosition, which places the model and chooses its look or its hills. Nothing is laid
 * before OnEnterScene has set the root.
 */
#include "battle/strategy/SixStateMapPool.h"

#include "battle/strategy/SixStateLayer.h"
#include "core/tools/BrelmTools/Scene.h"
#include "ui/BrelmUITools.h"

namespace brelm {

namespace {

constexpr char kInnerTile[] = "Model_SLG_01", kBorderTile[] = "SLG_Ground_BianJie_01";
constexpr int kCellsPerTile = 30, kGroundLooks = 3;
/// The square of the distance, in tiles, up to which a tile stays.
constexpr float kTileKeptWithin = 2.5f;

/// Where around the focus there must be ground, in tiles.
constexpr Vector2 kTileSamples[] = {{-0.4f, 0}, {-0.4f, -0.4f}, {0, -0.4f}, {0.4f, -0.4f},
                                    {0.4f, 0},  {0.4f, 0.4f},   {0, 0.4f},  {-0.4f, 0.4f}};

/// By where a tile lies along x, then along y: before the map, beside it, or beyond it.
constexpr const char* kHillNames[3][3] = {{"RightUPRoot", "RightRoot", "RightDownRoot"},
                                          {"UpRoot", nullptr, "DownRoot"},
                                          {"LeftUPRoot", "LeftRoot", "LeftDownRoot"}};

}  // namespace

void SixStateMapPool::OnEnterScene(const Ptr<Transform>& parent, int gridSize, const std::string& enterType) {
  m_Root = sixStateLayerRoot(parent, "MapRoot", 0);
  // Rounded up, so that a partly filled tile counts: 100 cells give 3 + 1 = 4 tiles, 90 give 3.
  m_nMaxMapItemLength = gridSize / kCellsPerTile + (gridSize % kCellsPerTile > 0);
  m_enterType = enterType;
  BrelmTools::SetActive(m_Root, true);
}

void SixStateMapPool::OnExitScene() {
  for (const auto& tile : std::exchange(m_MapItemList, {})) tile->model.Release();
  for (IdleObjects& pool : m_ObjPools) pool.Release();
  BrelmTools::SetActive(std::exchange(m_Root, nullptr), false);
}

void SixStateMapPool::DragScene(const Vector3& position) {
  if (!m_Root) return;
  // Release goes first, so that the models it frees can serve the tiles created right after.
  CheckMapRelease(position);
  CheckMapCreate(position);
}

void SixStateMapPool::CheckMapRelease(const Vector3& position) {
  const SLGGridItem focus = kSixStateTiles.CellAt(position);
  // From the back, since removeAt shifts the tiles behind it.
  for (int i = m_MapItemList.count() - 1; i >= 0; --i) {
    Tile& tile = *m_MapItemList[i];
    const Vector2 away(static_cast<float>(focus.x - tile.x), static_cast<float>(focus.y - tile.y));
    // A diagonal neighbour has 1 + 1 = 2 and stays; a tile two steps away has 4 and goes.
    if (away.lengthSquared() <= kTileKeptWithin) continue;
    PoolOf(tile).Add(tile.model.Take());
    m_MapItemList.removeAt(i);
  }
}

void SixStateMapPool::CheckMapCreate(const Vector3& position) {
  for (const Vector2& sample : kTileSamples) {
    // With the focus at (2.2, 2.5), the samples along x fall at 1.8, 2.2 and 2.6, so columns 1 and
    // 2 are laid. A sample reaches at most the next tile, which CheckMapRelease would keep.
    const SLGGridItem tile = kSixStateTiles.CellAt(position + kSixStateTiles.ToScene(sample.x, sample.y));
    if (std::min(tile.x, tile.y) >= -1 && std::max(tile.x, tile.y) <= m_nMaxMapItemLength) CreateMap(tile.x, tile.y);
  }
}

EMapType SixStateMapPool::RandomMapType(const Tile& tile) const {
  const bool isInner = std::min(tile.x, tile.y) >= 0 && std::max(tile.x, tile.y) < m_nMaxMapItemLength;
  return isInner ? EMapType::Type1 : EMapType::None;
}

void SixStateMapPool::CreateMap(int x, int y) {
  if (std::ranges::any_of(m_MapItemList, [=](const Ptr<Tile>& tile) { return tile->x == x && tile->y == y; })) return;
  const auto tile = make<Tile>();
  tile->x = x, tile->y = y;
  // Listed before its model is there, so that the next drag does not ask for the same place again.
  m_MapItemList.add(tile);

  const auto place = [this, tile = tile.raw()](const Ptr<SceneObject>&) { SetMapItemPosition(*tile); };
  if (const auto idle = PoolOf(*tile).Take()) return tile->model.Expect(place)(idle);
  tile->model.Request(RessType::RT_MapElement, RandomMapType(*tile) == EMapType::None ? kBorderTile : kInnerTile,
                      place);
}

void SixStateMapPool::SetMapItemPosition(const Tile& tile) const {
  const Ptr<SceneObject>& model = tile.model.obj();
  putOnSixStateLayer(model, m_Root, kSixStateTiles.ToScene(tile.x, tile.y));
  if (RandomMapType(tile) == EMapType::None) return MakeHills(tile);
  // An enter type other than these numbers leaves all the looks hidden.
  for (int look = 1; look <= kGroundLooks; ++look) {
    BrelmTools::SetActive(BrelmUITools::GetTrans(model->transform(), concat("SLG_Ground_", look)),
                          m_enterType == concat(look));
  }
}

void SixStateMapPool::MakeHills(const Tile& tile) const {
  const auto sideOf = [this](int place) { return place < 0 ? 0 : place < m_nMaxMapItemLength ? 1 : 2; };
  const char* shown = kHillNames[sideOf(tile.x)][sideOf(tile.y)];
  // Goes through all the names, because a model from the pool still shows the hills of its former
  // place. With 4 tiles a side, (-1, 2) shows "RightRoot".
  for (const auto& column : kHillNames) {
    for (const char* name : column) {
      if (name) BrelmTools::SetActive(tile.model.obj()->transform()->find(name), name == shown);
    }
  }
}

}  // namespace brelm
