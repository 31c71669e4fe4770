/*
 * Runs A* over a grid of weighted cells read from a map. AttachNavMap has to fill the grid first;
 * GetRowIndex then turns positions into cells, and CanReachable decides which steps FindPath and
 * the checks allow. FindPath keeps costs and parents in the grid's own cells and its answer in
 * m_pathList, so calls share them and must not overlap.
 */
#include "map/paths/AStarPath.h"

#include "map/MapPoint.h"

namespace brelm {

void AStarPath::AttachNavMap(const Ptr<ReqMap>& map) {
  m_map = {};
  if (!map || !map->m_navInfo) return;
  const ReqNavInfo& info = *map->m_navInfo;
  // Written this way round, the test turns away NaN as well as zero and negative sizes.
  if (!(info.m_navRectSize > 0)) return Log::error("The cells of the map's navigation grid have no size");
  guard([&] { m_map = Grid<Node>(info.m_navAreaX, info.m_navAreaZ); });

  m_cellSize = info.m_navRectSize;
  const Vector3 base = vectorOf(info.m_basePos);
  // The base is the centre of cell (0, 0), so the grid begins half a cell before it.
  m_originPos = base - Vector3(m_cellSize / 2, 0, m_cellSize / 2);
  for (int x = 0; x < m_map.CountX(); ++x) {
    for (int y = 0; y < m_map.CountZ(); ++y)
      m_map(x, y) = {.m_x = x,
                     .m_y = y,
                     .m_position = base + Vector3(static_cast<float>(x), 0, static_cast<float>(y)) * m_cellSize};
  }
  for (const int entry : info.m_navList) {
    // The last digit is the weight, the three before it are y, the rest is x: 120345 is cell (12,
    // 34) with weight 5. Cells without an entry keep 0 and are walls.
    const int x = entry / 10000, y = entry / 10 % 1000;
    if (entry >= 0 && m_map.Contains(x, y)) {
      m_map(x, y).m_weight = entry % 10;
    } else {
      Log::error(concat("The navigation entry ", entry, " lies outside the map's grid"));
    }
  }
}

// ---- Cells

int AStarPath::GetRowIndex(float originX, float posX) const {
  // Rounds down and not towards zero, so that a place just short of the origin is outside: with
  // origin 1 and size 2, 0.5 gives -1, while 7 and -7 both give 3.
  return truncateTo<int32_t>(std::floor((std::abs(posX) - std::abs(originX)) / m_cellSize));
}

AStarPath::Node AStarPath::NodeOutsideGrid(const Vector3& pos) const {
  // Far enough outside any grid, and near enough for costs to stay numbers.
  const auto bounded = [](int index) { return std::clamp(index, -(1 << 25), 1 << 25); };
  return {.m_x = bounded(GetRowIndex(m_originPos.x, pos.x)),
          .m_y = bounded(GetColIndex(m_originPos.z, pos.z)),
          .m_position = pos};
}

const AStarPath::Node* AStarPath::GetNode(const Vector3& pos) const {
  const Node cell = NodeOutsideGrid(pos);
  return m_map.Contains(cell.m_x, cell.m_y) ? &m_map(cell.m_x, cell.m_y) : nullptr;
}

template <class Use>
void AStarPath::ForNeighbours(const Node& node, Use use) const {
  for (int x = node.m_x - 1; x <= node.m_x + 1; ++x) {
    for (int y = node.m_y - 1; y <= node.m_y + 1; ++y) {
      if (m_map.Contains(x, y) && (x != node.m_x || y != node.m_y)) use(x, y);
    }
  }
}

bool AStarPath::CanReachable(const Node* dest, const Node* cur) const {
  // The weight of `cur` is not asked for, so one who stands in a wall can leave it. A diagonal
  // step fails only when both cells beside it are walls.
  if (!dest || !cur || dest->m_weight == 0) return false;
  const bool isDiagonal = std::abs(cur->m_x - dest->m_x) == 1 && std::abs(cur->m_y - dest->m_y) == 1;
  return !isDiagonal || !IsWall(dest->m_x, cur->m_y) || !IsWall(cur->m_x, dest->m_y);
}

bool AStarPath::CheckReachable(const Vector3& pos) const {
  const Node* node = GetNode(pos);
  return node && node->m_weight != 0;
}

bool AStarPath::CanAllNeighbourReachable(const Vector3& pos) const {
  const Node* node = GetNode(pos);
  bool all = node;
  if (node) ForNeighbours(*node, [&](int x, int y) { all &= CanReachable(&m_map(x, y), node); });
  return all;
}

// ---- Paths

int AStarPath::GetHWeights(const Node& a, const Node& b) {
  // Straight steps count 10 and diagonal ones 14: a distance of 3 by 1 gives 40 - 6 = 34, two
  // straight and one diagonal.
  const int dx = std::abs(a.m_x - b.m_x), dy = std::abs(a.m_y - b.m_y);
  return (dx + dy) * 10 - std::min(dx, dy) * 6;
}

int AStarPath::GetGWeights(const Node& from, const Node& to) const {
  if (from.m_x == to.m_x || from.m_y == to.m_y) return 10;
  // Squeezing past a corner is a last resort.
  return IsWall(to.m_x, from.m_y) || IsWall(from.m_x, to.m_y) ? 100 : 14;
}

const List<Vector3>& AStarPath::FindPath(const Vector3& curPos, const Vector3& desPos) {
  const Node destination = NodeOutsideGrid(desPos);
  Node start = NodeOutsideGrid(curPos);
  start.H = GetHWeights(start, destination);

  enum Mark : uint8_t { Unseen, Open, Closed };
  // New for each call, so that G, H and Parent from an earlier search are not read before they are
  // set again.
  Grid<Mark> marks(m_map.CountX(), m_map.CountZ());
  std::vector<Node*> open{&start};
  const Node* end = &start;
  // A cell that is closed never changes, so the rest of the map need not be seen once the destination is.
  while (!open.empty() && end->H > 0) {
    const auto cheapest = std::ranges::min_element(open, {}, &Node::F);
    const Node& node = **cheapest;
    open.erase(cheapest);
    if (marks.Contains(node.m_x, node.m_y)) marks(node.m_x, node.m_y) = Closed;
    // Keeps the nearest closed cell so far, where the path ends if the destination cannot be
    // reached.
    if (node.H < end->H) end = &node;
    ForNeighbours(node, [&](int x, int y) {
      Node& next = m_map(x, y);
      const int g = node.G + GetGWeights(node, next);
      if (marks(x, y) == Closed || !CanReachable(&next, &node) || (marks(x, y) == Open && g >= next.G)) return;
      next.G = g;
      next.H = GetHWeights(next, destination);
      // The start is no cell of the grid and ends with this call.
      next.Parent = &node == &start ? nullptr : &node;
      // Each cell is queued once. A cheaper route needs no reordering, as the list is unsorted and
      // searched anew each round.
      if (std::exchange(marks(x, y), Open) == Unseen) open.push_back(&next);
    });
  }

  m_pathList.clear();
  // Leaves the list empty when no cell is nearer than the start.
  for (; end && end != &start; end = end->Parent) m_pathList.add(end->m_position);
  std::ranges::reverse(m_pathList);
  if (m_debugEnable) {
    std::string text = concat("FindPath[", m_pathList.count(), "]: ");
    for (const Vector3& point : m_pathList) text += concat("(", point.x, ", ", point.y, ", ", point.z, "),");
    Log::plain(text);
  }
  return m_pathList;
}

void AStarPath::DebugLast() const {
  const int count = m_pathList.count();
  if (count >= 2) Log::plain(concat("DebugLast:", CheckPass(m_pathList[count - 2], m_pathList[count - 1])));
}

}  // namespace brelm
