#include "net/lockstep/LockStepManager.h"

#include "actors/GameActorMgr.h"
#include "actors/LockStepRoles.h"
#include "actors/data/CreatureData.h"
#include "actors/kinds/CardActor.h"
#include "actors/states/StateEvents.h"
#include "battle/compete/AutoBattleSys.h"
#include "battle/teams/BattleContextMgr.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/summons/SummonItemManager.h"
#include "core/events/EventSys.h"
#include "core/logging/FileLog.h"
#include "core/logging/FileLogEx.h"
#include "core/settings/ClientConfig.h"
#include "core/systems/SystemManager.h"
#include "core/time/TimerSys.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/Clock.h"
#include "engine/scene/FrameTimes.h"
#include "net/CNetSys.h"
#include "net/lockstep/LockStepBattleField.h"
#include "net/lockstep/LockStepEnterBattle.h"
#include "net/lockstep/LockStepLogFiles.h"
#include "net/lockstep/LockStepNetMgr.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "net/lockstep/LockStepObjRefreshManager.h"
#include "net/lockstep/actions/LockStepData.h"
#include "net/lockstep/actions/PlayerActions.h"
#include "net/lockstep/actions/SceneActions.h"
#include "schema/enums/CS_CMD.h"
#include "schema/wire/battle.h"
#include "schema/wire/envelope.h"
#include "sdk/account/CAccMgr.h"
#include "tools/LogUIMgr.h"
#include "tools/TolkuoBotTool.h"

