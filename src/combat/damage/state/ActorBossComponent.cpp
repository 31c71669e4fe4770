#include "combat/damage/state/ActorBossComponent.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/states/ActorStateType.h"
#include "ai/ActorBehaviorComponent.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/records/HurtInfo.h"
#include "combat/damage/state/ActorNPCComponent.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "engine/render/lights/Environment.h"
#include "lua/CacheLuaVariable.h"
#include "schema/enums/EEventType.h"
#include "schema/enums/MapKind.h"
#include "schema/enums/PointType.h"

namespace brelm {

void ActorBossComponent::OnActorInSight() {
  SceneActor* owner = GetOwner();
  if (owner && owner->StateType != ActorStateType::Dead && owner->pointType() != PointType::PT_Table_NPC)
    GameActorMgr::Instance()->AddCurrentBossList(owner);
}

void ActorBossComponent::OnActorOutSight() { LeaveBossList(); }

void ActorBossComponent::LeaveBossList() {
  if (!GetOwner()) return;
  GameActorMgr::Instance()->RemoveCurrentBossList(GetOwner());
  EventSys::AddEvent(EEventType::UI_Msg_ShowBossHP, box(false), GetOwner());
}

void ActorBossComponent::OnUpdateHurt(SceneActor* attacker, const Ptr<HurtInfo>& hurt) {
  SceneActor* owner = GetOwner();
  const bool hasBar = !owner->IsVehicle() || !CacheLuaVariable::GetMapTypeState(MapKind::CARDCOMPETE);
  if (hasBar && owner == GameActorMgr::Instance()->CurrentTargetBoss()) {
    EventSys::AddOnlyEventPerFrame(EEventType::UI_Msg_UpdateBossHP, owner);
  } else if (hasBar && Fighter::IsHero(attacker) && attacker->behaviorComponent &&
             !attacker->behaviorComponent->IsHaveAttackTarget()) {
    GameActorMgr::Instance()->SetCurrentTargetBoss(owner);
    SceneActorShowCtrlSys::Instance()->ShowBossHPBar(true, owner);
  }
  ActorNPCComponent::OnUpdateHurt(attacker, hurt);
}

void ActorBossComponent::HandleDeath() {
  ActorNPCComponent::HandleDeath();
  Environment::current().fog = true;
  if (Fighter::QualityOf(GetOwner()) >= Constants::BOSS_MIN_QUALITY) {
    EventSys::AddEvent(EEventType::SceneBossDeath, GetOwner());
    GetOwner()->EndCollapse();
  }
  LeaveBossList();
}

}  // namespace brelm
