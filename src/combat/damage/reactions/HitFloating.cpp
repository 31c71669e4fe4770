#include "combat/damage/reactions/HitFloating.h"

#include <utility>

#include "actors/ActorType.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "combat/damage/FightRecords.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/reactions/BaseHitEffect.h"
#include "combat/damage/reactions/DamageAnimType.h"
#include "combat/damage/reactions/DamageState.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/CHard.h"
#include "combat/damage/records/DamageKinds.h"
#include "combat/damage/records/HurtInfo.h"
#include "combat/damage/records/Thousandths.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/time/ActorClock.h"
#include "core/time/LockStep.h"
#include "math/VInt.h"
#include "math/VInt3.h"
#include "math/geometry/MathUtil.h"
#include "schema/enums/EEventType.h"
#include "schema/enums/FightInfoKey.h"

namespace brelm {
namespace {

struct JuggleTuning {
  // A landing faster than this bounces, with these shares of its speeds and at least these speeds.
  VInt m_heavyGroundSpeed = ConstantsData::GetThousandthsVInt(2008004);
  VInt m_heavyUpVerticalPowerDesc = ConstantsData::GetThousandthsVInt(2008006),
       m_heavyUpHorizonPowerDesc = ConstantsData::GetThousandthsVInt(2008007);
  VInt m_heavyUpVerticalMinSpeed = ConstantsData::GetThousandthsVInt(2008008),
       m_heavyUpHorizonMinSpeed = ConstantsData::GetThousandthsVInt(2008009);
  // Lying: open to blows, then invincible.
  VInt m_normalGroundTime = ConstantsData::GetThousandthsVInt(2008005);
  VInt m_fullGroundMinTime = ConstantsData::GetThousandthsVInt(2008016),
       m_fullGroundMaxTime = ConstantsData::GetThousandthsVInt(2008017);
  VInt m_cardFloatInvincibleTime = ConstantsData::GetThousandthsVInt(2008000);
  // A body in flight knocks others up.
  VInt m_hitOtherFloatMinHorizonSpeed = ConstantsData::GetThousandthsVInt(2008020),
       m_hitOtherFloatMaxVerticalHeight = ConstantsData::GetThousandthsVInt(2008021);
  VInt m_hitOtherFloatAngle = VInt::CosByDegreeFast(ConstantsData::GetIntValue(2008022));
  VInt m_hitOtherFloatSectorRadius = ConstantsData::GetThousandthsVInt(2008023),
       m_hitOtherFloatSectorOffset = VInt::PointFive;
  VInt m_hitOtherFloatSelfSpeedDown = ConstantsData::GetThousandthsVInt(2008024);
  int m_hitOtherFloatCountLimit = ConstantsData::GetIntValue(2008025);
  // Rolling out.
  VInt m_rollUpLimitTime = ConstantsData::GetThousandthsVInt(2008158);
  int m_autoRallUpHitTime = ConstantsData::GetIntValue(2008160);
};

const JuggleTuning& juggling() { return processState<JuggleTuning>(); }

}  // namespace

// ---- Launches

void HitFloating::InitEffect() {
  BaseHitEffect::InitEffect();
  m_juggle = {};
  if (Fighter::IsHero(&Victim())) EventSys::AddEventNow(EEventType::Damge_Effect_Init, m_targetState, m_hard);
  const bool isHeavy = IsHeavyLaunch(m_hitType) && ActorHasAni(DamageAnimType::floating_up_zhong);
  m_damageAniType = isHeavy ? DamageAnimType::floating_up_zhong : DamageAnimType::floating_up;
  m_moveDir = OnGround(m_moveDir).RotateY(Victim().GetFrameRandom() % 10);

  if (Damage().m_adsorbType != DamageAdsorbType::None) return;
  if (m_hitType == HitType::HT_CircleBeatFloating || m_hitType == HitType::HT_CircleBeatFloatingZhong) {
    m_moveDir = m_hurtInfo->m_dirFromAttToDefenser;
  } else if (m_hitType == HitType::HT_Adsorption) {
    m_moveDir = m_hurtInfo->m_adsorptionDir;
    FaceBackAlongAttack();
  }
}

void HitFloating::FaceBackAlongAttack() const {
  Victim().moveComponent->LookAt(Victim().GetLogicPosition() - m_hurtInfo->m_attackDir, VInt::MaxValue);
}

void HitFloating::PlayEffectDeltail() {
  if (const CardActor* card = Fighter::AsMyCard(m_targetActor))
    FightRecords::RecordSpell(FightInfoKey::MilitaryFloatingCount, *card, m_juggle.m_leftPeerlessCtrlTime);
  ShowShadow(false);
  m_juggle.hidesShadow = true;
  PlayAnimation(m_damageAniType, m_juggle.m_curAnimaSpeed);
}

bool HitFloating::ReciveNewHitEffect(BaseHitEffect& next) {
  if (!BaseHitEffect::ReciveNewHitEffect(next)) return false;
  const bool isRising = m_process == HitEffectProcess::Leaving;
  if (isRising && next.m_hard->m_hardVerticalSpeed <= VInt::zero) return true;
  const bool isDeadPlayer = Victim().GetSceneActorType() == ActorType::Player && m_playerDeath;
  if ((isDeadPlayer && !next.IsCatchHard()) || m_juggle.m_isFullGround) return false;
  if (next.IsCatchHard() || isRising) return true;
  Relaunch(next);
  return false;
}

void HitFloating::Relaunch(const BaseHitEffect& next) {
  const bool lifts = IsLaunch(next.m_hitType) || next.m_hard->m_hardVerticalSpeed > VInt::zero;
  if (IsLaunch(next.m_hitType)) {
    m_hard = next.m_hard;
    m_moveDir = next.m_moveDir;
  }
  m_isMoveToAttackPos = next.m_isMoveToAttackPos;
  m_physical.InitHardCurveData(next.CurveFrom(LogicHeight()));
  m_horizonDis = VInt::zero;

  if (next.m_hurtInfo->m_damageInfo()->m_nDamageReceive != 1) ++m_juggle.m_hitTimes;
  m_ignoreUpSpringSwitch = next.m_ignoreUpSpringSwitch;
  m_hitPos = next.m_hitPos;
  m_juggle.m_curAnimaSpeed = VInt::One;
  if (next.m_hitType == HitType::SP_PeerlessPreControll) {
    EnterPeerlessControl(next.m_hard->m_hardHRime);
  } else if (m_juggle.m_leftPeerlessCtrlTime > VInt::zero) {
    LeavePeerlessControl();
  }

  DamageAnimType animation =
      !lifts && LogicHeight() <= VInt::Num0_1 ? DamageAnimType::hitground : DamageAnimType::floating_up;
  if (IsHeavyLaunch(next.m_hitType)) animation = DamageAnimType::floating_up_zhong;
  PlayAnimation(animation, m_juggle.m_curAnimaSpeed);
}

void HitFloating::EnterPeerlessControl(VInt duration) {
  // A control without a time would never end.
  SetCurveSpeed(duration == VInt::zero ? VInt::One : HitTime(true) / duration, duration > VInt::zero);
  m_juggle.m_leftPeerlessCtrlTime = duration;
}

void HitFloating::LeavePeerlessControl() {
  SetCurveSpeed(VInt::One, false);
  m_juggle.m_leftPeerlessCtrlTime = VInt::zero;
}

void HitFloating::SetCurveSpeed(VInt speed, bool hangs) {
  m_juggle.m_curAnimaSpeed = m_physical.m_updateSpeed = speed;
  m_physical.m_ignoreFall = hangs;
  if (Animation()) Animation()->SetAnimatorSpeed(speed, true);
}

// ---- The flight and the landing

void HitFloating::UpdateEffect(VInt deltaTime) {
  if (VInt& left = m_juggle.m_leftPeerlessCtrlTime; left > VInt::zero && (left -= deltaTime) <= VInt::zero)
    LeavePeerlessControl();
  if (ActorController* controller = Victim().m_ActorController.get()) {
    if (controller->height() < VInt::zero) controller->SetHeight(VInt::zero);
    controller->m_HeightLogic = VInt::Max(controller->m_HeightLogic, VInt::zero);
  }
  // The curve of a victim that blows do not move stands still, and would never bring it down.
  if (IgnoresHitMove() || (LogicHeight() <= VInt::Num0_01 && m_physical.m_verticalSpeed <= VInt::zero)) {
    UpdateGrounded();
  } else {
    UpdateAirborne();
  }
  if (m_damageAniType == DamageAnimType::hitground) UpdateLying(deltaTime);
}

void HitFloating::UpdateAirborne() {
  const bool hasBounced = m_damageAniType == DamageAnimType::hitground_zhong;
  const bool isRising =
      m_damageAniType == DamageAnimType::floating_up || m_damageAniType == DamageAnimType::floating_up_zhong;
  if ((!hasBounced && !isRising) || !IsAniEnd(VInt::PointNine)) return;
  if (IsHeavyLaunch(m_hard->m_hardType())) return PlayAnimation(DamageAnimType::floating_loop_zhong);
  if (hasBounced) CoverHitDirZhongJi();
  PlayAnimation(DamageAnimType::floating_loop, VInt::One, hasBounced ? 0.1f : 0);
}

void HitFloating::UpdateGrounded() {
  // From here on only the ground's friction slows it.
  m_physical.AddGAndGroundF(VInt::zero, -m_physical.m_hAddSpeed, -m_physical.m_hAddSpeedFixStep);
  if (m_damageAniType == DamageAnimType::hitground_zhong) {
    if (IsAniEnd(VInt::PointEight)) {
      CoverHitDirZhongJi();
      Land(Animation() ? (VInt::One - Animation()->GetNormalizedTime()).scalar() : 0);
    }
  } else if (m_damageAniType != DamageAnimType::hitground) {
    const bool bounces = m_physical.m_horizonSpeed > juggling().m_heavyGroundSpeed && m_juggle.m_groundTimes == 0 &&
                         !m_ignoreUpSpringSwitch && ActorHasAni(DamageAnimType::hitground_zhong);
    SetHitPosFloatingZhong();
    bounces ? Bounce() : Land(0);
  }
  if (m_juggle.m_beginCanRollUpTime <= VInt::zero) m_juggle.m_beginCanRollUpTime = ActorClock::Now();
}

void HitFloating::Bounce() {
  const JuggleTuning& tuning = juggling();
  m_juggle.m_groundTimes = 1;
  m_physical.UpdateSpeed(
      VInt::Max(-m_physical.m_verticalSpeed * tuning.m_heavyUpVerticalPowerDesc, tuning.m_heavyUpVerticalMinSpeed),
      VInt::Max(m_physical.m_horizonSpeed * tuning.m_heavyUpHorizonPowerDesc, tuning.m_heavyUpHorizonMinSpeed),
      IgnoresHitMove());
  PlayAnimation(DamageAnimType::hitground_zhong);
}

void HitFloating::Land(float fade) {
  ++m_juggle.m_groundTimes;
  m_juggle.m_hitGroundTime = juggling().m_normalGroundTime;
  PlayAnimation(DamageAnimType::hitground, VInt::One, fade);
  ShowShadow(true);
  m_juggle.hidesShadow = false;
}

void HitFloating::SetHitPosFloatingZhong() {
  if (IsHeavyLaunch(m_hitType)) m_hitPos = BeHitPos::F;
}

void HitFloating::CoverHitDirZhongJi() { m_hitPos = m_hitPos == BeHitPos::B ? BeHitPos::F : BeHitPos::B; }

bool HitFloating::CanHitOtherFloat(SceneActor* other) {
  const JuggleTuning& tuning = juggling();
  if (!Fighter::AsNpc(other) || !other->GetMonsterData() || other->GetMonsterData()->m_isPhantom ||
      DamageState::FloatingOf(other))
    return false;
  if (m_juggle.m_hitOtherCount > tuning.m_hitOtherFloatCountLimit ||
      m_physical.m_horizonSpeed < tuning.m_hitOtherFloatMinHorizonSpeed ||
      m_physical.m_height > tuning.m_hitOtherFloatMaxVerticalHeight)
    return false;
  const VInt3 direction = m_moveDir.normalized();
  if (!MathUtil::IsPositionInSector(other->GetLogicPosition(),
                                    Victim().GetLogicPosition() - direction * tuning.m_hitOtherFloatSectorOffset,
                                    direction, tuning.m_hitOtherFloatAngle,
                                    tuning.m_hitOtherFloatSectorRadius + tuning.m_hitOtherFloatSectorOffset))
    return false;

  ++m_juggle.m_hitOtherCount;
  m_physical.UpdateSpeed(m_physical.m_verticalSpeed * tuning.m_hitOtherFloatSelfSpeedDown,
                         m_physical.m_horizonSpeed * tuning.m_hitOtherFloatSelfSpeedDown);
  return true;
}

// ---- Lying and getting up

void HitFloating::UpdateLying(VInt deltaTime) {
  const ActorController* controller = Victim().m_ActorController.get();
  if (!LockStep::IsOn() && controller && controller->m_MoveDir != VInt3::zero) CheckEndFullGround();

  if (m_juggle.m_hitGroundTime > VInt::zero) {
    m_juggle.m_hitGroundTime -= deltaTime;
  } else if (m_juggle.m_isFullGround) {
    m_juggle.m_hitGroundTime = VInt::zero;
    RequestLeave();
  } else {
    m_juggle.m_hitGroundTime = m_totalHitGroundTime();
    m_juggle.m_isFullGround = m_juggle.isInvincible = true;
    Victim().attributeComponent->SetLeftInvincibleTime(VInt::Two);
  }
}

VInt HitFloating::m_totalHitGroundTime() const {
  return !LockStep::IsOn() && Victim().m_isHero() ? juggling().m_fullGroundMaxTime : juggling().m_fullGroundMinTime;
}

void HitFloating::CheckEndFullGround() {
  if (m_juggle.m_isFullGround && m_totalHitGroundTime() - m_juggle.m_hitGroundTime >= juggling().m_fullGroundMinTime)
    m_juggle.m_hitGroundTime = VInt::zero;
}

bool HitFloating::CanRollUp() const {
  if (!m_targetActor || !m_targetActor->IsInSight() || Fighter::Health(m_targetActor) <= 0) return false;
  const VInt sinceLanding = ActorClock::Now() - m_juggle.m_beginCanRollUpTime;
  return m_juggle.m_hitTimes >= juggling().m_autoRallUpHitTime ||
         (sinceLanding >= VInt::zero && sinceLanding <= juggling().m_rollUpLimitTime);
}

void HitFloating::PrepareLeave() {
  PlayAnimation(DamageAnimType::standup);
  m_juggle.m_isFullGround = false;
  if (m_juggle.m_leftPeerlessCtrlTime > VInt::zero) LeavePeerlessControl();
}

void HitFloating::UpdateLeaving() {
  if (!IsAniEnd(VInt::PointEight)) return;
  m_process = HitEffectProcess::None;
  if (const VInt grace = juggling().m_cardFloatInvincibleTime; Fighter::AsCard(m_targetActor) && grace > VInt::zero) {
    Victim().attributeComponent->SetLeftInvincibleTime(grace);
  } else {
    EndInvincibility();
  }
}

void HitFloating::EndInvincibility() {
  if (std::exchange(m_juggle.isInvincible, false)) Victim().attributeComponent->SetLeftInvincibleTime(VInt::zero);
}

void HitFloating::Reset() {
  if (!m_targetActor) return;
  if (m_juggle.hidesShadow) ShowShadow(true);
  // A card that has begun to rise keeps it until its time has run out.
  if (!Fighter::AsCard(m_targetActor) || (m_juggle.m_isFullGround && IsDuringEffect())) EndInvincibility();
}

// ---- The whirl

void HitRotating::InitEffect() {
  HitFloating::InitEffect();
  m_leftRotateTime = VInt::Max(m_hard->m_hardHRime, VInt::zero);
  FaceBackAlongAttack();
  m_centerPos = m_hurtInfo->m_rotationCenterVec;
}

void HitRotating::UpdateEffect(VInt deltaTime) {
  HitFloating::UpdateEffect(deltaTime);
  m_leftRotateTime -= deltaTime;
}

void HitRotating::HandleMove(VInt deltaTime) {
  constexpr VInt kPullPerTick{0.02f};
  if (!IgnoresHitMove()) FollowCurveUp(deltaTime);
  m_physical.m_deltaHorizonDis = VInt::zero;
  MoveDir(m_centerPos - Victim().GetLogicPosition(), kPullPerTick);
}

}  // namespace brelm
