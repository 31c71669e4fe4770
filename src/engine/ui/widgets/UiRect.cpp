#include "engine/ui/widgets/UiRect.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/UiPlace.h"
#include "engine/ui/UiState.h"
#include "engine/ui/UiTools.h"
#include "engine/ui/widgets/UiPanel.h"
#include "engine/ui/widgets/UiRoot.h"
#include "engine/ui/widgets/UiWidget.h"

namespace engine {
namespace {

template <class T>
T* enabledOn(const Transform& transform) {
  const auto found = transform.object()->component<T>();
  return found && found->enabled() ? found.get() : nullptr;
}

std::array<Vector3, 4> cornersOf(const Rect& rect) {
  const Vector2 min = rect.min(), max = rect.max();
  return {Vector3(min.x, min.y, 0), {min.x, max.y, 0}, {max.x, max.y, 0}, {max.x, min.y, 0}};
}

}  // namespace

UiRect::UiRect(bool isPanel) : creation_(++UiState::get().created), isPanel_(isPanel) {}

std::array<Vector3, 4> UiRect::localCorners() const { return cornersOf(localRect()); }

std::array<Vector3, 4> UiRect::worldCorners() const {
  std::array<Vector3, 4> corners = localCorners();
  for (Vector3& corner : corners) corner = transform()->toWorldPoint(corner);
  return corners;
}

// ---- The tree of rectangles. A scene has far more objects than rectangles, so each remembers the one above it.

void UiRect::onEnable() {
  isOn_ = true;
  link();
  if (std::any_of(std::begin(sides_), std::end(sides_), [](const auto& side) { return side.raw(); })) {
    UiState::get().anchored.push_back(this);
  }
  // Those that looked past this one so far look again.
  if (transform()->childCount() > 0 || isPanel_) {
    const std::vector<UiRect*> others = parent_ ? parent_->below_ : UiState::get().tops;
    for (UiRect* other : others) {
      if (other != this && other->transform()->isChildOf(transform())) other->unlink();
    }
  }
  updateAnchors();
}

void UiRect::onDisable() {
  isOn_ = false;
  unlink();
  std::erase(UiState::get().anchored, this);
  for (UiRect* other : std::vector<UiRect*>(below_)) other->unlink();
}

UiRect* UiRect::findParent() const {
  const Transform* place = transform().raw();
  if (!isPanel_) {
    if (auto* panel = enabledOn<UiPanel>(*place)) return panel;
  }
  while ((place = place->parent().raw())) {
    if (auto* widget = enabledOn<UiWidget>(*place)) return widget;
    if (auto* panel = enabledOn<UiPanel>(*place)) return panel;
  }
  return nullptr;
}

uint64_t UiRect::link() const {
  const Transform* end = isLinked_ && parent_ ? parent_->transform().raw() : nullptr;
  uint64_t latest = 0;
  for (const Transform* place = transform().raw(); place && place != end; place = place->parent().raw()) {
    latest = std::max(latest, place->localVersion());
  }
  if (isLinked_ && latest <= linkedAt_) return latest;
  unlink();
  parent_ = findParent();
  // While a tree is being switched on or off, some of those above do not count yet, or no more.
  while (parent_ && !parent_->isOn_) parent_ = parent_->findParent();
  (parent_ ? parent_->below_ : UiState::get().tops).push_back(const_cast<UiRect*>(this));
  isLinked_ = true;
  linkedAt_ = latest;
  return latest;
}

void UiRect::unlink() const {
  if (!isLinked_) return;
  std::erase(parent_ ? parent_->below_ : UiState::get().tops, this);
  parent_ = nullptr;
  isLinked_ = false;
}

const UiRect::Standing& UiRect::standing(uint64_t look) const {
  if (standing_.look == look) return standing_;
  const uint64_t version = link();
  standing_ = {look, alpha(), nullptr, version};
  if (!parent_) return standing_;
  const Standing& above = parent_->standing(look);
  standing_.alpha *= above.alpha;
  if (parent_->isPanel_) {
    standing_.panel = static_cast<UiPanel*>(parent_);
  } else {
    standing_.panel = above.panel;
    standing_.placeVersion = std::max(version, above.placeVersion);
  }
  return standing_;
}

UiRect* UiRect::parentRect() const {
  if (!isOn_) return findParent();
  link();
  return parent_;
}

float UiRect::finalAlpha() const {
  if (isOn_) return standing(++UiState::get().look).alpha;
  const UiRect* above = findParent();
  return alpha() * (above ? above->finalAlpha() : 1);
}

Ptr<UiPanel> UiRect::panel() const {
  const UiRect* rect = this;
  while (rect && !rect->isPanel_) rect = rect->parentRect();
  return static_cast<UiPanel*>(const_cast<UiRect*>(rect));
}

Ptr<UiRoot> UiRect::root() const { return UiRoot::of(transform()); }

// ---- Sides

const Ptr<UiSideAnchor>& UiRect::side(Side side) const {
  if (static_cast<size_t>(side) >= std::size(sides_)) throw InvalidArgument(concat("a rectangle has no side ", side));
  if (!sides_[side]) {
    sides_[side] = make<UiSideAnchor>();
    sides_[side]->relative = nearRelative(side);
    std::vector<UiRect*>& anchored = UiState::get().anchored;
    auto* self = const_cast<UiRect*>(this);
    if (isOn_ && std::find(anchored.begin(), anchored.end(), self) == anchored.end()) anchored.push_back(self);
  }
  return sides_[side];
}

bool UiRect::isAnchored() const { return follows(Left) || follows(Right) || follows(Bottom) || follows(Top); }

void UiRect::setAnchor(const Ptr<Transform>& target) {
  for (const Side one : {Left, Right, Bottom, Top}) {
    if (!target && !sides_[one]) continue;
    side(one)->target = target;
    side(one)->relative = nearRelative(one);
  }
  updateAnchors();
}

void UiRect::setAnchor(const Ptr<Transform>& target, int left, int bottom, int right, int top) {
  side(Left)->absolute = left;
  side(Bottom)->absolute = bottom;
  side(Right)->absolute = right;
  side(Top)->absolute = top;
  setAnchor(target);
}

void UiRect::updateAnchors() { updateAnchors(++UiState::get().look); }

/// What the target covers, as the parent of this object sees it.
UiRect::Extent UiRect::extentOf(const Transform& target, uint64_t look) const {
  std::array<Vector3, 4> corners{};
  if (const auto rect = target.object()->component<UiRect>()) {
    // What it follows may itself follow something.
    rect->updateAnchors(look);
    corners = rect->localCorners();
  }
  const UiWay way(target, transform()->parent().raw(), follow == Follow::Always ? UiWay::Now : UiWay::AtRest);
  // What is hidden stays so, and follows as if it were at home.
  const Vector3 hidden = UiTools::hiddenWay(*transform());
  Extent extent;
  extent.low = extent.high = way(corners[0]) + hidden;
  for (int i = 1; i < 4; ++i) {
    const Vector3 corner = way(corners[i]) + hidden;
    extent = {Vector3::min(extent.low, corner), Vector3::max(extent.high, corner)};
  }
  return extent;
}

/// Where their targets want the sides that follow one, in whole units.
std::array<float, 4> UiRect::edges(uint64_t look) const {
  std::array<float, 4> edges{};
  // Mostly all sides follow the same. Where they do not, one target may carry another, or this object: all have to be
  // in their places before the first is measured.
  const auto target = [this](Side side) { return follows(side) ? sides_[side]->target.raw() : nullptr; };
  if (target(Left) != target(Right) || target(Left) != target(Bottom) || target(Left) != target(Top)) {
    for (const Side side : {Left, Right, Bottom, Top}) {
      if (const auto rect = target(side) ? target(side)->object()->component<UiRect>() : nullptr)
        rect->updateAnchors(look);
    }
  }
  const Transform* measured = nullptr;
  Extent extent;
  for (const Side side : {Left, Right, Bottom, Top}) {
    if (!follows(side)) continue;
    const UiSideAnchor& anchor = *sides_[side];
    if (std::exchange(measured, anchor.target.raw()) != anchor.target.raw()) extent = extentOf(*measured, look);
    const bool isHorizontal = side == Left || side == Right;
    const float low = isHorizontal ? extent.low.x : extent.low.y, high = isHorizontal ? extent.high.x : extent.high.y;
    // Halves go up: what follows both sides of something then is as wide as that.
    edges[side] = std::floor(low + (high - low) * anchor.relative + static_cast<float>(anchor.absolute) + 0.5f);
  }
  return edges;
}

void UiRect::updateAnchors(uint64_t look) {
  if (followedAt_ == look || !isAnchored()) return;
  followedAt_ = look;
  const std::array<float, 4> edge = edges(look);
  const Rect local = localRect();
  const Vector3& place = transform()->localPosition();
  const auto span = [&](Side lower, Side upper, float low, float size) {
    if (!follows(lower) && !follows(upper)) return std::pair(low, size);
    const float from = follows(lower) ? edge[lower] : edge[upper] - size;
    const float to = follows(upper) ? edge[upper] : from + size;
    return std::pair(from, std::max(to - from, 0.0f));
  };
  const auto [left, width] = span(Left, Right, place.x + local.x, local.width);
  const auto [bottom, height] = span(Bottom, Top, place.y + local.y, local.height);
  setRect({left, bottom, width, height});
}

}  // namespace engine
