#include "engine/ui/layout/UiWrapContent.h"

#include <cmath>

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/UiPlace.h"
#include "engine/ui/layout/UiScrollView.h"
#include "engine/ui/widgets/UiPanel.h"

namespace engine {
namespace {

List<Ptr<Transform>> itemsOf(const Transform& transform) {
  List<Ptr<Transform>> items = transform.children();
  items.removeIf([](const Ptr<Transform>& item) { return !item || !item->object()->activeSelf(); });
  return items;
}

}  // namespace

bool UiWrapContent::isHorizontal() const {
  const auto view = object()->componentInParents<UiScrollView>(true);
  return view && view->movesHorizontally();
}

void UiWrapContent::onStart() {
  // There is no end that the content could be held to.
  if (const auto view = object()->componentInParents<UiScrollView>(true)) view->keepsContentInside = false;
  reset();
}

void UiWrapContent::onDestroy() {
  onInitializeItem = nullptr;
  onUpdateItem = nullptr;
}

void UiWrapContent::reset() {
  const List<Ptr<Transform>> items = itemsOf(*transform());
  for (int i = 0; i < items.count(); ++i) {
    const auto way = static_cast<float>(i * itemSize);
    items[i]->setLocalPosition(isHorizontal() ? Vector3(way, 0) : Vector3(0, -way));
    tell(items[i], i);
  }
}

void UiWrapContent::onLateFrame() {
  const auto view = object()->componentInParents<UiScrollView>();
  if (!view) return;
  const Ptr<UiPanel> panel = view->panel();
  const Vector2 shown = UiWay(*panel->transform(), transform().raw())(Vector3(panel->localRect().center())).xy();
  if (shown == shown_) return;
  shown_ = shown;
  wrap();
  view->contentChanged();
}

/// Each child goes to the one of its places that is nearest to the middle of what is shown.
void UiWrapContent::wrap() {
  const List<Ptr<Transform>> items = itemsOf(*transform());
  const auto round = static_cast<float>(items.count() * itemSize);
  if (round <= 0) return;
  const bool isHorizontal = this->isHorizontal();
  for (int i = 0; i < items.count(); ++i) {
    Vector3 place = items[i]->localPosition();
    float& along = isHorizontal ? place.x : place.y;
    const float rounds = std::nearbyint(((isHorizontal ? shown_.x : shown_.y) - along) / round);
    if (rounds == 0) continue;
    along += rounds * round;
    items[i]->setLocalPosition(place);
    tell(items[i], i);
  }
}

void UiWrapContent::tell(const Ptr<Transform>& item, int wrapIndex) const {
  const Vector3& place = item->localPosition();
  const float along = isHorizontal() ? place.x : -place.y;
  const int realIndex = truncateTo<int>(std::nearbyint(along / static_cast<float>(itemSize)));
  if (onInitializeItem) guard([&] { onInitializeItem(item->object(), wrapIndex, realIndex); }, item);
  if (onUpdateItem) guard([&] { onUpdateItem(item, realIndex); }, item);
}

}  // namespace engine
