#pragma once
#include <array>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {

class UiPanel;
class UiRoot;

/// How one side of a rectangle follows another rectangle. Without a target it follows nothing.
class UiSideAnchor : public Object {
 public:
  /// An object with a widget, panel or root; any other counts as a point.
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

  // ---- Opacity
  virtual float alpha() const = 0;
  virtual void setAlpha(float alpha) = 0;
  /// The product of its own and those of all rectangles above it.
  float finalAlpha() const;

  // ---- Where it is
  /// The whole rectangle in the object's own space.
  virtual Rect localRect() const = 0;
  /// Becomes this rectangle, as the parent sees it without the object's own scale; sizes are rounded to whole numbers.
  virtual void setRect(const Rect& rect) = 0;
  /// From bottom left clockwise.
  std::array<Vector3, 4> localCorners() const;
  std::array<Vector3, 4> worldCorners() const;

  // ---- Sides that follow. With one of two opposite sides the rectangle moves, with both it gets another size.
  const Ptr<UiSideAnchor>& side(Side side) const;
  Follow follow = Follow::Always;
  bool isAnchored() const;
  /// Each side follows the same side of the target, at the distance that is set for it; none ends it.
  void setAnchor(const Ptr<Transform>& target);
  void setAnchor(const Ptr<Transform>& target, int left, int bottom, int right, int top);
  /// Follows the targets now.
  void updateAnchors();
  /// Brings everything that depends on others up to date now, where the next frame would do it.
  virtual void updateNow() { updateAnchors(); }

  // ---- Whose it is
  /// The nearest one above it that is switched on, or nullptr. For a widget that can be a panel on the same object.
  UiRect* parentRect() const;
  /// For a widget the panel that draws it, for a panel itself; none outside of all panels.
  Ptr<UiPanel> panel() const;
  Ptr<UiRoot> root() const;
  /// Rectangles of equal depth are drawn in the order of these numbers, that in which they were made.
  uint64_t creation() const noexcept { return creation_; }

  // A class that overrides one of these calls it as well.
  void onEnable() override;
  void onDisable() override;

  // ---- The sides once more, as fields: a copy of a tree then follows its own members
  template <Side kSide>
  Ptr<Transform> sideTarget() const {
    return sides_[kSide] ? sides_[kSide]->target : nullptr;
  }
  template <Side kSide>
  void setSideTarget(const Ptr<Transform>& target) {
    if (target || sides_[kSide]) side(kSide)->target = target;
  }
  template <Side kSide>
  float sideRelative() const {
    return sides_[kSide] ? sides_[kSide]->relative : nearRelative(kSide);
  }
  template <Side kSide>
  void setSideRelative(float relative) {
    if (relative != sideRelative<kSide>()) side(kSide)->relative = relative;
  }
  template <Side kSide>
  int sideAbsolute() const {
    return sides_[kSide] ? sides_[kSide]->absolute : 0;
  }
  template <Side kSide>
  void setSideAbsolute(int absolute) {
    if (absolute != sideAbsolute<kSide>()) side(kSide)->absolute = absolute;
  }

 protected:
  explicit UiRect(bool isPanel);
  friend class UiPanel;
  /// What a look at the tree has found out about a rectangle.
  struct Standing {
    uint64_t look = 0;
    float alpha = 1;
    /// The panel that it belongs to; of a panel the one above it.
    UiPanel* panel = nullptr;
    /// The latest change of its place in that panel.
    uint64_t placeVersion = 0;
  };
  const Standing& standing(uint64_t look) const;

 private:
  /// A side follows the same side of its target unless told otherwise.
  static float nearRelative(Side side) { return side == Right || side == Top ? 1 : 0; }
  bool follows(Side side) const { return sides_[side].raw() && sides_[side].raw()->target; }
  struct Extent {
    Vector3 low, high;
  };
  Extent extentOf(const Transform& target, uint64_t look) const;
  std::array<float, 4> edges(uint64_t look) const;
  void updateAnchors(uint64_t look);

  UiRect* findParent() const;
  /// Finds the parent anew if anything between the two has changed; answers with the latest change there.
  uint64_t link() const;
  void unlink() const;

  mutable Ptr<UiSideAnchor> sides_[4];
  uint64_t creation_;
  const bool isPanel_;
  uint64_t followedAt_ = 0;
  bool isOn_ = false;

  // Known while both are switched on.
  mutable UiRect* parent_ = nullptr;
  mutable std::vector<UiRect*> below_;
  mutable bool isLinked_ = false;
  mutable uint64_t linkedAt_ = 0;
  mutable Standing standing_;
};

}  // namespace engine
