#include "actors/presentation/ActorClickComponent.h"

#include "actors/GameActorMgr.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/data/CCard.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/NPCActor.h"
#include "actors/presentation/ActorBubbleComponent.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/states/ActorStateType.h"
#include "core/events/EventSys.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/script/ScriptTable.h"
#include "lua/CLuaSys.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/CardCalls.h"
#include "map/paths/STaskNpcInfo.h"
#include "map/props/SceneTableData.h"
#include "schema/enums/PointType.h"
#include "schema/tables/cards.h"
#include "schema/tables/npcs.h"
#include "ui/events/WindowEventLister.h"

namespace brelm {

namespace {

void endWalking() { EventSys::AddEventNow(EEventType::XunLuState, box(false)); }

void showPlayer(const SceneActor& player) {
  const auto table = CLuaSys::NewTableIfRunning();
  if (!table) return;
  table->set("type", 1);
  table->set("rid", player.m_SerialID);
  table->set("name", player.name);
  table->set("lv", player.LV());
  table->set("prefabID", player.m_CurrentPrefabID());
  table->set("guildName", player.guildName);
  if (const auto* card = dynamic_cast<const CardActor*>(&player)) table->set("emoji", card->m_emoji);
  EventSys::AddEvent(EEventType::ClickPlayer, table);
}

/// None for an actor who is not of the table of NPCs.
Ptr<SceneTableData> npcDataOf(const SceneActor* actor) {
  const auto data = actor && actor->attributeComponent ? actor->attributeComponent->sceneTableData : nullptr;
  return data && data->m_sceneNPC ? data : nullptr;
}

}  // namespace

// ---- Listening

void ActorClickComponent::OnActorInSight() {
  if (!std::exchange(m_isRegisterEvents, true))
    EventSys::AddHandler(EEventType::ClickNpc, bind(this, &ActorClickComponent::HandleClickNPC));
}

void ActorClickComponent::OnActorOutSight() {
  EventSys::RemoveHander(this);
  m_isRegisterEvents = false;
}

void ActorClickComponent::UnInitialize() {
  OnActorOutSight();
  SceneActorComponent::UnInitialize();
}

void ActorClickComponent::Attach() {
  Listen(m_tapped = m_OwnerActor->gameObject());
  if (const auto& mount = m_OwnerActor->viewComponent->m_mountTrans()) Listen(mount->object());
}

void ActorClickComponent::RideOn(const Ptr<SceneObject>& mount) { Listen(mount); }

void ActorClickComponent::Listen(const Ptr<SceneObject>& object) {
  if (object)
    WindowEventLister::Instance()->RegisterOnClick(
        object, weakly(this, [this](const Ptr<SceneObject>&, const Ptr<UIEventData>&) {
          HandleClickEvent(STaskNpcInfo::Tap, true);
        }));
}

void ActorClickComponent::Detach() {
  if (const auto model = std::exchange(m_tapped, nullptr)) WindowEventLister::Forget(model);
  if (const auto& mount = m_OwnerActor->viewComponent->m_mountTrans()) WindowEventLister::Forget(mount->object());
}

// ---- A tap

void ActorClickComponent::HandleClickNPC(const Ptr<Object>& npcId, const Ptr<Object>& talkType) {
  int id = 0, type = 0;
  const auto npc = npcDataOf(GetOwner());
  if (npc && parseNumber(toText(npcId), id) && parseNumber(toText(talkType), type) && npc->m_sceneNPC->ID == id)
    HandleClickEvent(type, false);
}

void ActorClickComponent::HandleClickEvent(int talkType, bool bClick) {
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  SceneActor* actor = GetOwner();
  if (!hero || hero->attributeComponent->IsNav() || hero->StateType == ActorStateType::Skill) return;
  if (!actor || !actor->attributeComponent || actor->attributeComponent->camp() == CampType::RedCamp) return;
  if (!dynamic_cast<NPCActor*>(actor)) return ClickPlayerInfo();

  const auto npc = npcDataOf(actor);
  if (!npc || npc->m_sceneNPC->clickState == 0) return;
  // One who walks about stands still for the talk.
  if (actor->GetMonsterData() && actor->GetMonsterData()->m_type == MonsterTypeEnum::MainCityPet)
    actor->SetAIEnable(false);
  NPCSelectedEvent selected;
  selected.m_Selected = true;
  actor->SendActorComponentEvent(selected);
  GotoTaskNpc(npc->Id(), -1, npc->talkContent(), talkType, bClick, &endWalking);
  EventSys::AddEvent(EEventType::CreateNpcHeadTips, actor, box(true));
}

void ActorClickComponent::ClickPlayerInfo() {
  SceneActor* actor = GetOwner();
  if (!CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY)) return;
  if (const auto* station = dynamic_cast<CardActor*>(actor);
      station && actor->pointType() == PointType::PT_Card_Station) {
    const auto card = CSCallLua::CardSys_GetCardByID(station->m_cardID);
    if (card && card->m_cardState && actor->bubbleComponent)
      actor->bubbleComponent->OterSetBubble(card->m_cardState->stationBubble);
  } else if (actor->pointType() == PointType::PT_Player) {
    MoveToPlayer(actor, [player = LifePtr<SceneActor>(actor)] {
      endWalking();
      if (player) showPlayer(*player);
    });
  }
}

void ActorClickComponent::GotoTaskNpc(int npcId, int taskId, int talkId, int talkType, bool bClick,
                                      const Delegate<void()>& arrived) {
  EventSys::AddEvent(EEventType::TaskNavEvent, STaskNpcInfo::Creator(npcId, taskId, talkId, talkType, bClick),
                     box(arrived));
}

void ActorClickComponent::MoveToPlayer(SceneActor* actor, const Delegate<void()>& arrived) {
  EventSys::AddEvent(EEventType::MoveToPlayerNavEvent, actor, box(arrived));
}

}  // namespace brelm
