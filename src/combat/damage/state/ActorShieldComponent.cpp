#include "combat/damage/state/ActorShieldComponent.h"

#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/components/SceneActorComponent.h"
#include "actors/data/CreatureData.h"
#include "math/VInt.h"
#include "schema/enums/CreatureAttributeType.h"

namespace brelm {

void ActorShieldComponent::Initialize() { m_shieldInfoList.clear(); }

void ActorShieldComponent::UnInitialize() {
  // The buffs may end after this component has gone.
  while (!m_shieldInfoList.empty()) ShieldEnd(m_shieldInfoList.back().m_shieldID);
  SceneActorComponent::UnInitialize();
}

void ActorShieldComponent::HandleAddShield(int shieldID, VInt value, VInt superArmorAdd) {
  m_shieldInfoList.add({shieldID, value, superArmorAdd});
  ChangeShieldValue(value);
  ChangeSuperArmorAdd(superArmorAdd);
}

void ActorShieldComponent::Absorb(SceneActor& actor, int absorbed) {
  const Ptr<CreatureData> creature = actor.GetCreatureData();
  if (actor.shieldComponent) actor.shieldComponent->HandleDamageValue(absorbed);
  creature->SetShieldValue(VInt::Max(creature->m_shieldValue() - VInt(absorbed), VInt::zero));
}

void ActorShieldComponent::HandleDamageValue(int absorbed) {
  List<int> broken;
  while (!m_shieldInfoList.empty()) {
    ShieldInfo& oldest = m_shieldInfoList[0];
    if (absorbed < oldest.m_value.scalari()) {
      oldest.m_value -= VInt(absorbed);
      break;
    }
    absorbed -= oldest.m_value.scalari();
    broken.add(oldest.m_shieldID);
    ChangeSuperArmorAdd(-oldest.m_superArmorAdd);
    m_shieldInfoList.removeAt(0);
  }
  // Only now: a buff that hears of it may end shields, or bring a new one that this blow has not met.
  for (const int id : broken) {
    ActorShieldBrokenEvent event;
    event.m_shieldID = id;
    if (GetOwner()) GetOwner()->SendActorComponentEvent(event);
  }
}

void ActorShieldComponent::ShieldEnd(int shieldID) {
  for (int i = m_shieldInfoList.count() - 1; i >= 0; --i) {
    const ShieldInfo shield = m_shieldInfoList[i];
    if (shield.m_shieldID != shieldID) continue;
    m_shieldInfoList.removeAt(i);
    ChangeShieldValue(-shield.m_value);
    ChangeSuperArmorAdd(-shield.m_superArmorAdd);
  }
}

void ActorShieldComponent::ChangeShieldValue(VInt delta) {
  if (CreatureData* data = GetOwner()->GetCreatureData().get())
    data->SetShieldValue(VInt::Max(data->m_shieldValue() + delta, VInt::zero));
}

void ActorShieldComponent::ChangeSuperArmorAdd(VInt delta) {
  CreatureData* data = GetOwner()->GetCreatureData().get();
  if (delta == VInt::zero || !data) return;
  GetOwner()->attributeComponent->SetLargeSuperArmor(delta > VInt::zero);
  data->AddAttrValue(CreatureAttributeType::SuperArmorDefenseLevelAdd, CreatureAttributeValueType::BuffEffect, delta);
}

}  // namespace brelm
