#pragma once
#include <optional>

#include "engine/base/Threads.h"
#include "engine/device/Socket.h"
#include "net/frames/EasyNetPack.h"
#include "net/sockets/Mailbox.h"

namespace brelm {

/// How the logic connection's socket is set up, in bytes and milliseconds.
struct NetBase {
  static constexpr int TcpClientReceiveBufferSize = 262144, TcpClientSendBufferSize = 262144;
  static constexpr std::chrono::milliseconds TcpClientReceiveTimeOut{10000}, TcpClientSendTimeOut{10000};
};

enum class ENTcpMsg { Data, Close };

/// One connection to the game server. One thread looks the server up, connects and then receives, checks and decodes;
/// another encodes, frames and sends. The main thread sees only ready envelopes and, however the connection ends, one `Close` marker.
///
/// No lock is held while anybody waits for the network, so `Close` returns at once, whatever the server does.
class TCPSocket {
 public:
  /// No frame can be larger.
  static constexpr size_t MaxPacketSize = 5 * 1024 * 1024;

  struct RecvData {
    ENTcpMsg m_type;
    Ptr<EasyNetPack> m_data = nullptr;
  };
  using ConnectCallBack = Delegate<void(bool connected)>;

  explicit TCPSocket(GetPackCallBack getPack) : m_GetPackCallBack(std::move(getPack)) {}
  ~TCPSocket() { Close(); }

  /// Once. The outcome is told on the receive thread, unless the socket is closed first.
  void BeginConnect(const std::string& host, const std::string& bakIp, int port, ConnectCallBack requestCallback);
  void Send(const Ptr<EasyNetPack>& pack) { m_sends.Post(pack); }
  void Recv(std::vector<RecvData>& list) { m_recvs.Take(list); }
  /// Drops what has not been sent, and returns when both threads have ended.
  void Close();

 private:
  bool _Connect(const std::string& host, const std::string& bakIp, int port);
  /// False once the socket object is closed.
  bool Open(const Endpoint& server);
  void _SendThread();
  bool _Send(std::string_view frame, int cmd);
  void _RecvThread();
  std::optional<size_t> _Recv(char* buffer, size_t room);
  bool TakeFrames(std::string_view& buffered);
  void PostClose();

  const GetPackCallBack m_GetPackCallBack;
  /// Held when one thread makes the socket and another closes it.
  std::mutex m_lock;
  std::atomic<bool> m_closed{false};
  std::unique_ptr<Socket> m_socket;
  Mailbox<Ptr<EasyNetPack>> m_sends;
  Mailbox<RecvData> m_recvs;
  std::atomic<bool> m_hasEnded{false};
  std::unique_ptr<Worker> m_recvThread;
};

}  // namespace brelm
