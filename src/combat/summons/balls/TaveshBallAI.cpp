/*
 * Moves one ball through a state machine whose states mostly pick a curve, and turns time, height
 * and collisions into the events that change the state. Init starts in None and fires the
 * summoning skill's event; the entry method of the new state then starts a curve and sets the
 * break point. Each step adds the curve's offset to a reference point, and UpdateState looks at
 * timers, ceiling, life time and hits, in that order. On lockstep maps Update only places the
 * visible object; elsewhere it also steps the logic.
 */
#include "combat/summons/balls/TaveshBallAI.h"

#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "combat/damage/AttackInfoHandle.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/summons/balls/TaveshBall.h"
#include "combat/summons/balls/TaveshBallTeam.h"
#include "core/settings/ConstantsData.h"
#include "core/time/LockStep.h"
#include "core/time/TimerSys.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "map/MapDatas.h"
#include "map/collision/MapCollision.h"
#include "math/random/RandomMgr.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "schema/tables/skills.h"
#include "tables/TableHelper.h"

namespace brelm {
namespace {

/// The damage id of a state is the constant so many after this one.
constexpr int kBallDamageConstants = 2001900;
constexpr int kBallExplosionFxConstant = 2001907;

/// Above the break point.
constexpr VInt kBallCeiling = 8;
constexpr VInt kBallFastSpeed = 30;
// VInt::One is 10000 raw, so these are 0.4, 1.2 and 0.3.
constexpr VInt kBallSpeedUpDelay = VInt::Raw(4000), kBallFlyDelay = VInt::Raw(12000), kBallEndingTime = VInt::Raw(3000);

/// Indexes that no attack of a skill has.
struct BallDamageIndexes {
  int m_damageIndex = -1;
};

/// Whether a time that was running has run out with this step.
bool ballTimeRunsOut(VInt& left, VInt deltaTime) { return left >= VInt::zero && (left -= deltaTime) < VInt::zero; }

}  // namespace

TaveshBallAI::TaveshBallAI() {
  using enum BState;
  using enum BEvent;
  m_FSM.In(None).ExecuteOnEnter([this] { m_duration = m_config.m_lefeTime; });
  m_FSM.In(Circle).ExecuteOnEnter([this] { EnterCircle(); });
  m_FSM.In(Straight).ExecuteOnEnter([this] { EnterStraight(); });
  m_FSM.In(LeftRight).ExecuteOnEnter([this] { EnterLeftRight(); });
  m_FSM.In(Reflecting).ExecuteOnEnter([this] { EnterReflecting(); });
  m_FSM.In(PreFlying).ExecuteOnEnter([this] { EnterPreFlying(); });
  m_FSM.In(ExFlying).ExecuteOnEnter([this] { EnterExFlying(); });
  m_FSM.In(Explosion).ExecuteOnEnter([this] { EnterExplosion(); });
  m_FSM.In(Ending).ExecuteOnEnter([this] { m_life.endingTime = kBallEndingTime; });

  const auto allow = [this](std::initializer_list<BState> states, std::initializer_list<BEvent> events, BState next) {
    for (const BState state : states) {
      for (const BEvent event : events) m_FSM.In(state).On(event).GoTo(next);
    }
  };
  allow({None}, {SKILL_01, SKILL_02, SKILL_03}, Circle);
  allow({None, Circle}, {SKILL_04, SKILL_05}, Straight);
  allow({None, Circle}, {SKILL_06}, LeftRight);
  allow({None}, {SKILL_EX}, PreFlying);
  // SKILL_EX has a way on from None only. Balls that circle already stay in Circle until the FLY
  // that follows it.
  allow({Circle, PreFlying}, {FLY}, ExFlying);
  allow({Circle, Straight, LeftRight}, {HIT_GROUND}, Reflecting);
  allow({ExFlying}, {HIT_GROUND}, Explosion);
  // PreFlying is left out: a ball that is being thrown up has no way to Ending and waits for FLY.
  allow({None, Circle, Straight, LeftRight, Reflecting, ExFlying, Explosion}, {TIME_END}, Ending);
  m_FSM.Initialize(None);
  m_randomReflectCurve.SetReflectCheck([this](VInt3& normal) { return DirchangeCheck(normal); });
}

TaveshBall& TaveshBallAI::Ball() const { return static_cast<TaveshBall&>(*m_item); }

void TaveshBallAI::Init() {
  m_life = Life();
  m_FSM.Stop();
  m_FSM.Start();
  TriggerAI(BEvent{m_config.m_skillNumber}, true);
}

void TaveshBallAI::OnDestroy() {
  for (const Ptr<InstanceObject>& effect : m_life.fxInstances) effect->Recycle();
  m_life = Life();
}

void TaveshBallAI::TriggerAI(BEvent reson, bool isInit) {
  // Joining comes first, since it sets the m_teamID by which EnterLeftRight may choose the side.
  if (isInit) TaveshBallTeam::Instance()->WhenSummonBall(Ball(), SummonerID());
  Fire(reson, isInit);
  // The team includes this ball, so a launching event reaches it a second time, now without
  // isInit. The state that it has just entered lists no transition for that event.
  if (isInit) TaveshBallTeam::Instance()->FireBall(SummonerID(), reson, Ball());
}

void TaveshBallAI::Fire(BEvent event, bool isInit) {
  // Stored before the machine runs, because the entry methods read the id and isInit from it.
  m_life.event = {event, isInit};
  m_FSM.Fire(event);
}

// ---- States

void TaveshBallAI::Follow(MoveCurve& curve, const VInt3& birthplace) {
  m_life.curve = &curve;
  m_life.breakPosition = m_life.event.m_isInit ? birthplace : m_logicPos;
}

void TaveshBallAI::InitSetCurvePosition() {
  m_life.curve->UpdateLogic(VInt::zero);
  m_life.curve->Update(0);
  m_lastLogicPos = std::exchange(m_logicPos, m_life.breakPosition);
  if (m_target) m_target->transform()->setPosition(m_logicPos.vec3());
}

void TaveshBallAI::EnterCircle() {
  const Pose summoner = SummonerPose();
  m_circleCurve.Start(VInt3::up, summoner.forward, 2, 10);
  Follow(m_circleCurve, summoner.position);
  InitSetCurvePosition();
}

void TaveshBallAI::EnterStraight() {
  const Pose summoner = SummonerPose();
  const VInt3& forward = summoner.forward;
  const bool atGround = m_life.event.m_eid == BEvent::SKILL_05;
  // With forward (0, 0, 1) the aim at the ground is (0, -0.8, 0.2), normalized to about (0, -0.97,
  // 0.24). Half a unit along it and half a unit up, a new ball begins about 0.015 above the
  // summoner's position.
  const VInt3 dir = atGround ? VInt3(forward.x * 0.2f, VInt::Raw(-8000), forward.z * 0.2f).normalized() : forward;
  const VInt distance = atGround ? VInt::Raw(5000) : VInt::Two, height = VInt::Raw(atGround ? 5000 : 15000);
  m_randomReflectCurve.Start(-dir, dir, atGround ? kBallFastSpeed : VInt(20));
  Follow(m_randomReflectCurve, summoner.position + dir * distance + VInt3::up * height);
  InitSetCurvePosition();
}

void TaveshBallAI::EnterLeftRight() {
  const Pose summoner = SummonerPose();
  // A summon id depends on what this client has pooled before; the place in the team does not.
  const bool isLeft = (LockStep::IsOn() ? Ball().m_teamID : Ball().m_summonID) % 2 == 0;
  const int angle = RandomMgr::Instance()->GetRandom(8, 15, true);
  const VInt3 side = isLeft ? summoner.right : -summoner.right;
  m_leftRightCurve.Start(isLeft, -side.RotateY(isLeft ? angle : -angle), side, VInt::Raw(5000), 5);
  Follow(m_leftRightCurve, summoner.position - side / 2 + VInt3::up * VInt::Raw(13000));
  InitSetCurvePosition();

  // A timer would strike in another tick on each client.
  if (LockStep::IsOn()) {
    m_life.speedUpLeftTime = kBallSpeedUpDelay;
  } else {
    // The callback speeds up the zigzag curve, not whichever curve is followed by then, so a ball
    // that has bounced meanwhile is unaffected.
    const auto speedUp = weakly(this, [this](int) { m_leftRightCurve.UpdateSpeed(kBallFastSpeed); });
    TimerSys::Instance()->AddTimerEventByLeftTime(speedUp, kBallSpeedUpDelay.scalar(), true);
  }
}

void TaveshBallAI::EnterReflecting() {
  m_life.breakPosition = m_logicPos;
  // Coming from Straight, the same curve goes on, and a hit flag that is set stays for
  // DirchangeCheck to hand over.
  if (m_life.curve == &m_randomReflectCurve) return m_randomReflectCurve.UpdateSpeed(kBallFastSpeed);
  // The start below is the bounce already; a flag left set would report the same hit to the new
  // curve again.
  m_life.hitGroundorBuilding = false;
  m_randomReflectCurve.Start((m_life.hitNormal * 0.1f - VInt3::up).normalized(), VInt3::up, kBallFastSpeed);
  m_life.curve = &m_randomReflectCurve;
  InitSetCurvePosition();
}

void TaveshBallAI::EnterPreFlying() {
  const Pose summoner = SummonerPose();
  // Follow must come before Start, whose aim is measured from the break point set here.
  Follow(m_parabolaCurve, summoner.position + summoner.right * 0.3f + VInt3::up);
  const VInt3 aim = summoner.position + summoner.forward * 2.0f;
  m_parabolaCurve.Start(13, 3, (aim - m_life.breakPosition).normalized(), 20);
  m_life.delayFireLeftTime = kBallFlyDelay;
}

void TaveshBallAI::EnterExFlying() {
  const Pose summoner = SummonerPose();
  const VInt3& forward = summoner.forward;
  m_linerCurve.Start(VInt3(forward.x * 0.3f, VInt::Raw(7000), forward.z * 0.3f).normalized(), 15);
  Follow(m_linerCurve, summoner.position + VInt3::up * 2);
  m_life.exTargetPosition = m_life.breakPosition + forward * 5;
  InitSetCurvePosition();
}

void TaveshBallAI::EnterExplosion() {
  const Ptr<InstanceObject> effect =
      ResourceMgr::CreateInstance(RessType::RT_SkillItem, ConstantsData::GetStringSymbol(kBallExplosionFxConstant));
  if (effect && effect->m_GameObject) {
    effect->m_GameObject->transform()->setPosition(m_life.hitGroundPos.vec3());
    // Off and on, so that it plays from its start.
    effect->m_GameObject->setActive(false);
    effect->m_GameObject->setActive(true);
    m_life.fxInstances.add(effect);
  }
  // This must happen before TIME_END, since GetAtttedInfo answers null once the state is Ending.
  if (const Ptr<CAttackedInfo> attack = GetAtttedInfo())
    AttackInfoHandle::HandleDirectCircleAttack(attack, m_actor(), m_logicPos);
  Fire(BEvent::TIME_END);
}

// ---- Steps

void TaveshBallAI::UpdateLogic(VInt deltaTime, int) {
  if (m_life.curve) m_life.curve->UpdateLogic(deltaTime);
  // A circling ball takes the summoner's present position, so that it travels along; other states
  // stay tied to the break point.
  const VInt3 reference = m_state() == BState::Circle ? SummonerPose().position : m_life.breakPosition;
  m_lastLogicPos = std::exchange(m_logicPos, m_life.curve ? reference + m_life.curve->GetLogicPosition() : reference);
  UpdateState(deltaTime);
}

void TaveshBallAI::Update(float deltaTime) {
  Vector3 place = m_state() == BState::Circle ? SummonerPose().viewPosition : m_life.breakPosition.vec3();
  if (m_life.curve) {
    m_life.curve->Update(deltaTime);
    place += m_life.curve->GetPosition();
  }
  if (m_target) m_target->transform()->setPosition(place);
  // UpdateLogic does the rest on lockstep maps; doing it here as well would count every time down
  // twice.
  if (LockStep::IsOn()) return;
  m_lastLogicPos = std::exchange(m_logicPos, VInt3(place));
  UpdateState(VInt(deltaTime));
}

void TaveshBallAI::UpdateState(VInt deltaTime) {
  // A negative time is not running. One that lands on exactly zero still is, and strikes in the
  // next step: 0.4 in steps of 0.1 strikes in the fifth.
  if (ballTimeRunsOut(m_life.speedUpLeftTime, deltaTime)) m_leftRightCurve.UpdateSpeed(kBallFastSpeed);
  if (ballTimeRunsOut(m_life.delayFireLeftTime, deltaTime))
    TaveshBallTeam::Instance()->FireBall(SummonerID(), BEvent::FLY, Ball());
  CheckCeiling();
  if (m_state() == BState::Ending) {
    // Tested before it is reduced, so 0.3 in steps of 0.1 ends the ball in the fourth step.
    if (m_life.endingTime <= VInt::zero) return m_item->BaseLiefEnd(true);
    m_life.endingTime -= deltaTime;
  }
  // A life time of zero or less does not count down, so one that has run out fires once until
  // TrickInput sets another.
  if (m_duration > VInt::zero && (m_duration -= deltaTime) <= VInt::zero) Fire(BEvent::TIME_END);
  if (CheckRayHitGroundOrBuilding()) Fire(BEvent::HIT_GROUND);
}

void TaveshBallAI::CheckCeiling() {
  // Height counts from the break point: with that at 2 the ceiling lies at 10, and a ball at
  // exactly 10 is not yet above it.
  if (m_logicPos.y - m_life.breakPosition.y <= kBallCeiling) return;
  if (m_state() == BState::ExFlying) {
    // The direction is taken anew in each step above the ceiling, towards a point ahead at the
    // height of the break point.
    m_life.curve->SetDir((m_life.exTargetPosition - m_logicPos).normalized());
    m_life.curve->UpdateSpeed(20);
  } else if (m_state() == BState::Reflecting || m_state() == BState::Straight) {
    m_life.hitNormal = -VInt3::up;
    m_life.hitGroundorBuilding = true;
  }
}

bool TaveshBallAI::CheckRayHitGroundOrBuilding() {
  const VInt3& last = m_lastLogicPos;
  if (const VInt ground = MapDatas::GetMapHeight(m_logicPos); ground >= m_logicPos.y) {
    m_life.hitGroundPos = {last.x, ground + VInt::Raw(100), last.z};
    m_life.hitNormal = VInt3::up;
    m_life.hitGroundorBuilding = true;
    return true;
  }
  if (!MapCollision::Instance()->Check(m_logicPos, last)) return false;
  m_life.hitGroundPos = last;
  // The way back, laid flat, serves as the wall's normal: a ball that went from (3, 1, 0) to (4,
  // 1, 0) gets (-1, 0, 0).
  m_life.hitNormal = VInt3(last.x - m_logicPos.x, VInt::zero, last.z - m_logicPos.z).normalized();
  return true;
}

bool TaveshBallAI::DirchangeCheck(VInt3& normal) {
  // Reading clears the flag, so that one hit turns the curve once.
  const bool hasHit = std::exchange(m_life.hitGroundorBuilding, false);
  normal = hasHit ? m_life.hitNormal : VInt3::zero;
  return hasHit;
}

Ptr<CAttackedInfo> TaveshBallAI::GetAtttedInfo() {
  // This rests on the order of BState: PreFlying and Ending come after Explosion and so do no
  // damage. A state inserted between Circle and Explosion would, and would shift the damage ids.
  if (m_state() < BState::Circle || m_state() > BState::Explosion || !m_actor()) return nullptr;
  // Reflecting is 4, so its damage id is read from constant 2001904.
  const int damageID = ConstantsData::GetIntValue(kBallDamageConstants + static_cast<int>(m_state()));
  // There is one record for each damage id, so states whose constants are equal share it.
  if (const Ptr<CAttackedInfo>* known = m_life.attInfos.get(damageID)) return (*known)->Clone();
  const Ptr<ResSkill> skill = TableHelper::GetResSkill(m_config.m_skillID);
  if (!skill) return nullptr;
  const auto info = make<CAttackedInfo>();
  info->m_attackedInfoid = damageID;
  info->m_skillId = m_config.m_skillID;
  // Counts down from -1 across all balls, so that each new record gets another index.
  info->m_DamageIndex = processState<BallDamageIndexes>().m_damageIndex--;
  info->m_attInfo = make<CDamageInfo>(damageID, m_config.m_skillLevel);
  info->m_damageType = skill->DamageType;
  info->m_attacker = m_actor()->attributeComponent.get();
  m_life.attInfos.add(damageID, info);
  return info;
}

}  // namespace brelm
