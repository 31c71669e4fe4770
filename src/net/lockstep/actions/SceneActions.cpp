#include "net/lockstep/actions/SceneActions.h"

#include "actors/GameActorMgr.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/NPCActor.h"
#include "actors/states/StateEvents.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/ActorBehaviorTools.h"
#include "battle/compete/CardCompeteTeamMgr.h"
#include "battle/flow/SceneBaseMonsterComponent.h"
#include "battle/teams/BattleContextMgr.h"
#include "combat/damage/state/ActorCreatureComponent.h"
#include "core/events/EventSys.h"
#include "engine/base/Log.h"
#include "lua/CacheLuaVariable.h"
#include "net/lockstep/actions/ActionMessage.h"
#include "schema/wire/boss_battles.h"
#include "schema/wire/guild_battles.h"

namespace brelm {
namespace {

/// Kinds of triggers.
constexpr int kBossDoorTrigger = 'c', kNextStageTrigger = '!';

SceneActor* lockStepSceneActor(int64_t uniqueID) {
  return dynamic_cast<SceneActor*>(GameActorMgr::Instance()->GetLockStepActorByUniqueID(uniqueID));
}

bool canActAsTrap(const SceneActor* actor) {
  return actor && ((actor->behaviorComponent && actor->behaviorComponent->AIAgent()) ||
                   (actor->GetMonsterData() && actor->GetMonsterData()->m_type == MonsterTypeEnum::Drop));
}

}  // namespace

// ---- Monsters

Ptr<CSPackageBody> LockStepMonsterDead::GetActionString(const LockStepData& info, LockStepActionType eType) {
  const ActionMessage message(eType, &FrameAction::PVEDead);
  message->mid = info.m_mid;
  message->killerUid = wishAs<LockStepMonsterDeadData>(info).m_killerUid;
  return message.body;
}

void LockStepMonsterDead::RefreshAction(const LockStepActionData& info, int) {
  const auto death = payloadOf(info, &FrameAction::PVEDead);
  if (!death || CheckHasDeadID(death->mid)) return;
  auto* monster = dynamic_cast<NPCActor*>(lockStepSceneActor(death->mid));
  if (!monster) return Log::warning(concat("lockstep monster dead no actor ", death->mid));
  monster->GetCreatureData()->SetCurrentHP(0);
  if (monster->moveComponent) monster->moveComponent->ResetDeltaPosition();
  SceneActor* killer = lockStepSceneActor(death->killerUid);
  if (killer) m_killerDic[death->mid] = death->killerUid;
  monster->TryChangeState(DeadEvent::Forced(killer));
  if (monster->creatureComponent)
    monster->creatureComponent->HandleCountKillMsg(dynamic_cast<CardActor*>(killer), nullptr);
}

SceneActor* LockStepMonsterDead::GetKillByDeadID(int64_t deadID) const {
  const int64_t* killer = m_killerDic.get(deadID);
  return killer ? lockStepSceneActor(*killer) : nullptr;
}

Ptr<CSPackageBody> LockStepMonsterTrap::GetActionString(const LockStepData& info, LockStepActionType eType) {
  const auto& wish = wishAs<MonsterTrapData>(info);
  const ActionMessage message(eType, &FrameAction::trap);
  message->TargetID = wish.m_ListTargetID;
  message->TrapID = wish.m_lgTrapID;
  message->isDestory = wish.m_isDestory;
  message->BuffID = wish.m_nBuffID;
  message->isAddBuff = wish.m_isAddBuff;
  return message.body;
}

void LockStepMonsterTrap::RefreshAction(const LockStepActionData& info, int) {
  const auto effect = payloadOf(info, &FrameAction::trap);
  SceneActor* trap = effect ? lockStepSceneActor(effect->TrapID) : nullptr;
  if (!canActAsTrap(trap)) return;
  List<SceneActor*> targets;
  for (const int64_t id : effect->TargetID) targets.add(lockStepSceneActor(id));
  if (effect->isDestory) return ActorBehaviorTools::HandleTriggerDropBuff(trap, targets.empty() ? nullptr : targets[0]);
  ActorBehaviorTools::HandleChangeBuff(trap, targets, effect->BuffID, effect->isAddBuff);
}

// ---- The scene

Ptr<CSPackageBody> LockStepTrigger::GetActionString(const LockStepData& info, LockStepActionType eType) {
  const auto& wish = wishAs<LockStepTriggerData>(info);
  const ActionMessage message(eType, &FrameAction::trigger);
  message->ReqItemID = wish.m_nReqItemID;
  message->lgCurID = wish.m_lgCurID;
  message->nTriggerType = wish.m_nTriggerType;
  message->sParam = wish.m_sParam;
  return message.body;
}

void LockStepTrigger::RefreshAction(const LockStepActionData& info, int) {
  const auto hit = payloadOf(info, &FrameAction::trigger);
  if (!hit || BattleContextMgr::Instance()->IsSceneTriggerExecuted(hit->ReqItemID)) return;
  BattleContextMgr::Instance()->AddExecutedTriggerID(hit->ReqItemID);
  EventSys::AddEvent(EEventType::ScenePlayerCollider, box(hit->ReqItemID), box(hit->lgCurID));
  if (hit->nTriggerType == kBossDoorTrigger) {
    const std::string door = hit->sParam;
    if (!door.empty()) EventSys::AddEvent(EEventType::BossDoorActive, box(door), box(hit->lgCurID));
  } else if (hit->nTriggerType == kNextStageTrigger) {
    if (const auto flow = CacheLuaVariable::Shared().m_monsterComponent) flow->NextState();
  } else {
    EventSys::AddEvent(EEventType::SceneTrigger_Collider, box(hit->ReqItemID), box(hit->lgCurID));
  }
}

Ptr<CSPackageBody> LockStepMoveCamera::GetActionString(const LockStepData& info, LockStepActionType eType) {
  const Ptr<CSPackageBody> body = newActionBody(eType);
  body->frameSync->info->moveCamera = wishAs<LockStepMoveCameraData>(info).m_cameraAnimaName;
  return body;
}

void LockStepMoveCamera::RefreshAction(const LockStepActionData& info, int) {
  if (!info.Data()) return;
  const std::string flight = info.Data()->moveCamera;
  if (!flight.empty()) EventSys::AddEventNow(EEventType::MoveCameraEnd, box(flight));
}

// ---- The boss room

Ptr<CSPackageBody> LockStepBossRoomAction::GetActionString(const LockStepData& info, LockStepActionType eType) {
  const auto& wish = wishAs<LockStepBossRoomFrameData>(info);
  const ActionMessage message(eType, &FrameAction::bossRoomOpData);
  message->opPlayer = wish.opPlayer;
  message->targetPlayer = wish.targetPlayer;
  return message.body;
}

void LockStepBossRoomAction::RefreshAction(const LockStepActionData& info, int) {
  const auto deed = payloadOf(info, &FrameAction::bossRoomOpData);
  if (deed && CacheLuaVariable::GetMapTypeState(MapKind::CARDCOMPETE)) Apply(deed->opPlayer, deed->targetPlayer);
}

void LockStepBossRoomAttack::Apply(int64_t opPlayer, int64_t targetPlayer) {
  CardCompeteTeamMgr::Instance()->OnAttackAction(opPlayer, targetPlayer);
}

void LockStepBossRoomCancelAttack::Apply(int64_t opPlayer, int64_t targetPlayer) {
  CardCompeteTeamMgr::Instance()->OnCancelAttackAction(opPlayer, targetPlayer);
}

void LockStepBossRoomCombine::Apply(int64_t opPlayer, int64_t targetPlayer) {
  CardCompeteTeamMgr::Instance()->OnCombineAction(opPlayer, targetPlayer);
}

void LockStepBossRoomCancelCombine::Apply(int64_t opPlayer, int64_t targetPlayer) {
  CardCompeteTeamMgr::Instance()->OnCancelCombineAction(opPlayer, targetPlayer);
}

void LockStepPickUpBox::Apply(int64_t opPlayer, int64_t boxID) {
  CardCompeteTeamMgr::Instance()->OnPlayerPickUpBoxAction(opPlayer, boxID);
}

}  // namespace brelm
