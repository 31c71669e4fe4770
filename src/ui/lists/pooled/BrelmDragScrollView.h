#pragma once
#include "Ground.h"
#include "engine/math/Bounds.h"
#include "engine/scene/EndsEvenUnwoken.h"
#include "engine/ui/layout/UiScrollView.h"
#include "engine/ui/touch/UiEventReceiver.h"

namespace engine {
class UiRoot;
}

namespace brelm {

class BrelmScrollViewBase;

/// Lets the touches on one collider move the content of a pooled list, carries it on after the finger has gone, and
/// brings it back into the view. The list puts one on each collider of its items, and one behind them all.
class BrelmDragScrollView : public Component, public EndsEvenUnwoken, public UiEventReceiver {
 public:
  /// The nearest above unless set.
  Ptr<BrelmScrollViewBase> scrollView;
  /// 0 ignores the wheel.
  float scrollWheelFactor = 0;
  UiScrollView::DragEffect dragEffect = UiScrollView::DragEffect::MomentumAndSpring;
  /// The first way of a touch only shows that it is a drag.
  bool smoothDragStart = true;
  /// How much of each step becomes momentum, in percent.
  float momentumAmount = 35;
  Vector2 currentMomentum;
  /// Measures the content in the world. None takes the colliders of the items.
  Delegate<Bounds(const Ptr<Transform>& itemRoot)> m_CaculateBoundFunc;

  virtual void Press(bool pressed);
  /// In pixels.
  virtual void Drag(const Vector2& delta);
  virtual void Scroll(float delta);

  /// The way back into the view for the content as it was measured last.
  Vector3 CalculateConstrainOffset() const;
  /// Takes that way, at once or by a spring. Tells whether there was one.
  bool ConstrainToBounds(bool immediate);
  /// Measures first.
  bool BoundsChanged(bool immediate);
  /// Off lets the content rest outside the view.
  void SetSpring(bool spring) { m_Spring = spring; }
  /// By a finger.
  bool IsHeld() const { return mPressed; }
  /// Ends the momentum that this touch has given.
  void Halt();

  void onWake() override;
  void onDisable() override;
  void onDestroy() override;
  void onFrame() override;
  void onPress(bool pressed) override;
  void onDrag(const Vector2& way) override;
  void onScroll(float wheel) override;

 private:
  Ptr<Transform> rootForBounds() const;
  Vector2 Axis() const;
  void MeasureBounds();
  void Move(const Vector2& way) const;
  /// Tells whether there was momentum enough.
  bool Glide(float seconds);

  Ptr<UiRoot> mRoot;
  Bounds mBounds;
  /// What the wheel has still to add to the momentum.
  float mScroll = 0;
  bool mPressed = false, mDragStarted = false, m_Spring = true;
};

}  // namespace brelm
