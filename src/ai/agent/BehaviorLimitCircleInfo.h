#pragma once
#include <array>

#include "ai/AttackRing.h"
#include "ai/agent/BaseBehaviorFunction.h"

namespace brelm {

class ActorBehaviorComponent;

/// Keeps the monsters that fight the hero in order: only a few hold a place to attack, a few more stand in the inner
/// band, the rest wait in the middle band or outside. The hero's AI component keeps the count of each band. There is no
/// ring in lockstep battles.
class BehaviorLimitCircleInfo final : public BaseBehaviorFunction {
 public:
  struct State {
    /// Places to attack, on easy, middle and hard maps; and how many are taken.
    std::array<int, 3> m_CanAttackNum{};
    int m_canChooseAttackNum = 0;
    int m_MiddleSideLimitNum = 0, m_InSideLimitNum = 0;
  };
  static State& Shared() { return processState<State>(); }
  static void InitStatic();
  static int m_maxCanAttackNum();

  /// Found out once in a frame. Who is near enough takes a free place on the way, and enters its band's count.
  FightPosType m_fightPosType();
  AIPosType m_curAIPosType();

  /// This one holds a place to attack.
  bool m_canChooseAttack() const { return m_holdsPlace; }
  void SetCanChooseAttack(bool holdsPlace);
  bool CanAddAttackNum() const;

  ChangeLimitStateType ChangeLimitState() const { return m_announced; }
  void SetChangeLimitState(ChangeLimitStateType state);
  void ChangeTargetLimitInfo(SceneActor* oldTarget, SceneActor* newTarget);
  /// Keeps the target's count of announced moves right: when this one announces another, and when it leaves the target.
  void HandleChangeReadyLimitInfo(ChangeLimitStateType oldState, ChangeLimitStateType newState) const;
  void HandleChangeReadyLimitInfo(ChangeLimitStateType oldState, SceneActor& oldTarget) const;

  /// Stands too near without a place, and has not stepped back for a while.
  bool NeedForceBack() const;
  void ForceMoveBack();

  void OnActorOutSight() override { SetCanChooseAttack(false); }
  void Release() override;

  /// The target is the hero.
  bool NeedLimitCircle = false;

 private:
  FightPosType GetFightPosType();
  AIPosType GetAIPosType();
  void Enter(ActorBehaviorComponent& ring, AIPosType band) const;

  FightPosType m_fightPos = FightPosType::None;
  AIPosType m_aiPos = AIPosType::OutSide;
  int m_fightPosFrame = -1, m_aiPosFrame = -1;
  bool m_holdsPlace = false;
  ChangeLimitStateType m_announced = ChangeLimitStateType::None;
  VInt m_lastForceBackTime;
};

}  // namespace brelm
