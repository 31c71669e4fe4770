/*
 * Keeps a count of blockers per cell and answers from it whether a step, a long move or a slide is
 * free. Loading builds the grid first, then counts the cells of items and monsters onto it. Doors
 * and monsters later take away or add the same share, so a wall beneath an opened door still
 * blocks. One-way doors leave the count and stand in m_oneDirDoor, where the direction of the step
 * decides. _CheckAngle judges single steps for Check and the path finder, GetFirstHit judges lines
 * for SmoothMove.
 */
#include "map/collision/MapCollision.h"

#include "core/files/ByteReader.h"
#include "core/files/FilePathTool.h"
#include "core/logging/FileLog.h"
#include "core/settings/Constants.h"
#include "core/time/LockStep.h"
#include "core/tools/BrelmTools/Diagnostics.h"
#include "engine/scene/SceneObject.h"
#include "map/MapDatas.h"
#include "map/MapPoint.h"
#include "map/collision/DebugCube.h"
#include "map/collision/MonsterCollisionData.h"
#include "schema/tables/maps.h"
#include "tables/TableLoader.h"

namespace brelm {

namespace {

// In cells along either axis. It bounds the rectangle that GetFirstHit has to search.
constexpr int kLongestSlide = 99;

/// A bit for each cell, row by row, the lowest bit first and each row in whole bytes. What the bytes do not reach is
/// blocked.
Grid<uint8_t> gridOfBits(int columns, int rows, std::string_view bits) {
  Grid<uint8_t> grid(columns, rows);
  const size_t rowBytes = (static_cast<size_t>(columns) + 7) / 8;
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column) {
      // With 10 columns a row takes 2 bytes, so cell (9, 1) is bit 1 of byte 3.
      const size_t index = row * rowBytes + column / 8;
      grid(column, row) = index >= bits.size() || (bits[index] >> column % 8 & 1);
    }
  }
  return grid;
}

/// Both in ten-thousandths of a radian.
bool isOffDoorWay(int64_t travel, int64_t door) {
  // Angles close on either side of the half turn are close to each other: 31,000 and -31,000
  // differ by 62,000, but the shorter way round is only about 830.
  const int64_t turn = std::abs(travel - door) % VIntConst::Pi2;
  return std::min(turn, VIntConst::Pi2 - turn) > VIntConst::EightPi;
}

// Equal values give 1 and not 0, because the loops of GetFirstHit run until one step past the end
// and would not run at all with a step of 0.
int stepTowards(VInt from, VInt to) { return from <= to ? 1 : -1; }

/// Tells whether there were any.
bool removeCubes(List<Ptr<SceneObject>>& cubes) {
  for (const auto& cube : cubes) destroy(cube);
  return !std::exchange(cubes, {}).empty();
}

Ptr<SceneObject> cubeOnCell(int x, int z) {
  const VInt3 center(x, MapDatas::GetMapHeight(VInt3(x, 0, z)), z);
  return makeDebugCube(concat("cube_", x, "_", z), center.vec3());
}

}  // namespace

const Ptr<MapCollision>& MapCollision::Instance() {
  struct One {
    Ptr<MapCollision> instance = make<MapCollision>();
  };
  return processState<One>().instance;
}

// ---- Loading

void MapCollision::Load(const Ptr<ReqMap>& map) {
  // Doors and monsters of the previous map go even when the new one cannot be loaded. The grid
  // must stand before _LoadItems and _MakeDynamicMonsters, since AddToCell passes over cells
  // outside it.
  m_doors.clear();
  m_monsters.clear();
  _Load(map);
  if (!m_map) return;
  _LoadDynamicMonster(*map);
  _LoadItems();
  _MakeDynamicMonsters();
}

void MapCollision::_Load(const Ptr<ReqMap>& map) {
  m_map = nullptr;
  m_data = {};
  m_oneDirDoor.clear();
  removeCubes(m_colliders);
  removeCubes(m_doorColliders);
  if (!map || !map->m_ColliderDataInt || map->m_ColliderDataInt->data.isMissing()) return;
  const ColliderDataInt& collider = *map->m_ColliderDataInt;
  guard([&] { m_data = gridOfBits(collider.width, collider.depth, static_cast<const std::string&>(collider.data)); });
  if (m_data.IsEmpty()) return;
  // Set only once there is a grid, so that Load can tell by m_map whether to go on.
  m_map = map;
  m_startCol = collider.x;
  m_startRow = collider.z;
}

