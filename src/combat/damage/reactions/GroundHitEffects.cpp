#include "combat/damage/reactions/GroundHitEffects.h"

#include <algorithm>

#include "actors/SceneActor.h"
#include "actors/states/ActorStateType.h"
#include "combat/damage/reactions/BaseHitEffect.h"
#include "combat/damage/reactions/DamageAnimType.h"
#include "combat/damage/reactions/DamageState.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/CHard.h"
#include "combat/damage/records/DamageKinds.h"
#include "combat/damage/records/HurtInfo.h"
#include "core/time/LockStep.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsQuery.h"
#include "map/collision/MapCollision.h"
#include "math/VInt.h"
#include "math/VInt3.h"

namespace brelm {
namespace {

/// A reaction is over a little before its animation is.
constexpr VInt kReactionEnd = VInt::PointNine;

bool isWalled(const VInt3& from, const VInt3& to) {
  if (LockStep::IsOn()) return MapCollision::Instance()->Check(to, from);
  constexpr float kBoxMargin = 0.5f;
  return std::ranges::any_of(PhysicsQuery::overlapSphere(to.vec3(), kBoxMargin),
                             [](const Ptr<Collider>& one) { return one->object()->tag() == "ColliderBox"; });
}

}  // namespace

void HitEffect::InitEffect() {
  BaseHitEffect::InitEffect();
  m_damageAniType = m_playerDeath ? DamageAnimType::Knockdown : DamageAnimType::hit;
  if (m_targetState->m_preStateType() == ActorStateType::Dead) m_damageAniType = DamageAnimType::hitground;
}

bool HitEffect::ReciveNewHitEffect(BaseHitEffect& next) {
  BaseHitEffect::ReciveNewHitEffect(next);
  if (!m_playerDeath) return true;
  if (next.m_hitType <= HitType::HT_BeatBack) {
    JoltOnGround();
    return false;
  }
  // Other reactions would begin on his feet.
  if (!IsAirborne(next.m_damageAniType)) next.m_damageAniType = DamageAnimType::hitground;
  return true;
}

void HitEffect::UpdateEffect(VInt) {
  if (IsAniEnd(kReactionEnd)) RequestLeave();
}

void HitBeatBack::InitEffect() {
  HitEffect::InitEffect();
  if (m_hitType == HitType::HT_CircleBeatBack && Damage().m_adsorbType == DamageAdsorbType::None)
    m_moveDir = m_hurtInfo->m_dirFromAttToDefenser;
  isPlayHardTimeSpeed(false);
}

void HitBeatBack::UpdateEffect(VInt) {
  // Not even the dead wait.
  if (IsAniEnd(kReactionEnd)) m_process = HitEffectProcess::Leaving;
}

void HitBeatDown::InitEffect() {
  BaseHitEffect::InitEffect();
  m_damageAniType = DamageAnimType::Knockdown;
  isPlayHardTimeSpeed(false);
}

bool HitBeatDown::ReciveNewHitEffect(BaseHitEffect& next) {
  BaseHitEffect::ReciveNewHitEffect(next);
  if (IsAirborne(next.m_damageAniType) || next.m_hitType == HitType::SP_Catch) return true;
  JoltOnGround();
  return false;
}

void HitBeatDown::UpdateEffect(VInt) {
  if (IsAniEnd(kReactionEnd)) RequestLeave();
}

void HitBeatDown::UpdateLeaving() {
  if (IsAniEnd(kReactionEnd)) m_process = HitEffectProcess::None;
}

VInt HitAdsorptionGround::GetAdsorptionTimeValue(VInt value, const Ptr<CAttackedInfo>& attack) {
  return attack ? value - attack->m_time.x : value;
}

void HitAdsorptionGround::InitEffect() {
  BaseHitEffect::InitEffect();
  m_damageAniType = DamageAnimType::hit;
  m_leftAdsorptionTime = isPlayHardTimeSpeed(false) ? m_hard->m_hardHRime : VInt::zero;
}

void HitAdsorptionGround::UpdateEffect(VInt deltaTime) {
  if (m_leftAdsorptionTime > VInt::zero) {
    m_leftAdsorptionTime -= deltaTime;
  } else {
    RequestLeave();
  }
}

void HitAdsorptionGround::HandleMove(VInt) {
  const VInt3 position = Victim().GetLogicPosition();
  const VInt3 toCenter = m_hurtInfo->m_rotationCenterVec - position;
  if (!isWalled(position, position + toCenter * VInt::Num0_01)) MoveDir(toCenter, VInt::Num0_01);
}

void PeerlessPreControll::InitEffect() {
  BaseHitEffect::InitEffect();
  m_moveDir = m_hurtInfo->m_dirFromAttToDefenser;
  m_damageAniType = DamageAnimType::hit;
  isPlayHardTimeSpeed(m_targetState->IsFloating());
}

void PeerlessPreControll::PlayEffectDeltail() {
  if (m_targetState->m_preStateType() == ActorStateType::Dead) {
    m_process = HitEffectProcess::None;
  } else {
    PlayAnimation(m_damageAniType, m_fHardSpeed);
  }
}

void PeerlessPreControll::UpdateEffect(VInt) {
  if (IsAniEnd(kReactionEnd)) RequestLeave();
}

}  // namespace brelm
