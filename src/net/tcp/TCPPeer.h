#pragma once

#include <atomic>

#include "core/time/DateTime.h"
#include "net/INetPeer.h"

namespace brelm {

class TCPSocket;

enum class ENTCPConnectState { None, Connecting, Connected, Disconnect };

/// The peer of the logic connection. It answers the server's heartbeat itself, and gives up a server that does not let
/// it in within 15 seconds or says nothing for a minute.
///
/// Main thread only: the socket's thread leaves the outcome of the connect in one atomic value, and `Tick` acts on it.
class TCPPeer final : public INetPeer {
 public:
  static constexpr int NetOutTime = 60;

  TCPPeer();
  ~TCPPeer();

  /// An attempt or a connection to the same endpoint goes on, and reports to the new callbacks.
  void Connect(const std::string& addr, const std::string& ip, int port, Callbacks callbacks);
  /// Dropped when there is no socket.
  void Send(const Ptr<CSPackage>& msg);
  void Tick();
  void Close() override;
  void Release();

  ENTCPConnectState State() const { return m_state; }
  bool Connected() const { return m_state == ENTCPConnectState::Connected; }
  bool Authed() const { return m_authed; }
  DateTime DisconnectTime() const { return m_disconnectTime; }

 private:
  enum class Outcome { Unknown, Success, Failure };

  void _OnConnected(bool ret);
  void _OnDisconnect();
  bool HasLostReach();
  void _Recv();
  bool _CheckNetTickCMD(const EasyNetPack& pack);

  std::string m_addr, m_ip;
  int m_port = 0;
  ENTCPConnectState m_state = ENTCPConnectState::None;
  bool m_authed = false;
  /// When the server's silence has lasted too long.
  double m_outTime = 0;
  DateTime m_disconnectTime = DateTime::Now();
  double m_checkReachableTimer = 0;
  std::atomic<Outcome> m_ConnectFinish{Outcome::Unknown};
  std::unique_ptr<TCPSocket> m_socket;
};

}  // namespace brelm
