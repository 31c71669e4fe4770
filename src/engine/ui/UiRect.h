#pragma once
#include <array>

#include "engine/math/Rect.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {

class UiPanel;
class UiRoot;

/// How one side of a rectangle follows another rectangle. Without a target the side follows nothing.
class UiSideAnchor : public Object {
 public:
  /// A widget, panel or root, or any other object, which counts as a point.
  Ptr<Transform> target;
  /// Where on the target: 0 is its left or lower edge, 1 the opposite one.
  float relative = 0;
  /// Way from there in units.
  int absolute = 0;
};

/// A rectangle of the user interface: what widgets and panels have in common. It has an opacity, which it passes on to
/// all below it, and its sides can follow other rectangles.
class UiRect : public Component {
 public:
  enum Side { Left, Right, Bottom, Top };
  /// When the sides follow their targets by themselves.
  enum class Follow { WhenEnabled, Always };

  UiRect();

  // ---- Opacity
  virtual float alpha() const = 0;
  virtual void setAlpha(float alpha) = 0;
  /// The product of its own and those of all rectangles above it.
  float finalAlpha() const;

  // ---- Where it is
  /// The whole rectangle in the object's own space.
  virtual Rect localRect() const = 0;
  /// Becomes this rectangle, as the parent sees it; sizes are rounded to whole numbers.
  virtual void setRect(float left, float bottom, float width, float height) = 0;
  /// From bottom left clockwise.
  std::array<Vector3, 4> localCorners() const;
  std::array<Vector3, 4> worldCorners() const;

  // ---- Sides that follow
  const Ptr<UiSideAnchor>& side(Side side) const noexcept { return sides_[side]; }
  Follow follow = Follow::Always;
  bool isAnchored() const;
  /// All sides follow the same sides of the target, at the distances that they have; none ends it.
  void setAnchor(const Ptr<Transform>& target);
  /// The same with the distances from the target's sides in units.
  void setAnchor(const Ptr<Transform>& target, int left, int bottom, int right, int top);
  /// Follows the targets now.
  void updateAnchors();
  /// Brings everything that depends on others up to date now, where the next frame would do it.
  virtual void updateNow();

  // ---- Whose it is
  /// The nearest rectangle above it, on an object further up, that is active; none at the top.
  UiRect* parentRect() const;
  /// For a widget the panel that draws it, for a panel itself; none outside of all panels.
  virtual Ptr<UiPanel> panel() const = 0;
  Ptr<UiRoot> root() const;

  /// Rectangles of equal depth are drawn in the order of these numbers, that in which they were made.
  uint64_t creation() const noexcept { return creation_; }

  // A class that overrides one of these calls it as well.
  void onEnable() override;
  void onDisable() override;

  // For the registration: the sides as fields of their own, so that a copy of a tree follows its own members.
  template <Side kSide>
  Ptr<Transform> sideTarget() const {
    return sides_[kSide]->target;
  }
  template <Side kSide>
  void setSideTarget(const Ptr<Transform>& target) {
    sides_[kSide]->target = target;
  }
  template <Side kSide>
  float sideRelative() const {
    return sides_[kSide]->relative;
  }
  template <Side kSide>
  void setSideRelative(float relative) {
    sides_[kSide]->relative = relative;
  }
  template <Side kSide>
  int sideAbsolute() const {
    return sides_[kSide]->absolute;
  }
  template <Side kSide>
  void setSideAbsolute(int absolute) {
    sides_[kSide]->absolute = absolute;
  }

 private:
  Ptr<UiSideAnchor> sides_[4];
  uint64_t creation_;
  /// The rectangle above as it was found last; see `parentRect`.
  mutable UiRect* parent_ = nullptr;
  mutable uint64_t parentFoundAt_ = 0;
};

}  // namespace engine
