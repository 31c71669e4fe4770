#pragma once
#include "engine/base/Delegate.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {

class UiScrollView;

/// Has a scroll view come to rest with one of the object's children in the middle of what it shows.
class UiCenterOnChild : public Component {
 public:
  /// The one above the object unless set.
  Ptr<UiScrollView> scrollView;
  /// Whether being switched on centres the nearest child, as the end of every drag does.
  bool centersWhenEnabled = true;
  float springStrength = 8;
  /// How far to the left of the middle, and below it, the child comes to lie.
  Vector3 offset;

  /// Called with the child as soon as the content begins to move there; none when there was nothing to centre.
  Delegate<void(const Ptr<SceneObject>& child)> onCenter;
  /// Called when it is there.
  Delegate<void()> onFinished;
  const Ptr<SceneObject>& centered() const noexcept { return centered_; }

  /// The child that is nearest to where the content would come to rest. The nudge raises the content by so many units.
  void recenter(int nudge = 0);
  void center(const Ptr<Transform>& child, int nudge = 0);
  /// The same for another middle, in the world.
  void centerAt(const Ptr<Transform>& child, const Vector3& middle, int nudge);

  void onEnable() override;
  void onLateFrame() override;
  void onDestroy() override;

 protected:
  Ptr<UiScrollView> view() const;
  Ptr<SceneObject> centered_;

 private:
  /// The middle as the view's panel sees it.
  void begin(const Ptr<Transform>& child, const Ptr<UiScrollView>& view, const Vector2& middle, int nudge);

  bool isDue_ = false;
};

}  // namespace engine
