#pragma once

#include "engine/base/Threads.h"
#include "engine/device/Socket.h"
#include "net/frames/EasyNetPack.h"
#include "net/sockets/Mailbox.h"
#include "net/udp/UDPReceiver.h"
#include "net/udp/UDPSender.h"

namespace brelm {

/// One connection to a battle server: reliable, ordered messages over datagrams. One thread encodes and sends, one
/// looks the server up, receives and decodes; the main thread calls the public operations and learns everything through
/// `Recv`.
class UDPSocketNew {
 public:
  explicit UDPSocketNew(GetPackCallBack getPack);
  ~UDPSocketNew() { Close(); }

  /// Once. Without such an address, or a port to send from, nothing comes of it.
  void Connect(const std::string& host, const std::string& bakIp, int port, const NetToken& token);
  void Send(const Ptr<CSPackage>& request) { m_sends.Post(request); }
  void Recv(std::vector<CQueueEnry>& entries) { m_recvs.Take(entries); }
  /// Returns when both threads have ended.
  void Close();
  bool Authed() const { return m_authed; }
  void SetUsable(bool isUsable) { m_isUsable = isUsable; }

 private:
  /// False once the connection is closed.
  bool Open();
  void BindLocalPort();
  void _Send(std::string_view datagram);
  void _SendThread(const NetToken& token);
  /// Only what waits for its acknowledgement shows that a link is dead, and who merely watches sends nothing.
  bool IsLifeInDoubt() const;
  void _RecvThread();
  bool _Recv(std::string& buffer);
  void _OnRecv(std::string_view datagram);
  void _OnRegisterAck(std::string_view payload);
  void OnMessage(std::string_view message, int index);

  const GetPackCallBack m_GetPackCallBack;
  Endpoint m_remote;
  /// Held when one thread makes the socket and another closes it.
  std::mutex m_lock;
  std::atomic<bool> m_closed{false};
  std::unique_ptr<Socket> m_socket;
  std::atomic<bool> m_authed{false}, m_isUsable{false};
  /// When the server was last heard, in seconds since the start.
  std::atomic<double> m_lastHeard{0};
  Mailbox<Ptr<CSPackage>> m_sends;
  Mailbox<CQueueEnry> m_recvs;
  UDPSender m_sender;
  UDPReceiver m_receiver;
  std::unique_ptr<Worker> m_recvThread;
};

}  // namespace brelm
