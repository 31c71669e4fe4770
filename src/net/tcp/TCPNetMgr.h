#pragma once
#include <optional>

#include "net/CDealerCBOP.h"
#include "net/NetBaseMgr.h"
#include "net/TransferState.h"
#include "net/tcp/TCPPeer.h"

namespace brelm {

class CServerConfigNode;
class NetToken;
struct CSProxySelectServerReq;

enum class ENLoginStep { UnConnected, Connecting, Connected, Auth, GetDir, SelectServer, GetAcc, GetData, Finish };

/// The logic connection. A request that is sent here gets its answer, whatever happens to the link:
///
///  - one that may be abandoned fails with error 19 when its time is over, and is dropped with the link;
///  - any other blocks the screen while it is overdue, has the link rebuilt, and goes out again after the new login,
///    exactly as it did the first time. Of several with the same command only the first does.
///
/// A lost link is rebuilt three times, two to six seconds apart; then the player is asked. On the login screen, and
/// after the server has thrown the player out, the player is asked at once.
///
/// Main thread only, but for `CheckUnPackOptions`. The four concerns have a source file each.
class TCPNetMgr : public NetBaseMgr {
 public:
  enum class EBLOCKSTATE {
    normal,
    /// Requests wait, and nothing is shown yet.
    wait1,
    /// One is overdue: time-outs are looked at in every frame.
    wait2
  };
  enum class ENRetryState { Normal, AutoConnect, ManualConnect };

  static constexpr int DELTA_RETRY_TIME = 4, MAX_AUTO_RECONNECT_COUNT = 3;

  // ---- Requests and replies (TCPNetMgr.cpp)

  /// Without an envelope the request has no body; the sequence number 0 asks for a new one.
  void SendNetMsg(Command cmd, const Ptr<CSPackage>& csPkg, const NetMsgCallBack& dCallBack,
                  const NetMsgCallBack& failCallBack, bool canAbandon, Ptr<CNetSendOption> op = nullptr, int seq = 0);
  /// To the scripts if they observe the command, then to the request's callback, then to the command's handlers.
  void LogicRecvPack(const Ptr<SCPackage>& msg) override;
  void CheckUnPackOptions(int cmd, int seq, bool& toLuaPB, bool& toCSPB) override;
  void RegisterLuaCMD(int cmd) { Count(m_registerLuaCMDDic, cmd, +1); }
  void UnregisterLuaCMD(int cmd) { Count(m_registerLuaCMDDic, cmd, -1); }
  /// The object's handlers go, and its requests will never be answered or sent again.
  void RemoveHander(const Object* target) override;
  bool CheckConnected() const override { return m_peer.Connected(); }
  /// Sent all the time, and never worth a new link.
  static bool IsSpecialCMD(int cmd);
  void NetDebug(const std::string& log) const;

  // ---- Waiting (TCPNetMgrWaiting.cpp)

  /// What is to be done once the player is logged in again.
  struct ReconnectPara {
    Delegate<void()> m_cb;
    Ptr<Object> m_target;
  };
  /// A command that has an action keeps it.
  void AddReconnectCallBack(int cmd, ReconnectPara reconnectPara);
  void RemoveReconnectCallBack(int cmd) { m_reConnectSucCallBack.remove(cmd); }
  void ClearReconnectCallBack() { m_reConnectSucCallBack.clear(); }
  void ReSendMsg(int seq);
  EBLOCKSTATE BlockState() const { return m_blockState.State(); }
  using BlockCallBack = Delegate<void(EBLOCKSTATE previous, EBLOCKSTATE current)>;
  /// Hears of every change of that state.
  BlockCallBack m_blockPostTransferCallBack;

  // ---- The login (TCPNetMgrLogin.cpp)

  void GetServerData();
  void HttpRequestServerData(const Ptr<CServerConfigNode>& info);
  void RequestRefreshServerList();
  void GetServerLisetSuccess();
  void SetSelectServerCallBack(const NetMsgCallBack& success, const NetMsgCallBack& failure);
  void GetProxySelectServer();
  void SendMsgGetAccInfo();
  void SendMsgReGetAccInfo();
  /// The player has made a role, and the login is complete without another request.
  void OnCreateAccInfoSuccess();
  void ResetToken();
  /// The server has sent all that the main city needs.
  static bool CheckMainCityNetReady();

  // ---- The link (TCPNetMgrLink.cpp)

  void BaseInit() override;
  void Release() override;
  void Update() override;
  void UpdateStateMachine() override { m_peer.Tick(); }
  void ConnectServer() override;
  /// Requests stay as they are.
  void DisconnectServer(bool isHandle) override;
  /// From here on the end of the link is not announced.
  void ForgetLogin() { m_isLoginReconnect = false; }
  /// The next login is another player's: nothing of this one is sent again, and until then no link is built by itself.
  void Logout();
  void HandleApplicationQuit() override { m_peer.Close(); }
  /// Asks the player what to do; tells whether it did. After a kick-off, with the server's text or 0.
  bool ShowManualReConnect(std::optional<int> kickOffTextID = {});
  void HandleReconnect();
  void HandleReConnectClick();
  void HandleReStartClick(bool bNeedLogOut);
  bool IsRetry() const { return m_netRetryState != ENRetryState::Normal; }
  /// True once for an episode that has lasted too long.
  bool IsReconnectTimeOut();

