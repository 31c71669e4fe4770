#include "net/lockstep/LockStepBattleField.h"

#include "actors/kinds/CardActor.h"
#include "actors/states/ActorStateType.h"
#include "battle/compete/CardCompeteTeamMgr.h"
#include "battle/statistics/PVPFightInfoSys.h"
#include "battle/teams/BattleContextMgr.h"
#include "battle/teams/BattleTeamMgr.h"
#include "core/events/EventSys.h"
#include "core/logging/FileLog.h"
#include "core/text/TextData.h"
#include "core/time/ActorClock.h"
#include "engine/base/Log.h"
#include "lua/CLuaSys.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/Ask.h"
#include "lua/calls/PvpCalls.h"
#include "map/MapTools.h"
#include "map/props/ScenePropComponent.h"
#include "map/props/kinds/SceneDoor.h"
#include "net/lockstep/LockStepEnterBattle.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepNetMgr.h"
#include "net/lockstep/actions/PlayerActions.h"
#include "schema/enums/PointType.h"
#include "schema/wire/battle.h"
#include "schema/wire/shared_cards.h"

namespace brelm {
namespace {

void tellScriptsOfCards(const AreaDetailInfo& player) {
  const Ptr<ScriptTable> info = CLuaSys::NewTableIfRunning(), cards = CLuaSys::NewTableIfRunning();
  if (!info || player.cards.empty()) return;
  for (const Ptr<cardItem>& card : player.cards) cards->set(card->id, card->params);
  info->set("rid", player.rid);
  info->set("is_robot", player.is_robot);
  info->set("cards", cards);
  CSCallLua::Tell<CLuaDelegates::o_v>("CardRakaiSys", "CacheFrameCardInfo", info);
}

/// In a card contest the card of a player who is away waits for him, unseen.
CardActor* contestCardOf(int64_t rid) {
  return CacheLuaVariable::GetMapTypeState(MapKind::CARDCOMPETE) ? BattleTeamMgr::Instance()->GetMainCard(rid)
                                                                 : nullptr;
}

/// He can no longer say that he lets go of the stick and of his guard, so his leaving says it for him.
void letGo(int64_t rid) {
  const CardActor* card = BattleTeamMgr::Instance()->GetMainCard(rid);
  const auto lastWord = make<FrameSyncItem>();
  lastWord->rid = rid;
  lastWord->info = make<FrameAction>();
  lastWord->info->move = make<MovePostion>();
  lastWord->info->move->isMove = true;
  lastWord->info->move->angle = LockStepMoveDir::GetFaceAngleByDir(Vector3::zero);
  lastWord->info->block = make<BlockData>();
  const LockStepManager& battle = *LockStepManager::Instance();
  const int frame = LockStep::ServerFrame();
  battle.m_move->RefreshAction({frame, lastWord}, frame);
  if (card && card->StateType == ActorStateType::Block) battle.m_block->RefreshAction({frame, lastWord}, frame);
}

}  // namespace

// ---- The clock

VInt LockStepBattleField::BattleRealPassTime() const {
  return m_isBattleStarted ? VInt::Max(VInt::zero, BattlePassTime() - m_battlePrepareTime) : VInt::zero;
}

void LockStepBattleField::OnBattleStart(int seconds) {
  m_battlePrepareTime = std::max(0, CSCallLua::GetBattleFieldPrepareTime());
  m_battleEndTime = m_lastSendEvtSec = seconds;
  m_battleTotalTime = m_battleLeftTime = seconds;
  m_killerDic.clear();
  m_isBattleStarted = true;
  EventSys::AddEventNow(EEventType::OnPVPBattleStart, box(seconds), box(m_battleTotalTime));
}

void LockStepBattleField::UpdateLogic(VInt deltaTime) {
  if (m_battleLeftTime <= VInt::zero) return;
  m_battleLeftTime -= deltaTime;
  const bool isOver = m_battleLeftTime <= VInt::zero;
  const int seconds = m_battleLeftTime.ceilToInt();
  if (std::exchange(m_lastSendEvtSec, seconds) != seconds) {
    EventSys::AddEventNow(EEventType::OnPVPBattleTimeCountDown, box(seconds));
  }
  if (isOver) EventSys::AddEventNow(EEventType::OnPVPBattleTimeOut);
}

void LockStepBattleField::ClearBattleData() {
  m_isBattleStarted = false;
  m_battleEndTime = 0;
  m_battleTotalTime = m_battleLeftTime = VInt::negativeOne;
  m_killerDic.clear();
}

// ---- Kills

void LockStepBattleField::HandleKillPush(int64_t killerRid, int64_t victimRid, const List<int>& assistCardIDs) {
  PVPFightInfoSys& notices = *PVPFightInfoSys::Instance();
  m_killerDic.remove(victimRid);
  KillInfoData& streak = m_killerDic[killerRid];
  if (streak.killedList.empty()) streak.firstKillTime = ActorClock::Now();
  streak.killedList.add(victimRid);
  const int kills = streak.killedList.count(), killsOfVictim = ++streak.killedAndTimesDic[victimRid];
  if (kills > 1) notices.MultiKill(killerRid, kills);
  if (killsOfVictim > 1) notices.MultiKillData(concat(killerRid, "_", victimRid), killsOfVictim);
  notices.KillInfo(killerRid, victimRid);
  List<int> numbers{kills};
  for (const int cardID : assistCardIDs) numbers.add(cardID);
  notices.KillAndAssitInfo({killerRid, victimRid}, numbers);
}

// ---- Players

void LockStepBattleField::PlayerEnter(const Ptr<AreaDetailInfo>& info) {
  if (!info) return;
  info->name = TextData::ReplaceLocationString(info->name);
  FileLog::Push("PlayerEnter pre: ", info->rid, info->name);
  tellScriptsOfCards(*info);
  if (CardActor* card = contestCardOf(info->rid)) {
    EventSys::AddEventNow(EEventType::OnPlayerOnLine, box(info->rid));
    if (!card->IsInSight()) card->NotifyInSight();
    card->ActorEnter(true);
    card->SetAcotrForceHide(false);
    return CardCompeteTeamMgr::Instance()->OnCreateTeamFightCards(info->rid);
  }
  LockStepManager::Instance()->m_EnterMap->AddPlayer(info);
  CreatePlayer();
  EventSys::AddEventNow(EEventType::OnPlayerOnLine, box(info->rid));
}

void LockStepBattleField::PlayerQuit(int64_t rid) {
  if (rid == 0) return;
  letGo(rid);
  EventSys::AddEventNow(EEventType::OnPlayerOffLine, box(rid));
  if (CardActor* card = contestCardOf(rid)) {
    if (card->IsInSight()) card->NotifyOutSight();
    card->ActorEnter(false);
    card->SetAcotrForceHide(true);
  }
  // Here a player may come back.
  for (const MapKind kind :
       {MapKind::BATTLEPVP, MapKind::TEAMPVE_MJ, MapKind::WHEELWAR, MapKind::GUILD_GBK3v3, MapKind::CARDCOMPETE}) {
    if (CacheLuaVariable::GetMapTypeState(kind)) return;
  }
  FileLog::Push("PlayerQuit Impl: ", rid);
  EventSys::AddEventNow(EEventType::OnPlayerQuit, box(rid));
}

void LockStepBattleField::CreatePlayer() { BattleContextMgr::Instance()->CreatePlayers(); }

void LockStepBattleField::DestroyPvpDoors() {
  const Ptr<ScenePropComponent> props = CacheLuaVariable::Shared().m_propComponent;
  const auto doors = props ? props->CopyPropList(PointType::PT_Door) : std::nullopt;
  if (!doors) return;
  for (const Ptr<SceneProp>& prop : *doors) {
    if (const auto door = as<SceneDoor>(prop)) door->OpenDoor();
  }
}

void LockStepBattleField::HandleForceQuitPush(const Ptr<SCPackage>&) {
  Log::error("HandleForceQuitPush: Receive msg!!");
  if (CacheLuaVariable::GetMapTypeState(MapKind::BATTLEPVP)) return;
  MapTools::GoToCurrMainCity();
  LockStepNetMgr::Instance()->Quit();
}

}  // namespace brelm
