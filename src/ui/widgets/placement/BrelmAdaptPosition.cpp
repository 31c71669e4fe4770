/*
 * Moves an object along one axis until its widgets lie at a set gap from those of another object.
 * `GetRect` measures both in the space of their parents, so the two need the same parent for the
 * difference to be a valid way. As this runs in every fixed step, the object follows when either
 * one changes its size.
 */
#include "ui/widgets/placement/BrelmAdaptPosition.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/widgets/UiWidget.h"

namespace brelm {

Rect BrelmAdaptPosition::GetRect(const Ptr<Transform>& trans) {
  constexpr float kFar = 65536;
  // Starts inside out, so an object without widgets gets a negative width. Edges are expected to
  // lie within this distance of the origin.
  Vector2 min(kFar, kFar), max = -min;
  for (const auto& widget : trans->object()->componentsInChildren<UiWidget>()) {
    Vector2 place = trans->localPosition().xy();
    // Adds up the positions from the widget to just below `trans`, whose own position is already
    // in `place`. For a widget on `trans` itself the loop does not run.
    for (Ptr<Transform> node = widget->transform(); node != trans; node = node->parent())
      place += node->localPosition().xy();
    min = Vector2::min(min, place + widget->localRect().min());
    max = Vector2::max(max, place + widget->localRect().max());
  }
  return Rect::fromCorners(min, max);
}

void BrelmAdaptPosition::UpdatePosition() {
  if (!m_nextToTheObject) return;
  const Rect other = GetRect(m_nextToTheObject->transform()), own = GetRect(transform());
  // An object without widgets has no edge that could ever arrive: it would run away with every step.
  if (own.width < 0) return;
  const Vector2 gap(static_cast<float>(m_offsetX), static_cast<float>(m_offsetY));
  // With the other's right edge at 100, the own left edge at 80 and a gap of 10, `toAbove.x` is
  // 30. That puts the left edge at 110, and the next step finds a way of 0.
  const Vector2 toAbove = other.max() - own.min() + gap, toBelow = other.min() - own.max() - gap;

  Vector3 way;
  switch (m_adaptType) {
    case AdaptType::Horizontal_left:
      way.x = toAbove.x;
      break;
    case AdaptType::Vertical_top:
      way.y = toBelow.y;
      break;
    case AdaptType::Horizontal_right:
      way.x = toBelow.x;
      break;
    case AdaptType::Vertical_bottom:
      way.y = toAbove.y;
      break;
  }
  // An object that is already in place is not written to.
  if (way != Vector3::zero) transform()->setLocalPosition(transform()->localPosition() + way);
}

}  // namespace brelm
