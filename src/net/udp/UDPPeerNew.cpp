/*
 * Drives one battle connection from the main thread: `Connect` replaces the socket, and `Tick`
 * drains what its threads have queued and turns each entry into a callback. Until the link is
 * registered, `Tick` also checks the deadline for it.
 */
#include "net/udp/UDPPeerNew.h"

#include "core/logging/FileLog.h"
#include "net/CNetSys.h"
#include "net/udp/UDPSocketNew.h"

namespace brelm {

UDPPeerNew::UDPPeerNew() = default;
// Defined here because destroying the `unique_ptr` needs the complete `UDPSocketNew`, which the
// header only declares.
UDPPeerNew::~UDPPeerNew() = default;

void UDPPeerNew::Connect(const std::string& addr, const std::string& bakIp, int port, const NetToken& token,
                         Callbacks callbacks) {
  FileLog::Push("UDP connect req:", addr, bakIp, port);
  // Must come before `Open`, since it marks the peer as closed and `Tick` does nothing in that
  // state.
  Close();
  m_callbacks = std::move(callbacks);
  Open();
  m_socket = std::make_unique<UDPSocketNew>(_MakePack());
  // When nothing comes of it the deadline ends the attempt.
  m_socket->Connect(addr, bakIp, port, token);
}

void UDPPeerNew::Tick() {
  if (m_closed) return;
  // Moved into a local list first, because a handler may close the peer and destroy the socket
  // while the loop is still running.
  std::vector<CQueueEnry> entries;
  m_socket->Recv(entries);
  // An entry that is skipped is never sent again, and without it this client would compute another fight.
  for (const CQueueEnry& entry : entries) guard([&] { Handle(entry); });
  if (!Authed()) CheckAuth();
}

void UDPPeerNew::Handle(const CQueueEnry& entry) {
  constexpr size_t kRule = 84;
  switch (entry.m_eType) {
    case EQuequeEnetry::data:
      return _OnRecv(entry.data);
    case EQuequeEnetry::authed:
      CNetSys::SendNetMsg(CS_CMD::CS_AREA_CMD_UDP_CONNECTED, nullptr, nullptr, nullptr, /*canAbandon=*/true);
      return m_callbacks.connect(true);
    case EQuequeEnetry::auth_fail:
      FileLog::Push("UDP auth fail" + std::string(kRule, '-'));
      Close();
      return m_callbacks.connect(false);
    case EQuequeEnetry::close:
      FileLog::Push("UDP lost" + std::string(kRule, '-'));
      // Closed before the callback, not after: the callback may call `Connect`, and a later
      // `Close` would destroy the new socket.
      Close();
      return m_callbacks.disconnect();
  }
}

void UDPPeerNew::Send(const Ptr<CSPackage>& msg) {
  if (m_socket) m_socket->Send(msg);
}

void UDPPeerNew::Close() {
  m_closed = true;
  if (m_socket) FileLog::PushTrace("UDPPeer close");
  m_socket = nullptr;
}

bool UDPPeerNew::Authed() const { return m_socket && m_socket->Authed(); }

void UDPPeerNew::SetUsable(bool isUsable) {
  if (m_socket) m_socket->SetUsable(isUsable);
}

}  // namespace brelm
