#pragma once
#include "view/shadows/Frustum.h"

namespace engine {
class SceneObject;
}  // namespace engine

namespace brelm {

class ObjData;

/// The standing things of a scene by their place on the ground. A record lies in the smallest node that is alone in
/// touching it; what reaches beyond the tree lies in the root and is always tested itself.
class QuadTree : public Object {
 public:
  QuadTree(const Bounds& bound, int maxDepth) : root{bound}, maxDepth(maxDepth) {}

  void InsertObj(const Ptr<ObjData>& record);
  /// The first record of that object.
  void RemoveObj(const Ptr<SceneObject>& go) { Remove(root, go); }
  /// All that is valid and not outside; good until the next call.
  const List<ObjData*>& Cull(const Frustum& frustum);

 private:
  struct Node {
    Bounds bound;
    /// None, or four.
    std::vector<Node> childList;
    List<Ptr<ObjData>> objList;
  };

  /// None when the box touches several children.
  static Node* ChildFor(Node& node, const Bounds& box);
  /// Quarters it on the ground; each child has its whole height.
  static void CerateChild(Node& node);
  static bool Remove(Node& node, const Ptr<SceneObject>& go);
  void Collect(const Node& node, const Frustum& frustum, bool isInside);

  Node root;
  int maxDepth;
  List<ObjData*> cullingResult;
};

}  // namespace brelm