void MapCollision::_LoadDynamicMonster(const ReqMap& map) {
  FileLog::Push("LoadDynamicMonsters--------------------------------------------------------");
  for (const auto& item : map.m_mapItemList) {
    if (item->m_guildCityID == 0) continue;
    const auto row = TableLoader::Instance()->GetEntry<ResGuildCityList>(item->m_guildCityID);
    const auto* footprint = row ? MonsterCollisionData::Instance()->Get(row) : nullptr;
    if (!footprint) continue;
    const Vector3 position = vectorOf(item->m_position), rotation = vectorOf(item->m_rotation);
    FileLog::PushF("{0} uid: {1}, id: {2}, pos({3},{4},{5}), rotation({6},{7},{8})", std::string(row->name),
                   item->m_uid, item->m_guildCityID, position.x, position.y, position.z, rotation.x, rotation.y,
                   rotation.z);
    // Puts the middle of the footprint on the monster's position: three cells lie at -1, 0 and 1,
    // four at -1.5, -0.5, 0.5 and 1.5.
    const auto centered = [](int cell, int count) { return VInt(cell) - VInt(count - 1) / 2; };
    // A uid that comes twice keeps the last list only. The cells are counted after all lists are
    // complete, so the grid agrees with what RemoveMonster will take away.
    List<VInt2>& positions = m_monsters[item->m_uid] = {};
    for (int z = 0; z < footprint->CountZ(); ++z) {
      for (int x = 0; x < footprint->CountX(); ++x) {
        if (!(*footprint)(x, z)) continue;
        VInt2 offset(centered(x, footprint->CountX()), centered(z, footprint->CountZ()));
        // The turned positions are stored, not the footprint, so that adding and removing round to
        // the same cells. The angle is cut to whole degrees.
        offset.RotateDegree(truncateTo<int32_t>(rotation.y));
        positions.add(offset + VInt2(position.x, position.z));
      }
    }
  }
  FileLog::Push("LoadDynamicMonster count:", m_monsters.count());
}

void MapCollision::_LoadItems() {
  for (const auto& item : m_map->m_mapItemList) {
    if (item->colliderArea.empty()) continue;
    // A new door starts as Close, which matches the one blocker that its cells get below.
    // SetDoorState relies on that.
    if (typeOf(*item) == PointType::PT_Door && !m_doors.add(item->m_uid, {item}))
      Log::error(concat("The map has two doors with the uid ", item->m_uid, ": the second never opens"));
    for (const auto& cell : item->colliderArea) AddToCell(cell->x, cell->y, 1);
  }
}

void MapCollision::_MakeDynamicMonsters() {
  FileLog::Push("MakeDynamicMonsters:", m_monsters.count());
  for (const auto& [uid, positions] : m_monsters) {
    for (const VInt2& position : positions) AddToCell(position.x.scalari(), position.y.scalari(), 1);
  }
}

void MapCollision::Load(const std::string& name) {
  const auto bytes = FilePathTool::ReadFile(concat(FilePathTool::StreamPath(), "/MapFile/collider/", name, ".col"));
  if (!bytes) {
    m_data = {};
    return;
  }
  // The file names rows before columns, for the size as for the start. The start stays in locals
  // until the grid is made, so that an exception leaves the old grid with its old start.
  ByteReader reader(*bytes);
  const int rows = reader.ReadInt32(), columns = reader.ReadInt32();
  const int startRow = reader.ReadInt32(), startCol = reader.ReadInt32();
  m_data = gridOfBits(columns, rows, reader.ReadBytes(static_cast<size_t>(rows * ((int64_t{columns} + 7) / 8))));
  m_startRow = startRow;
  m_startCol = startCol;
}

// ---- Changes

void MapCollision::AddToCell(int x, int z, int blockers) {
  // In 64 bits, as the difference of two ints may not fit into one. Cells outside the grid are
  // passed over, and a count stays between 0 and 255.
  const int64_t column = int64_t{x} - m_startCol, row = int64_t{z} - m_startRow;
  if (m_data.Contains(column, row))
    m_data(column, row) = static_cast<uint8_t>(std::clamp(m_data(column, row) + blockers, 0, UINT8_MAX));
}

