#pragma once
#include "Ground.h"
#include "engine/math/Bounds.h"

namespace engine {
class Transform;
}

namespace brelm {

/// Boxes in the world, for lists that line their content up with a panel. What is missing gives the zero box.
class BrWidgetUtil {
 public:
  /// Around the rectangles of the box colliders of all direct children. Without any the box is inside out.
  static Bounds CacluateScrollViewConnectAbsoluteBounds(const Ptr<Transform>& rootTrans);
  /// The same as another node sees it, also where the two have no extent in the world: a window may grow from nothing.
  static Bounds ContentBounds(const Transform& space, const Transform& content);
  /// Around the rectangle of its own box collider.
  static Bounds CacluateAbsoluteBounds(const Ptr<Transform>& rootTrans);
  /// Around what its panel shows.
  static Bounds CacluateUIPanelAbsoluteBounds(const Ptr<Transform>& rootTrans);
};

}  // namespace brelm
