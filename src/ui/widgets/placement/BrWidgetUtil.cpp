/*
 * Computes bounding boxes by gathering corner points in a `PointCloud`, which keeps just the
 * smallest and largest coordinates. The functions differ in where the points come from, a node's
 * own collider, those of its direct children or a panel, and in whether they are seen from the
 * world or from another node.
 */
#include "ui/widgets/placement/BrWidgetUtil.h"

#include <cfloat>

#include "engine/physics/BoxCollider.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/UiPlace.h"
#include "engine/ui/widgets/UiPanel.h"

namespace brelm {

namespace {

// Starts inside out, so the first point sets both ends. With no point at all, `Box` gives the
// centre 0 and negative extents.
class PointCloud {
 public:
  void Add(const Vector3& point) {
    m_min = Vector3::min(m_min, point);
    m_max = Vector3::max(m_max, point);
  }

  /// Tells whether the node has a box collider.
  bool AddColliderOf(const Ptr<Transform>& node, const Transform* space = nullptr) {
    const auto box = node ? node->object()->component<BoxCollider>() : nullptr;
    if (!box) return false;
    const UiWay way(*node, space);
    // All four corners are needed, since after a turn any of them may be the outermost. A box with
    // its centre at (10, 0) and the size 4 by 2 gives x from 8 to 12 and y from -1 to 1. Its depth
    // is left out.
    for (const Vector2& corner : {Vector2(-1, -1), Vector2(-1, 1), Vector2(1, 1), Vector2(1, -1)})
      Add(way(Vector3(box->center.xy() + Vector2::scale(corner, box->size.xy() / 2))));
    return true;
  }

  Bounds Box() const {
    // In halves, since the whole way between the two start values is no float.
    Bounds box;
    box.center = m_min / 2 + m_max / 2;
    box.extents = m_max / 2 - m_min / 2;
    return box;
  }

 private:
  Vector3 m_min = Vector3::one * FLT_MAX, m_max = Vector3::one * -FLT_MAX;
};

}  // namespace

Bounds BrWidgetUtil::CacluateScrollViewConnectAbsoluteBounds(const Ptr<Transform>& rootTrans) {
  if (!rootTrans) return {};
  PointCloud points;
  // Children without a collider are passed over, and grandchildren are not looked at.
  for (int i = 0; i < rootTrans->childCount(); ++i) points.AddColliderOf(rootTrans->child(i));
  return points.Box();
}

Bounds BrWidgetUtil::ContentBounds(const Transform& space, const Transform& content) {
  PointCloud points;
  for (int i = 0; i < content.childCount(); ++i) points.AddColliderOf(content.child(i), &space);
  return points.Box();
}

Bounds BrWidgetUtil::CacluateAbsoluteBounds(const Ptr<Transform>& rootTrans) {
  PointCloud points;
  // The answer of `AddColliderOf` decides here: without a collider the result is the zero box and
  // not one that is inside out.
  return points.AddColliderOf(rootTrans) ? points.Box() : Bounds();
}

Bounds BrWidgetUtil::CacluateUIPanelAbsoluteBounds(const Ptr<Transform>& rootTrans) {
  const auto panel = rootTrans ? rootTrans->object()->component<UiPanel>() : nullptr;
  if (!panel) return {};
  PointCloud points;
  for (const Vector3& corner : panel->worldCorners()) points.Add(corner);
  return points.Box();
}

}  // namespace brelm
