#include "engine/ui/UiPlace.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/UiTools.h"
#include "engine/ui/tweens/TweenPosition.h"
#include "engine/ui/tweens/TweenScale.h"

namespace engine {
namespace {

UiPlace asSeen(const Transform& node) { return {node.localPosition(), node.localRotation(), node.localScale()}; }

/// For whoever looks for a place inside of the node: one that is hidden counts as if it were at home, and one without
/// extent as if it had its natural size. Both will be so when there is something to see.
UiPlace asFilled(const Transform& node) {
  const auto extent = [](float scale, float) { return scale == 0 ? 1 : scale; };
  return {node.localPosition() - UiTools::hiddenWay(node), node.localRotation(),
          Vector3::each(node.localScale(), {}, extent)};
}

/// Where a tween that plays once leads the value.
template <class T>
void followTo(Vector3& value, const Transform& node) {
  for (const Ptr<T>& tween : node.object()->components<T>()) {
    if (tween->isActive() && tween->style == Tween::Style::Once) value = tween->step() > 0 ? tween->to : tween->from;
  }
}

UiPlace asItComesToRest(const Transform& node) {
  UiPlace place = asFilled(node);
  followTo<TweenPosition>(place.position, node);
  followTo<TweenScale>(place.scale, node);
  return place;
}

/// Composed as `Transform` does it.
UiPlace placeIn(const Transform* above, const Transform* node, UiPlace (*standing)(const Transform&)) {
  if (node == above) return {};
  const UiPlace base = placeIn(above, node->parent().raw(), standing), own = standing(*node);
  return {base.toAbove(own.position), base.rotation * own.rotation, Vector3::scale(base.scale, own.scale)};
}

bool isAbove(const Transform* node, const Transform* other) {
  while (other && other != node) other = other->parent().raw();
  return other == node;
}

}  // namespace

UiPlace UiPlace::atRest(const Transform* node) { return placeIn(nullptr, node, &asItComesToRest); }

Vector3 UiPlace::fromAbove(const Vector3& point) const {
  return Vector3::each(rotation.inverse() * (point - position), scale,
                       [](float x, float y) { return y == 0 ? 0 : x / y; });
}

UiWay::UiWay(const Transform& from, const Transform* to, When when) {
  const Transform* top = &from;
  while (!isAbove(top, to)) top = top->parent().raw();
  from_ = placeIn(top, &from, when == Now ? &asSeen : &asItComesToRest);
  to_ = placeIn(top, to, when == Now ? &asFilled : &asItComesToRest);
}

}  // namespace engine
