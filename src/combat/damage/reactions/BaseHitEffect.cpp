/*
 * Carries a struck actor through the push, lift and animation of one hit. InitEffectByHard binds
 * state, hard and hurt, PlayEffect starts the curve, and Update then moves the victim along it;
 * HandleViewMove fills the frames between logic steps. RequestLeave leads to Leaving for the
 * living and to DeathWait or straight to None for the dead, and BaseReset lets go of the objects.
 * m_process says which of these stages runs, and much of the code tests it by order. The hooks of
 * the kinds are called in between.
 */
#include "combat/damage/reactions/BaseHitEffect.h"

#include <cstdlib>
#include <string>
#include <utility>

#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/reactions/DamageAnimType.h"
#include "combat/damage/reactions/DamageState.h"
#include "combat/damage/reactions/HardPhysical.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/CHard.h"
#include "combat/damage/records/DamageKinds.h"
#include "combat/damage/records/HurtInfo.h"
#include "combat/damage/records/Thousandths.h"
#include "combat/skills/plays/SpecialPlays.h"
#include "core/settings/ConstantsData.h"
#include "core/time/LockStep.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "math/VInt.h"
#include "math/VInt3.h"
#include "math/random/RandomMgr.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "schema/enums/MapKind.h"
#include "view/effects/SpringBoneSys.h"

