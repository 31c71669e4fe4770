#include "engine/ui/layout/UiAnchor.h"

#include <cmath>

#include "engine/base/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/UiPlace.h"
#include "engine/ui/UiState.h"
#include "engine/ui/UiTools.h"

namespace engine {

void UiAnchor::setPositionCallback(const PositionOf& callback) { UiState::get().anchorPosition = callback; }

void UiAnchor::onEnable() {
  UiState::get().anchors.push_back(this);
  update();
}
void UiAnchor::onDisable() { std::erase(UiState::get().anchors, this); }

Vector2 UiAnchor::position(Side side, int width, int height, int safeAreaOffset) {
  // -1 is left or bottom.
  static constexpr int kSides[][2] = {{-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}, {0, 0}};
  if (static_cast<size_t>(side) >= std::size(kSides)) throw InvalidArgument(concat("an anchor has no side ", side));
  const auto& [x, y] = kSides[static_cast<int>(side)];
  return {static_cast<float>(x * (width / 2 - safeAreaOffset)), static_cast<float>(y * (height / 2))};
}

void UiAnchor::update() {
  // Below a hidden node every place on the screen is far away; `UiTools::show` updates what was left.
  waits_ = UiTools::isHidden(transform());
  if (waits_) return;
  const Ptr<UiRoot> root = UiRoot::of(transform());
  Vector3 place;
  if (const PositionOf& callback = UiState::get().anchorPosition) {
    place = callback(side, transform());
    if (root) place += root->transform()->position();
  } else {
    if (!root) return;
    const int width = root->activeWidth(), height = root->activeHeight();
    const Vector2 way = Vector2::scale(relativeOffset, {static_cast<float>(width), static_cast<float>(height)});
    const Vector2 corner = position(side, width, height, UiRoot::safeAreaOffset());
    place = root->transform()->toWorldPoint(
        {corner.x + std::nearbyint(way.x + pixelOffset.x), corner.y + std::nearbyint(way.y + pixelOffset.y), 0});
  }
  // It stays where it is put, also when what is above it still grows or slides.
  const UiPlace above = UiPlace::atRest(transform()->parent().raw());
  const float depth = above.toAbove(transform()->localPosition()).z;
  transform()->setLocalPosition(above.fromAbove({place.x, place.y, depth}));
}

}  // namespace engine
