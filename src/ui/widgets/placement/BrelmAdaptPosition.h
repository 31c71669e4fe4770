#pragma once
#include "Ground.h"
#include "engine/math/Rect.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Keeps its widgets beside those of a sibling, whatever sizes both take.
class BrelmAdaptPosition : public Component {
 public:
  /// On which side of this object the other one is.
  enum class AdaptType { Horizontal_left, Vertical_top, Horizontal_right, Vertical_bottom };

  Ptr<SceneObject> m_nextToTheObject;
  AdaptType m_adaptType = AdaptType::Horizontal_left;
  /// The gap.
  int m_offsetX = 0, m_offsetY = 0;

  void UpdatePosition();
  /// Around the active widgets of the tree, as its parent sees them without turns and scales. Without any it is inside
  /// out.
  static Rect GetRect(const Ptr<Transform>& trans);

  void onFixedStep() override { UpdatePosition(); }
};

}  // namespace brelm
