#pragma once

#include "net/NetBaseMgr.h"
#include "net/udp/UDPPeerNew.h"

namespace brelm {

struct SCAreaEnterPush;

/// The link to the battle server of a lockstep battle. It is opened by the game server's word, and counts as connected
/// only while the logic link does too. Its owner updates it every frame.
class UDPNetMgr : public NetBaseMgr {
 public:
  void ConnectPvpSuccess(const SCAreaEnterPush& push);
  /// Dropped while the link is not connected.
  void SendNetMsg(const Ptr<CSPackage>& csPkg);
  /// The player leaves the battle.
  void OnQuit();

  bool CheckConnected() const override;
  void DisconnectServer(bool) override { m_peer.Close(); }
  void UpdateStateMachine() override;
  void HandleApplicationQuit() override { m_peer.Close(); }
  void Release() override;

 private:
  void HandleUdpConnectSuccess(bool reconnect);
  void _OnDisconnect();

  int m_mySeq = 0;
  UDPPeerNew m_peer;
};

}  // namespace brelm
