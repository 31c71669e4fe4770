/*
 * Turns the bytes of a map's height and area files into grids and back. Each reader has a writer
 * that mirrors it. The parts follow one another without offsets, so both sides must keep the same
 * order: height limits, heights, collider limits, blocked runs. The area file carries no limits,
 * so its size comes from heights that are already decoded.
 */
#include "map/collision/GroundFile.h"

#include "core/files/ByteReader.h"

namespace brelm {

namespace {

/// Reads from and to along x and z, and makes the grid between them.
template <class Cell>
Grid<Cell> readLimits(ByteReader& reader, VInt cellSize, VInt2& start) {
  VInt limits[4];
  for (VInt& limit : limits) limit = VInt::Raw(reader.ReadInt32());
  start = {limits[0], limits[2]};
  return Grid<Cell>(((limits[1] - limits[0]) / cellSize).scalari(), ((limits[3] - limits[2]) / cellSize).scalari());
}

template <class Cell>
void writeLimits(std::string& bytes, const Grid<Cell>& grid, VInt cellSize, const VInt2& start) {
  // The far limits are worked out from start and count, so that readLimits gets the same count
  // back.
  for (const VInt limit : {start.x, start.x + cellSize * grid.CountX(), start.y, start.y + cellSize * grid.CountZ()})
    appendLittleEndian(bytes, limit.v());
}

/// A value of `blank` or less is followed by the number of blank cells behind it.
void readCells(ByteReader& reader, std::vector<int32_t>& cells, int32_t blank) {
  // With blank 0 the numbers 7, 0, 2, 5 give the cells 7, 0, 0, 0, 5. A negative run counts as
  // none and one that is too long ends with the grid, so wrong numbers cannot write past it.
  for (size_t i = 0; i < cells.size();) {
    const int32_t value = cells[i++] = reader.ReadInt32();
    if (value > blank) continue;
    const size_t run = std::min<size_t>(std::max(reader.ReadInt32(), 0), cells.size() - i);
    std::fill_n(cells.begin() + static_cast<ptrdiff_t>(i), run, blank);
    i += run;
  }
}

void writeCells(std::string& bytes, const std::vector<int32_t>& cells, int32_t blank) {
  for (size_t i = 0; i < cells.size();) {
    appendLittleEndian(bytes, cells[i]);
    if (cells[i++] > blank) continue;
    int32_t run = 0;
    // Only cells equal to `blank` join the run. One below it starts a pair of its own, or reading
    // would turn it into `blank`.
    for (; i < cells.size() && cells[i] == blank; ++i) ++run;
    appendLittleEndian(bytes, run);
  }
}

void readBlockedRuns(ByteReader& reader, Grid<uint8_t>& blocked) {
  int32_t start = 0, end = 0;
  const auto readRun = [&] {
    if (reader.Left() < 2 * sizeof(int32_t)) return false;
    start = reader.ReadInt32();
    end = reader.ReadInt32();
    return true;
  };
  if (!readRun()) return;
  // The pairs 2, 4 and 6, 7 block the cells 2, 3 and 6. Cells count with x fastest here, unlike
  // the order of Cells(), hence the division by CountX().
  for (int cell = 0; cell < blocked.CountX() * blocked.CountZ(); ++cell) {
    // The cell at the end of a run is free even when the next run begins with it.
    if (cell < end) {
      blocked(cell % blocked.CountX(), cell / blocked.CountX()) = cell >= start;
    } else if (!readRun()) {
      return;
    }
  }
}

void writeBlockedRuns(std::string& bytes, const Grid<uint8_t>& blocked) {
  const int count = blocked.CountX() * blocked.CountZ();
  bool isInRun = false;
  // The extra turn at `count` closes a run that reaches the last cell, so that the numbers come in
  // pairs.
  for (int cell = 0; cell <= count; ++cell) {
    const bool isBlocked = cell < count && blocked(cell % blocked.CountX(), cell / blocked.CountX());
    if (std::exchange(isInRun, isBlocked) != isBlocked) appendLittleEndian(bytes, cell);
  }
}

}  // namespace

GroundFile GroundFile::Decode(std::string_view heightFile) {
  ByteReader reader(heightFile);
  GroundFile ground;
  ground.heights = readLimits<int32_t>(reader, kHeightCell, ground.heightStart);
  readCells(reader, ground.heights.Cells(), kHole);
  ground.blocked = readLimits<uint8_t>(reader, kColliderCell, ground.colliderStart);
  readBlockedRuns(reader, ground.blocked);
  return ground;
}

Grid<int32_t> GroundFile::DecodeAreas(std::string_view areaFile) const {
  ByteReader reader(areaFile);
  Grid<int32_t> areas(heights.CountX(), heights.CountZ());
  readCells(reader, areas.Cells(), 0);
  return areas;
}

std::string GroundFile::Encode() const {
  std::string bytes;
  writeLimits(bytes, heights, kHeightCell, heightStart);
  writeCells(bytes, heights.Cells(), kHole);
  writeLimits(bytes, blocked, kColliderCell, colliderStart);
  writeBlockedRuns(bytes, blocked);
  return bytes;
}

std::string GroundFile::EncodeAreas(const Grid<int32_t>& areas) {
  std::string bytes;
  writeCells(bytes, areas.Cells(), 0);
  return bytes;
}

}  // namespace brelm
