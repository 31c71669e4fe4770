#pragma once
#include "engine/base/Containers.h"
#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace engine {

/// Gives everything below it the units of the design: a screen is as high as the design says, whatever its pixels are,
/// and higher only on screens that are narrower than the design. It has a panel of its own, so that every widget below
/// it is drawn.
///
/// Its scale is 2 / design height. A camera that looks at it straight on with the orthographic size active height /
/// design height shows exactly the active height.
class UiRoot : public Component {
 public:
  int designWidth() const noexcept { return designWidth_; }
  void setDesignWidth(int width);
  int designHeight() const noexcept { return designHeight_; }
  void setDesignHeight(int height);

  /// What the screen shows, in units.
  int activeHeight() const;
  int activeWidth() const;
  /// Units for each pixel of a screen of that height, or of the present one.
  float pixelSize(int screenHeight) const;
  float pixelSize() const;

  /// All that are active, the oldest first.
  static const List<Ptr<UiRoot>>& all();
  /// The nearest above the object, itself included; none outside of all roots.
  static Ptr<UiRoot> of(const Ptr<Transform>& transform);

  /// What anchors at the left and right side of the screen keep free, in units, for a notch. One value for all roots;
  /// setting it moves all anchors at once.
  static int safeAreaOffset();
  static void setSafeAreaOffset(int units);

  /// Scale and anchors follow a screen that has changed. Done in every frame before the panels rebuild.
  static void followScreen();

  void onEnable() override;
  void onDisable() override;

 private:
  void updateScale();
  int designWidth_ = 1334, designHeight_ = 750;
};

}  // namespace engine