namespace brelm {
namespace {

constexpr VInt kLerpHeightSpeed = 3, kDeathWaitTime{0.3f};

// Read from the constants when first built, then shared by the effects through processState.
struct HitAnimationTimes {
  VInt ms_fHitTime = ConstantsData::GetThousandthsVInt(2008001),
       ms_fHitFloatTime = ConstantsData::GetThousandthsVInt(2008002);
};

// The names follow the numeric order of the enum, so a new process needs its name at the same
// place; the lookup has no bounds check.
const char* nameOf(HitEffectProcess process) {
  static constexpr const char* kNames[] = {"None", "Init", "DelayPlaying", "Effecting", "Leaving", "DeathWait"};
  return kNames[static_cast<int>(process)];
}

}  // namespace

// ---- Beginning

void BaseHitEffect::InitEffectByHard(DamageState& state, BeHitPos side, const Ptr<CHard>& hard,
                                     const Ptr<HurtInfo>& hurt) {
  m_process = HitEffectProcess::Init;
  m_isValid = true;
  m_targetState = &state;
  m_targetActor = state.m_sceneActor();
  m_hard = hard;
  m_hurtInfo = hurt;
  m_hitPos = side;
  m_hitType = hard->m_hardType();
  // Damage() reads m_hurtInfo, so this has to come after the hurt is stored.
  m_ignoreUpSpringSwitch = Damage().m_ignoreUpSpring;
  // Needs m_hard and m_hitType from above: it may rewrite the reach of the hard, and InitPower
  // chooses by the type of the hit.
  InitPull();
  if (Fighter::IsRiding(m_targetActor)) FallOffMount();
  InitEffect();
}

void BaseHitEffect::InitPull() {
  const CDamageInfo& damage = Damage();
  const bool isAtEffect = damage.m_skillDir == SkillDir::RANDOM || damage.m_skillDir == SkillDir::FX_POS;
  // The pull point is the place of the effect for random and effect directions, otherwise that of
  // the attack. An adsorbing blow overrides both with its own position.
  m_attackPos = isAtEffect ? m_hurtInfo->m_FxShowPosition : m_hurtInfo->m_attackPos;
  if (damage.m_adsorbType != DamageAdsorbType::None) m_attackPos = damage.m_adsorbPos;
  m_isMoveToAttackPos = damage.m_adsorbType == DamageAdsorbType::AdsorbToPos;

  // Keeps half a unit between the two: 2.5 becomes 2. Closer than that it turns negative, which is
  // cut to zero for a pull; InitPower squares it otherwise.
  VInt distance = m_hurtInfo->m_disAttToDefenser - VInt::PointFive;
  m_randomDis = VInt::zero;
  if (m_isMoveToAttackPos) {
    // Victims stop at different distances, or they would all stand in one place.
    distance = VInt::Max(distance, VInt::zero);
    // Leaves out 0 to 49 hundredths of the way: distance 2 with a remainder of 30 gives -0.6 and a
    // reach of 1.4. The reach is written into the hard that was passed in, so other holders of
    // that object see it too.
    m_randomDis = -distance * (VInt::Num0_01 * std::abs(Victim().GetFrameRandom() % 50));
    m_hard->m_hardHorizMax = distance + m_randomDis;
  }
  InitPower(distance);
}

void BaseHitEffect::InitPower(VInt distance) {
  const CDamageInfo& damage = Damage();
  // The power falls with the square of the distance: a coefficient of 0.05 at distance 2 leaves
  // 0.8. Far away it would go negative, hence the limits at zero below.
  const auto weakened = [distance](VInt coefficient) { return VInt::One - coefficient * distance * distance; };
  // Both start at 1 because only one of them is weakened: the upward speed of a launch, or the
  // reach of other hits. The random number is drawn for launches alone.
  m_vSpeedPowerDesc = m_powerDescHorizonDis = VInt::One;
  if (IsLaunch(m_hitType)) {
    const VInt chance =
        RandomMgr::Instance()->GetRandom(damage.m_vSpeedPowerRandom.x, damage.m_vSpeedPowerRandom.y, true);
    m_vSpeedPowerDesc = VInt::Max(weakened(damage.m_VSpeedPowerCoef) * chance, VInt::zero);
  } else {
    m_powerDescHorizonDis = VInt::Max(weakened(damage.m_BackPowerCoef), VInt::zero);
  }
}

void BaseHitEffect::FallOffMount() const {
  const ActorDisplayComponent* view = Victim().viewComponent.get();
  // The rider's height above the mount is taken before RideSwitch ends the ride. PlayEffect uses
  // it as the start of the curve, so the fall begins at the saddle. Without a view the height
  // stays, but the ride still ends.
  if (view && view->m_mainModelTransform && view->m_mountTrans())
    SetHeight(VInt(view->m_mainModelTransform->position().y - view->m_mountTrans()->position().y));
  RideSwitchPlay::RideSwitch(m_targetActor, 0, -1);
}

void BaseHitEffect::InitEffect() {
  m_moveDir = m_hurtInfo->m_attackDir;
  if (Damage().m_adsorbType != DamageAdsorbType::None)
    m_moveDir = OnGround(Damage().m_adsorbPos - Victim().GetLogicPosition()).normalized();
  m_effectPassTime = VInt::zero;
  // A snapshot from the moment of the hit, used for the speed of the animation. RequestLeave asks
  // for the health anew, since the victim may die later.
  m_playerDeath = Fighter::Health(m_targetActor) < 1;
}

void BaseHitEffect::PlayEffect() {
  // Outside lockstep the time passed must exceed the delay, so even a delay of 0 does not start at
  // time 0. Update calls again while the process is DelayPlaying. Lockstep ignores the delay.
  if (!LockStep::IsOn() && Damage().m_fDelayTime >= m_effectPassTime) {
    m_process = HitEffectProcess::DelayPlaying;
    return;
  }
  m_process = HitEffectProcess::Effecting;
  m_moveDir.Normalize();
  // Starts from the present logic height, so a victim struck in the air goes on from there. The
  // kind's own start follows last and finds curve and process ready.
  m_physical.InitHardCurveData(CurveFrom(LogicHeight()));
  PlayEffectDeltail();
}

// Distance weakens the upward speed and the horizontal reach, not the horizontal speed: a reach of
// 4 with a power of 0.8 ends at 3.2.
HardPhysical::Curve BaseHitEffect::CurveFrom(VInt height) const {
  return {.verticalSpeed = m_hard->m_hardVerticalSpeed * m_vSpeedPowerDesc,
          .horizonSpeed = m_hard->m_hardHSpeed,
          .verticalFix = m_hard->m_hardVerticalFix,
          .horizonFix = m_hard->m_hardHFix,
          .maxHeight = m_hard->m_hardHightMax,
          .startHeight = height,
          .maxHorizon = m_hard->m_hardHorizMax * m_powerDescHorizonDis,
          .horizonFixStep = m_hard->m_hardHAddSpeedFix};
}

// A running pull is redirected to the new point without starting over. The flag is not taken over,
// so HandleMove aims at that point only if this effect was pulling already. The values are taken
// even when the answer is false.
bool BaseHitEffect::ReciveNewHitEffect(BaseHitEffect& next) {
  if (next.m_isMoveToAttackPos) {
    m_randomDis = next.m_randomDis;
    m_attackPos = next.m_attackPos;
  }
  return !IsInRotating();
}

// ---- Running

void BaseHitEffect::Update(VInt deltaTime) {
  m_updateDeltaTime = deltaTime;
  // Time is added before the delay is tested, so this step already counts towards it.
  if (IsDuringEffect()) m_effectPassTime += deltaTime;
  if (m_process == HitEffectProcess::DelayPlaying) PlayEffect();

  // Asked anew and not as an else, so an effect whose delay has just ended also moves in this
  // step.
  if (m_process == HitEffectProcess::Effecting) {
    UpdateEffect(deltaTime);
    HandleMove(deltaTime);
  } else if (m_process == HitEffectProcess::Leaving) {
    UpdateLeaving();
  } else if (m_process == HitEffectProcess::DeathWait) {
    m_deathWaitTime -= deltaTime;
    if (m_deathWaitTime <= VInt::zero) m_process = HitEffectProcess::None;
  }
}

void BaseHitEffect::LateUpdate() {
  if (m_process == HitEffectProcess::Effecting) LateUpdateEffect(m_updateDeltaTime);
}

void BaseHitEffect::HandleMove(VInt deltaTime) {
  // Tells HandleViewMove that the height was already brought up to date in this step.
  m_viewLogicUpdateDiffTime = 0;
  if (IgnoresHitMove()) return;
  // Must come before the curve advances, as it sets the reach and the starting distance for this
  // step.
  if (m_isMoveToAttackPos) AimAtPullPoint();
  FollowCurveUp(deltaTime);
  // The curve holds the distance since its start, so the way of this step is the difference to the
  // last one, which is replaced at the same time: from 1.2 to 1.5 the victim moves 0.3.
  const VInt way = m_physical.m_horizonDis - std::exchange(m_horizonDis, m_physical.m_horizonDis);
  if (way > VInt::zero) MoveDir(m_moveDir, way);

  if (LockStep::IsLogging() && (m_physical.m_height > VInt::zero || way > VInt::zero))
    LockStep::Log(Victim().m_uniqueID, " DmgMove st:", ClassName(), " p:", (m_moveDir * way).GetHashCodeString(),
                  " h:", m_physical.m_height.ToString());
}

void BaseHitEffect::FollowCurveUp(VInt deltaTime) {
  // The curve advances even without a controller, because HandleMove takes the horizontal way from
  // it.
  m_physical.Update(deltaTime);
  if (!Victim().m_ActorController) return;
  Victim().m_ActorController->m_HeightLogic = m_physical.m_height;
  LerpViewHeight(deltaTime);
}

// Treats each step as a fresh curve from where the victim now stands, so a moving pull point is
// followed. At distance 1 with m_randomDis at -0.6 a reach of 0.4 remains. Both distances go back
// to zero together, or HandleMove would compute a wrong way.
void BaseHitEffect::AimAtPullPoint() {
  m_moveDir = OnGround(m_attackPos - Victim().GetLogicPosition());
  const VInt distance = m_moveDir.magnitude();
  m_physical.m_fMaxHorize = distance + m_randomDis;
  m_physical.m_horizonDis = m_horizonDis = VInt::zero;
  // On the very point the direction stays zero, which avoids a division by zero.
  if (distance != VInt::zero) m_moveDir = m_moveDir / distance;
}

void BaseHitEffect::HandleViewMove(float deltaTime) {
  // The target has to be tested before IgnoresHitMove, which throws without one; a frame may come
  // after BaseReset.
  if (m_process != HitEffectProcess::Effecting || !m_targetActor || IgnoresHitMove()) return;
  // On other maps the step of the logic is that of the view.
  if (LockStep::IsOn() && m_physical.m_deltaHorizonDis > VInt::zero) {
    // Each frame shows its share of the last logic step: a ratio of 0.25 moves the view by a
    // quarter. The logic position is left to MoveDir.
    const VInt ratio = LockStepNetMsgLogic::Instance()->m_viewLogicDeltaTimeRatio;
    Victim().moveComponent->AddDeltaPosition((m_moveDir * (m_physical.m_deltaHorizonDis * ratio)).vec3());
  }
  // The first frame after a logic step is left out, as that step has already moved the height.
  if (m_viewLogicUpdateDiffTime > 0) LerpViewHeight(VInt(deltaTime));
  m_viewLogicUpdateDiffTime += deltaTime;
}

void BaseHitEffect::LerpViewHeight(VInt deltaTime) const {
  ActorController* controller = Victim().m_ActorController.get();
  if (!controller) return;
  // The shown height first goes along with the curve and then closes part of the gap. From 1.0
  // with a change of 0.2 it is carried to 1.2; a logic height of 1.5 and a step of 0.1 then give
  // 1.2 + 0.3 * 0.3 = 1.29.
  const VInt carried = VInt::Max(VInt::zero, controller->height() + m_physical.m_deltaHeight);
  controller->SetHeight(VInt::Lerp(carried, m_physical.m_height, kLerpHeightSpeed * deltaTime));
}

// ---- Ending

void BaseHitEffect::RequestLeave() {
  if (m_process == HitEffectProcess::Leaving) return;
  if (Fighter::Health(m_targetActor) >= 1) {
    // Called before the process changes, so the kind still sees the stage it is leaving.
    PrepareLeave();
    m_process = HitEffectProcess::Leaving;
  } else if (m_process != HitEffectProcess::DeathWait) {
    const bool endsAtOnce = Fighter::AsCard(m_targetActor) || CacheLuaVariable::GetMapTypeState(MapKind::ARENA);
    m_process = endsAtOnce ? HitEffectProcess::None : HitEffectProcess::DeathWait;
    m_deathWaitTime = kDeathWaitTime;
  }
}

void BaseHitEffect::BaseReset() {
  // The kind cleans up first, while target, hard and hurt can still be reached; after the lines
  // below Victim() throws.
  Reset();
  m_process = HitEffectProcess::None;
  m_damageAniType = DamageAnimType::None;
  m_physical.Reset();
  m_horizonDis = m_updateDeltaTime = VInt::zero;
  m_fHardSpeed = VInt::One;
  m_viewLogicUpdateDiffTime = 0;
  m_targetState = nullptr;
  m_targetActor = nullptr;
  m_hard = nullptr;
  m_hurtInfo = nullptr;
}

// ---- For the kinds

bool BaseHitEffect::isPlayHardTimeSpeed(bool isFloating) {
  // Stretches the animation over a longer hard: a hit time of 0.5 against 1.0 gives speed 0.5. A
  // shorter hard is not sped up, and a victim dead at the hit plays at normal speed. JoltOnGround
  // reuses the stored speed.
  const bool isSlowed = !m_playerDeath && m_hard->m_hardHRime > HitTime(isFloating);
  m_fHardSpeed = isSlowed ? HitTime(isFloating) / m_hard->m_hardHRime : VInt::One;
  return isSlowed;
}

VInt BaseHitEffect::HitTime(bool isFloating) {
  const HitAnimationTimes& times = processState<HitAnimationTimes>();
  return isFloating ? times.ms_fHitFloatTime : times.ms_fHitTime;
}

void BaseHitEffect::PlayAnimation(DamageAnimType type, VInt speed, float fade) {
  m_damageAniType = type;
  m_targetState->PlayDamageAnim(type, m_hitPos, 0, speed.scalar(), fade);
}

void BaseHitEffect::JoltOnGround() {
  // So much of a fall is over when the victim lies.
  constexpr VInt kFallen{0.6f};
  if (m_process < HitEffectProcess::Effecting || !Animation()) return;
  const VInt progress = Animation()->GetNormalizedTime();
  // A fall still under way is not interrupted; from 0.6 on the victim counts as lying and plays
  // the ground hit.
  if (m_damageAniType == DamageAnimType::Knockdown && progress < kFallen) return;
  if (m_damageAniType != DamageAnimType::standup) return PlayAnimation(DamageAnimType::hitground, m_fHardSpeed);
  // Who lives goes on getting up, and the slain falls back from as high as he has come.
  if (Fighter::Health(m_targetActor) >= 1) return;
  m_damageAniType = DamageAnimType::Knockdown;
  // Getting up is mapped backwards onto the fall: at 0.25 of the rise the fall resumes at 0.6 *
  // 0.75 = 0.45. Progress is capped at 1, so a finished rise falls from the beginning.
  const VInt height = VInt::Min(progress, VInt::One);
  m_targetState->PlayDamageAnim(m_damageAniType, m_hitPos, (kFallen * (VInt::One - height)).scalar(), 1, 0);
}

bool BaseHitEffect::IsAniEnd(VInt endTime) const {
  // Without an animation, or before the effect runs, the end counts as reached, so nobody waits
  // for a clip that does not play.
  if (m_process < HitEffectProcess::Effecting || !Animation()) return true;
  const VInt time = Animation()->GetNormalizedTime();
  if (LockStep::IsLogging())
    LockStep::Log(Victim().m_uniqueID, " IsAniEnd t:", time.ToString(), " proc:", nameOf(m_process),
                  " type:", ClassName());
  return time >= endTime;
}

bool BaseHitEffect::ActorHasAni(DamageAnimType type) const {
  return Animation() && Animation()->HasState(nameHash(DamageState::GetDamageAniString(type, m_hitPos)));
}

void BaseHitEffect::MoveDir(const VInt3& direction, VInt distance) const {
  // In lockstep the step stays in fixed point and goes to the logic position; elsewhere it is
  // turned into floats and moves the position directly.
  if (LockStep::IsOn()) {
    Victim().moveComponent->AddDeltaLogicPosition(direction * distance);
  } else {
    Victim().moveComponent->AddDeltaPosition((direction * distance).vec3());
  }
}

VInt BaseHitEffect::LogicHeight() const {
  return Victim().m_ActorController ? Victim().m_ActorController->m_HeightLogic : VInt::zero;
}

void BaseHitEffect::SetHeight(VInt height) const { SetHeight(Victim(), height); }

// Sets logic and view at once, a jump without the easing of LerpViewHeight. An actor without a
// controller is left as it is.
void BaseHitEffect::SetHeight(const SceneActor& actor, VInt height) {
  if (!actor.m_ActorController) return;
  actor.m_ActorController->m_HeightLogic = height;
  actor.m_ActorController->SetHeight(height);
}

void BaseHitEffect::ShowShadow(bool show) const {
  if (m_targetActor && m_targetActor->viewComponent) m_targetActor->viewComponent->HideActorShadow(show);
}

// Null without a view or without spring bones. The model keeps ownership, so the pointer should
// not be stored.
SpringBoneSys* BaseHitEffect::SpringBones() const {
  const bool hasView = m_targetActor && m_targetActor->viewComponent;
  return hasView ? m_targetActor->viewComponent->m_mainModelComponent->m_dySpringBoneSys.get() : nullptr;
}

bool BaseHitEffect::IgnoresHitMove() const {
  return Victim().attributeComponent && Victim().attributeComponent->m_ignoreHitMove();
}

// Needs the hurt, so it may be used from InitEffectByHard until BaseReset; m_Attacker copes with
// its absence.
const CDamageInfo& BaseHitEffect::Damage() const { return *m_hurtInfo->m_damageInfo(); }

SceneActor* BaseHitEffect::m_Attacker() const { return m_hurtInfo ? m_hurtInfo->m_attacker.get() : nullptr; }

ActorAnimationComponent* BaseHitEffect::Animation() const {
  return Victim().viewComponent ? Victim().viewComponent->m_animationComponent.get() : nullptr;
}

// Turns a missing target into an exception instead of a null access. Methods that may run without
// one test m_targetActor themselves.
SceneActor& BaseHitEffect::Victim() const {
  if (!m_targetActor) throw NullReference("The victim of a hit effect has gone");
  return *m_targetActor;
}

std::string BaseHitEffect::ClassName() const {
  const std::string name = readableName(typeid(*this).name());
  // Cuts off the namespaces. Without a colon rfind gives npos, and npos + 1 wraps to 0, which
  // keeps the whole name.
  return name.substr(name.rfind(':') + 1);
}

}  // namespace brelm