void MapCollision::SetDoorState(int uid, ENDoorState state) {
  Door* door = m_doors.get(uid);
  // Setting the same state again must not change the counts a second time.
  if (!door || door->m_state == state) return;
  const ENDoorState before = std::exchange(door->m_state, state);
  door->m_item->m_isOpen = state != ENDoorState::Close;
  for (const auto& cell : door->m_item->colliderArea) {
    // Only Close counts as a blocker: from Close to Open gives -1, from OneDir to Close +1, and
    // between Open and OneDir nothing changes.
    AddToCell(cell->x, cell->y, (state == ENDoorState::Close) - (before == ENDoorState::Close));
    if (state == ENDoorState::OneDir) m_oneDirDoor[{cell->x, cell->y}] = uid;
    if (before == ENDoorState::OneDir) m_oneDirDoor.erase({cell->x, cell->y});
  }
}

void MapCollision::OnOpen(int uid) {
  // The condition stands outside the call because the stack would be gathered before Log could
  // decide anything.
  if (Constants::ENABLE_LOCKSTEP_LOG()) LockStep::Log("MapCollision::OnOpen uid:", uid, BrelmTools::GetStackInfo(20));
  FileLog::Push("Open Door:", uid);
  SetDoorState(uid, ENDoorState::Open);
}

void MapCollision::OnClose(int uid) {
  LockStep::Log("MapCollision::OnClose uid:", uid);
  FileLog::Push("Close Door:", uid);
  SetDoorState(uid, ENDoorState::Close);
}

void MapCollision::OnOneDir(int uid) {
  LockStep::Log("MapCollision::OnOneDir uid:", uid);
  FileLog::Push("OneDir Door:", uid);
  SetDoorState(uid, ENDoorState::OneDir);
}

void MapCollision::RemoveMonster(int uid) {
  const List<VInt2>* positions = m_monsters.get(uid);
  if (!positions) return;
  FileLog::Push("Remove Monster Collision:", uid);
  // Takes back what _MakeDynamicMonsters added, cell by cell, even where two positions fall on the
  // same cell. The list goes only afterwards, as `positions` points to it, and a second call then
  // finds nothing.
  for (const VInt2& position : *positions) AddToCell(position.x.scalari(), position.y.scalari(), -1);
  m_monsters.remove(uid);
}

// ---- Cells and steps

bool MapCollision::CheckMapBlock(int x, int z) const {
  if (m_data.IsEmpty()) return false;
  const int64_t column = int64_t{x} - m_startCol, row = int64_t{z} - m_startRow;
  // Column 0 blocks whatever its count; row 0 has no such rule. Battle results depend on it, so it
  // has to stay the same for all clients.
  return column == 0 || !m_data.Contains(column, row) || m_data(column, row) != 0;
}

bool MapCollision::CheckDoors(int x, int z, int sx, int sz) const {
  // CheckDoorsWithoutDir also makes sure that the cell has an entry, which the at() below needs.
  // Standing in the doorway has no direction and is not stopped.
  if (m_oneDirDoor.empty() || (x == sx && z == sz) || !CheckDoorsWithoutDir(x, z)) return false;
  const Door& door = m_doors.at(m_oneDirDoor.at({x, z}));
  // With x first the angle counts from the z axis towards x. A step from (3, 3) to (3, 4) has
  // angle 0 and passes a door of rotation 0; one from (3, 5) to (3, 4) is half a turn off and is
  // stopped.
  const VFactor travel = IntMath::atan2(x - sx, z - sz);
  return isOffDoorWay(travel.nom * VIntConst::Precision / travel.den, door.m_item->m_yRotation);
}

bool MapCollision::_CheckAngle(int x, int z, int sx, int sz) const {
  // A start cell that is blocked counts like a blocked target. If neither is, the step is free,
  // even a diagonal one between two walls.
  if (!CheckMapBlock(sx, sz) && !CheckBlockAndDoor(sx, sz, x, z)) return false;
  // Across a corner only the cells at its sides stop a step.
  return x == sx || z == sz || CheckBlockAndDoor(sx, sz, x, sz) || CheckBlockAndDoor(sx, sz, sx, z);
}

bool MapCollision::Check(int x, int z, int sx, int sz) const { return Check(VInt3(x, 0, z), VInt3(sx, 0, sz)); }

