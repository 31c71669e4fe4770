#pragma once
#include <unordered_map>
#include "math/VInt3.h"
#include "math/geometry/VRect.h"

namespace brelm {

class BaseSceneActor;

/// The actors of a map by the rectangles that they cover, so that who asks for an area looks at its neighbourhood
/// only. Nodes reach `looseness` beyond their squares: an actor on a border need not stay high up, nor change nodes at
/// every step. The tree grows towards actors outside it.
///
/// Sums and hashes of a battle depend on the order of an answer; the same calls give the same order on every client.
class BoundsQuadTree {
 public:
  /// Nodes whose halves would be smaller than `minNodeSize` do not split.
  BoundsQuadTree(VInt initialWorldSize, const VInt2& initialWorldPos, VInt minNodeSize, VInt looseness);
  ~BoundsQuadTree();

  /// In place of where it was. One that is more than 10,000 metres away is left out.
  void Add(BaseSceneActor* actor, const VRect& bounds);
  bool Remove(BaseSceneActor* actor);
  /// Moves or adds.
  void UpdateObj(BaseSceneActor* actor, const VRect& bound);
  void Clear();

  /// Those that overlap; touching is not enough. The next query overwrites the answer.
  const List<BaseSceneActor*>& QueryObjects(const VRect& rect);
  const List<BaseSceneActor*>& QueryObjects(const VInt3& pos, VInt radius);
  /// Somebody else overlaps the rectangle.
  bool IsColliding(const BaseSceneActor* actor, const VRect& rect) const;

  int Count() const { return static_cast<int>(obj2Node.size()); }
  VRect GetMaxBounds() const;

 private:
  struct Entry;
  struct Node;

  std::unique_ptr<Node> NewNode(VInt baseLength, const VInt2& center, Node* parent) const;
  void Grow(const VInt2& direction);
  void SubAdd(Node& node, Entry entry);
  void Split(Node& node);
  void Merge(Node& node);
  void Shrink();

  const VInt initialSize, minSize, looseness;
  const VInt2 initialCenter;
  std::unique_ptr<Node> rootNode;
  /// By serial id. Only looked into, never walked.
  std::unordered_map<int64_t, Node*> obj2Node;
  List<BaseSceneActor*> m_queryResultCache;
};

}  // namespace brelm
