#pragma once
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "engine/ui/touch/UiEventReceiver.h"
#include "view/input/WidgetTouchHandle.h"

namespace brelm {

class UIEventData;

/// The stick on the screen. While a finger holds it, it tells in every frame how many pixels that is from its centre.
/// A fixed stick answers touches on itself; a free one jumps to where the finger lands in the area around it.
class WidgetTouch : public Component, public UiEventReceiver {
 public:
  struct State {
    WidgetTouchHandle On_JoystickMove, On_JoystickTouchUp, On_JoystickTap;
    /// Of the windows; without it presses are ignored.
    Ptr<Camera> m_cam;
  };
  static State& Shared() { return processState<State>(); }

  /// Gives it the area of a free stick, and follows the player's setting from then on. Only the first call counts.
  void Init(const Ptr<Transform>& outTrans);
  /// Free or fixed.
  void SetState(bool useOut);
  /// A child "HeightGo" of the area marks a corner of the box in which the centre must stay. For a press outside of the
  /// box this is where the way to it leaves the box; else zero.
  static Vector2 CheckIsClickInBox(const Ptr<Transform>& area, float x, float y);

  void OnOutPress(bool pressed);
  void onPress(bool pressed) override;
  void onDrag(const Vector2& way) override;
  void onEnable() override { ForgetTouch(); }
  void onFrame() override;
  /// A stick that is hidden stops the hero.
  void onDisable() override;
  void onDestroy() override;

 private:
  void Tap();
  void LetGo();
  void ForgetTouch();
  void NotifyMove();
  void OnModeChange(const Ptr<Object>& isFree, const Ptr<Object>&);

  bool hasInit = false;
  /// A finger holds it; a move has been told since the press.
  bool m_needCheck = false, m_hasMove = false;
  Vector2 m_currentPos;
  Vector3 m_joyOriPos;
  Ptr<Transform> m_outTrans;
  Ptr<Collider> m_collider, m_outCollider;
};

}  // namespace brelm