bool MapCollision::Check(const VInt3& pos, const VInt3& s) const {
  const auto isBlocked = [this](const VInt3& to, const VInt3& from) {
    return _CheckAngle(to.x.scalari(), to.z.scalari(), from.x.scalari(), from.z.scalari());
  };
  if (!isBlocked(pos, s)) return false;
  // Steps between neighbours are settled by the test above. Only longer moves are walked.
  const int cellsX = std::abs(pos.x.scalari() - s.x.scalari()), cellsZ = std::abs(pos.z.scalari() - s.z.scalari());
  if (cellsX <= 1 && cellsZ <= 1) return true;

  // A metre at a time along the longer axis.
  const VInt3 diff = pos - s;
  const VInt length = cellsX < cellsZ ? diff.z : diff.x;
  // Dividing by the signed length makes the longer axis 1, so a negative length turns the step
  // round: a difference of (-4, 2) gives (1, -0.5), and negated (-1, 0.5).
  VInt3 step(diff.x / length, 0, diff.z / length);
  if (length < 0) step = -step;
  VInt3 current = s;
  // One free step is enough to let the move pass. At length 4 three steps are asked, and the walk
  // ends a metre before the target.
  for (VInt left = VInt::Abs(length); left > VInt::One; left -= VInt::One) {
    if (!isBlocked(current + step, current)) return false;
    current += step;
  }
  return true;
}

// ---- Sliding

bool MapCollision::SmoothMove(const VInt3& start, const VInt3& moveDir, VInt moveDis, VInt3& end) const {
  if (m_data.IsEmpty()) return true;
  // The slide below overwrites `end`, but SmoothSlopMove measures from the wanted one.
  const VInt3 origEnd = end;
  const int sx = start.x.scalari(), sz = start.z.scalari();
  int endX = end.x.scalari(), endZ = end.z.scalari();
  if (std::abs(int64_t{sx} - endX) > kLongestSlide || std::abs(int64_t{sz} - endZ) > kLongestSlide) return false;

  const int xStep = stepTowards(start.x, end.x), zStep = stepTowards(start.z, end.z);
  if (const auto hit = GetFirstHit(sx, sz, endX, endZ, xStep, zStep, start, moveDir)) {
    // Along the wall, the slower the more steeply the move meets it.
    end.x = hit->hitXSide ? start.x + VInt(xStep) * (1 - VInt::Abs(moveDir.z)) * moveDis : start.x;
    end.z = hit->hitXSide ? start.z : start.z + VInt(zStep) * (1 - VInt::Abs(moveDir.x)) * moveDis;
    // The free cell in front of the one that was hit, from which SmoothSlopMove looks for a
    // corner.
    endX = hit->hitXSide ? hit->x : hit->x - xStep;
    endZ = hit->hitXSide ? hit->z - zStep : hit->z;
  }
  SmoothSlopMove(endX, endZ, xStep, zStep, start, moveDir, origEnd, end);
  // The end may have moved to the other side of the start, so the steps are worked out anew. With
  // the old ones the loops would run away from it.
  return !GetFirstHit(sx, sz, end.x.scalari(), end.z.scalari(), stepTowards(start.x, end.x),
                      stepTowards(start.z, end.z), start, end - start);
}

std::optional<MapCollision::Hit> MapCollision::GetFirstHit(int sx, int sz, int endX, int endZ, int xStep, int zStep,
                                                           const VInt3& start, const VInt3& moveDelta) const {
  // Cells lie around whole coordinates, so the near edge of cell 2 is at 1.5 when coming from
  // below and at 2.5 from above.
  const VInt halfX = VInt(xStep) >> 1, halfZ = VInt(zStep) >> 1;
  for (int z = sz; z != endZ + zStep; z += zStep) {
    for (int x = sx; x != endX + xStep; x += xStep) {
      // One-way doors are judged by the direction from the start cell, not from the neighbouring
      // one.
      if ((x == sx && z == sz) || !CheckBlockAndDoor(sx, sz, x, z)) continue;
      // Does the line cross one of the cell's two near edges?
      if (x != sx && (start.z + moveDelta.z * (((x - halfX) - start.x) / moveDelta.x)).scalari() == z)
        return Hit{x, z, false};
      if (z != sz && (start.x + moveDelta.x * (((z - halfZ) - start.z) / moveDelta.z)).scalari() == x)
        return Hit{x, z, true};
    }
  }
  return std::nullopt;
}

