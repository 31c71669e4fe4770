#include "combat/damage/state/ActorNPCComponent.h"

#include <utility>

#include "actors/CampType.h"
#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/data/MonsterTypeEnum.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/effects/ActorFxComponent.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/records/HurtInfo.h"
#include "combat/damage/records/Thousandths.h"
#include "combat/damage/state/ActorCreatureComponent.h"
#include "core/events/EventSys.h"
#include "core/settings/LayerConstants.h"
#include "schema/enums/EEventType.h"
#include "schema/enums/PointType.h"
#include "schema/tables/monsters.h"

namespace brelm {

void ActorNPCComponent::InitData(const Ptr<CreateActorParam>& data) {
  ActorCreatureComponent::InitData(data);
  ShowBar(true);
  EventSys::AddEvent(EEventType::OnCreateMonster, GetOwner());
  m_needAddBirthFX = true;
}

void ActorNPCComponent::OnActorDestory() { ShowBar(false); }

void ActorNPCComponent::ShowBar(bool show) {
  if (GetOwner()->pointType() == PointType::PT_NPC)
    EventSys::AddEvent(EEventType::UI_Msg_ShowNPCHP, GetOwner(), box(show));
}

void ActorNPCComponent::OnActorInSight() {
  if (!m_monsterData || !std::exchange(m_needAddBirthFX, false)) return;
  for (const Ptr<BirthEffect>& row : m_monsterData->m_birthEffect) {
    if (row->name.empty()) continue;
    AddFxEvent fx;
    fx.fxName = row->name.str();
    fx.lifeTime = FromThousandths(row->endTime).scalar();
    // His model may still be loading: the effect waits for it.
    GetOwner()->viewComponent->m_fxComponent->HandleAddFx(fx);
  }
}

void ActorNPCComponent::HandleCountKillMsg(SceneActor* killer, const Ptr<HurtInfo>& hurt) {
  if (!killer || m_hasCountKill) return;
  ActorCreatureComponent::HandleCountKillMsg(killer, hurt);
  EventSys::AddEventNow(EEventType::NPCActorHpZero, killer, GetOwner());
}

void ActorNPCComponent::HandleDeath() {
  constexpr MonsterTypeEnum kLeavesItsBody{14};
  const LifePtr<SceneActor> owner = GetOwner();
  EventSys::AddEventNow(EEventType::SceneMonsterDeath, owner.get());
  if (!owner) return;
  if (Fighter::IsOfType(owner, {kLeavesItsBody}))
    owner->ChangeActorLayer(owner->m_SerialID, LayerConstants::Enemy(), false, false);
  if (owner->attributeComponent->m_leftDeadBody)
    GameActorMgr::Instance()->ChangeActorCamp(owner, owner->attrCompCamp(), CampType::WhiteCamp);
}

}  // namespace brelm