namespace brelm {
namespace {

/// While it lives, battle logic runs.
struct LogicTick {
  LogicTick() { LockStep::Current().isInLogicTick = true; }
  ~LogicTick() { LockStep::Current().isInLogicTick = false; }
  const SharedLogic::Tick isShared;
};

}  // namespace

// ---- Life

LockStepManager::LockStepManager()
    : m_EnterMap(make<LockStepEnterBattle>()),
      m_battleField(make<LockStepBattleField>()),
      m_objRefresh(make<LockStepObjRefreshManager>()),
      m_logFiles(std::make_unique<LockStepLogFiles>()) {
  using Type = LockStepActionType;
  AddAction(Type::ePlayer_MoveDir, m_move);
  AddAction(Type::ePlayer_Skill, m_skill);
  AddAction(Type::eplayer_RollUp, m_RollUp);
  AddAction(Type::ePlayer_Revive, m_Revive);
  AddAction(Type::ePlayer_Dead, m_playerDead);
  AddAction(Type::eMonster_Dead, m_monsterDead);
  AddAction(Type::ePlayer_Block, m_block);
  AddAction(Type::ePlayer_SwitchCard, m_switchCard);
  AddAction(Type::ePlayer_Trigger, m_trigger);
  AddAction(Type::eMonster_Trap, m_trap);
  AddAction(Type::eMonster_Generate, m_monsterGenerate);
  AddAction(Type::ePlayer_MoveCamera, m_cameraMove);
  AddAction(Type::eplayer_AntiSkill, m_antiSkill);
  AddAction(Type::eBattle_Surrender, m_surrender);
  AddAction(Type::eBossRoom_AttackTarget, m_bossRoomAttack);
  AddAction(Type::eBossRoomCancelAttack, m_bossRoomCancelAttack);
  AddAction(Type::eBossRoomCombine, m_bossRoomCombine);
  AddAction(Type::eBossRoomCancelCombine, m_bossRoomCancelCombine);
  AddAction(Type::ePlayer_PickUpBox, m_lockStepPickUpBox);
  AddAction(Type::ePlayer_FrameHashCode, m_frameHashCode);
  LockStep::Current().writeLog = [](const std::string& line) { Instance()->WriteFile(LockStep::LOG_NAME, line); };
  EventSys::AddHandler(EEventType::CloseSceneLoading, bind(m_EnterMap.raw(), &LockStepEnterBattle::_OnEnterScene));
}

LockStepManager::~LockStepManager() = default;

template <class T>
void LockStepManager::AddAction(LockStepActionType type, Ptr<T>& action) {
  m_actions[type] = action = make<T>();
}

void LockStepManager::Dispose() {
  EventSys::RemoveHander(m_EnterMap.raw());
  LockStep::Current().stage = ENLockStepStage::None;
  TSingleton::Dispose();
}

void LockStepManager::Release() {
  for (const auto& [type, action] : m_actions) action->Release();
  const std::optional<std::string> log = m_logFiles->Close();
  m_objRefresh->Clear();
  if (std::exchange(m_isSyncLost, false) && log) guard([&] { AutoUploadDebugLog(*log); });
}

// ---- Frames

LockStepAction* LockStepManager::GetAction(LockStepActionType type) const {
  return m_actions.valueOr(type, nullptr).raw();
}

void LockStepManager::UpdateActions(int frame) {
  for (const auto& [type, action] : m_actions) action->UpdateLogic(frame);
}

void LockStepManager::UpdateSystemLogic(VInt deltaTime, int frame) {
  const LogicTick tick;
  const FrameTimes::Part part("the battle's logic");
  UpdateActions(frame);
  GameActorMgr::Instance()->UpdateActorLogic(deltaTime, frame);
  SummonItemManager::Instance()->UpdateLogic(deltaTime, frame);
  SystemManager::Instance()->OnUpdateLogic(deltaTime);
  TimerSys::Instance()->UpdateLogic(deltaTime);
  EventSys::Instance()->UpdateLogic();
  m_objRefresh->UpdateLogic(deltaTime);
  m_battleField->UpdateLogic(deltaTime);
  BattleContextMgr::Instance()->UpdateLogic(deltaTime);
  SendFrameHashCode(frame);
}

void LockStepManager::SendFrameHashCode(int frame) {
  if (!LogUIMgr::IsIntrannet() || frame % FRAMES_PER_HASH != 0 || LockStepNetMsgLogic::IsInStartingPhase()) return;
  LockStepNetMsgLogic::SendClientAction(LockStepActionType::ePlayer_FrameHashCode,
                                        LockStepFrameHashCodeData(frame, GameActorMgr::Instance()->GetFrameHashCode()));
}

void LockStepManager::UpdateView(int frameCount) {
  for (const auto& [type, action] : m_actions) action->UpdateView(frameCount);
  if (LockStep::IsLogging()) FlushFile();
}

// ---- The area on the server

void LockStepManager::RegisterMsg() {
  const auto id = [](CS_CMD command) { return static_cast<int32_t>(command); };
  CNetSys::RegisterMsgHandler(id(CS_CMD::SC_AREA_CMD_ENTER_PUSH),
                              bind(m_EnterMap.raw(), &LockStepEnterBattle::ReceiveBattlePlayerInfo), false, true);
  LockStepNetMgr::Instance()->RegisterMsgHandler(
      id(CS_CMD::SC_AREA_CMD_FRAME_SYNC_PUSH),
      bind(LockStepNetMsgLogic::Instance().raw(), &LockStepNetMsgLogic::OnRecvFrameSync), false, true);
  CNetSys::RegisterMsgHandler(id(CS_CMD::SC_AREA_CMD_DESTROY_PUSH),
                              bind(this, &LockStepManager::HandleClearLockStepConnect), false, true);
  RegisterHandleEvents();
}

void LockStepManager::HandleClearLockStepConnect(const Ptr<SCPackage>& msg) {
  const Ptr<SCAreaDestroyPush> closed = msg && msg->body ? msg->body->areaDestroyPush : nullptr;
  if (closed && closed->area_id == LockStepNetMgr::Instance()->m_lastAreaID) LockStepNetMgr::Instance()->Quit();
}

void LockStepManager::ExitLockStepArea(const NetMsgCallBack& callBack) {
  FileLog::Push("ExitLockStepArea CS_AREA_CMD_QUIT");
  if (LockStep::IsOn()) {
    CNetSys::SendNetMsg(static_cast<int32_t>(CS_CMD::CS_AREA_CMD_QUIT), nullptr, callBack, nullptr, /*canAbandon=*/true,
                        nullptr);
  }
  LockStep::Current().stage = ENLockStepStage::None;
}

// ---- The battle's log

void LockStepManager::WriteFile(const std::string& fileName, const std::string& text) {
  if (LockStep::IsOn() && !LockStepNetMgr::Instance()->m_isExitPVPMap) m_logFiles->Write(fileName, text);
}

void LockStepManager::WriteFile(const std::string& fileName, const std::string& text, SceneActor* actor) {
  if (!actor || !LockStepRoles::IsHeroHere(actor) || !AutoBattleSys::Instance()->IsAutoState) WriteFile(fileName, text);
}

void LockStepManager::FlushFile() { m_logFiles->Flush(); }

void LockStepManager::AutoUploadDebugLog(const std::string& path) {
  TolkuoBotTool::PushFile(path, concat("LockStepLog_", m_createTime, "_", CAccMgr::Instance()->Name),
                          ClientConfig::Shared().LOG_BOT_KEY, "日志上传失败，请手动导出日志");
}

// ---- Deaths that the server decides

void LockStepManager::SetMonsterDeathByReceiveServerMsg(int64_t monsterID, int64_t killerRid) {
  SetActorDeath(dynamic_cast<SceneActor*>(GameActorMgr::Instance()->GetLockStepActorByUniqueID(monsterID)), killerRid);
}

void LockStepManager::SetActorDeath(SceneActor* actor, int64_t killerRid) {
  if (!actor || !actor->GetCreatureData() || actor->StateType == ActorStateType::Dead) return;
  FileLogEx::PushHP(actor, "LockStepManager1");
  actor->GetCreatureData()->SetCurrentHP(0);
  FileLogEx::PushHP(actor, "LockStepManager2");
  EventSys::AddEventNow(EEventType::UI_Msg_UpdateBossHP, actor);
  actor->TryChangeState(DeadEvent::Forced(BattleTeamMgr::Instance()->GetMainCard(killerRid)));
}

void LockStepManager::AddNeedServerCaulDead(int64_t actorID) {
  if (!isNeedServerCaulDead(actorID)) m_lgCaulDeadID.add(actorID);
}

SceneActor* LockStepManager::GetKillerByDeadID(int64_t deadID) const { return m_monsterDead->GetKillByDeadID(deadID); }

// ---- Odds and ends

void LockStepManager::SetActorLastActionRecord(int64_t uid, const LockStepActionRecord& record) {
  m_actorLastActionRecords[uid] = record;
}

LockStepActionRecord LockStepManager::GetActorLastActionRecord(int64_t uid) const {
  return m_actorLastActionRecords.valueOr(uid, LockStepActionRecord());
}

float LockStepManager::GetMoveRequestDelay() const { return m_move->GetMoveRequestDelay(); }

float LockStepManager::GetCurrentMoveRequestDelay(int64_t rid) const { return m_move->GetCurrentMoveRequestDelay(rid); }

bool LockStepManager::CanSendHpToSer(int64_t rid, int hp, int cardID) {
  const int pushDelta = hp > 0 ? 1 : 0;
  hp = std::max(hp, 0);
  const int* reported = m_cachePlayerHpList[rid].get(cardID);
  if (reported && std::abs(int64_t{*reported} - hp) <= pushDelta) return false;
  CachePlayerHP(rid, hp, cardID);
  return true;
}

float LockStepManager::GetEngineTime() const { return std::max(static_cast<float>(Clock::realTime()), 0.000001f); }

}  // namespace brelm
