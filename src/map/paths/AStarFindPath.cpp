/*
 * Turns positions into cells, searches them through an ICollideInfo and hands the way back as
 * positions. Search sets up the start, _SearchImpl picks the cheapest open cell, and _CheckNode
 * tries one step from it, which opens a cell or ends the search. The parents then give the way,
 * written end first into m_reversePath. Nodes, lists and result belong to the object, so two
 * searches must not overlap. The other FindPath reads the corners from the navigation mesh
 * instead.
 */
#include "map/paths/AStarFindPath.h"

#include "core/logging/FileLog.h"
#include "core/settings/Constants.h"
#include "engine/navigation/Navigation.h"
#include "engine/scene/Clock.h"
#include "map/collision/MapCollision.h"

namespace brelm {

namespace {

constexpr int kNeighbours = 8, kLongestPath = 1001;

struct Offset {
  int x, y;
};
/// The order in which a cell tries its neighbours, by where the target lies.
constexpr Offset kSearchOrder[][kNeighbours] = {
    {{0, 1}, {-1, 1}, {1, 1}, {-1, 0}, {1, 0}, {-1, -1}, {1, -1}, {0, -1}},  // Top
    {{0, -1}, {-1, -1}, {1, -1}, {-1, 0}, {1, 0}, {-1, 1}, {1, 1}, {0, 1}},  // Bottom
    {{1, 0}, {1, 1}, {1, -1}, {0, 1}, {0, -1}, {-1, 1}, {-1, -1}, {-1, 0}},  // Right
    {{1, 1}, {0, 1}, {1, 0}, {-1, 1}, {1, -1}, {-1, 0}, {0, -1}, {-1, -1}},  // Top right
    {{1, -1}, {1, 0}, {0, -1}, {1, 1}, {-1, -1}, {0, 1}, {-1, 0}, {-1, 1}},  // Bottom right
    {{-1, 0}, {-1, 1}, {-1, -1}, {0, 1}, {0, -1}, {1, 1}, {1, -1}, {1, 0}},  // Left
    {{-1, 1}, {0, 1}, {-1, 0}, {1, 1}, {-1, -1}, {1, 0}, {0, -1}, {1, -1}},  // Top left
    {{-1, -1}, {-1, 0}, {0, -1}, {-1, 1}, {1, -1}, {0, 1}, {1, 0}, {1, 1}},  // Bottom left
};

/// The line of that table.
uint8_t findTypeOf(int x, int y, int toX, int toY) {
  // The same column gives 0 or 1. Otherwise the lines to the right start at 2 and those to the
  // left at 5, plus 0 for level, 1 for above, 2 for below. From (3, 3) to (1, 5) that is 5 + 1 =
  // 6, whose first offset is {-1, 1}.
  if (toX == x) return toY > y ? 0 : 1;
  return static_cast<uint8_t>((toX > x ? 2 : 5) + (toY == y ? 0 : toY > y ? 1 : 2));
}

}  // namespace

// The fixed arguments of one search. It refers to the caller's objects, so it must not outlive the
// call to Search.
struct AStarFindPath::Query {
  int toX, toY;
  const ICollideInfo& collide;
  const Ptr<Object>& param;
  int maxStepCount, maxWeight, distance;
};

const Ptr<AStarFindPath>& AStarFindPath::Instance() {
  struct One {
    Ptr<AStarFindPath> instance = make<AStarFindPath>();
  };
  return processState<One>().instance;
}

List<VInt3> AStarFindPath::FindPath(const VInt3& start, const VInt3& target, bool isPlayer) {
  constexpr bool kUseNear = true;
  Search(start.x.scalari(), start.z.scalari(), target.x.scalari(), target.z.scalari(), *MapCollision::Instance(),
         nullptr, kUseNear, isPlayer ? PlayerMaxStepCount : MonsterMaxStepCount, 0, 0);
  List<VInt3> path;
  path.reserve(m_reversePath.size());
  for (auto cell = m_reversePath.rbegin(); cell != m_reversePath.rend(); ++cell)
    path.add(VInt3(AStarFindPathPosition::GetX(*cell), 0, AStarFindPathPosition::GetY(*cell)));
  if (!path.empty() && (path.back() - target).Magnitude() > Constants::DEFAULT_NAV_STOPPING_DISTANCE_VINT)
    path.back() = target;
  return path;
}

const List<VInt3>& AStarFindPath::FindPath(const VInt3& start, const VInt3& target) {
  const NavigationPath path = Navigation::path(start.vec3(), target.vec3());
  // Two corners are just start and target, with nothing to walk around. A path that is not
  // complete gets the same answer.
  if (path.status != NavigationPath::Status::Complete || path.corners.count() < 3) return m_cacheNavCorners = {target};
  m_cacheNavCorners.clear();
  for (int i = 1; i < path.corners.count(); ++i) m_cacheNavCorners.add(VInt3(path.corners[i]));
  return m_cacheNavCorners;
}

bool AStarFindPath::Search(int sx, int sy, int toX, int toY, const ICollideInfo& collide, const Ptr<Object>& param,
                           bool failedUseNear, int maxStepCount, int maxWeight, int distance) {
  CountSearch(sx, sy, toX, toY);
  m_reversePath.clear();
  // Comes before the check of the start, so it succeeds even on a cell where nobody can stand.
  if (sx == toX && sy == toY) {
    m_reversePath.add(AStarFindPathPosition::Make(sx, sy));
    return true;
  }
  if (!collide.CheckStand(sx, sy, param) || (!failedUseNear && !collide.CheckStand(toX, toY, param))) return false;

  // Cleared together, because the map, the open list and m_nearest point into m_nodes. That is a
  // deque since appending to it leaves the addresses of its elements valid.
  m_nodes.clear();
  m_nodeMap.clear();
  m_openNodeList.clear();
  m_nearest = nullptr;
  const Query query{toX, toY, collide, param, maxStepCount, maxWeight, distance};
  Node& start = NodeAt(query, sx, sy);
  start.m_weight = start.m_h = collide.GetHeuristic(sx, sy, toX, toY);
  Open(start);

  const Node* reached = _SearchImpl(query);
  if (!reached && !failedUseNear) return false;
  // A search that failed has closed at least the start, so m_nearest is set by now.
  for (const Node* node = reached ? reached : m_nearest; node != &start && m_reversePath.count() < kLongestPath;
       node = node->m_parent)
    m_reversePath.add(AStarFindPathPosition::Make(node->X, node->Y));
  m_reversePath.add(AStarFindPathPosition::Make(sx, sy));
  return reached;
}

/// The log tells how many searches a second had.
void AStarFindPath::CountSearch(int sx, int sy, int toX, int toY) {
  ++m_SearchCount;
  const int64_t second = Clock::unixMilliseconds() / 1000;
  const int64_t before = std::exchange(m_time, second);
  if (before == second || before == 0) return;
  FileLog::Push("AStarFindPath:", m_SearchCount, sx, sy, toX, toY);
  m_SearchCount = 1;
}

AStarFindPath::Node& AStarFindPath::NodeAt(const Query& query, int x, int y) {
  Node*& node = m_nodeMap[AStarFindPathPosition::Make(x, y)];
  if (!node) node = &m_nodes.emplace_back(Node{.X = x, .Y = y, .m_findType = findTypeOf(x, y, query.toX, query.toY)});
  return *node;
}

/// Behind all of its weight: of equals the latest goes first.
void AStarFindPath::Open(Node& node) {
  // The caller has already changed the weight, so an open node must leave its old place before the
  // binary search, which needs descending order. Into 30, 20, 10 another 20 goes between 20 and
  // 10.
  if (std::exchange(node.m_isOpen, true)) std::erase(m_openNodeList, &node);
  m_openNodeList.insert(std::ranges::upper_bound(m_openNodeList, node.m_weight, std::greater(), &Node::m_weight),
                        &node);
}

AStarFindPath::Node* AStarFindPath::_SearchImpl(const Query& query) {
  while (!m_openNodeList.empty()) {
    Node& node = *m_openNodeList.back();
    if (node.m_parent) node.m_step = node.m_parent->m_step + 1;
    // With a limit of 20, a cell at step 19 still tries its neighbours, but one at step 20 is
    // closed at once.
    if (query.maxStepCount < 1 || node.m_step < query.maxStepCount) {
      const Offset offset = kSearchOrder[node.m_findType][node.m_findStep++];
      if (Node* reached = _CheckNode(query, node, node.X + offset.x, node.Y + offset.y)) return reached;
      // The node stays open and remembers its place in the order. A neighbour just opened at no
      // greater weight now lies behind it and goes first.
      if (node.m_findStep < kNeighbours) continue;
    }
    // Looked for from the back, as the last neighbour tried may have been put behind it.
    m_openNodeList.erase(std::find(m_openNodeList.rbegin(), m_openNodeList.rend(), &node).base() - 1);
    node.m_isClosed = true;
    if (!m_nearest || std::pair(node.m_h, node.m_weight) < std::pair(m_nearest->m_h, m_nearest->m_weight))
      m_nearest = &node;
  }
  return nullptr;
}

/// Tries one step. Answers with its cell when that ends the search.
AStarFindPath::Node* AStarFindPath::_CheckNode(const Query& query, Node& parent, int x, int y) {
  const ICollideInfo& collide = query.collide;
  const auto canStep = [&](int toX, int toY) { return collide.CheckPass(parent.X, parent.Y, toX, toY, query.param); };
  const bool isDiagonal = x != parent.X && y != parent.Y;
  // A diagonal step needs both cells beside it as well: (2, 2) to (3, 3) also asks for (2, 3) and
  // (3, 2), so no corner is cut.
  if (!canStep(x, y) || (isDiagonal && !(canStep(parent.X, y) && canStep(x, parent.Y)))) return nullptr;

  const bool isEnd =
      (x == query.toX && y == query.toY) ||
      (query.distance >= 1 && collide.CheckFinish(x, y, query.toX, query.toY, query.param, query.distance));
  const int g = parent.m_g + collide.GetG(parent.X, parent.Y, x, y);
  const int h = isEnd ? 0 : collide.GetHeuristic(x, y, query.toX, query.toY);
  if (query.maxWeight >= 1 && g + h > query.maxWeight) return nullptr;
  Node& node = NodeAt(query, x, y);
  // An end is taken by the first route that touches it, even if a cheaper one might follow. An
  // open cell changes its parent only for a strictly lower weight.
  if (!isEnd && (node.m_isClosed || (node.m_isOpen && g + h >= node.m_weight))) return nullptr;
  node.m_parent = &parent;
  node.m_g = g;
  node.m_h = h;
  node.m_weight = g + h;
  if (isEnd) return &node;
  Open(node);
  return nullptr;
}

}  // namespace brelm
