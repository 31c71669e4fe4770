#include "net/lockstep/LockStepNetMgr.h"

#include "core/events/EventSys.h"
#include "core/logging/FileLog.h"
#include "core/text/TextData.h"
#include "core/time/TimerSys.h"
#include "engine/base/Log.h"
#include "engine/scene/Clock.h"
#include "lua/CLuaSys.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/Ask.h"
#include "lua/calls/BridgeCalls.h"
#include "lua/calls/MapCalls.h"
#include "math/random/RandomMgr.h"
#include "net/CNetSys.h"
#include "net/NetUIMgr.h"
#include "net/lockstep/LSStream.h"
#include "net/lockstep/LockStepBattleField.h"
#include "net/lockstep/LockStepEnterBattle.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "net/tcp/TCPNetMgr.h"
#include "net/udp/UDPNetMgr.h"
#include "schema/enums/AreaType.h"
#include "schema/enums/CS_CMD.h"
#include "schema/enums/CS_ERRNO.h"
#include "schema/wire/account.h"
#include "schema/wire/battle.h"
#include "schema/wire/envelope.h"
#include "sdk/ClientLoginData.h"
#include "sdk/account/CAccMgr.h"
#include "ui/BrelmWindowMgr.h"

namespace brelm {
namespace {

constexpr int kReconnectTitle = 10001802, kReconnectTips = 10001803;
constexpr int kAreaGoneTitle = 10001807, kAreaGoneTips = 1021030, kAreaRefusedTips = 1021031;
/// A failure without a reply.
constexpr int kNoHead = -10;

/// Modes whose scripts read the whole reply for themselves.
struct ScriptedArea {
  AreaType type;
  std::string_view system;
  bool needsTable;
};
constexpr ScriptedArea kScriptedAreas[] = {{AreaType::at_gvg, "GBKGameBattleMgr", true},
                                           {AreaType::at_guild_3v3, "Guild3V3Sys", false},
                                           {AreaType::at_everest, "NumericalPeakednessBattleManger", true}};

void handReplyToScripts(const SCPackage& reply) {
  for (const ScriptedArea& area : kScriptedAreas) {
    if (reply.body->areaEnterPush->area_type != static_cast<int>(area.type)) continue;
    const auto init =
        CLuaSystemManager::Instance()->GetLuaSysFunction<CLuaDelegates::o_v>(area.system, "InitBattleDataFromHost");
    if (!init) return Log::error(concat(area.system, " has no function InitBattleDataFromHost"));
    const Ptr<ScriptTable> decoded = CSCallLua::LuaDecodePackage(reply.data);
    if (decoded || !area.needsTable) init(decoded);
  }
}

CS_ERRNO errorOfReply(const Ptr<SCPackage>& msg) {
  return static_cast<CS_ERRNO>(msg && msg->head ? msg->head->errno_ : kNoHead);
}

void showWaitForBattleLink(bool visible) { NetUIMgr::ShowLoading(visible, NetLoadingType::UDP, 0); }

void showBattleLinkPopup(int title, int tips, const Delegate<void()>& onButton) {
  showWaitForBattleLink(false);
  const Ptr<ScriptTable> popup = CLuaSys::Instance()->NewLuaTable();
  popup->set("rightCB", onButton);
  popup->set("title", TextData::GetText(title));
  popup->set("tips", TextData::GetText(tips));
  NetUIMgr::ShowManual(true, /*isUDP=*/true, 1, popup);
}

std::string ruled(std::string_view text) { return concat(text, std::string(55, '-')); }

}  // namespace

// ---- Life

int LockStepNetMgr::GetExecuteOrder(SystemModuleType type) const {
  // Before the frame loop, which runs what has been delivered.
  return type == SystemModuleType::Initializeable || type == SystemModuleType::Updateable ? -10 : 0;
}

void LockStepNetMgr::Init() {
  if (!m_LockStepNet) {
    m_LockStepNet = make<UDPNetMgr>();
    m_LockStepNet->Init();
  }
  EventSys::AddHandler(EEventType::GameExit, bind(this, &LockStepNetMgr::OnGameExit));
}

void LockStepNetMgr::Release() {
  EventSys::RemoveHander(this);
  LockStep::Current().isReconnecting = false;
  m_LockStepNet->Release();
}

void LockStepNetMgr::Update() { m_LockStepNet->Update(); }

void LockStepNetMgr::OnGameExit(const Ptr<Object>&, const Ptr<Object>&) {
  Quit();
  m_LockStepNet->HandleApplicationQuit();
}

// ---- Messages

void LockStepNetMgr::SendUdpMsg(int32_t cmd, const Ptr<CSPackageBody>& body) {
  const auto pack = make<CSPackage>();
  pack->head = make<CSPackageHead>();
  pack->head->cmd = cmd;
  pack->body = body;
  LSStream::_GetRoleIndex();
  m_LockStepNet->SendNetMsg(pack);
}

void LockStepNetMgr::RegisterMsgHandler(int32_t cmd, const NetMsgCallBack& handler, bool toLuaPB, bool toCSPB) {
  m_LockStepNet->RegisterMsgHandler(cmd, handler, toLuaPB, toCSPB);
}

bool LockStepNetMgr::CheckConnected() const { return m_LockStepNet->CheckConnected(); }

// ---- Entering

void LockStepNetMgr::ConnectLockStepServer(int areaID, const std::string& pos, const EnterCallBack& callback,
                                           bool isReconnect, const Delegate<void()>& failCallBack, int invitedRid) {
  m_lastAreaID = areaID;
  m_connecting = true;
  LockStep::Current().isReconnecting = isReconnect;
  enterFramSyncAreaCallback = callback;
  lastPos = pos;
  const auto onFailure = [this, failCallBack](const Ptr<SCPackage>& msg) {
    m_connecting = false;
    Delegate<void()> tell = failCallBack;
    if (errorOfReply(msg) == CS_ERRNO::ERRNO_AREA_ENDING_EVEREST) {
      const auto& lua = CLuaSystemManager::Instance();
      if (const auto verdict =
              lua->GetLuaSysFunction<CLuaDelegates::v_v>("BattlePVPCommonFuncSys", "BattleInVerdict")) {
        tell = verdict;
      }
    }
    if (tell) tell();
  };
  ReqEnterFrameSyncArea(areaID, pos, weakly(this, &LockStepNetMgr::OnEntered), weakly(this, onFailure), invitedRid);
}

void LockStepNetMgr::ReqEnterFrameSyncArea(int areaID, const std::string& pos, const NetMsgCallBack& onReply,
                                           const NetMsgCallBack& onFailure, int invitedRid) {
  const auto& battle = LockStepManager::Instance();
  WithdrawEntry();
  m_isExitPVPMap = false;
  LockStepNetMsgLogic::Instance()->InitFrame();
  battle->RegisterMsg();
  if (!IsReconnecting()) battle->PlayerIndex().clear();
  if (IsReconnecting() && LockStep::IsRunning()) EventSys::Instance()->HoldForBattle();
  LockStep::Current().stage = ENLockStepStage::Enter;

  const auto body = make<CSPackageBody>();
  body->areaEnter = make<CSAreaEnter>();
  body->areaEnter->aid = areaID;
  body->areaEnter->zid = ClientLoginData::Instance()->m_stClientData->zid;
  body->areaEnter->pos = pos;
  body->areaEnter->invited_rid = invitedRid;
  FileLog::Push(ruled("req enter frame sync area"));
  FileLog::Push("\t[area_id,zid,cur_cid,stun_type]:", areaID, body->areaEnter->zid);
  const auto refused = [this, onFailure](const Ptr<SCPackage>& msg) {
    if (onFailure) onFailure(msg);
    OnEnterFailed(msg);
  };
  const auto accepted = [onReply, refused](const Ptr<SCPackage>& msg) {
    const bool namesServer = msg && msg->body && msg->body->areaEnterPush && msg->body->areaEnterPush->udp_addr;
    namesServer ? onReply(msg) : refused(msg);
  };
  CNetSys::SendNetMsg(static_cast<int32_t>(CS_CMD::CS_AREA_CMD_ENTER), body, weakly(this, accepted),
                      weakly(this, refused),
                      /*canAbandon=*/false, nullptr);
}

/// Whoever has given up an entry must not get there by a late answer, nor by the request that a new login sends again.
void LockStepNetMgr::WithdrawEntry() {
  if (const auto& game = CNetSys::LogicNetMgr()) game->RemoveHander(this);
}

void LockStepNetMgr::OnEntered(const Ptr<SCPackage>& msg) {
  const auto& battle = LockStepManager::Instance();
  const Ptr<SCAreaEnterPush> area = msg->body->areaEnterPush;
  FileLog::Push(std::string(39, '-') + ruled("enter frame sync area ack"));
  if (!IsReconnecting()) {
    battle->m_EnterMap->m_EnterFinish = false;
    LockStep::Current().stage = ENLockStepStage::LoadScene;
    battle->m_battleField->ClearBattleData();
  }
  EventSys::AddEventNow(EEventType::LockStepEnterBattleSuc, box(std::string(area->udp_addr->ip)));
  CAccMgr::Instance()->AreaId = static_cast<int32_t>(area->area_id);
  CAccMgr::Instance()->AreaType = area->area_type;
  RandomMgr::Instance()->m_orgSeed = area->seed;
  // Who returns goes on in the middle of a frame, whose actions must draw what they draw for the others.
  if (!IsReconnecting() || LockStepNetMsgLogic::GetCurServerFrame() == 0)
    RandomMgr::Instance()->SetRandomSeed(area->seed);
  m_LockStepNet->ConnectPvpSuccess(*area);
  battle->m_EnterMap->ReceiveBattlePlayerInfo(msg);

  const EnterCallBack entered = std::exchange(enterFramSyncAreaCallback, nullptr);
  if (!entered) return;
  FileLog::Push(" 帧同步 服务器发来的战场数据 -----> ", area->area_info);
  handReplyToScripts(*msg);
  const Ptr<AreaEnterExtraData> extra = area->extra_data ? area->extra_data : make<AreaEnterExtraData>();
  entered(extra->state, extra->countdown, area->area_info);
}

void LockStepNetMgr::OnEnterFailed(const Ptr<SCPackage>& msg) {
  const CS_ERRNO error = errorOfReply(msg);
  Log::warning("EnterMap request failed!!");
  m_connecting = false;
  FileLog::PushF(ruled("CS_AREA_CMD_ENTER fail: {0},{1}"), static_cast<int>(error), IsReconnecting());
  if (!IsReconnecting()) return;
  _WaitQuitOnAreaNotExist(error == CS_ERRNO::COMMON_SERVER_NOT_REGIST_NODE || error == CS_ERRNO::ERRNO_AREA_NOT_EXIST);
}

void LockStepNetMgr::OnConnected(bool isConnected) {
  FileLog::Push("LockStepNetMsgLogic.OnConnected:", isConnected);
  m_connecting = false;
  if (!isConnected) return;
  showWaitForBattleLink(false);
  m_reconnectCount = 0;
  m_waitManualReconnet = false;
  NetUIMgr::ShowManual(false, /*isUDP=*/true, 0, nullptr);
}

// ---- Leaving

void LockStepNetMgr::Quit() {
  FileLog::PushTrace("LockStepNetMgr:Quit");
  WithdrawEntry();
  m_LockStepNet->DisconnectServer(true);
  m_isExitPVPMap = true;
  m_connecting = m_waitManualReconnet = LockStep::Current().isReconnecting = false;
  m_reconnectCount = 0;
  m_nextReconnectTime = 0;
  enterFramSyncAreaCallback = nullptr;
  m_LockStepNet->OnQuit();
  LockStepNetMsgLogic::Instance()->Clear();
  CAccMgr& account = *CAccMgr::Instance();
  account.IsForceReEnterPvp = false;
  account.AreaId = account.AreaType = 0;
  account.Camp = PvpCamp::None;
  showWaitForBattleLink(false);
  BrelmWindowMgr::Instance()->SetWindowStatus("PVPLoadingView", false, 0, nullptr, nullptr, false);
  EventSys::AddEventNow(EEventType::LockStepExitBattleSuc);
}

void LockStepNetMgr::OnOwnMap() {
  using enum ENLockStepStage;
  const ENLockStepStage stage = LockStep::Current().stage;
  const bool hasOnlyAsked = stage == Enter && !IsReconnecting();
  if (stage != None && !hasOnlyAsked) Quit();
}

// ---- Coming back

void LockStepNetMgr::OnDisconnect() {
  FileLog::Push("LockStepNetMgr OnDisconnect");
  m_connecting = false;
  m_LockStepNet->DisconnectServer(true);
}

bool LockStepNetMgr::CheckAutoReconnect() {
  if (m_isExitPVPMap || m_connecting || !CNetSys::CheckConnected()) return true;
  if (const Ptr<TCPNetMgr> game = CNetSys::LogicNetMgr(); !game || game->LoginStep != ENLoginStep::Finish) return true;
  if (CheckConnected()) return false;
  const double now = Clock::realTime();
  if (now < m_nextReconnectTime || m_waitManualReconnet) return true;
  if (++m_reconnectCount > MaxReconnectCount) {
    m_reconnectCount = 0;
    m_waitManualReconnet = true;
    _WaitManualReconnet();
    return true;
  }
  FileLog::Push("UDP Reconnect:", m_reconnectCount);
  m_nextReconnectTime = now + ReconnectTime;
  showWaitForBattleLink(true);
  EventSys::AddEventNow(EEventType::NetUnConnect);
  ReconnectLockStepServer();
  return true;
}

void LockStepNetMgr::ReconnectLockStepServer() {
  FileLog::Push("EnableMonsterHost false by ReconnectLockStepServer");
  if (CAccMgr::Instance()->AreaId == m_lastAreaID) {
    return ConnectLockStepServer(m_lastAreaID, std::string(lastPos), nullptr, /*isReconnect=*/true, nullptr, 0);
  }
  Quit();
  if (!CacheLuaVariable::Shared().m_isPeakednessPVP) CSCallLua::EnterMainCityMap();
}

void LockStepNetMgr::_WaitManualReconnet() {
  FileLog::Push("UDP LockStepNetMsgLogic._WaitManualReconnet");
  showBattleLinkPopup(kReconnectTitle, kReconnectTips, weakly(this, &LockStepNetMgr::ReconnectByHand));
  FileLog::Push("LockStepNetMsgLogic._WaitManualReconnet: Popupswindow show");
}

void LockStepNetMgr::ReconnectByHand() {
  showWaitForBattleLink(true);
  EventSys::AddEventNow(EEventType::NetUnConnect);
  Log::plain("UDP manual reconnect");
  FileLog::Push("UDP reconnect manual:");
  ReconnectLockStepServer();
  const auto askAgain = [this](int) {
    if (m_waitManualReconnet && !CheckConnected()) _WaitManualReconnet();
  };
  TimerSys::Instance()->AddTimerEventByLeftTime(weakly(this, askAgain), ReconnectTime, /*ignoreTimeScale=*/true);
}

void LockStepNetMgr::_WaitQuitOnAreaNotExist(bool isAreaGone) {
  LockStep::Current().isReconnecting = false;
  FileLog::Push("UDP LockStepNetMsgLogic._WaitQuitOnAreaNotExist");
  const auto leave = [this] {
    Quit();
    CLuaSys::Instance()->DoString("MapManager.EnterMainCityMap();");
  };
  showBattleLinkPopup(kAreaGoneTitle, isAreaGone ? kAreaGoneTips : kAreaRefusedTips, weakly(this, leave));
  FileLog::Push("LockStepNetMsgLogic._WaitQuitOnAreaNotExist: Popupswindow show");
}

}  // namespace brelm
