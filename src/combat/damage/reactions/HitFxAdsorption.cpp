#include "combat/damage/reactions/HitFxAdsorption.h"

#include <utility>

#include "actors/SceneActor.h"
#include "actors/components/ActorController.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "combat/damage/reactions/BaseHitEffect.h"
#include "combat/damage/reactions/DamageAnimType.h"
#include "combat/damage/reactions/DamageState.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/DamageKinds.h"
#include "combat/damage/records/HurtInfo.h"
#include "core/settings/LayerConstants.h"
#include "math/VInt.h"
#include "math/VInt3.h"
#include "math/random/RandomMgr.h"
#include "view/effects/SpringBoneSys.h"

namespace brelm {
namespace {

/// The share of its distance that the victim keeps from the effect, and how near counts as there.
constexpr VInt kHoldRadius = VInt::PointEight;
/// Above it the victim is left to its curve.
constexpr VInt kHoldHeight{1.5f};
constexpr VInt kShakeSpeed = 5, kShakeTurnTime{0.05f};
constexpr ESpringManagerType kAllLimp{2015};

}  // namespace

void HitFxAdsorption::PlayEffectDeltail() {
  const int side = RandomMgr::Instance()->GetRandom(0, 360, true);
  m_moveDir = m_hurtInfo->m_FxShowPosition - Victim().GetLogicPosition();
  m_hold = {};
  m_hold.state = TAdState::Fly;
  m_hold.m_center = m_hurtInfo->m_FxShowPosition - m_moveDir.RotateY(side) * kHoldRadius;
  m_hold.m_adsorptionTime = m_hurtInfo->m_attackInfo->m_fxLifeTime;
  if (SpringBones()) m_hold.m_oldType = SpringBones()->m_enableState;

  m_physical.AddGAndGroundF(VInt::zero, -m_physical.m_hAddSpeed, -m_physical.m_hAddSpeedFixStep);
  PlayAnimation(DamageAnimType::hit);
  SetLook(true);
}

void HitFxAdsorption::UpdateEffect(VInt deltaTime) {
  if (m_hold.m_adsorptionTime <= VInt::zero) {
    if (std::exchange(m_hold.state, TAdState::Ending) == TAdState::Ending) Fall(deltaTime);
    return;
  }
  m_hold.m_adsorptionTime -= deltaTime;
  if (m_hold.state != TAdState::OnFace) return;
  if (IsAniEnd(VInt(0.6f))) {
    m_damageAniType = DamageAnimType::normal_float;
    m_hitPos = BeHitPos::F;
    m_targetState->PlayDamageAnim(m_damageAniType, m_hitPos, 0.1f, 1, 0);
  }
  SetSpringBones(m_hold.m_oldType);
}

void HitFxAdsorption::Fall(VInt deltaTime) {
  if (LogicHeight() > VInt::Num0_1 && !IgnoresHitMove()) {
    if (m_damageAniType != DamageAnimType::floating_loop) PlayAnimation(DamageAnimType::floating_loop);
  } else if (m_damageAniType != DamageAnimType::hitground) {
    m_hold.m_hitGroundTime = RandomMgr::Instance()->GetRandom(VInt(0.7f), VInt(1.2f), true);
    PlayAnimation(DamageAnimType::hitground);
  } else if ((m_hold.m_hitGroundTime -= deltaTime) <= VInt::zero) {
    RequestLeave();
  }
}

void HitFxAdsorption::HandleMove(VInt deltaTime) {
  m_moveDir = m_hold.m_center - Victim().GetLogicPosition();
  if (m_physical.m_height > kHoldHeight || m_physical.m_verticalSpeed > VInt::zero ||
      m_hold.state == TAdState::Ending) {
    m_moveDir.y = VInt::zero;
    BaseHitEffect::HandleMove(deltaTime);
  } else {
    // The curve rests, and the view must not repeat its last step.
    m_physical.m_deltaHorizonDis = m_physical.m_deltaHeight = VInt::zero;
    if (m_hold.state == TAdState::OnFace) return Shake(deltaTime);
    MoveDir(m_moveDir, VInt::Min(m_physical.m_horizonSpeed * deltaTime, m_moveDir.magnitude()));
  }

  if (m_hold.state == TAdState::Fly &&
      VInt3::DistanceSqr2D(Victim().GetLogicPosition(), m_hold.m_center) <= kHoldRadius * kHoldRadius) {
    m_hold.state = TAdState::OnFace;
    m_physical.AddSpeed(VInt::zero, -m_physical.m_horizonSpeed);
  }
}

void HitFxAdsorption::Shake(VInt deltaTime) {
  if (m_hold.m_shadkeTime <= VInt::zero) {
    m_hold.m_shakeD = -m_hold.m_shakeD;
    m_hold.m_shakeDir = m_moveDir * VInt(m_hold.m_shakeD);
    m_hold.m_shadkeTime = kShakeTurnTime;
  } else {
    m_hold.m_shadkeTime -= deltaTime;
  }
  const VInt rise = std::exchange(m_hold.m_shakeDir.y, VInt::zero) * deltaTime * kShakeSpeed;
  if (Victim().m_ActorController) Victim().m_ActorController->m_HeightLogic += rise;
  MoveDir(m_hold.m_shakeDir, kShakeSpeed * deltaTime);
}

void HitFxAdsorption::PrepareLeave() {
  PlayAnimation(DamageAnimType::standup);
  SetSpringBones(m_hold.m_oldType);
}

void HitFxAdsorption::UpdateLeaving() {
  if (!IsAniEnd(VInt::PointEight)) return;
  m_process = HitEffectProcess::None;
  Restore();
}

void HitFxAdsorption::Restore() {
  if (std::exchange(m_hold.state, TAdState::None) != TAdState::None && m_targetActor) SetLook(false);
}

void HitFxAdsorption::SetLook(bool isHeld) const {
  SetSpringBones(isHeld ? kAllLimp : m_hold.m_oldType);
  ShowShadow(!isHeld);
  Victim().HandleHideWeaponEvent(isHeld);
  if (ActorDisplayComponent* view = Victim().viewComponent.get())
    isHeld ? view->SetLayer(LayerConstants::HitFloat()) : view->RevertDefaultLayer();
}

void HitFxAdsorption::SetSpringBones(ESpringManagerType parts) const {
  if (SpringBoneSys* bones = SpringBones(); bones && bones->m_enableState != parts) bones->SetEnable(parts, false);
}

}  // namespace brelm
