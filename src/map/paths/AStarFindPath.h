#pragma once
#include <deque>
#include <unordered_map>
#include "math/VInt3.h"

namespace brelm {

class ICollideInfo;

/// A cell as one number.
struct AStarFindPathPosition {
  static constexpr int64_t Make(int x, int y) { return int64_t{y} << 32 | static_cast<uint32_t>(x); }
  static constexpr int GetX(int64_t p) { return static_cast<int>(p); }
  static constexpr int GetY(int64_t p) { return static_cast<int>(p >> 32); }
  static constexpr int64_t SetX(int64_t p, int x) { return Make(x, GetY(p)); }
  static constexpr int64_t SetY(int64_t p, int y) { return Make(GetX(p), y); }
};

/// Finds the ways that actors walk: over the collision grid for battle logic, over the navigation mesh for the rest.
///
/// The search on the grid is A* with two twists. A cell tries one neighbour at a time, those towards the target first,
/// so that open ground costs hardly more cells than the way has; and who cannot get there gets as near as he can.
class AStarFindPath : public Object {
 public:
  /// How many cells a way may have.
  static constexpr int MonsterMaxStepCount = 20, PlayerMaxStepCount = 64;

  static const Ptr<AStarFindPath>& Instance();

  /// The centres of the cells from the start's on, at height 0. Where they end too far from the target, it takes the
  /// place of the last. Empty when nobody can stand at the start.
  List<VInt3> FindPath(const VInt3& start, const VInt3& target, bool isPlayer);
  /// The corners behind the start on the mesh, or just the target. The next call overwrites the answer.
  const List<VInt3>& FindPath(const VInt3& start, const VInt3& target);

  /// Tells whether the target, or a cell within `distance` of it, was reached. If not, `failedUseNear` makes the path
  /// lead to the nearest cell. Limits below 1 are none.
  bool Search(int sx, int sy, int toX, int toY, const ICollideInfo& collide, const Ptr<Object>& param,
              bool failedUseNear, int maxStepCount, int maxWeight, int distance);
  /// Of the last search, from its end back to its start; see AStarFindPathPosition.
  const List<int64_t>& GetReversePath() const { return m_reversePath; }

 private:
  struct Node {
    int X = 0, Y = 0;
    Node* m_parent = nullptr;
    /// Cost from the start, guess of the rest, and their sum.
    int m_g = 0, m_h = 0, m_weight = 0;
    int m_step = 0;
    /// Where the target lies, and how many neighbours were tried.
    uint8_t m_findType = 0, m_findStep = 0;
    bool m_isOpen = false, m_isClosed = false;
  };
  struct Query;

  void CountSearch(int sx, int sy, int toX, int toY);
  Node& NodeAt(const Query& query, int x, int y);
  void Open(Node& node);
  Node* _SearchImpl(const Query& query);
  Node* _CheckNode(const Query& query, Node& parent, int x, int y);

  std::deque<Node> m_nodes;
  /// Only looked into, never walked.
  std::unordered_map<int64_t, Node*> m_nodeMap;
  /// The cheapest last.
  std::vector<Node*> m_openNodeList;
  /// Of the closed ones, the nearest to the target.
  Node* m_nearest = nullptr;
  List<int64_t> m_reversePath;
  List<VInt3> m_cacheNavCorners;
  int m_SearchCount = 0;
  int64_t m_time = 0;
};

}  // namespace brelm
