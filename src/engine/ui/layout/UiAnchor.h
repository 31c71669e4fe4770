#pragma once
#include "engine/base/Delegate.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {

/// Keeps its object at a side, a corner or the middle of the screen.
class UiAnchor : public Component {
 public:
  /// Scripts know these numbers.
  enum class Side { BottomLeft, Left, TopLeft, Top, TopRight, Right, BottomRight, Bottom, Center };

  Side side = Side::Center;
  /// Way from there as a part of the screen's width and height, and in units.
  Vector2 relativeOffset, pixelOffset;

  /// Goes there now. Otherwise it does so when it is switched on and whenever the screen or its safe area has changed.
  void update();

  /// Says for a side and the anchored object how far from the root it lies, in the world when everything is at rest
  /// (see `UiPlace`). None lets anchors compute it themselves, by `position`.
  using PositionOf = Delegate<Vector3(Side side, const Ptr<Transform>& transform)>;
  static void setPositionCallback(const PositionOf& callback);

  /// The place of a side on a screen of that size in units, from its middle; the left and the right side are moved
  /// inwards by the safe area.
  static Vector2 position(Side side, int width, int height, int safeAreaOffset);

  void onEnable() override;
  void onDisable() override;

 private:
  friend class UiTools;
  /// For the node above it that is hidden.
  bool waits_ = false;
};

}  // namespace engine
