#pragma once
#include "actors/states/machines/StateMachine.h"
#include "combat/summons/SummonAI.h"
#include "combat/summons/balls/MoveCurve.h"

namespace brelm {

class InstanceObject;
class TaveshBall;

/// What a hero's ball does. The skill that summons it chooses how it begins:
///
///   SKILL_01 to 03  it circles the summoner
///   SKILL_04, 05    it shoots ahead, or at the ground, and so do all that circle
///   SKILL_06        the same in a zigzag
///   SKILL_EX        it is thrown up; a moment later it and all that circle rise, dive and explode
///
/// A ball is its curve's offset from the break point, the place where that curve began. It bounces off the ground,
/// off walls, and off a ceiling above the break point.
class TaveshBallAI : public SummonAI {
 public:
  enum class BState { None, Circle, Straight, LeftRight, Reflecting, ExFlying, Explosion, PreFlying, Ending };
  /// Those of skills are the skills' numbers.
  enum class BEvent {
    SKILL_01 = 11,
    SKILL_02 = 12,
    SKILL_03 = 13,
    SKILL_04 = 14,
    SKILL_05 = 15,
    SKILL_06 = 16,
    SKILL_EX = 19,
    HIT_GROUND = 100,
    TIME_END = 101,
    FLY = 102
  };

  TaveshBallAI();

  BState m_state() const { return m_FSM.CurrentStateId(); }
  /// `isInit` for the event with which a new ball begins: it joins its team, and tells the others.
  void TriggerAI(BEvent reson, bool isInit);

  void UpdateLogic(VInt deltaTime, int frame) override;
  void Update(float deltaTime) override;
  /// Each state has a damage of its own, and remembers whom it has hit.
  Ptr<CAttackedInfo> GetAtttedInfo() override;
  void OnDestroy() override;

 protected:
  void Init() override;

 private:
  struct EventParam {
    BEvent m_eid = BEvent::FLY;
    bool m_isInit = false;
  };
  struct Life {
    /// None while no skill has told it what to do.
    MoveCurve* curve = nullptr;
    EventParam event;
    VInt3 breakPosition, exTargetPosition;
    VInt endingTime;
    /// Until the whole team flies; negative when it is not going to.
    VInt delayFireLeftTime = VInt::negativeOne;
    /// Until a zigzag speeds up, on lockstep maps; negative when none is going to.
    VInt speedUpLeftTime = VInt::negativeOne;
    /// The surface met last, and whether the curve is still to bounce off it.
    VInt3 hitNormal, hitGroundPos;
    bool hitGroundorBuilding = false;
    /// By damage id.
    OrderedMap<int, Ptr<CAttackedInfo>> attInfos;
    List<Ptr<InstanceObject>> fxInstances;
  };

  TaveshBall& Ball() const;
  void Fire(BEvent event, bool isInit = false);
  /// Goes on along the curve: from where the ball is, or a new ball from its birthplace.
  void Follow(MoveCurve& curve, const VInt3& birthplace);
  void InitSetCurvePosition();

  void EnterCircle();
  void EnterStraight();
  void EnterLeftRight();
  void EnterReflecting();
  void EnterPreFlying();
  void EnterExFlying();
  void EnterExplosion();

  void UpdateState(VInt deltaTime);
  void CheckCeiling();
  bool CheckRayHitGroundOrBuilding();
  bool DirchangeCheck(VInt3& normal);

  StateMachine<BState, BEvent> m_FSM;
  CirleFollowCurve m_circleCurve;
  LeftRightCurve m_leftRightCurve;
  LinerCurve m_linerCurve;
  ParabolaCurve m_parabolaCurve;
  RandomReflectCurve m_randomReflectCurve;
  Life m_life;
};

}  // namespace brelm