  ENLoginStep LoginStep = ENLoginStep::UnConnected;
  bool m_isConnecting = false;
  bool isEnableDebug = true;
  /// For the log alone.
  DateTime m_connectTime = DateTime::Now().AddSeconds(-10);

 private:
  using Requests = OrderedMap<int, Ptr<CDealerCBOP>>;
  struct State {
    /// Outlasts the managers, so that a late answer never meets a new request of its number.
    int m_seq = 0;
    /// Which of the commands that the main city needs have come.
    OrderedSet<int> m_mainCityNetRequire;
  };
  static State& Shared() { return processState<State>(); }

  void _SendMsg(int cmd, const Ptr<CSPackage>& cspkg, const Ptr<CNetSendOption>& op, const NetMsgCallBack& wrapper,
                int seq, const Ptr<Object>& parentTarget);
  static void HandleNetErrInfo(const Ptr<SCPackage>& msg, const NetMsgCallBack& dCallBack,
                               const NetMsgCallBack& failCallBack);
  void HintNoConnection(int cmd);
  void AnswerRequest(const Ptr<SCPackage>& msg);
  template <class Test>
  void DropRequests(Test test);

  void _BlockStateInit();
  bool _BlockWait1Tick();
  void _ReconnectWhenBlock();
  bool _OnBlockRecvIsNull();
  bool _BlockRecvIsTime() const;
  void FailByTimeOut(const CSPackage& request);
  void ScheduleResend(CDealerCBOP& record, const char* reason);
  void DropOpeningRequests();
  void HandleMapCallBack();
  void ClearCallBacks();
  void TickBlockState() { m_blockState.InputData(BlockStateInputTick); }
  bool HasUnfinishedRequests() const { return !m_waitPackDic.empty() || !m_reConnectSucCallBack.empty(); }

  const NetToken& Token();
  void HttpGetServerData(const Delegate<void()>& success, const Delegate<void()>& failure);
  static void SetServerList(const std::string& jsonDataStr);
  void GetRoleData();
  void GetDirFailHandle();
  bool IsReconnect() const;
  static void SetConnectInfo(CSProxySelectServerReq& req);
  void _OnSuccessGetAccInfo(const Ptr<SCPackage>& msg);
  void _OnFailGetAccInfo(const Ptr<SCPackage>& msg);
  static void TakeAccount(const SCPackage& msg, bool onlyUserInfo);
  static void GetLoginVerWithAccInfo(const SCPackage& msg);
  void OnAccountChanged(const Ptr<Object>&, const Ptr<Object>&) { SendMsgReGetAccInfo(); }
  void _OnLoginSuccess(bool isReconnect);
  static void ReciveCMD(int cmd);

  void OnLogicConnected(bool connected);
  void OnLogicNetDisconnect();
  void _OnDisconnect() const;
  void _OnKickOff(const Ptr<SCPackage>& msg);
  void _CheckAutoConnect(bool force);
  void ResetAutoConnect();
  void TryAutoConnect();
  bool NeedsLink() const;
  void EndEpisode();
  void RetryLoginSuccess();

  /// By sequence number: every request that waits for its answer, and those that may not be abandoned.
  Requests m_mapCallBack, m_waitPackDic;
  Registrations m_registerLuaCMDDic;
  OrderedMap<int, ReconnectPara> m_reConnectSucCallBack;
  /// Before that, nobody is told again that there is no link.
  double m_hintTime = 0;

  TransferState<EBLOCKSTATE> m_blockState{EBLOCKSTATE::normal};
  const Ptr<TransferStateInput> BlockStateInputTick = make<TransferStateInput>();
  const Ptr<TransferStateInput> BlockStateInputForceReset = make<TransferStateInput>();

  Ptr<NetToken> m_token;
  NetMsgCallBack m_OnSucSelectServer, m_OnFailSelectServer;
  /// The account has been fetched once: the next time is a re-login.
  bool m_isLoginReconnect = false;
  bool m_isLoggedOut = false;

  ENRetryState m_netRetryState = ENRetryState::Normal;
  int m_connectRetryCount = 0;
  double m_nextRetryTime = 0;
  /// When the running episode of reconnection began.
  std::optional<double> m_retryTimer;

  /// Last, so that its threads have ended before the tables go.
  TCPPeer m_peer;
};

/// Out of both tables, without a call.
template <class Test>
void TCPNetMgr::DropRequests(Test test) {
  // They end outside the lock: so may whoever they hold.
  List<Ptr<CDealerCBOP>> dropped;
  const std::lock_guard lock(m_tableLock);
  for (Requests* table : {&m_mapCallBack, &m_waitPackDic}) {
    for (const auto& [seq, record] : *table) {
      if (!test(seq, *record)) continue;
      dropped.add(record);
      table->remove(int{seq});
    }
  }
}

}  // namespace brelm
