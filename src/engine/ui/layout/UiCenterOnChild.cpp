#include "engine/ui/layout/UiCenterOnChild.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/UiPlace.h"
#include "engine/ui/layout/UiScrollView.h"
#include "engine/ui/tweens/UiSpringPanel.h"
#include "engine/ui/widgets/UiPanel.h"

namespace engine {

Ptr<UiScrollView> UiCenterOnChild::view() const {
  return scrollView ? scrollView : object()->componentInParents<UiScrollView>(true);
}

void UiCenterOnChild::onEnable() {
  // A drag that ended with the page still counts.
  isDue_ = isDue_ || centersWhenEnabled;
}

void UiCenterOnChild::onLateFrame() {
  const Ptr<UiScrollView> view = this->view();
  if (!view) return;
  if (view->isDragged()) {
    isDue_ = true;
  } else if (std::exchange(isDue_, false)) {
    recenter();
  }
}

void UiCenterOnChild::onDestroy() {
  onCenter = nullptr;
  onFinished = nullptr;
}

void UiCenterOnChild::recenter(int nudge) {
  const Ptr<UiScrollView> view = this->view();
  if (!view) return;
  const Transform& space = *view->transform();
  const Vector2 middle = view->panel()->localRect().center() - view->wayToCome();
  Ptr<Transform> nearest;
  float least = 0;
  for (const Ptr<Transform>& child : transform()->children()) {
    if (!child || !child->object()->isActive()) continue;
    const float distance = (UiWay(*child, &space)({}).xy() - middle).length();
    if (nearest && distance >= least) continue;
    nearest = child;
    least = distance;
  }
  if (nearest) center(nearest, nudge);
}

void UiCenterOnChild::center(const Ptr<Transform>& child, int nudge) {
  const Ptr<UiScrollView> view = this->view();
  if (view) begin(child, view, view->panel()->localRect().center(), nudge);
}

void UiCenterOnChild::centerAt(const Ptr<Transform>& child, const Vector3& middle, int nudge) {
  const Ptr<UiScrollView> view = this->view();
  begin(child, view, view ? view->transform()->toLocalPoint(middle).xy() : Vector2(), nudge);
}

void UiCenterOnChild::begin(const Ptr<Transform>& child, const Ptr<UiScrollView>& view, const Vector2& middle,
                            int nudge) {
  // What is asked for goes before the nearest child, which a component that is new in this frame would still look for.
  isDue_ = false;
  centered_ = child && view ? child->object() : nullptr;
  if (centered_) {
    const Transform& panel = *view->transform();
    const Vector2 way = UiWay(*child, &panel)({}).xy() - middle;
    const Vector3 allowed(view->movesHorizontally() ? way.x : 0, view->movesVertically() ? way.y : 0);
    view->stop();
    const Vector3 target = panel.localPosition() - (allowed + offset) + Vector3::up * static_cast<float>(nudge);
    const auto spring = UiSpring::begin<UiSpringPanel>(view->object(), target, springStrength);
    spring->onFinished = onFinished;
  }
  if (onCenter) onCenter(centered_);
}

}  // namespace engine
