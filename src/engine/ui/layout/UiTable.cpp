#include "engine/ui/layout/UiTable.h"

#include <numeric>

#include "engine/scene/Transform.h"
#include "engine/ui/UiTools.h"

namespace engine {
namespace {

/// Rows, or columns, one behind the other.
struct Tracks {
  std::vector<float> sizes;
  float gap;

  /// What the first ones take, with the room behind each.
  float before(int count) const {
    return std::accumulate(sizes.begin(), sizes.begin() + count, gap * static_cast<float>(count));
  }
  float total() const { return before(static_cast<int>(sizes.size())) - gap; }
};

}  // namespace

void UiTable::place(const List<Ptr<Transform>>& children) {
  const int count = children.count();
  if (count == 0) return;
  const int width = columns > 0 ? std::min(columns, count) : count;
  Tracks across{std::vector<float>(static_cast<size_t>(width)), padding.x};
  Tracks down{std::vector<float>(static_cast<size_t>((count + width - 1) / width)), padding.y};
  std::vector<Bounds> boxes;
  for (int i = 0; i < count; ++i) {
    boxes.push_back(UiTools::bounds(*transform(), *children[i], !skipsInactive, measuresChildren));
    float& column = across.sizes[static_cast<size_t>(i % width)];
    float& row = down.sizes[static_cast<size_t>(i / width)];
    column = std::max(column, boxes.back().size().x);
    row = std::max(row, boxes.back().size().y);
  }

  const Vector2 point = UiWidget::pointOf(pivot), aligned = UiWidget::pointOf(alignment);
  const Vector2 corner(-across.total() * point.x, down.total() * (1 - point.y));
  for (int i = 0; i < count; ++i) {
    const int column = i % width, row = i / width;
    const Bounds& box = boxes[static_cast<size_t>(i)];
    const float spareWidth = across.sizes[static_cast<size_t>(column)] - box.size().x;
    const float spareHeight = down.sizes[static_cast<size_t>(row)] - box.size().y;
    const Vector2 left(corner.x + across.before(column) + spareWidth * aligned.x,
                       corner.y - down.before(row) - spareHeight * (1 - aligned.y));
    const Vector3 way(left.x - box.min().x, left.y - box.max().y);
    children[i]->setLocalPosition(children[i]->localPosition() + way);
  }
}

}  // namespace engine
