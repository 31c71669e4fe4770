#pragma once
#include "net/CNetDealerCB.h"

namespace brelm {

struct CSPackage;
struct SCAreaEnterPush;

/// The link to a battle server. Its results reach the LockStepNetMgr, which owns it, on the main thread.
class UDPNetMgr : public Object {
 public:
  void Init();
  /// Hands what has come to its handlers.
  void Update();
  void HandleApplicationQuit();

  /// Prepares the frame loop, and connects to the server that the push names.
  void ConnectPvpSuccess(const Ptr<SCAreaEnterPush>& push);
  /// Registered with the battle server, and the game server's connection is up.
  bool CheckConnected() const;
  void DisconnectServer(bool isHandle);
  /// Leaves the area, and closes the link.
  void OnQuit();

  /// Dropped while it is not connected.
  void SendNetMsg(const Ptr<CSPackage>& pack);
  void RegisterMsgHandler(int32_t cmd, const NetMsgCallBack& handler, bool toLuaPB, bool toCSPB);
};

}  // namespace brelm
