#include "actors/components/collision/EffectContact.h"

#include "actors/GameActorMgr.h"
#include "actors/components/ActorTuning.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/kinds/EffectActor.h"
#include "core/time/LockStep.h"
#include "engine/base/SharedLogic.h"
#include "map/MapDatas.h"
#include "map/collision/Collision2DUtil.h"

namespace brelm {

// ---- The effect's side

void ActorEffectComponent::OnActorInSight() {
  m_radius = m_OwnerActor->GetViewRadius();
  m_collideActors.clear();
}

void ActorEffectComponent::OnActorOutSight() {
  // In a lockstep battle it leaves sight only to end, and those inside notice that themselves.
  if (!LockStep::IsOn()) SetInside({});
}

void ActorEffectComponent::Update(float) {
  if (!LockStep::IsOn()) RefreshNearActors();
}

void ActorEffectComponent::UpdateLogic(VInt) {
  if (LockStep::IsOn()) RefreshNearActors();
}

void ActorEffectComponent::RefreshNearActors() {
  if (m_OwnerActor->IsInSight()) SetInside(FilterColliders());
}

ActorEffectComponent::Actors ActorEffectComponent::FilterColliders() const {
  const VInt3 centre = m_OwnerActor->GetLogicPosition(), forward = m_OwnerActor->GetLogicForward();
  Actors inside;
  for (BaseSceneActor* actor : MapDatas::Instance()->QueryMapActors(centre, m_radius)) {
    const ActorType type = actor->GetSceneActorType();
    if (type != ActorType::Player && type != ActorType::NPC) continue;
    if (Collision2DUtil::CheckPointObb(actor->GetLogicPosition(), centre, forward, m_radius, m_radius)) {
      inside.add(static_cast<SceneActor*>(actor));
    }
  }
  return inside;
}

void ActorEffectComponent::SetInside(Actors inside) {
  const Actors before = std::exchange(m_collideActors, std::move(inside));
  auto* effect = dynamic_cast<EffectActor*>(m_OwnerActor);
  if (!effect || effect->m_effecttype != EffectActorType::Wind) return;
  for (const auto& actor : m_collideActors) {
    if (!before.contains(actor)) actor->HandleCollideEffectActor(effect, true);
  }
  for (const auto& actor : before) {
    if (actor && !m_collideActors.contains(actor)) actor->HandleCollideEffectActor(effect, false);
  }
}

// ---- The side of those whom it touches

void ActorColliderEffectComponent::UnInitialize() {
  m_winds.clear();
  SceneActorComponent::UnInitialize();
}

void ActorColliderEffectComponent::UpdateLogic(VInt) {
  if (!m_winds.empty() && m_OwnerActor->CanExecuteLogic()) UpdateWindEffect();
}

void ActorColliderEffectComponent::HandleCollideEffectActor(bool enter, EffectActor* effectActor) {
  if (!effectActor || effectActor->m_effecttype != EffectActorType::Wind) return;
  const auto isThat = [&](const Wind& wind) { return wind.actor.get() == effectActor; };
  if (!enter) {
    m_winds.removeIf(isThat);
  } else if (std::ranges::none_of(m_winds, isThat)) {
    m_winds.add({effectActor, GameActorMgr::m_fActorTime()});
  }
}

void ActorColliderEffectComponent::HandleActorDestory(const Ptr<Object>& effectActor, const Ptr<Object>&) {
  HandleCollideEffectActor(false, as<EffectActor>(effectActor).get());
}

void ActorColliderEffectComponent::UpdateWindEffect() {
  m_winds.removeIf(
      [](const Wind& wind) { return !wind.actor || wind.actor->GetState() < EnumActorState::EAS_CreateInstance; });
  const VInt acceleration = ActorTuning::Shared().m_windSpeedAdd;
  VInt3 deltaDir;
  for (const Wind& wind : m_winds) {
    const VInt speed = VInt::Min(acceleration * 2, acceleration * (GameActorMgr::m_fActorTime() - wind.startTime));
    // A tick's worth, however long the update is.
    deltaDir += wind.actor->GetLogicForward() * speed * LockStep::FRAME_TIME;
  }
  m_OwnerActor->moveComponent->AddDeltaPosition(deltaDir.vec3());
  m_OwnerActor->moveComponent->AddDeltaLogicPosition(deltaDir);
}

void ActorCheckCollisionHeroComponent::OnActorDestory() {
  const SharedLogic::ForTheView onlySeen;
  const SceneActor* hero = LockStep::IsOn() ? GameActorMgr::Instance()->GetHero() : nullptr;
  if (hero && hero->viewComponent) m_OwnerActor->HandleCollisionHero(false);
}

}  // namespace brelm
