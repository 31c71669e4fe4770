/*
 * Runs one life of a visual effect, from Init until DisableSelf gives the instance back or,
 * without one, switches the object off. Init gathers the parts, fills m_life afresh and sets the
 * clock to zero. Frames or ticks then add to runTime, scaled by m_speed, and onFrame ends the life
 * when its time is up or, with eraseAfterDie, when an actor is gone. These ends meet in
 * DisableSelf, where isRunning lets just the first take effect.
 */
#include "actors/presentation/effects/ActorEffectController.h"

#include "actors/SceneActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/effects/IActorDisableEffect.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/settings/LayerConstants.h"
#include "core/time/ActorClock.h"
#include "engine/animation/Animator.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/effects/WeaponTrail.h"
#include "engine/scene/Transform.h"
#include "engine/ui/tweens/Tween.h"
#include "resources/instances/InstanceObject.h"
#include "view/effects/skills/CFXHandle.h"
#include "view/effects/small/DelayedFx.h"

namespace brelm {

namespace {

constexpr int kNeverCleared = 3;

/// With those that are still there.
template <class Part, class Use>
void forParts(const List<Ptr<Part>>& parts, Use use) {
  for (const auto& part : parts) {
    if (part) use(*part);
  }
}

}  // namespace

template <class Use>
void ActorEffectController::ForDelayedParts(Use use) const {
  forParts(m_delayShowFxList, use);
  forParts(m_delayDeathFxList, use);
}

void ActorEffectController::InitComponents() {
  // Gathered once for the object, however often it is used again; parts added after that are not
  // found.
  if (std::exchange(m_hasInitComponents, true)) return;
  const auto collect = [this]<class Part>(List<Ptr<Part>>& parts) {
    parts = object()->componentsInChildren<Part>(true);
  };
  collect(m_particleSystemList);
  collect(m_animatorList);
  collect(m_uiTweeners);
  collect(weaponTraiList);
  collect(m_delayShowFxList);
  collect(m_delayDeathFxList);
}

// ---- Beginning and end

void ActorEffectController::Init(const ActorEffectSetup& setup) {
  InitComponents();
  // Needs the lists from InitComponents. `init` gets past a lockSpeed that the life before left in
  // m_life.
  SetSpeed(VInt::One, /*init=*/true);
  // A given actor wins; otherwise the owner's base owner is taken if it is a SceneActor. With
  // neither, the actor is null and hasActor false.
  SceneActor* actor =
      setup.actor || !setup.owner ? setup.actor : dynamic_cast<SceneActor*>(setup.owner->GetBaseOwner());
  m_startTime = ActorClock::Now();
  m_life = {setup,      setup.owner, actor, setup.dependActor, actor != nullptr, setup.dependActor != nullptr,
            VInt::zero, m_startTime, true};
  // From here on m_life's own owner, actor and dependActor count, so the copies inside setup are
  // emptied.
  m_life.setup.owner = nullptr;
  m_life.setup.actor = m_life.setup.dependActor = nullptr;
  m_displayIndex = setup.displayIndex;
  m_buffReUseNum = 0;

  object()->setTag("Fx");
  object()->setLayer(LayerConstants::Fx());
  forParts(m_uiTweeners, [](Tween& tween) { tween.play(); });
  forParts(m_animatorList, [](Animator& animator) {
    if (!animator.enabled()) animator.speed = 1;
    animator.setEnabled(true);
  });
  if (!std::exchange(m_isCounted, true)) CFXHandle::IncreaseFxCount();
  // The new setup is in m_life by now, so its lockSpeed keeps the effect at One, whatever the
  // fight's speed.
  if (const auto* fight = dynamic_cast<ActorFightLogicComponent*>(setup.owner)) SetSpeed(fight->GetPlaySpeed());
}

void ActorEffectController::DisableSelf(bool notify) {
  // Ending once more would take the instance from whoever has it by now.
  if (!std::exchange(m_life.isRunning, false)) return;
  // Moved out before the call, so that listeners hear of one ending once; the owner and the
  // instance are still in m_life then.
  if (const auto listeners = std::exchange(DisbaleCallBack, nullptr)) listeners(this);
  m_buffReUseNum = 0;
  if (auto* owner = dynamic_cast<IActorDisableEffect*>(m_life.owner.get()); owner && notify)
    owner->ActorDisableEffectHandle(this);
  // The parts are used again in the next life and must not go back paused.
  if (m_life.isPaused) ResumeFX();
  m_life.setup.destroyTime = VInt::zero;
  m_life.setup.endCallback = nullptr;
  if (const auto instance = std::exchange(m_life.setup.instance, nullptr)) {
    instance->Recycle();
  } else if (object()) {
    object()->setActive(false);
  }
}

void ActorEffectController::onDisable() {
  StopCounting();
  forParts(m_uiTweeners, [](Tween& tween) { tween.reset(); });
}

void ActorEffectController::onDestroy() {
  // Somebody else has given the instance back; nobody is told when the whole scene goes.
  if (object() && !object()->isAsleep()) DisableSelf(true);
  DisbaleCallBack = nullptr;
  m_life = {};
}

void ActorEffectController::StopCounting() {
  if (std::exchange(m_isCounted, false)) CFXHandle::DecreaseFxCount();
}

bool ActorEffectController::CanClear() const { return m_life.setup.clearMode != kNeverCleared; }

// ---- The clock

void ActorEffectController::onFrame() {
  if (!m_life.isRunning) return;
  if (std::exchange(m_life.setup.ignoreDelayTime, false))
    ForDelayedParts([](auto& part) { part.SetIgnoreDelayTime(); });
  // A `behit` effect runs by frames even when it is stepped by ticks; UpdateTime leaves it out, or
  // its time would count twice.
  if (!m_life.isSteppedByTicks || m_life.setup.behit) Advance(ActorClock::Now() - m_life.lastTime);
  DisableWhenTimeEnd();
  if (m_life.setup.eraseAfterDie && HasLostActor()) DisableSelf(true);
}

void ActorEffectController::UpdateTime(VInt tick) {
  if (!m_life.setup.behit) Advance(tick);
}

void ActorEffectController::Advance(VInt time) {
  // Moves on even while the fight holds its animation, so that held time is not made up
  // afterwards. Otherwise 0.5 seconds at speed 2 add 1 to runTime.
  m_life.lastTime = ActorClock::Now();
  const auto fight = m_life.actor ? m_life.actor->fightLogicComponent : nullptr;
  if (!fight || !fight->PauseAnimation()) m_life.runTime += time * m_speed;
}

void ActorEffectController::SetDestroyTime(VInt time) {
  m_life.setup.destroyTime = time;
  DisableWhenTimeEnd();
}

void ActorEffectController::DisableWhenTimeEnd() {
  // Below 0 the effect has no end by time; at 0 it ends at the next check.
  if (!m_life.isRunning || destroyTime() < 0 || m_life.runTime < destroyTime()) return;
  // Copied first because DisableSelf clears it. It runs last, when the effect has already been
  // given back, and an end for another reason does not call it.
  const auto callback = m_life.setup.endCallback;
  DisableSelf(true);
  if (callback) callback();
}

bool ActorEffectController::HasLostActor() const {
  // An empty pointer alone could also mean that there never was an actor; hasActor and
  // hasDependActor tell the two apart.
  const auto isGone = [](const LifePtr<SceneActor>& actor) {
    return !actor || actor->GetState() <= EnumActorState::EAS_HasDestory;
  };
  return (m_life.hasActor && isGone(m_life.actor)) || (m_life.hasDependActor && isGone(m_life.dependActor));
}

// ---- All that moves in it

void ActorEffectController::SetSpeed(VInt speed, bool init) {
  if (speed == m_speed || (m_life.setup.lockSpeed && !init)) return;
  m_speed = speed;
  const auto apply = [factor = speed.scalar()](auto& part) { part.speed = factor; };
  forParts(m_particleSystemList, apply);
  forParts(m_animatorList, apply);
  ForDelayedParts([&](auto& part) { part.m_speed = speed.scalar(); });
}

void ActorEffectController::SetPaused(bool pause) {
  m_life.isPaused = pause;
  forParts(m_particleSystemList, [&](ParticleSystem& particles) {
    if (particles.isPaused() != pause) pause ? particles.pause() : particles.play();
    if (!pause && !m_life.setup.lockSpeed) particles.speed = m_speed.scalar();
  });
  forParts(m_animatorList, [&](Animator& animator) { animator.speed = pause ? 0 : 1; });
  ForDelayedParts([&](auto& part) { part.isPause = pause; });
  forParts(weaponTraiList, [&](WeaponTrail& trail) { trail.paused = pause; });
}

void ActorEffectController::SetWeaponTrails(bool active) {
  forParts(weaponTraiList, [&](WeaponTrail& trail) { active ? trail.activate() : trail.deactivate(); });
}

void ActorEffectController::RefreshBakedJoint(bool add) {
  // The joint is known by the name of the parent object, so the effect must still hang there when
  // this is called; without a parent or a view nothing happens.
  if (transform() && transform()->parent() && m_life.actor && m_life.actor->viewComponent)
    m_life.actor->viewComponent->m_animationComponent->UseBakedJoint(transform()->parent()->object()->name(), add);
}

}  // namespace brelm
