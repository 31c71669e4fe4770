#pragma once
#include "core/systems/TCoreSystem.h"
#include "core/time/LockStep.h"
#include "net/CNetDealerCB.h"

namespace brelm {

class UDPNetMgr;
struct CSPackageBody;
struct SCAreaEnterPush;

/// The channel of a lockstep battle. The area is entered over the game server's connection; its reply names the battle
/// server, with which actions and frames are then exchanged over UDP.
///
/// A lost channel comes back by entering the area again: three times by itself, five seconds apart, then each time the
/// player asks for it. Main thread only.
class LockStepNetMgr : public TCoreSystem<LockStepNetMgr>, public IUpdateable {
 public:
  using EnterCallBack = Delegate<void(int state, int countdown, const Ptr<Object>& areaInfo)>;
  static constexpr float ReconnectTime = 5;
  static constexpr int MaxReconnectCount = 3;

  void ConnectLockStepServer(int areaID, const std::string& pos, const EnterCallBack& callback, bool isReconnect,
                             const Delegate<void()>& failCallBack, int invitedRid);
  void ReqEnterFrameSyncArea(int areaID, const std::string& pos, const NetMsgCallBack& onReply,
                             const NetMsgCallBack& onFailure, int invitedRid);
  /// Harmless when nothing was entered.
  void Quit();
  /// A map begins that the client computes alone: a battle that nobody has quit is over. Who has only asked for one may
  /// still get there.
  void OnOwnMap();

  void SendUdpMsg(int32_t cmd, const Ptr<CSPackageBody>& body);
  void RegisterMsgHandler(int32_t cmd, const NetMsgCallBack& handler, bool toLuaPB, bool toCSPB);

  bool CheckConnected() const;
  /// True while the channel cannot be used. It starts a reconnect when one is due.
  bool CheckAutoReconnect();
  static bool IsReconnecting() { return LockStep::Current().isReconnecting; }
  void ReconnectLockStepServer();
  void OnConnected(bool isConnected);
  void OnDisconnect();

  int GetExecuteOrder(SystemModuleType type) const override;
  void Init() override;
  void Release() override;
  void Update() override;

  int m_lastAreaID = 0;
  /// No battle is entered.
  bool m_isExitPVPMap = true;

 private:
  void OnGameExit(const Ptr<Object>&, const Ptr<Object>&);
  void WithdrawEntry();
  void OnEntered(const Ptr<SCPackage>& msg);
  void OnEnterFailed(const Ptr<SCPackage>& msg);
  void _WaitManualReconnet();
  void ReconnectByHand();
  void _WaitQuitOnAreaNotExist(bool isAreaGone);

  Ptr<UDPNetMgr> m_LockStepNet;
  EnterCallBack enterFramSyncAreaCallback;
  std::string lastPos;
  bool m_connecting = false;
  double m_nextReconnectTime = 0;
  int m_reconnectCount = 0;
  bool m_waitManualReconnet = false;
};

}  // namespace brelm
