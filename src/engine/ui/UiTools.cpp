#include "engine/ui/UiTools.h"

#include <algorithm>

#include "engine/scene/Transform.h"
#include "engine/ui/UiPlace.h"
#include "engine/ui/UiState.h"
#include "engine/ui/widgets/UiWidget.h"

namespace engine {
namespace {

constexpr float kFarAway = 100'000;

bool isParked(const Transform& node) {
  const auto& homes = UiState::get().homes;
  const Vector3* home = homes.empty() ? nullptr : homes.get(const_cast<Transform*>(&node));
  return home && node.localPosition().x - home->x >= kFarAway / 2;
}

/// Whether something between the node and the content that it belongs to is parked.
bool isParkedIn(const Transform& content, const Transform& node) {
  if (UiState::get().homes.empty()) return false;
  for (const Transform* one = &node; one && one != &content; one = one->parent().raw()) {
    if (isParked(*one)) return true;
  }
  return false;
}

}  // namespace

void UiTools::noteHome(const Ptr<Transform>& node) {
  auto& homes = UiState::get().homes;
  if (!node || homes.contains(node)) return;
  // Now and then the nodes that have gone make room: every closed window leaves one.
  constexpr int kSweepEvery = 16;
  if (homes.count() % kSweepEvery == 0) {
    for (const auto& [known, home] : homes) {
      if (!known) homes.remove(known);
    }
  }
  homes.add(node, node->localPosition());
}

void UiTools::forgetHomes() {
  auto& homes = UiState::get().homes;
  for (const auto& [node, home] : homes) {
    if (!node || !isParked(*node)) homes.remove(node);
  }
}

void UiTools::show(const Ptr<Transform>& node, bool visible) {
  if (!node) return;
  if (!visible || UiState::get().homes.contains(node)) {
    noteHome(node);
    const Vector3 home = UiState::get().homes.at(node);
    node->setLocalPosition(visible ? home : home + Vector3::right * kFarAway);
  }
  if (!visible) return;
  for (UiAnchor* anchor : std::vector<UiAnchor*>(UiState::get().anchors)) {
    if (anchor->waits_ && anchor->transform()->isChildOf(node)) anchor->update();
  }
}

bool UiTools::isHidden(const Ptr<Transform>& node) {
  for (const Transform* one = node.raw(); one; one = one->parent().raw()) {
    if (isParked(*one)) return true;
  }
  return false;
}

Vector3 UiTools::hiddenWay(const Transform& node) { return isParked(node) ? Vector3::right * kFarAway : Vector3(); }

void UiTools::setActive(const Ptr<SceneObject>& object, bool active, bool withChildren) {
  if (!object) return;
  object->setActive(active);
  if (!active || !withChildren) return;
  const List<Ptr<Transform>> children = object->transform()->children();
  const auto isOn = [](const Ptr<Transform>& child) { return child && child->object()->activeSelf(); };
  if (std::any_of(children.begin(), children.end(), isOn)) return;
  for (const Ptr<Transform>& child : children) {
    if (child) child->object()->setActive(true);
  }
}

void UiTools::setLayer(const Ptr<SceneObject>& object, int layer) { setLayerExcept(object, layer, -1); }

void UiTools::setLayerExcept(const Ptr<SceneObject>& object, int layer, int except) {
  if (object->layer() == except) return;
  object->setLayer(layer);
  for (const Ptr<Transform>& child : object->transform()->children()) {
    if (child) setLayerExcept(child->object(), layer, except);
  }
}

Bounds UiTools::bounds(const Transform& space, const Transform& content, bool inactiveToo, bool withChildren) {
  List<Ptr<UiWidget>> widgets;
  if (withChildren) {
    widgets = content.object()->componentsInChildren<UiWidget>(inactiveToo);
  } else {
    widgets = content.object()->components<UiWidget>();
  }
  Bounds bounds(UiWay(content, &space)({}), Vector3());
  bool isFirst = true;
  for (const Ptr<UiWidget>& widget : widgets) {
    if (!widget->enabled() || isParkedIn(content, *widget->transform())) continue;
    const UiWay way(*widget->transform(), &space);
    for (const Vector3& corner : widget->localCorners()) {
      const Vector3 point = way(corner);
      if (isFirst) bounds = {point, Vector3()};
      bounds.encapsulate(point);
      isFirst = false;
    }
  }
  return bounds;
}

}  // namespace engine
