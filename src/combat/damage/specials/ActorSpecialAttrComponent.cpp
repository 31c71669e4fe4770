/*
 * Borrows an attribute from SpecialAttrFactory when the actor comes into sight, passes on the
 * model's arrival, the ticks and the hits, and gives it back when the actor leaves sight or the
 * component ends. An empty m_attr is an ordinary state.
 */
#include "combat/damage/specials/ActorSpecialAttrComponent.h"

#include <utility>

#include "actors/SceneActor.h"
#include "actors/components/SceneActorComponent.h"
#include "actors/data/MonsterData.h"
#include "combat/damage/DamageEvents.h"
#include "combat/damage/specials/BaseSpecialAttr.h"
#include "combat/damage/specials/SpecialAttrFactory.h"
#include "engine/base/SharedLogic.h"
#include "math/VInt.h"

namespace brelm {

void ActorSpecialAttrComponent::Initialize() {
  GetOwner()->RegisterComponentEvent<HitEvent>(bind(this, &ActorSpecialAttrComponent::HandleAttacked));
}

void ActorSpecialAttrComponent::UnInitialize() {
  ReleaseAttr();
  SceneActorComponent::UnInitialize();
}

void ActorSpecialAttrComponent::OnActorInSight() {
  SceneActor* owner = GetOwner();
  // A repeated call keeps the attribute that is already there.
  if (m_attr || !owner->GetMonsterData()) return;
  // The local pointer holds the attribute through Init, even if that leads to ReleaseAttr; m_attr
  // is therefore asked again below.
  const Ptr<BaseSpecialAttr> attr = m_attr =
      SpecialAttrFactory::CreateAttr(owner->GetMonsterData()->m_type, owner->m_reqMapItem);
  if (!attr) return;
  attr->Init(owner);
  // The model may have been there first.
  if (const SharedLogic::ForTheView onlySeen; m_attr && owner->m_isInView()) attr->OnInst();
}

void ActorSpecialAttrComponent::OnActorOutSight() { ReleaseAttr(); }

void ActorSpecialAttrComponent::ReleaseAttr() {
  // Emptied first, so that a call coming back here during OnRelease finds nothing and the
  // attribute is stored only once.
  const Ptr<BaseSpecialAttr> attr = std::exchange(m_attr, nullptr);
  if (!attr) return;
  attr->OnRelease();
  SpecialAttrFactory::StoreSpecialAttr(attr);
}

void ActorSpecialAttrComponent::OnActorInst() {
  if (m_attr) m_attr->OnInst();
}

void ActorSpecialAttrComponent::UpdateLogic(VInt deltaTime) {
  // The copy keeps the attribute alive if its own update ends in ReleaseAttr.
  if (const Ptr<BaseSpecialAttr> attr = m_attr) attr->Update(deltaTime);
}

void ActorSpecialAttrComponent::HandleAttacked(const HitEvent& hit) {
  if (m_attr && !hit.isHitOrHited) m_attr->HandleAttacked(hit);
}

}  // namespace brelm
