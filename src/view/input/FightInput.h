#pragma once
#include "core/systems/TCoreSystem.h"
#include "math/VInt3.h"
#include "view/input/WidgetTouchHandle.h"

namespace brelm {

class ActorController;
class SceneActor;

/// Turns the player's hands into commands for the hero's controller. Sticks call its three handlers; buttons, be they
/// on the screen or on a device, reach it as events.
class FightInput : public TCoreSystem<FightInput>, public IUpdateable {
 public:
  /// The hero's is also taken anew in every frame.
  void AttachController(ActorController* controller);
  void DetachController();

  // ---- The stick. Only its direction counts, and a vector of zero is no release.
  void InitJoystickFunction();
  void RemoveJoyStickFunction();
  void On_JoystickMove(bool isPressed, const Vector2& offset);
  void On_JoystickTouchUp(bool isPressed, const Vector2& offset);
  void On_JoystickTap(bool isPressed, const Vector2& offset);
  /// On the ground, as the camera looks; the other way for who is confused.
  Vector3 GetMoveDir(const Vector2& offset) const;

  // ---- Buttons
  void HandleSkill(const Ptr<Object>& isRelease, const Ptr<Object>& key);
  /// Asks the server for the card at that place in the team.
  void LockStepSwitchCard(int cardIndex, const std::string& key);
  bool DefenceBtnPressed() const { return m_defenceBtnPressed; }
  bool CheckCanCastRollUp() const;
  bool PlayerIsFloatingOrRollUp() const;

  // ---- For scripts
  /// Reads the tables of skills and buffs anew.
  void F12();
  void MainCityChangeSuperWapon(bool isSuper);

  void Init() override;
  void Update() override;

 private:
  /// The last key that was pressed while the cards changed: the first deed of who comes, unless that takes too long.
  struct WaitingKey {
    std::string key;
    double pressed = 0;
  };

  SceneActor* ControlledActor() const;
  bool TakesSkills() const;
  void PlayKeyForCard();
  void ReleaseStick() { On_JoystickTouchUp(false, {}); }
  void SendTouchAlphaEvent(int state, const Vector3& position);
  void HandleCastDefence();
  void HandleCastRollUp(const Ptr<Object>&, const Ptr<Object>&);
  void HandleDefenceBtnStateChange(const Ptr<Object>& pressed, const Ptr<Object>&);
  void isCanAntiSkillBoxRadius(const Ptr<Object>& isOn, const Ptr<Object>&);
  void OnGamePause(const Ptr<Object>& paused, const Ptr<Object>&);
  void OnEnableInput(const Ptr<Object>& enabled, const Ptr<Object>& lock);
  void OnResponseJoystickUp(const Ptr<Object>& respond, const Ptr<Object>&);
  void UpdateCheckEnableLockStepLog();

  Ptr<ActorController> m_playerController;
  bool m_isNoNeedInput = false;
  /// The end of a pause does not switch the input on.
  bool m_lock = false;
  bool m_defenceBtnPressed = false;
  bool responseTouchUp = true;
  VInt3 m_inputMoveDir;
  /// What the marker of the touch was last told.
  int touchAlpha = 0;
  Vector3 lastPos;
  /// The corners of the figure that is being drawn.
  List<Vector2> m_enableLogCheckPosList;
  WaitingKey m_keyForCard;
};

}  // namespace brelm
