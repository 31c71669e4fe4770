/*
 * Keeps the link to the logic server alive for TCPNetMgr. ConnectServer picks an address and hands
 * it to the peer, whose outcome arrives in OnLogicConnected and leads on to the choice of the
 * zone. A lost link starts an episode of attempts in ResetAutoConnect; Update then drives
 * TryAutoConnect until a login succeeds or the attempts run out and a popup asks the player. The
 * retry state, the count of attempts, the time of the next one and the start of the episode are
 * shared by these methods, and EndEpisode puts them back.
 */
#include <random>

#include "core/events/EventSys.h"
#include "core/logging/Debugger.h"
#include "core/logging/FileLog.h"
#include "core/settings/ConstantsData.h"
#include "core/states/GameState.h"
#include "core/states/GameStateMgr.h"
#include "core/text/TextData.h"
#include "core/time/LockStep.h"
#include "lua/CLuaSys.h"
#include "lua/CSCallLua.h"
#include "net/CNetSys.h"
#include "net/NetUIMgr.h"
#include "net/lockstep/LockStepNetMgr.h"
#include "net/tcp/TCPNetMgr.h"
#include "schema/wire/account.h"
#include "schema/wire/envelope.h"
#include "sdk/AuthSys.h"
#include "sdk/SDKManager.h"
#include "sdk/ServersListMgr.h"
#include "sdk/account/CAccMgr.h"

