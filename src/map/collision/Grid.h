#pragma once
#include "Ground.h"

namespace brelm {

/// Cells over the ground, by their numbers along x and z. Size and cells change together; an empty grid contains
/// nothing.
template <class Cell>
class Grid {
 public:
  /// A square of four thousand cells a side. Sizes come from files, and files may lie.
  static constexpr int64_t kMostCells = 1 << 24;

  Grid() = default;
  /// Throws FormatError for a negative or absurd size.
  Grid(int64_t countX, int64_t countZ) {
    if (std::min(countX, countZ) < 0 || std::max(countX, countZ) > kMostCells || countX * countZ > kMostCells)
      throw FormatError(concat("a map cannot have ", countX, " by ", countZ, " cells"));
    m_countX = static_cast<int>(countX);
    m_countZ = static_cast<int>(countZ);
    m_cells.resize(static_cast<size_t>(countX * countZ));
  }

  int CountX() const { return m_countX; }
  int CountZ() const { return m_countZ; }
  bool IsEmpty() const { return m_cells.empty(); }
  bool Contains(int64_t x, int64_t z) const { return x >= 0 && x < m_countX && z >= 0 && z < m_countZ; }

  /// For cells that it contains.
  Cell& operator()(int64_t x, int64_t z) { return m_cells[static_cast<size_t>(x * m_countZ + z)]; }
  const Cell& operator()(int64_t x, int64_t z) const { return m_cells[static_cast<size_t>(x * m_countZ + z)]; }

  /// For each x all z.
  std::vector<Cell>& Cells() { return m_cells; }
  const std::vector<Cell>& Cells() const { return m_cells; }

  friend bool operator==(const Grid&, const Grid&) = default;

 private:
  int m_countX = 0, m_countZ = 0;
  std::vector<Cell> m_cells;
};

}  // namespace brelm
