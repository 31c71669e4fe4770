/*
 * Runs one socket for the manager and turns what happens on it into callbacks. Connect starts the
 * socket, which only leaves its outcome in m_ConnectFinish; Tick picks that up, reports it, and
 * from then on receives messages and watches the time limit. Close ends the link silently, while
 * _OnDisconnect closes and then tells the manager. Both a failed connect and a loss close the peer
 * before the callback runs, so that the callback may connect again.
 */
#include "net/tcp/TCPPeer.h"

#include "core/logging/FileLog.h"
#include "core/settings/BrApplication.h"
#include "engine/scene/Clock.h"
#include "net/Command.h"
#include "net/tcp/TCPSocket.h"
#include "schema/wire/envelope.h"

namespace brelm {

TCPPeer::TCPPeer() = default;
// Defined here, where TCPSocket is a complete type, as the unique_ptr that owns it requires.
TCPPeer::~TCPPeer() = default;

void TCPPeer::Connect(const std::string& addr, const std::string& ip, int port, Callbacks callbacks) {
  FileLog::Push("TCP connect req:", addr, ip, port);
  m_callbacks = std::move(callbacks);
  // A call for the address already in use keeps the running link and only swaps the callbacks.
  // Whoever wants a new link to it must close the old one first.
  if (!m_closed && addr == m_addr && ip == m_ip && port == m_port)
    return FileLog::Push("TCP connect repeat:", addr, ip, port);

  std::tie(m_addr, m_ip, m_port) = std::tie(addr, ip, port);
  FileLog::Push("TCP connect begin:", addr, ip, port);
  // Also wipes an outcome that the previous socket may have left, which would otherwise be taken
  // for that of the new one.
  Close();
  Open();
  m_authed = false;
  m_state = ENTCPConnectState::Connecting;
  // The first limit is twice the usual one and holds until the first data message moves it.
  m_outTime = Clock::realTime() + 2 * NetOutTime;
  m_socket = std::make_unique<TCPSocket>(_MakePack());
  m_socket->BeginConnect(addr, ip, port,
                         [this](bool ret) { m_ConnectFinish = ret ? Outcome::Success : Outcome::Failure; });
}

void TCPPeer::Tick() {
  // Taking the outcome also resets it, so each one is reported once.
  if (const Outcome outcome = m_ConnectFinish.exchange(Outcome::Unknown); outcome != Outcome::Unknown)
    _OnConnected(outcome == Outcome::Success);
  // The callback may just have closed the peer, and then there is no socket to read from.
  if (m_closed) return;
  if (HasLostReach()) return _OnDisconnect();
  if (!m_authed) return CheckAuth();
  _Recv();
}

void TCPPeer::_OnConnected(bool ret) {
  FileLog::Push(ret ? "TCP connect success" : "TCP connect fail");
  m_authed = ret;
  if (ret) m_state = ENTCPConnectState::Connected;
  // Must come before the callback: closing afterwards would tear down a link that the callback had
  // just begun.
  if (!ret) Close();
  m_callbacks.connect(ret);
}

/// A socket on iOS does not notice that the network has been switched off.
bool TCPPeer::HasLostReach() {
  constexpr double kInterval = 0.5;
  if (BrApplication::platform() != Platform::IPhone || Clock::realTime() - m_checkReachableTimer <= kInterval)
    return false;
  // The reachability is asked for at most once in half a second, not on every tick.
  m_checkReachableTimer = Clock::realTime();
  return DeviceFacts::current().reachability == Reachability::None;
}

void TCPPeer::_Recv() {
  const double now = Clock::realTime();
  if (m_outTime < now) {
    FileLog::Push("TCP disconnect by out time:", m_outTime, now);
    return _OnDisconnect();
  }
  std::vector<TCPSocket::RecvData> batch;
  m_socket->Recv(batch);
  for (const auto& [type, pack] : batch) {
    // The guard is set around each message, so one that cannot be handled does not cost the rest
    // of the batch.
    try {
      if (type == ENTcpMsg::Data) {
        // Any data counts as a sign of life, heartbeats included, and moves the limit on.
        m_outTime = now + NetOutTime;
        if (!_CheckNetTickCMD(*pack)) _OnRecv(pack);
      } else if (Connected()) {
        // Otherwise a message before the marker has made the manager hang up, and perhaps call again.
        FileLog::Push("TCP OnDisconnect by ENTcpMsg.Close:");
        _OnDisconnect();
      }
    } catch (const std::exception& error) {
      FileLog::Push("TCPPeer recv exception:", error.what());
      Log::exception(currentError());
    }
  }
}

// Answers a heartbeat on the spot and returns true, which keeps it from the manager. A pack
// without data is never one, and its head is not looked at.
bool TCPPeer::_CheckNetTickCMD(const EasyNetPack& pack) {
  if (!pack.HasData()) return false;
  const SCPackageHead& head = *pack.m_sct->head;
  FileLog::Push("TCPPeer recv msg:", head.cmd, head.seq);
  if (head.cmd != CS_CMD::CS_SYSTEM_CMD_HEARTBEAT_REQ) return false;
  const auto answer = make<CSPackage>();
  answer->head = make<CSPackageHead>();
  answer->head->cmd = Command(CS_CMD::CS_SYSTEM_CMD_HEARTBEAT_RESP);
  answer->data = "";
  Send(answer);
  return true;
}

void TCPPeer::Send(const Ptr<CSPackage>& msg) {
  // Without a socket the message is dropped silently. Requests that matter are kept by the
  // manager, not here.
  if (m_socket) m_socket->Send(make<EasyNetPack>(msg));
}

void TCPPeer::_OnDisconnect() {
  Close();
  m_callbacks.disconnect();
}

void TCPPeer::Close() {
  // Noted only when a link stood, so closing twice does not move the time of the loss.
  if (Connected()) m_disconnectTime = DateTime::Now();
  if (m_socket) FileLog::PushTrace("TCPPeer close");
  // The socket goes first: after that nobody is left who could report an outcome.
  m_socket = nullptr;
  m_ConnectFinish = Outcome::Unknown;
  m_closed = true;
  m_state = ENTCPConnectState::Disconnect;
}

void TCPPeer::Release() {
  Close();
  // Set after Close, which leaves the state at Disconnect.
  m_state = ENTCPConnectState::None;
}

}  // namespace brelm