namespace brelm {
namespace {

constexpr int kLongestEpisodeConstant = 30020;
constexpr int kPopupTitle = 10001802, kLinkLostText = 10001906, kKickedOffText = 10001907;
constexpr int kRestartLabel = 10001810, kReconnectLabel = 10003504;

bool isLoggedInToServer() { return AuthSys::InstanceIfExists() && AuthSys::Instance()->IsLoginToSvr(); }

/// By chance, so that a server that comes back is not stormed by all its players at once.
double secondsToNextAttempt() {
  // The device itself is the generator, so there is no seed that several clients could share. The
  // result lies from 2.0 up to, but not including, 6.0 seconds.
  std::random_device chance;
  return std::uniform_real_distribution(2.0, 6.0)(chance);
}

}  // namespace

void TCPNetMgr::BaseInit() {
  _BlockStateInit();
  m_handleLuaSuccessCallBack = &CNetSys::NetCallBackToLua;
  RegisterMsgHandler(CS_CMD::SC_ROUTER_ROLE_KICKOFF, bind(this, &TCPNetMgr::_OnKickOff), false, true);
  EventSys::AddHandler(EEventType::Request_Refresh_ServerList,
                       weakly(this, [this](auto&&...) { RequestRefreshServerList(); }));
}

// The peer goes first, so nothing new arrives while the requests and callbacks are being dropped.
// The predicate accepts each request, whichever command it carries.
void TCPNetMgr::Release() {
  m_peer.Release();
  DropRequests([](int, const CDealerCBOP&) { return true; });
  ClearReconnectCallBack();
  SetSelectServerCallBack(nullptr, nullptr);
  EventSys::RemoveHander(this);
  NetBaseMgr::Release();
  // Popups and web requests that are still about no longer reach it.
  endLife();
}

void TCPNetMgr::Logout() {
  ForgetLogin();
  EndEpisode();
  DropRequests([](int, const CDealerCBOP&) { return true; });
  ClearReconnectCallBack();
  // ConnectServer puts this mark 6 seconds ahead; here it goes 10 seconds into the past, so that
  // it counts as over.
  m_connectTime = DateTime::Now().AddSeconds(-10);
  // While this is set ResetAutoConnect returns at once, so a link that drops after the logout is
  // not built up again. ConnectServer clears it.
  m_isLoggedOut = true;
  // Neither the sign of waiting nor the question of the lost link is for who logs in next.
  guard([] { NetUIMgr::ShowManual(false, /*isUDP=*/false, 0, nullptr); });
  NetUIMgr::ClearLoading(NetLoadingType::None);
}

void TCPNetMgr::Update() {
  NetBaseMgr::Update();
  TickBlockState();
  // TryAutoConnect moves the time of the next attempt forward, which is what spaces the attempts
  // although this runs on every tick.
  if (!IsRetry() || Clock::realTime() <= m_nextRetryTime) return;
  if (m_netRetryState == ENRetryState::AutoConnect) {
    FileLog::Push("TCP TryAutoConnect Tick:", m_nextRetryTime, m_connectRetryCount);
    return TryAutoConnect();
  }
  FileLog::Push("TCP TCPNetMgr.ShowManualReConnect tick");
  // On false the state stays as it is and the next tick asks again. Once the popup is up the state
  // returns to Normal.
  if (!ShowManualReConnect()) return;
  FileLog::Push("TCP TCPNetMgr.ShowManualReConnect tick true");
  m_netRetryState = ENRetryState::Normal;
}

void TCPNetMgr::ConnectServer() {
  // The flag stays set until the link stands or DisconnectServer clears it, so whoever wants a
  // fresh attempt has to disconnect first.
  if (m_isConnecting) return Log::error("TCP is Connect, Please Check the code error");
  FileLog::PushTrace("TCPNetMgr ConnectServer:", m_connectTime.Ticks(), DateTime::Now().Ticks());

  const Ptr<ServersListMgr> servers = ServersListMgr::Instance();
  std::string domain, ip;
  int port = INT32_MIN;
  if (const Ptr<CServerConfigNode> node = servers->getCurServer())
    std::tie(domain, ip, port) = std::tie(node->addr, node->ip, node->port);
  const int zid = CNetSys::Instance()->m_zid;
  if (const Ptr<ServerData> zone = zid > 0 ? servers->GetServerDataByZid(zid) : nullptr) {
    // This return comes before m_isConnecting is set, so a later attempt is not refused. In a
    // running episode the next one simply comes at its planned time.
    if (zone->status == EServerNodeStatus::Unavailable)
      return EventSys::AddEventNow(EEventType::PlayerLoginToSvrFail, box(LoginErrorType::DIR_UNAVAILABLE));
    if (!zone->url.empty()) std::tie(domain, ip, port) = std::tie(zone->ip, zone->ip, zone->port);
  }

  m_isConnecting = true;
  m_isLoggedOut = false;
  m_connectTime = DateTime::Now().AddSeconds(6);
  // The peer reports the connect outcome and the loss of the link from its own Tick, not from
  // inside this call.
  m_peer.Connect(SDKManager::GetAddr(domain), ip, port,
                 {.checkUnPackOptions = [this](int cmd, int seq, bool& toLua,
                                               bool& toCS) { CheckUnPackOptions(cmd, seq, toLua, toCS); },
                  .connect = [this](bool connected) { OnLogicConnected(connected); },
                  .receive = [this](const Ptr<SCPackage>& msg) { LogicRecvPack(msg); },
                  .disconnect = [this] { OnLogicNetDisconnect(); }});
}

void TCPNetMgr::OnLogicConnected(bool connected) {
  m_connectTime = DateTime::Now().AddSeconds(2);
  FileLog::Push(
      concat(std::string(45, '-'), "TCP ", connected ? "Connect Success" : "Connect Failed", std::string(61, '-')));
  Debugger::Log(concat("Logic server connected ", connected));
  if (connected) {
    m_isConnecting = false;
    // A login that an earlier link cut off is never answered: left listed, it would time out and end this link too.
    DropOpeningRequests();
    return GetProxySelectServer();
  }
  DisconnectServer(true);
  EventSys::AddEventNow(EEventType::DT_LoginFail, box(LoginErrorType::TCP_CONNECT_FAIL));
  // Outside the login state a failed attempt of a running episode changes nothing here, since
  // ResetAutoConnect leaves a retry alone. The next attempt keeps the time that TryAutoConnect
  // gave it.
  _CheckAutoConnect(/*force=*/false);
}

// Closes the link from this side and clears the way for a new ConnectServer. It is called before
// each new attempt as well as when giving up, so it has to bear being called without a link.
void TCPNetMgr::DisconnectServer(bool isHandle) {
  FileLog::Push("DisconnectServer:", isHandle, m_isLoginReconnect);
  m_isConnecting = false;
  LoginStep = ENLoginStep::UnConnected;
  m_peer.Close();
  if (AuthSys::InstanceIfExists() && !AuthSys::Instance()->IsLogin()) CNetSys::Instance()->ResetToken();
  if (LockStepNetMgr::InstanceIfExists() && LockStep::IsOn()) LockStepNetMgr::Instance()->OnDisconnect();
  // Closing the peer does not run its disconnect callback, so the event has to be raised here.
  _OnDisconnect();
}

void TCPNetMgr::_OnDisconnect() const {
  FileLog::Push("_OnDisconnect:", m_isLoginReconnect);
  // The flag turns true with the first account answer, so a link lost during the first login
  // raises no event.
  if (m_isLoginReconnect) EventSys::AddEvent(EEventType::LogicDisconnect);
}

void TCPNetMgr::OnLogicNetDisconnect() {
  Debugger::Log("logic server disconnect");
  FileLog::Push("OnLogicNetDisconnect: TCP disconnect:", m_isLoginReconnect);
  ResetAutoConnect();
  _OnDisconnect();
}

// Either the present game state asks for the net, or a request is still unfinished. Without one of
// them, attempts stop and no popup appears.
bool TCPNetMgr::NeedsLink() const { return GameStateMgr::Instance()->CheckNeedNet() || HasUnfinishedRequests(); }

void TCPNetMgr::_CheckAutoConnect(bool force) {
  FileLog::Push("TCPNetMgr._CheckAutoConnect:", force, GameStateMgr::Instance()->CheckNeedNet(), m_waitPackDic.count());
  if (force || NeedsLink()) ResetAutoConnect();
}

// Begins an episode rather than clearing one. In the login state there are no automatic attempts:
// the link is closed and the player is told. Elsewhere the first attempt is left to Update.
void TCPNetMgr::ResetAutoConnect() {
  if (m_isLoggedOut) return;
  const EGameStateType gameState = GameStateMgr::Instance()->GetCurStateType();
  const bool isKickedOff = CAccMgr::Instance()->m_isKickedOff;
  FileLog::Push("ResetAutoConnect:", "gameState:", gameState, "retryState:", m_netRetryState, "kickedOff:", isKickedOff,
                "forceOut:", false);
  if (gameState == EGameStateType::LoginState) {
    DisconnectServer(false);
    ShowManualReConnect();
    return;
  }
  // A second loss within an episode must not restart it, or the planned time of the next attempt
  // would be lost. A player who was kicked off is not brought back automatically.
  if (IsRetry() || isKickedOff) return;
  FileLog::Push("tcp reset auto connect");
  m_netRetryState = ENRetryState::AutoConnect;
  DisconnectServer(false);
  // The first attempt is due at once, without the random pause that separates the later ones.
  m_nextRetryTime = Clock::realTime();
}

void TCPNetMgr::TryAutoConnect() {
  // Only the first attempt stamps the start, so IsReconnect and IsReconnectTimeOut measure the
  // whole episode and not the latest attempt.
  if (!m_retryTimer) m_retryTimer = Clock::realTime();
  const bool isKickedOff = CAccMgr::Instance()->m_isKickedOff;
  // The count rises before each connect. With a maximum of 3, the first three calls connect and
  // bring it to 3, and the fourth gives up.
  if (m_connectRetryCount >= MAX_AUTO_RECONNECT_COUNT || isKickedOff || !NeedsLink()) {
    const Ptr<GameStateMgr> states = GameStateMgr::Instance();
    FileLog::Push("TCP DisconnectServer, isHandle: true\n", "retryCount:", m_connectRetryCount, "/",
                  MAX_AUTO_RECONNECT_COUNT, "needNet:", states->CheckNeedNet(),
                  "waitResendCount:", m_waitPackDic.count(), "kickedOff:", isKickedOff,
                  "gameState:", states->GetCurStateType(), "levelType:", GameState::GetLevelStateType());
    m_connectRetryCount = 0;
    m_netRetryState = ENRetryState::ManualConnect;
    // A server that lets the client in and then says nothing would time out, and begin new attempts over the question.
    DisconnectServer(true);
    DropOpeningRequests();
    // If no popup could be shown there is no question to wait for, and a later loss must be able
    // to begin a new episode.
    if (!ShowManualReConnect()) m_netRetryState = ENRetryState::Normal;
    return;
  }
  NetUIMgr::ShowLoading(true, NetLoadingType::TCP, 0, true);
  ++m_connectRetryCount;
  // Set before connecting, so that an attempt that fails at once still waits its turn. With a
  // clock of 100.0 and a draw of 3.5 the next one is due after 103.5.
  m_nextRetryTime = Clock::realTime() + secondsToNextAttempt();
  FileLog::PushTrace("TCP DisconnectServer, isHandle: false", m_nextRetryTime, m_connectRetryCount);
  // Without this ConnectServer would refuse while an attempt is pending, and the peer would take
  // the same address for a repeat and keep the old link.
  DisconnectServer(false);
  ConnectServer();
}

// Asks the player what to do about the link. An empty kickOffTextID means that the link was lost,
// a value that the server put the player out. Returns false, with nothing shown, when no link is
// needed or no script table can be had.
bool TCPNetMgr::ShowManualReConnect(std::optional<int> kickOffTextID) {
  const Ptr<ScriptTable> popup = NeedsLink() ? CLuaSys::NewTableIfRunning() : nullptr;
  if (!popup) return false;
  FileLog::Push("TCP TCPNetMgr.ShowManualReConnect");
  const auto button = [&](const char* name, auto click) { popup->set(name, Delegate<void()>(weakly(this, click))); };
  // No value gives text 10001906, a value of 0 gives 10001907, and another value, such as 42, is
  // itself the number of the text.
  const int tips = !kickOffTextID ? kLinkLostText : *kickOffTextID != 0 ? *kickOffTextID : kKickedOffText;
  popup->set("title", TextData::GetText(kPopupTitle));
  popup->set("tips", TextData::GetText(tips));
  if (kickOffTextID) {
    // After a kick-off there is no offer to reconnect: the one button restarts with a logout.
    button("centerCB", [this] { HandleReStartClick(/*bNeedLogOut=*/true); });
  } else if (isLoggedInToServer()) {
    button("leftCB", [this] { HandleReStartClick(/*bNeedLogOut=*/false); });
    button("rightCB", [this] { HandleReConnectClick(); });
    popup->set("leftLabel", TextData::GetText(kRestartLabel));
    popup->set("rightLabel", TextData::GetText(kReconnectLabel));
  } else {
    // The login screen is still there: the button only closes the popup.
    button("centerCB", [] {});
    EventSys::AddEventNow(EEventType::PlayerLoginToSvrFail, box(LoginErrorType::TCP_CONNECT_FAIL));
  }
  FileLog::Push("TCPNetMgr.ShowManualReConnect: Popupswindow show");
  NetUIMgr::ShowManual(true, /*isUDP=*/false, 1, popup);
  return true;
}

void TCPNetMgr::HandleReconnect() {
  DisconnectServer(false);
  CNetSys::Instance()->LoginLogicServer(CNetSys::Instance()->m_zid, /*isReconnect=*/true);
}

void TCPNetMgr::HandleReConnectClick() {
  m_connectRetryCount = 0;
  // Pushes back the time that Update compares with, so that a retry still in progress does not cut
  // into the attempt the player has just asked for.
  m_nextRetryTime = Clock::realTime() + DELTA_RETRY_TIME;
  FileLog::PushTrace("TCP DisconnectServer, isHandle: false", m_nextRetryTime, m_connectRetryCount);
  HandleReconnect();
}

void TCPNetMgr::HandleReStartClick(bool bNeedLogOut) {
  FileLog::Push("TCP reconnect manual:", m_peer.State());
  m_nextRetryTime = Clock::realTime() + DELTA_RETRY_TIME;
  DisconnectServer(false);
  // Without a login to the server there is nothing to restart, and closing the link is enough.
  if (!isLoggedInToServer()) return;
  // The next account answer then counts as a first login again. It is cleared after
  // DisconnectServer, which still needs the old value to raise its event.
  m_isLoginReconnect = false;
  CSCallLua::RestartMgr_Restart(bNeedLogOut);
}

void TCPNetMgr::_OnKickOff(const Ptr<SCPackage>& msg) {
  // The player is out even when the server's reason cannot be read.
  const Ptr<SCRouterRoleKickoff> kickOff =
      msg->body && msg->body->roleKickoff ? msg->body->roleKickoff : make<SCRouterRoleKickoff>();
  FileLog::Push("---OnKillOff reason:", kickOff->reason, std::string(40, '-'));
  // Set before the link is closed, because both ResetAutoConnect and TryAutoConnect look at it to
  // keep from calling the server again.
  CAccMgr::Instance()->m_isKickedOff = true;
  m_peer.Close();
  _OnDisconnect();
  ShowManualReConnect(kickOff->text_id);
}

// Answers true once per episode, because it clears the start when it does. With a start of 100 and
// a limit of 60, the answer at 160 is still false; at 161 it is true, and the next call gives
// false.
bool TCPNetMgr::IsReconnectTimeOut() {
  const double longest = ConstantsData::GetValue(kLongestEpisodeConstant);
  if (!m_retryTimer || Clock::realTime() <= *m_retryTimer + longest) return false;
  m_retryTimer.reset();
  return true;
}

void TCPNetMgr::EndEpisode() {
  m_netRetryState = ENRetryState::Normal;
  m_connectRetryCount = 0;
  m_retryTimer.reset();
  NetUIMgr::ShowLoading(false, NetLoadingType::TCP, 0, true);
}

void TCPNetMgr::RetryLoginSuccess() {
  FileLog::Push("RetryLoginSuccess: ", m_netRetryState);
  guard([] { NetUIMgr::ShowManual(false, /*isUDP=*/false, 0, nullptr); });
  EndEpisode();
  // Must come before the loop, since it adds the resend actions that the loop runs.
  HandleMapCallBack();
  // The table is emptied before its actions run, so an action that registers a new one does not
  // change what is being walked through. Each has its own guard, so one that throws does not hold
  // up the others.
  for (const auto& [cmd, action] : std::exchange(m_reConnectSucCallBack, {})) guard(action.m_cb);
}

}  // namespace brelm
