#pragma once
#include "actors/states/machines/ActorState.h"
#include "combat/skills/SkillTiming.h"

namespace brelm {

class CCombo;
class SkillStatePlay;

/// The state of an actor that casts. It guards the ways in and out, and runs one play after the other: a skill that
/// follows a skill replaces the play without leaving the state.
class SkillState : public ActorState {
 public:
  /// None outside of the state.
  Ptr<CCombo> CurrentCombo() const;
  /// The one that the actor plays in its skill state, or none.
  static Ptr<CCombo> ComboOf(const SceneActor* actor);
  /// Whether the card makes room for the one that was called.
  static bool IsSteppingOut(const SceneActor* actor);
  /// Also true without a combo.
  bool CheckCanRotate() const;
  /// Whether going there cuts the skill short.
  static bool CheckIsInterrupt(const BaseState* nextState);
  /// Lets the phone follow the skill's rows of vibration from now on, if the actor is a hero that the player steers.
  static void CastVibration(SceneActor* actor, const CCombo& combo);
  static bool CanVibrate(SceneActor* actor);

  int GetStateType() const override { return ActorStateType::Skill; }
  void Create() override;
  void Destroy() override;
  void EnterState(BaseState* preState, const IStateEvent& evt) override;
  void LeaveState(BaseState* nextState) override;
  bool IsStateEnded(VInt deltaTime) override;
  void Update(float deltaTime) override;
  void UpdateLogic(VInt deltaTime) override;

 private:
  bool CanEnterSkillState(const IStateEvent& evt) const;
  bool CanEnterMoveOrIdleState(const IStateEvent& evt) const;
  bool CanEnterBlock() const;
  bool CanterElseEnterState(const IStateEvent& evt) const;
  bool IsAnimationEnd() const;
  void AnnounceCast(const CCombo& combo) const;
  void AnnounceEnd() const;
  void PauseRefreshMonster(bool isPause);

  Ptr<SkillStatePlay> m_currentSkillPlay;
  /// On the clock of the battle.
  VInt m_enterStateTime;
  bool m_isCastSkillPauseRefreshMonster = false;
};

}  // namespace brelm
