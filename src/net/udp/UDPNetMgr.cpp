/*
 * Opens the battle link with the address and token from the game server's push, and passes its
 * connect and disconnect events to `LockStepNetMgr`. Outgoing messages are numbered here before
 * the peer gets them. Those events are raised inside `UpdateStateMachine`, so without its regular
 * calls no outcome is ever reported.
 */
#include "net/udp/UDPNetMgr.h"

#include "core/logging/FileLog.h"
#include "net/CNetSys.h"
#include "net/NetToken.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepNetMgr.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "schema/enums/LockStepActionType.h"
#include "schema/wire/battle.h"
#include "schema/wire/envelope.h"
#include "sdk/account/CAccMgr.h"

namespace brelm {

void UDPNetMgr::ConnectPvpSuccess(const SCAreaEnterPush& push) {
  // Read now and captured by value, so the later callback reports the state at the time of the
  // request.
  const bool reconnect = LockStepNetMgr::Instance()->IsReconnecting();
  Log::plain("ConnectPvpSuccess");
  LockStepNetMsgLogic::Instance()->PreConnect();
  const auto connected = [this, reconnect](bool isConnected) {
    FileLog::Push("UDP connect result:", isConnected);
    LockStepNetMgr::Instance()->OnConnected(isConnected);
    if (isConnected) HandleUdpConnectSuccess(reconnect);
  };
  // The push must carry an address. Its one IP serves as both the main and the backup host.
  const UDPAddr& server = *push.udp_addr;
  m_peer.Connect(server.ip, server.ip, server.port, *make<NetToken>(push.token),
                 {.checkUnPackOptions = nullptr,
                  .connect = connected,
                  .receive = [this](const Ptr<SCPackage>& msg) { LogicRecvPack(msg); },
                  .disconnect = [this] { _OnDisconnect(); }});
}

void UDPNetMgr::HandleUdpConnectSuccess(bool reconnect) { FileLog::Push("udp connect success,", reconnect); }
void UDPNetMgr::_OnDisconnect() { LockStepNetMgr::Instance()->OnDisconnect(); }
bool UDPNetMgr::CheckConnected() const { return m_peer.Authed() && CNetSys::CheckConnected(); }

void UDPNetMgr::SendNetMsg(const Ptr<CSPackage>& csPkg) {
  constexpr int kSequences = 65530;
  if (!CheckConnected()) return;
  // The message gets the old value and the counter moves on, with 65529 followed by 0. Messages
  // dropped above use up no number, and a new connection does not restart the count.
  const int seq = csPkg->head->seq = std::exchange(m_mySeq, (m_mySeq + 1) % kSequences);
  if (csPkg->head->cmd == CS_CMD::CS_AREA_CMD_FRAME_SYNC) {
    FrameSyncItem& item = *csPkg->body->frameSync;
    item.rid = CAccMgr::Instance()->RID;
    item.index = seq;
    if (FileLog::Enable())
      FileLog::Push("UDP send CS_AREA_CMD_FRAME_SYNC [rid,mseq,act]:", item.rid, seq,
                    nameOf(static_cast<LockStepActionType>(item.action)));
  }
  m_peer.Send(csPkg);
}

void UDPNetMgr::UpdateStateMachine() {
  // A handler may end the battle, and the owner then lets go of this.
  const Ptr<UDPNetMgr> held = this;
  m_peer.Tick();
  // Comes after `Tick`, so that a registration or loss handled in this frame already counts. If
  // the peer has been closed, this does nothing.
  m_peer.SetUsable(CheckConnected());
}

void UDPNetMgr::OnQuit() {
  FileLog::PushTrace("LockStepNet OnQuit");
  LockStepManager::Instance()->ExitLockStepArea(nullptr);
  m_peer.Close();
}

void UDPNetMgr::Release() {
  m_peer.Close();
  NetBaseMgr::Release();
}

}  // namespace brelm