/// Where a wall ahead meets one at the side, the end is pushed back onto a line across the corner: a wall that runs
/// aslant is a stair of cells, and would stop the walker at each.
void MapCollision::SmoothSlopMove(int endX, int endZ, int xStep, int zStep, const VInt3& start, const VInt3& moveDir,
                                  const VInt3& origEnd, VInt3& end) const {
  constexpr VInt kReach = 4;
  const bool alongX = VInt::Abs(moveDir.x) >= VInt::Abs(moveDir.z);
  // CheckBlock takes the cells of a one-way door for walls here, whichever way the move goes.
  if (!(alongX ? CheckBlock(endX + xStep, endZ) : CheckBlock(endX, endZ + zStep))) return;
  const auto isWallAt = [&](int side) {
    return alongX ? CheckBlock(endX, endZ + side) : CheckBlock(endX + side, endZ);
  };
  const int side = isWallAt(1) ? 1 : isWallAt(-1) ? -1 : 0;
  if (side == 0) return;

  const int cornerX = alongX ? xStep : side, cornerZ = alongX ? side : zStep;
  // Measured along the axes from the point two cells beyond the corner. The centre of the end cell
  // is exactly 4 away, so the slanting line runs through it.
  const VInt distance =
      VInt::Abs(VInt(endX + 2 * cornerX) - origEnd.x) + VInt::Abs(VInt(endZ + 2 * cornerZ) - origEnd.z);
  if (distance > kReach) return;
  // End cell (5, 5), corner towards (+, +), wanted end (5.3, 5.1): the distance to (7, 7) is 1.7 +
  // 1.9 = 3.6, so both axes go back by 0.2 + 0.01, to (5.09, 4.89), just behind the line.
  const VInt back = ((kReach - distance) >> 1) + VInt::Num0_01;
  const VInt3 pushed = origEnd + VInt3(back * -cornerX, 0, back * -cornerZ);
  const int x = pushed.x.scalari(), z = pushed.z.scalari();
  // If the pushed end falls into another cell that is blocked, the move stops at the start when
  // the side wall lies in its direction. Otherwise the earlier slide stands.
  if ((x == endX && z == endZ) || !CheckBlock(x, z)) {
    end = pushed;
  } else if (side == (alongX ? zStep : xStep)) {
    end = start;
  }
}

// ---- For developers

void MapCollision::ShowColliders() {
  if (removeCubes(m_colliders) || m_data.IsEmpty()) return;
  constexpr int kReach = 200;
  const Vector3 born = MapDatas::Instance()->GetPlayBornPos();
  const int bornX = truncateTo<int16_t>(born.x), bornZ = truncateTo<int16_t>(born.z);
  for (int z = std::max(bornZ - kReach, 0); z < bornZ + kReach; ++z) {
    for (int x = std::max(bornX - kReach, 0); x < bornX + kReach; ++x) {
      // Cells enclosed on four sides get no cube, so only the outline of the blocked areas is
      // drawn.
      const bool isInside =
          CheckBlock(x - 1, z) && CheckBlock(x + 1, z) && CheckBlock(x, z - 1) && CheckBlock(x, z + 1);
      if (CheckBlock(x, z) && !isInside) m_colliders.add(cubeOnCell(x, z));
    }
  }
}

void MapCollision::ShowDoorColliders() {
  if (removeCubes(m_doorColliders) || !m_map) return;
  for (const auto& item : m_map->m_mapItemList) {
    const Door* door = typeOf(*item) == PointType::PT_Door ? m_doors.get(item->m_uid) : nullptr;
    if (door && door->m_state != ENDoorState::OneDir) continue;
    for (const auto& cell : item->colliderArea) m_doorColliders.add(cubeOnCell(cell->x, cell->y));
  }
}

void MapCollision::LogData() const {
  FileLog::Push("StarRow:", m_startRow);
  FileLog::Push("StarCol:", m_startCol);
  FileLog::Push("RowCount:", m_data.CountZ());
  FileLog::Push("ColCount:", m_data.CountX());
  for (int row = 0; row < m_data.CountZ(); ++row) {
    std::string line;
    for (int column = 0; column < m_data.CountX(); ++column)
      line += concat(column ? "," : "", int{m_data(column, row)});
    FileLog::Push(line);
  }
}

}  // namespace brelm
