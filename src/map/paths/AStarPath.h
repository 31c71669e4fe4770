#pragma once
#include "engine/math/Vector3.h"
#include "map/collision/Grid.h"

namespace brelm {

struct ReqMap;

/// Ways over the navigation grid of a map file, in floats and so not for battle logic. Until a map is attached nothing
/// can be reached. Coordinates count by their amounts: the grid is mirrored at both axes.
class AStarPath {
 public:
  struct Node {
    int F() const { return G + H; }

    int m_x = 0, m_y = 0;
    /// 0: nobody walks here.
    int m_weight = 0;
    Vector3 m_position;
    int G = 0, H = 0;
    const Node* Parent = nullptr;
  };

  static AStarPath* Instance() { return &processState<AStarPath>(); }

  /// Entries outside the grid are logged and passed over; so is a grid of an impossible size.
  void AttachNavMap(const Ptr<ReqMap>& map);

  bool CheckPass(const Vector3& s, const Vector3& t) const { return CanReachable(GetNode(t), GetNode(s)); }
  bool CheckReachable(const Vector3& pos) const;
  bool CanAllNeighbourReachable(const Vector3& pos) const;
  /// The centres of the cells behind the start, up to the one nearest to the destination. The next call overwrites it.
  const List<Vector3>& FindPath(const Vector3& curPos, const Vector3& desPos);

  /// nullptr outside the grid.
  const Node* GetNode(const Vector3& pos) const;
  int GetRowIndex(float originX, float posX) const;
  int GetColIndex(float originZ, float posZ) const { return GetRowIndex(originZ, posZ); }

  void DebugLast() const;
  bool m_debugEnable = false;

 private:
  Node NodeOutsideGrid(const Vector3& pos) const;
  template <class Use>
  void ForNeighbours(const Node& node, Use use) const;
  bool IsWall(int x, int y) const { return m_map.Contains(x, y) && m_map(x, y).m_weight == 0; }
  bool CanReachable(const Node* dest, const Node* cur) const;
  int GetGWeights(const Node& from, const Node& to) const;
  static int GetHWeights(const Node& a, const Node& b);

  Grid<Node> m_map;
  float m_cellSize = 1;
  Vector3 m_originPos;
  List<Vector3> m_pathList;
};

}  // namespace brelm
