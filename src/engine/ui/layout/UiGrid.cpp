#include "engine/ui/layout/UiGrid.h"

#include "engine/scene/Transform.h"

namespace engine {

void UiGrid::place(const List<Ptr<Transform>>& children) {
  const int count = children.count();
  if (count == 0) return;
  const int length = perLine > 0 ? std::min(perLine, count) : count, lines = (count + length - 1) / length;
  const auto placeOf = [&](int along, int line) {
    const bool isRow = arrangement == Arrangement::Horizontal;
    return Vector2(static_cast<float>(isRow ? along : line) * cellWidth,
                   static_cast<float>(isRow ? line : along) * -cellHeight);
  };
  // The block reaches from the middle of the first cell to that of the last.
  const Vector2 end = placeOf(length - 1, lines - 1), point = UiWidget::pointOf(pivot);
  const Vector2 shift(end.x * point.x, end.y * (1 - point.y));
  for (int i = 0; i < count; ++i) {
    const Vector2 place = placeOf(i % length, i / length) - shift;
    children[i]->setLocalPosition(Vector3(place, children[i]->localPosition().z));
  }
}

}  // namespace engine
