/*
 * Tells the height of the ground, its area type and whether a way is blocked, from grids that come
 * either from a map's files or from the colliders of the scene. Init decodes the files;
 * RealtimeInit and the Generate methods lay new grids over the scene, and the ByColliders methods
 * renew only the part under given colliders. They share m_ground. m_areaData fits only the height
 * grid it was decoded for, so a new height grid must drop or replace it. Where the height or area
 * grid holds nothing, the position's own height or type 0 is the answer.
 */
#include "map/collision/MapHeightDataUtil.h"

#include "core/files/BrelmFileUtil.h"
#include "core/files/FilePathTool.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsQuery.h"
#include "engine/scene/Layers.h"
#include "engine/scene/SceneObject.h"
#include "map/collision/DebugCube.h"

namespace brelm {

namespace {

/// A step in the ground that is higher than this is not smoothed.
constexpr int64_t kCliff = 20'000;
/// Heights below this lie in or on the slope of a hole.
constexpr int64_t kLowestGround = -1'000'000;
// In cells along either axis. CheckColliderArea calls longer moves blocked without looking at the
// cells.
constexpr int kLongestCheckedMove = 99;
/// How far colliders and ground are searched around a position.
constexpr float kSearchReach = 500;

/// Towards zero: the first cell is twice as wide as the others.
int64_t cellOf(VInt position, VInt start, VInt cellSize) { return (position - start).i / cellSize.i; }

int64_t nearerHeight(int64_t a, int64_t b, int64_t y) {
  // The lower one wins when both are equally far from y.
  const int64_t low = std::min(a, b), high = std::max(a, b);
  return std::abs(high - y) < std::abs(low - y) ? high : low;
}

uint32_t blockingLayers() { return Layers::mask({"Building", "NoneIngore", "Door", "SceneTrigger"}); }
uint32_t groundLayers() { return Layers::mask({"Ground"}); }

/// The rectangle around those colliders that are on the layers, pushed outwards to multiples of the cell size.
std::optional<Rect> CalculateCollidersBounds(const List<Ptr<Collider>>& colliders, float cellSize, uint32_t layers) {
  std::optional<std::pair<Vector3, Vector3>> corners;
  for (const Ptr<Collider>& collider : colliders) {
    if (!collider || !(layers >> collider->object()->layer() & 1)) continue;
    const Bounds bounds = collider->bounds();
    if (!corners) corners.emplace(bounds.min(), bounds.max());
    corners = {Vector3::min(corners->first, bounds.min()), Vector3::max(corners->second, bounds.max())};
  }
  if (!corners) return std::nullopt;
  // fmod keeps the sign of m, hence the two cases. With cells of 0.5, 1.3 goes down to 1 and up to
  // 1.5, and -1.3 down to -1.5 and up to -1. A bound that is already a multiple may move by a
  // whole cell: 1 goes up to 1.5.
  const auto down = [&](float m) {
    return m > 0 ? m - std::fmod(m, cellSize) : m - (cellSize - std::abs(std::fmod(m, cellSize)));
  };
  const auto up = [&](float m) { return m > 0 ? m + (cellSize - std::fmod(m, cellSize)) : m - std::fmod(m, cellSize); };
  const auto& [min, max] = *corners;
  return Rect::fromCorners({down(min.x), down(min.z)}, {up(max.x), up(max.z)});
}

Rect CalcSceneRect(const Vector3& position, float cellSize) {
  constexpr float kSide = MapHeightDataUtil::m_defaultSceneSize;
  const auto colliders =
      PhysicsQuery::overlapBox(position, Vector3::one * kSearchReach, {}, {.layers = blockingLayers()});
  // Without colliders the default square lies around the origin of the world, not around the
  // position.
  return CalculateCollidersBounds(colliders, cellSize, blockingLayers())
      .value_or(Rect(-kSide / 2, -kSide / 2, kSide, kSide));
}

/// Gives the cells under the rectangle what `probe` finds at their corners. With `refreshAll` the grid becomes the
/// rectangle.
template <class Cell, class Probe>
void rebuildCells(Grid<Cell>& grid, VInt2& start, VInt cellSize, const Rect& rect, bool refreshAll, Probe probe) {
  const float size = cellSize.scalar();
  const auto cells = [size](float length) { return RoundHalfEven<int32_t>(length / size); };
  // Grid and start are replaced before the corner is taken below, so that the loops then cover the
  // whole new grid.
  if (refreshAll) {
    grid = Grid<Cell>(cells(rect.width), cells(rect.height));
    start = VInt2(rect.min());
  }
  const Vector2 corner = start.vec2(), from = rect.min() - corner, to = rect.max() - corner;
  // Without refreshAll the grid keeps its size, and what the rectangle covers beyond it is left
  // out. For a grid from -10 with cells of 0.5, a rectangle from -8 to -7 renews the cells 4 and
  // 5.
  for (int z = std::max(0, cells(from.y)); z < std::min(grid.CountZ(), cells(to.y)); ++z) {
    for (int x = std::max(0, cells(from.x)); x < std::min(grid.CountX(), cells(to.x)); ++x)
      grid(x, z) = probe(corner + Vector2(static_cast<float>(x), static_cast<float>(z)) * size);
  }
}

}  // namespace

const Ptr<MapHeightDataUtil>& MapHeightDataUtil::Instance() {
  struct One {
    Ptr<MapHeightDataUtil> instance = make<MapHeightDataUtil>();
  };
  return processState<One>().instance;
}

// ---- Files

void MapHeightDataUtil::Init(const std::string& fileName) {
  const std::string path = FilePathTool::GetMapDataPath(fileName + MAP_HEIGHT_DATA_EXTENSION);
  const std::string heightFile = BrelmFileUtil::ReadAssetFile(path).value_or("");
  if (heightFile.empty()) {
    Log::error("=======>>>>>>>> Exception MapHeightDataUtil.InitByConfigData Fail1 : " + path);
    // A failed reload of the same map keeps the ground that is there. For another map the old
    // ground would be wrong, so it goes.
    if (fileName != mLastFileName) Release();
    mLastFileName = fileName;
    return;
  }
  const std::string areaPath = FilePathTool::GetMapDataPath(fileName + AREA_FILE_SUFFIX + MAP_HEIGHT_DATA_EXTENSION);
  const std::string areaFile = BrelmFileUtil::ReadAssetFile(areaPath).value_or("");
  try {
    // Decode throws before the assignment, so a damaged file leaves the old ground, areas and name
    // in place.
    m_ground = GroundFile::Decode(heightFile);
  } catch (const FormatError& error) {
    throw FormatError(concat("the ground of ", fileName, " is damaged: ", error.what()));
  }
  mLastFileName = fileName;
  // The old areas belong to the old grid. If the new ones cannot be decoded the map stays without,
  // and GetPosAreaType gives 0.
  m_areaData = {};
  // A map can do without its areas.
  if (!areaFile.empty()) guard([&] { m_areaData = m_ground.DecodeAreas(areaFile); });
}

void MapHeightDataUtil::Release() {
  m_ground = {};
  m_areaData = {};
}

// ---- Questions

VInt MapHeightDataUtil::GetMapHeight(const VInt3& pos) const {
  constexpr VInt kCell = GroundFile::kHeightCell;
  constexpr int64_t kWhole = VIntConst::Precision;
  const Grid<int32_t>& heights = m_ground.heights;
  const VInt2& start = m_ground.heightStart;
  const int64_t x = cellOf(pos.x, start.x, kCell), z = cellOf(pos.z, start.y, kCell);
  // The height needs all four corners of the cell, so the last row and column of vertices begin no
  // cell of their own.
  if (!heights.Contains(x, z) || !heights.Contains(x + 1, z + 1)) return pos.y;

  // The diagonal cuts the cell into two triangles: from the first corner along an edge, then to the opposite corner.
  const int64_t fx = ((pos.x - start.x).i - x * kCell.i) * 2, fz = ((pos.z - start.y).i - z * kCell.i) * 2;
  const int64_t first = heights(x, z), edge = fx < fz ? heights(x, z + 1) : heights(x + 1, z),
                last = heights(x + 1, z + 1);
  int64_t height = 0;
  // Across a cliff an average would hang in the air, so the level nearer to the position is taken.
  // The edge of a hole counts as a cliff too, since a hole is an extremely low height.
  if (std::abs(first - edge) > kCliff) {
    height = nearerHeight(first, edge, pos.y.i);
  } else if (std::abs(edge - last) > kCliff) {
    height = nearerHeight(edge, last, pos.y.i);
  } else {
    // With heights 10,000, 12,000 and 14,000 along the triangle, fx = 6,000 and fz = 2,000 this
    // gives 10,000 + 1,200 + 400 = 11,600.
    height = first + (edge - first) * std::max(fx, fz) / kWhole + (last - edge) * std::min(fx, fz) / kWhole;
  }
  // A hole, or a height drawn down by one, gives no ground to stand on.
  return height < kLowestGround ? pos.y : VInt::Raw(height);
}

int MapHeightDataUtil::GetPosAreaType(const VInt3& pos) const {
  const int64_t x = cellOf(pos.x, m_ground.heightStart.x, GroundFile::kHeightCell);
  const int64_t z = cellOf(pos.z, m_ground.heightStart.y, GroundFile::kHeightCell);
  // The areas lie on the height grid, so the same cells are valid here as in GetMapHeight.
  return m_areaData.Contains(x, z) && m_areaData.Contains(x + 1, z + 1) ? m_areaData(x, z) : 0;
}

bool MapHeightDataUtil::CheckColliderArea(const VInt3& pos) const { return CheckColliderArea(pos, pos); }

bool MapHeightDataUtil::CheckColliderArea(const VInt3& startPos, const VInt3& endPos) const {
  const auto span = [](VInt a, VInt b, VInt start) {
    return std::pair(cellOf(VInt::Min(a, b), start, GroundFile::kColliderCell),
                     cellOf(VInt::Max(a, b), start, GroundFile::kColliderCell));
  };
  const auto [xMin, xMax] = span(startPos.x, endPos.x, m_ground.colliderStart.x);
  const auto [zMin, zMax] = span(startPos.z, endPos.z, m_ground.colliderStart.y);
  if (xMax - xMin > kLongestCheckedMove || zMax - zMin > kLongestCheckedMove) return true;
  // Looks at the whole rectangle between the two positions, not just at the line: from cell (0, 0)
  // to (3, 2) these are 12 cells, and a wall in any of them blocks.
  for (int64_t x = xMin; x <= xMax; ++x) {
    for (int64_t z = zMin; z <= zMax; ++z) {
      if (IsBlocked(x, z)) return true;
    }
  }
  return false;
}

VInt2 MapHeightDataUtil::GetWorldCenter() const {
  // One half serves for both axes, so the map is taken for a square that begins at colliderStart.
  const VInt half = GetWolrdSize() / 2;
  return m_ground.colliderStart + VInt2(half, half);
}

// ---- From the scene's colliders

void MapHeightDataUtil::UpdateColliderAreaData(float y, const Rect& rect, bool refreshAll) {
  // Half a cell wider than the cell: actors keep that distance from what stands there.
  constexpr Vector3 kProbe(1, 2 * kSearchReach, 1);
  const PhysicsFilter solids{.layers = blockingLayers(), .ignoreTriggers = true};
  rebuildCells(m_ground.blocked, m_ground.colliderStart, GroundFile::kColliderCell, rect, refreshAll,
               [&](const Vector2& corner) {
                 // A blocked cell is probed around its centre, half a metre from the corner that
                 // rebuildCells passes.
                 return !PhysicsQuery::overlapBox({corner.x + 0.5f, y, corner.y + 0.5f}, kProbe, {}, solids, 1).empty();
               });
}

void MapHeightDataUtil::UpdateMapHeightData(float y, const Rect& rect, bool refreshAll) {
  // The areas were drawn on the grid that goes.
  if (refreshAll) m_areaData = {};
  const float top = y + kSearchReach;
  const PhysicsFilter ground{.layers = groundLayers()};
  rebuildCells(m_ground.heights, m_ground.heightStart, GroundFile::kHeightCell, rect, refreshAll,
               [&](const Vector2& corner) {
                 // The ray covers 500 above y to 500 below. For y = 10 it starts at 510, and a hit
                 // after 498 gives a height of 12.
                 const PhysicsHit hit =
                     PhysicsQuery::ray(Ray({corner.x, top, corner.y}, Vector3::down), 2 * kSearchReach, ground);
                 return hit.collider ? VInt(top - hit.distance).v() : GroundFile::kHole;
               });
}

std::optional<Rect> MapHeightDataUtil::ColliderAreaUnder(const List<Ptr<Collider>>& colliders) {
  constexpr float kCell = GroundFile::kColliderCell.scalar();
  const auto rect = CalculateCollidersBounds(colliders, kCell, blockingLayers());
  if (!rect) return std::nullopt;
  // The cells beside them change too: who looks for a wall only once he is in it is thrown back, and steps in again.
  const Vector2 margin(kCell, kCell);
  return Rect::fromCorners(rect->min() - margin, rect->max() + margin);
}

void MapHeightDataUtil::UpdateColliderAreaDataByColliders(const List<Ptr<Collider>>& colliders) {
  if (const auto cells = ColliderAreaUnder(colliders)) UpdateColliderArea(*cells);
}

void MapHeightDataUtil::UpdateMapHeightDataByColliders(const List<Ptr<Collider>>& colliders) {
  // The rays need a middle height, and the place where players are born provides it. As nothing
  // but cells under the colliders is renewed, the areas stay valid.
  if (const auto rect = CalculateCollidersBounds(colliders, GroundFile::kHeightCell.scalar(), groundLayers()))
    UpdateMapHeightData(GetPlayBornPos().y, *rect, false);
}

Rect MapHeightDataUtil::GenerateColliderAreaData(const Vector3& position) {
  const Rect rect = CalcSceneRect(position, GroundFile::kColliderCell.scalar());
  UpdateColliderAreaData(position.y, rect, true);
  return rect;
}

Rect MapHeightDataUtil::GenerateMapHeightData(const Vector3& position) {
  // The size comes from the colliders on the blocking layers, not from the ground, so ground
  // beyond them gets no heights.
  const Rect rect = CalcSceneRect(position, GroundFile::kHeightCell.scalar());
  UpdateMapHeightData(position.y, rect, true);
  return rect;
}

void MapHeightDataUtil::RealtimeInit() {
  // Both grids are searched around the place where players are born, so that must be known before.
  GenerateColliderAreaData(GetPlayBornPos());
  GenerateMapHeightData(GetPlayBornPos());
}

void MapHeightDataUtil::ShowColliderArea() const {
  for (int x = 0; x < ColliderRow(); ++x) {
    for (int z = 0; z < ColliderCol(); ++z) {
      const bool isInside = IsBlocked(x - 1, z) && IsBlocked(x + 1, z) && IsBlocked(x, z - 1) && IsBlocked(x, z + 1);
      if (!IsBlocked(x, z) || isInside) continue;
      // These cells begin at their corner, so the centre is half a metre further. The height is
      // asked there, once x and z are set.
      VInt3 center(m_ground.colliderStart.x + VInt(x) + VInt::PointFive, 0,
                   m_ground.colliderStart.y + VInt(z) + VInt::PointFive);
      center.y = GetMapHeight(center);
      makeDebugCube(concat("cube_", x, "_", z), center.vec3());
    }
  }
}

}  // namespace brelm
