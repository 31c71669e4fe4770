/*
 * Runs an actor's skill. HandleEventPlayAttack stores the combo and lets the handle of each effect
 * kind queue its entries under the play's number; UpdateLogic then moves the run time, the spawned
 * effects and the timeline on, and work on an entry goes to the handle of its kind. Two combos are
 * kept: the last one cast, and that of the skill state, which a combo cast beside it leaves alone.
 * A hit stop is an end time on the actor clock: UpdateLogic gives the timeline zero time while it
 * is set, and Update lifts it.
 */
#include "combat/skills/timeline/ActorFightLogicComponent.h"

#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "actors/components/EActorControllState.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/effects/ActorEffectController.h"
#include "actors/states/ActorStateType.h"
#include "actors/states/StateEvents.h"
#include "ai/ActorBehaviorComponent.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/damage/AttackInfoHandle.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/entries/SlowFrames.h"
#include "core/events/EventSys.h"
#include "core/time/ActorClock.h"
#include "engine/base/SharedLogic.h"
#include "engine/effects/WeaponTrail.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "math/geometry/MathUtil.h"
#include "view/audio/AudioSys.h"
#include "view/audio/SkillSounds.h"
#include "view/effects/skills/LookEntries.h"

namespace brelm {

namespace {

ActorAnimationComponent* animationOf(SceneActor* actor) {
  return actor && actor->viewComponent ? actor->viewComponent->m_animationComponent.get() : nullptr;
}

}  // namespace

// ---- A play

Ptr<CSkill> ActorFightLogicComponent::CurSkill() const { return m_combo ? m_combo->m_skill : Ptr<CSkill>(); }
Ptr<CSkill> ActorFightLogicComponent::StateSkill() const {
  return m_stateCombo ? m_stateCombo->m_skill : Ptr<CSkill>();
}

// The combo must have a skill, as it is used unchecked once m_combo is set. Old effects go before
// the new entries are queued. A combo cast beside the skill state also ends a running hit stop,
// but returns before speed and run time are reset, so the state's own skill keeps its place.
void ActorFightLogicComponent::HandleEventPlayAttack(const Ptr<CCombo>& currentCombo, int skillSeq, bool isChargeSkill,
                                                     int clearSkillSeq, bool skipSkilState) {
  m_combo = currentCombo;
  m_isChargeSkill = isChargeSkill;
  if (!skipSkilState) {
    m_stateCombo = currentCombo;
    // Slow frames go by the run time, which begins anew: those of something that was cast beside would lose theirs.
    m_effectsHandle.EndAll(EffectType::SkillSlowEffect);
  }
  ClearFx(clearSkillSeq, false);
  InitAttackInfoList(skillSeq);
  m_curSkillStartTime = ActorClock::Now();
  EndPause();
  if (skipSkilState) return;

  m_SkillSlowRate = VInt::One;
  SkillRunTime = VInt::zero;
  // A step of zero time lets entries with a window from 0 begin without moving the run time. The
  // hit stop was ended above, so the step takes the normal path.
  UpdateLogic(VInt::zero);
  Update(0.001f);
}

// Moves the hit flag on by one play: if the last play hit somebody, m_isLastSkillHitActors becomes
// true and m_isSkillHitActors starts again at false. A combo cast beside the skill state shifts it
// too.
void ActorFightLogicComponent::InitAttackInfoList(int skillSeq) {
  m_isLastSkillHitActors = std::exchange(m_isSkillHitActors, false);
  const Ptr<CSkill> skill = CurSkill();
  for (int type = 0; type < static_cast<int>(EffectType::Num); ++type)
    GetHandle(static_cast<EffectType>(type)).InitByCombo(*skill, skillSeq, *this);
}

bool ActorFightLogicComponent::HasCutShots() const {
  const auto hasShots = [](const Ptr<CCombo>& combo) {
    return combo && combo->m_skill && !combo->m_skill->m_skillMoveCamera.empty();
  };
  return hasShots(m_stateCombo) || hasShots(m_combo);
}

// The combos are dropped at the very end, because HasCutShots reads them to decide whether the
// camera and the health bars need resetting. With retainEffect the camera, entries and effects are
// left alone, but a hit stop still ends, so that nothing kept stays paused.
void ActorFightLogicComponent::ClearAttack(const AttackClearing& how) {
  SceneActor* owner = GetOwner();
  if (!how.retainEffect) {
    if (LockStepRoles::IsHeroHere(owner)) {
      EventSys::AddEventNow(EEventType::ResetMainCamera, box(false));
      EventSys::AddEventNow(EEventType::SkillCameraAnim, box(""));
      if (HasCutShots()) {
        EventSys::AddEventNow(EEventType::CameraReset);
        EventSys::AddEventNow(EEventType::UI_Msg_HideAllHP, box(true));
      }
    }
    ClearEffect(how.clearSeq, how.clearAll, how.revertConsume, how.clearAllFX, how.skillEnd);
  }
  EndPause();
  if (how.isForceIdle && owner) {
    IdleEvent& idle = IdleEvent::Default();
    idle.IsForce = true;
    owner->TryChangeState(idle);
  }
  m_combo = m_stateCombo = nullptr;
}

// Entries are ended first, then spawned effects. For the hero here the dimmed light is restored
// whichever play is meant, even if clearSeq names only one.
void ActorFightLogicComponent::ClearEffect(int clearSeq, bool clearAll, bool revertConsume, bool clearAllFX,
                                           bool skillEnd) {
  m_effectsHandle.Clear(clearSeq, clearAll, revertConsume, skillEnd);
  ClearFx(clearSeq, clearAllFX);
  if (LockStepRoles::IsHeroHere(GetOwner())) LightDownEffectHandle::RevertLightDownInfo();
}

// Slow frames are ended through the current skill's own info, so this has to run while m_combo is
// still set. The effects are not forced, so those whose CanClear is false live on.
void ActorFightLogicComponent::Clear() {
  if (const Ptr<CSkill> skill = CurSkill()) skill->m_SkillSlowEffectInfo->OnClear(GetOwner());
  ClearEffect(-1, false, false, false, false);
}

// Effects that refuse to be cleared may still be in the list after ClearEffect. They are taken off
// tick stepping before the list is emptied, since UpdateLogic no longer reaches them and their
// time would stand still.
void ActorFightLogicComponent::OnActorUnInst() {
  ClearEffect(-1, true, false, false, false);
  EndPause();
  for (const Ptr<ActorEffectController>& effect : m_currentFX) {
    if (effect) effect->SetSteppedByTicks(false);
  }
  m_currentFX.clear();
}

// ---- Entries

void ActorFightLogicComponent::QueueEffect(const Ptr<BaseEffectInfo>& info) {
  // The kind chooses the handle later on, so an entry with a kind out of range is dropped without
  // notice. Init then puts its run time at 0, whatever an earlier play left there.
  if (!info || info->m_type < EffectType::AttackInfoEffect || info->m_type >= EffectType::Num) return;
  info->Init();
  m_effectsHandle.QueueEffect(info);
}

// An attack is handed over with its own play number and not queued here; other kinds go straight
// to QueueEffect.
void ActorFightLogicComponent::HandleQueueEffect(const Ptr<BaseEffectInfo>& info) {
  if (const Ptr<CAttackedInfo> attack = as<CAttackedInfo>(info))
    return AttackInfoHandle::ExpansionAttackInfoBeforeQueue(attack, attack->m_skillSeq, *this);
  QueueEffect(info);
}

void ActorFightLogicComponent::HandleEffect(bool isStart, bool isForceStop, BaseEffectInfo& info) {
  if (!isStart) return EndExecuteEffect(info, isForceStop);
  // No timeline moves this entry through its phases, so it is marked as in use by hand before its
  // handle runs.
  info.m_curPhase = BaseEffectInfo::Phase::Using;
  StartExecuteEffect(info);
}

void ActorFightLogicComponent::StartExecuteEffect(BaseEffectInfo& info) { GetHandle(info.m_type).Execute(*this, info); }

void ActorFightLogicComponent::UpdateEffect(BaseEffectInfo& info) { GetHandle(info.m_type).Update(*this, info); }

void ActorFightLogicComponent::EndExecuteEffect(BaseEffectInfo& info, bool isForceStop) {
  GetHandle(info.m_type).EndExecute(*this, info, isForceStop);
}

EffectExecuteType ActorFightLogicComponent::GetEffectUpdateType(const BaseEffectInfo& info) {
  return GetHandle(info.m_type).GetEffectExecuteType();
}

bool ActorFightLogicComponent::IsSomeEffectType(EffectType type) {
  using enum EffectType;
  constexpr EffectType kKinds[] = {ShakeCameraEffect,  TranslateCameraEffect, ZoomCameraEffect, CameraRadialBlurEffect,
                                   ButlletEffect,      SceneDisappearEffect,  MoveCameraEffect, UpCameraEffect,
                                   RotateCameraEffect, LightDownEffect,       ShowWindowEffect};
  return std::find(std::begin(kKinds), std::end(kKinds), type) != std::end(kKinds);
}

// ---- Speed

VInt ActorFightLogicComponent::GetPlaySpeed() const { return VInt::One / m_SkillSlowRate; }

// Animation and effects are told only when the rate really changes. A rate of 2 gives a play speed
// of 0.5, so a tick of 0.04 seconds adds 0.02 to SkillRunTime.
void ActorFightLogicComponent::SetSkillSlowRate(VInt rate) {
  // A rate of 0 would be an endless speed.
  if (rate <= VInt::zero) rate = VInt::One;
  if (std::exchange(m_SkillSlowRate, rate) != rate) _ChangePlaySpeed(GetPlaySpeed());
}

// The speed is capped at 1, so this can slow a skill but not hasten it: 0.25 is stored as a rate
// of 4. Unlike SetSkillSlowRate it passes the speed on even if nothing changed.
void ActorFightLogicComponent::ChangeSpeed(float speed) {
  const VInt part(clamp01(speed));
  m_SkillSlowRate = VInt::One / part;
  _ChangePlaySpeed(part);
}

// Effects must be given the speed themselves, because UpdateLogic steps them with unscaled time.
void ActorFightLogicComponent::_ChangePlaySpeed(VInt speed) {
  if (ActorAnimationComponent* animation = animationOf(GetOwner())) animation->SetAnimatorSpeed(speed, true);
  for (const Ptr<ActorEffectController>& effect : walk(m_currentFX)) {
    if (effect) effect->SetSpeed(speed);
  }
}

// Only a later end counts. With a stop until 10.2, a call at 10.1 for 0.05 seconds would end at
// 10.15 and is ignored, while one for 0.2 moves the end to 10.3. Effects are paused only by the
// first call, which is why the test comes before the new end is stored.
void ActorFightLogicComponent::HandlePauseAnimation(VInt lastTime) {
  const VInt end = ActorClock::Now() + lastTime;
  if (end <= m_pauseAnimationEndTime) return;
  if (!PauseAnimation()) SetEffectsPaused(true);
  m_pauseAnimationEndTime = end;
  if (ActorAnimationComponent* animation = animationOf(GetOwner())) animation->PauseAnimation();
}

// Does nothing without a hit stop, so it can be called from any path that ends or replaces a play.
void ActorFightLogicComponent::EndPause() {
  if (!PauseAnimation()) return;
  m_pauseAnimationEndTime = VInt::negativeOne;
  SetEffectsPaused(false);
  // A bullet may strike after its owner has been frozen: he thaws later.
  const bool isFrozen = Fighter::IsInState(GetOwner(), ActorStateType::UnControl) &&
                        Fighter::IsUnder(GetOwner(), EActorControllState::C_Frozen);
  if (ActorAnimationComponent* animation = animationOf(GetOwner()); animation && !isFrozen)
    animation->ResumeAnimation();
}

// Weapon trails belong to the actor and are not in the list of effects, so they are paused
// separately.
void ActorFightLogicComponent::SetEffectsPaused(bool paused) {
  for (const Ptr<ActorEffectController>& effect : walk(m_currentFX)) {
    if (effect) paused ? effect->PauseFX() : effect->ResumeFX();
  }
  if (!GetOwner()) return;
  for (const Ptr<WeaponTrail>& trail : GetOwner()->m_weaponTrails) {
    if (trail) trail->paused = paused;
  }
}

// ---- Hits and armour

void ActorFightLogicComponent::RecordHits(const List<SceneActor*>& actors) {
  // Returns before the flag is set, so an attack that found nobody does not count as a hit.
  if (actors.empty()) return;
  // Monsters never clear their targets: each actor is kept once, and none that has gone.
  m_hitActors.removeIf([](const LifePtr<SceneActor>& actor) { return !actor; });
  for (SceneActor* actor : actors) {
    if (!m_hitActors.contains(actor)) m_hitActors.add(actor);
  }
  m_isSkillHitActors = true;
  m_recordHitFrame = Clock::frameCount();
}

// A target that is not dead is kept. Otherwise the AI gets those hit actors that still exist,
// which may be an empty list. The owner must exist.
void ActorFightLogicComponent::RefreshHitLockTarget() {
  const Ptr<ActorBehaviorComponent>& behavior = GetOwner()->behaviorComponent;
  if (!behavior) return;
  if (SceneActor* target = behavior->GetBeHitTarget(); target && target->StateType != ActorStateType::Dead) return;
  List<SceneActor*> hit;
  for (const LifePtr<SceneActor>& actor : m_hitActors) {
    if (actor) hit.add(actor.get());
  }
  behavior->SetBeHitTarget(&hit);
}

void ActorFightLogicComponent::ClearTarget() {
  m_hitActors.clear();
  if (GetOwner() && GetOwner()->behaviorComponent) GetOwner()->behaviorComponent->SetBeHitTarget(nullptr);
}

bool ActorFightLogicComponent::GetSkillSuperArmor() {
  const Ptr<CSkill> skill = StateSkill();
  if (!skill || !GetOwner()) return false;
  const ActorType type = GetOwner()->GetSceneActorType();
  return (type == ActorType::Player || type == ActorType::NPC) &&
         MathUtil::IsInTime(SkillRunTime, skill->m_superArmorTime.x, skill->m_superArmorTime.y);
}

int ActorFightLogicComponent::GetCurSkillSuperArmorLevel() const {
  const Ptr<CSkill> skill = StateSkill();
  return skill ? skill->m_nSuperArmorLevel : 0;
}

// The state is tested as well, because the state combo stays set until the attack is cleared, even
// if the actor has already left the skill state.
bool ActorFightLogicComponent::IsCastingWeakSkill() {
  const Ptr<CSkill> skill = StateSkill();
  return skill && skill->m_isWeakSkill && GetOwner() && GetOwner()->StateType == ActorStateType::Skill;
}

// ---- Effects and sounds

void ActorFightLogicComponent::AddFxComponent(const Ptr<ActorEffectController>& effect) {
  // An effect is listed once, as a second listing would step it twice in each tick. From here on
  // UpdateLogic drives its time.
  if (!effect || m_currentFX.contains(effect)) return;
  effect->SetSteppedByTicks(true);
  m_currentFX.add(effect);
}

void ActorFightLogicComponent::ActorDisableEffectHandle(ActorEffectController* effect) { m_currentFX.remove(effect); }

void ActorFightLogicComponent::ClearFx(int clearSeq, bool forceToClear) {
  // Ending an effect can take it, and others, off the list. The index is therefore bound to the
  // present count: if only 2 are left after index 3, the next is 1. The local pointer keeps the
  // effect alive meanwhile.
  for (int i = m_currentFX.count() - 1; i >= 0; i = std::min(i, m_currentFX.count()) - 1) {
    const Ptr<ActorEffectController> effect = m_currentFX[i];
    if (!effect || !(forceToClear || (effect->CanClear() && (clearSeq < 0 || clearSeq == effect->SkillSeq()))))
      continue;
    if (GetOwner()) GetOwner()->SetWeaponTrails(false);
    effect->SetWeaponTrails(false);
    effect->SetDestroyTime(VInt::zero);
  }
}

Ptr<ActorEffectController> ActorFightLogicComponent::GetIndexFx(int skillSeq, int index) const {
  for (const Ptr<ActorEffectController>& effect : m_currentFX) {
    if (effect && effect->SkillSeq() == skillSeq && effect->m_displayIndex == index) return effect;
  }
  return nullptr;
}

int ActorFightLogicComponent::skillEffectLayer() {
  return GetOwner() && GetOwner()->viewComponent ? GetOwner()->viewComponent->GetDisplayLayer() : 0;
}

void ActorFightLogicComponent::PlayGameStateSound(const CSound& sound) { PlayGameStateSound(sound.m_finalSoundName); }

// Without a model there is no position, and nothing is heard. The main card of the player goes
// through the player's own call, which also gets the actor; all others are played by position
// alone.
void ActorFightLogicComponent::PlayGameStateSound(const std::string& name) {
  const SharedLogic::ForTheView onlyHeard;
  SceneActor* owner = GetOwner();
  const Ptr<SceneObject> model = owner ? owner->gameObject() : Ptr<SceneObject>();
  if (!model) return;
  const Vector3 position = model->transform()->position();
  if (owner->GetSceneActorType() == ActorType::Player && owner->m_isMyCard &&
      BattleTeamMgr::Instance()->CheckIsMainCard(owner->m_SerialID)) {
    AudioSys::Instance()->PlayEffectOfPlayer(name, position, 1, nullptr, owner);
  } else {
    AudioSys::Instance()->PlayEffect(name, position);
  }
}

// ---- Called by the actor

void ActorFightLogicComponent::Initialize() { ForgetLife(); }

void ActorFightLogicComponent::UnInitialize() {
  SceneActorComponent::UnInitialize();
  EventSys::RemoveHander(this);
  // Entries are ended while the combos and the play's data are still there; ForgetLife wipes those
  // afterwards.
  OnActorUnInst();
  ForgetLife();
}

// Play numbers begin again, so the next one is 1. The effect list is not touched here:
// UnInitialize has it emptied by OnActorUnInst first.
void ActorFightLogicComponent::ForgetLife() {
  m_effectsHandle.Forget();
  m_combo = m_stateCombo = nullptr;
  m_seq = m_recordHitFrame = 0;
  m_SkillSlowRate = VInt::One;
  m_pauseAnimationEndTime = VInt::negativeOne;
  SkillRunTime = m_curSkillStartTime = VInt::zero;
  m_isChargeSkill = m_isSkillHitActors = m_isLastSkillHitActors = false;
  m_hitActors.clear();
  m_posMoveTarget = nullptr;
  m_posMoveTargetPos = VInt3::zero;
}

void ActorFightLogicComponent::UpdateLogic(VInt deltaTime) {
  // The timeline is still called in a hit stop, but with no time, so entries do not advance; run
  // time and effects stand still too.
  if (PauseAnimation()) return m_effectsHandle.UpdateLogic(VInt::zero);
  const VInt scaled = deltaTime * GetPlaySpeed();
  SkillRunTime += scaled;
  // Effects have their own speed, and leave the list as they end.
  for (int i = m_currentFX.count() - 1; i >= 0; i = std::min(i, m_currentFX.count()) - 1) {
    if (const Ptr<ActorEffectController> effect = m_currentFX[i]) effect->UpdateTime(deltaTime);
  }
  m_effectsHandle.UpdateLogic(scaled);
}

void ActorFightLogicComponent::Update(float) {
  // The end is judged by the actor clock and not by the frame's time, which goes unused.
  if (PauseAnimation() && ActorClock::Now() >= m_pauseAnimationEndTime) EndPause();
  m_effectsHandle.Update();
}

// Entries and effects go, but the combos, the run time and the list of hit actors stay, unlike in
// UnInitialize.
void ActorFightLogicComponent::OnActorOutSight() { OnActorUnInst(); }

}  // namespace brelm
