/*
 * Sorts records into nodes by their place on the ground and gathers those that a frustum may see.
 * Insertion goes down while exactly one child touches the box, making children as it goes. `Cull`
 * walks the same nodes and refills one shared list with pointers to records that the tree keeps.
 */
#include "view/shadows/QuadTree.h"

#include "engine/scene/SceneObject.h"
#include "view/shadows/ObjData.h"

namespace brelm {

void QuadTree::InsertObj(const Ptr<ObjData>& record) {
  Node* node = &root;
  if (root.bound.contains(record->bounds.min()) && root.bound.contains(record->bounds.max())) {
    for (int depth = 0; depth < maxDepth; ++depth) {
      Node* child = ChildFor(*node, record->bounds);
      if (!child) break;
      node = child;
    }
  }
  node->objList.add(record);
}

void QuadTree::CerateChild(Node& node) {
  // A node of 64 by 10 by 64 gets four children of 32 by 10 by 32, their centres 16 away from its
  // own along x and z.
  const Vector3 size = Vector3::scale(node.bound.size(), {0.5f, 1, 0.5f});
  for (const float x : {-0.5f, 0.5f}) {
    for (const float z : {-0.5f, 0.5f})
      node.childList.push_back({Bounds(node.bound.center + Vector3(x * size.x, 0, z * size.z), size)});
  }
}

QuadTree::Node* QuadTree::ChildFor(Node& node, const Bounds& box) {
  if (node.childList.empty()) CerateChild(node);
  Node* only = nullptr;
  for (Node& child : node.childList) {
    // The exchange returns the child found before, so a second touching child ends the search with
    // none.
    if (child.bound.intersects(box) && std::exchange(only, &child)) return nullptr;
  }
  return only;
}

bool QuadTree::Remove(Node& node, const Ptr<SceneObject>& go) {
  return std::ranges::any_of(node.objList, [&](const Ptr<ObjData>& record) { return record->Remove(go); }) ||
         std::ranges::any_of(node.childList, [&](Node& child) { return Remove(child, go); });
}

const List<ObjData*>& QuadTree::Cull(const Frustum& frustum) {
  cullingResult.clear();
  Collect(root, frustum, false);
  return cullingResult;
}

void QuadTree::Collect(const Node& node, const Frustum& frustum, bool isInside) {
  for (const Ptr<ObjData>& record : node.objList) {
    if (record->IsValid() && (isInside || !frustum.Excludes(record->bounds))) cullingResult.add(record.raw());
  }
  for (const Node& child : node.childList) {
    // Below a node that lies wholly inside, neither nodes nor records need a test.
    const FrustumCullingResut place =
        isInside ? FrustumCullingResut::INSIDE : frustum.AABBIntersectFrustum(child.bound);
    if (place != FrustumCullingResut::OUTSIDE) Collect(child, frustum, place == FrustumCullingResut::INSIDE);
  }
}

}  // namespace brelm
