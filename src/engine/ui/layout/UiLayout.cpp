#include "engine/ui/layout/UiLayout.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/layout/UiScrollView.h"

namespace engine {

void UiLayout::onFrame() {
  if (isDue_) layOut();
}

void UiLayout::layOut() {
  isDue_ = false;
  List<Ptr<Transform>> children = transform()->children();
  children.removeIf(
      [&](const Ptr<Transform>& child) { return !child || (skipsInactive && !child->object()->activeSelf()); });
  if (order) children.sort([&](const Ptr<Transform>& a, const Ptr<Transform>& b) { return order(a, b); });
  place(children);
  if (const auto view = object()->componentInParents<UiScrollView>()) view->contentChanged();
}

}  // namespace engine
