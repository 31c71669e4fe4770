/*
 * Runs the connection on two threads that meet the main thread in two mailboxes. The receive
 * thread connects, reports the outcome, starts the send thread, then cuts incoming bytes into
 * frames and posts their packs to `m_recvs`. The send thread takes packs from `m_sends` and writes
 * them as frames. A thread that fails posts the end marker, but the socket itself is taken down
 * only by `Close`.
 */
#include "net/tcp/TCPSocket.h"

#include "core/files/NetCrypte.h"
#include "core/logging/Debugger.h"
#include "core/logging/FileLog.h"
#include "core/logging/ThreadDebug.h"
#include "net/sockets/NetHelper.h"
#include "net/sockets/NetListener.h"
#include "net/sockets/NetProfile.h"

namespace brelm {

void TCPSocket::BeginConnect(const std::string& host, const std::string& bakIp, int port,
                             ConnectCallBack requestCallback) {
  FileLog::Push("TCP connect:", host, bakIp, port);
  m_recvThread = std::make_unique<Worker>("tcp receive", [=, this](const Worker&) {
    const bool connected = _Connect(host, bakIp, port);
    if (m_closed) return;
    requestCallback(connected);
    if (!connected) return;
    const Worker sendThread("tcp send", [this](const Worker&) { _SendThread(); });
    guard([this] { _RecvThread(); });
    // Posted before `sendThread` leaves its scope, because its end is waited for there and may not
    // come until `Close` shuts the outbox.
    PostClose();
  });
}

bool TCPSocket::_Connect(const std::string& host, const std::string& bakIp, int port) {
  bool connected = true;
  try {
    const Endpoint server = NetHelper::GetIPEndPoint(host, bakIp, port, m_closed);
    if (!Open(server)) return false;
    m_socket->connect(server);
  } catch (const std::exception& error) {
    // A lack of buffers may pass. If the connection does not stand, the first read finds out and closes it.
    const auto* refusal = dynamic_cast<const SocketError*>(&error);
    connected = refusal && refusal->code == ENOBUFS;
    ThreadDebug::Log(concat("net connect callback: exception ", error.what()));
    FileLog::Push("[error] TCP connect callback exception:", error.what());
  }
  FileLog::PushF("TCP connect result:{0}, closed:{1}", connected, m_closed.load());
  return connected;
}

bool TCPSocket::Open(const Endpoint& server) {
  // Flag and socket change under one lock: either this sees `m_closed` and makes nothing, or
  // `Close` finds the socket and shuts it down. Connecting comes after the lock is released, so
  // `Close` can get in meanwhile.
  const std::lock_guard lock(m_lock);
  if (m_closed) return false;
  m_socket = std::make_unique<Socket>(Socket::Kind::Stream, server);
  m_socket->setNoDelay();
  m_socket->setBuffers(NetBase::TcpClientReceiveBufferSize, NetBase::TcpClientSendBufferSize);
  m_socket->setTimeOuts(NetBase::TcpClientReceiveTimeOut, NetBase::TcpClientSendTimeOut);
  return true;
}

// Must not run on the receive thread, and so not inside the connect callback, because it waits for
// that thread. A second call stops at the missing thread.
void TCPSocket::Close() {
  m_sends.Close();
  if (!m_recvThread) return;
  {
    const std::lock_guard lock(m_lock);
    m_closed = true;
    if (m_socket) m_socket->shutDown();
  }
  // The threads use `m_socket` without the lock, so both must have ended before it is destroyed.
  m_recvThread = nullptr;
  m_socket = nullptr;
  FileLog::Push("TCP Socket Close");
}

void TCPSocket::PostClose() {
  // Both threads can get here; `exchange` lets just the first one post.
  if (!m_hasEnded.exchange(true)) m_recvs.Post({ENTcpMsg::Close});
}

void TCPSocket::_SendThread() {
  for (std::vector<Ptr<EasyNetPack>> batch; m_sends.Await(batch, std::chrono::seconds(1));) {
    for (const Ptr<EasyNetPack>& pack : batch) {
      // Caught per pack, so one that cannot be encoded is skipped and the rest of the batch still
      // goes out.
      try {
        const PackData request = pack->PackMsg().value();
        // Only the low 16 bits of the sequence are passed on: 65537 becomes 1.
        const std::string frame =
            NetCrypte::Encrypte_CRC32(request.bytePack, request.nCMD, static_cast<uint16_t>(request.nSeq));
        NetHelper::LogSend("TCP", pack.get(), request.nCMD, request.nSeq, 0, frame.size());
        if (!_Send(frame, request.nCMD)) return PostClose();
      } catch (const std::exception& error) {
        ThreadDebug::LogError(concat("TCP send Exception:", error.what()));
        FileLog::Push("TCP send Exception:", error.what());
      }
    }
  }
}

/// False when nothing may follow: behind half a frame every byte would be garbage to the server.
bool TCPSocket::_Send(std::string_view frame, int cmd) {
  NetListener::Instance().OnSend(Transport::TCP, cmd, frame);
  NetProfile::OnSend(frame.size(), Transport::TCP, NetProfile::Layer::Raw);
  size_t sent = 0;
  try {
    while (sent < frame.size()) sent += m_socket->send(frame.substr(sent));
    return true;
  } catch (const SocketError& error) {
    if (m_socket->isShutDown()) return false;
    const std::string line = FormatText("TCP send exception[{0}]: {1}", error.code, error.what());
    // That the server has hung up is no fault of the program, and the receive thread tells of it.
    if (error.code != EPIPE && error.code != ECONNRESET) ThreadDebug::LogError(line);
    FileLog::Push(line);
    // With nothing sent the stream still stands at a frame boundary, so this frame is dropped and
    // the next may be tried. After 600 of 1000 bytes the answer is false and the send thread ends.
    return sent == 0;
  }
}

void TCPSocket::_RecvThread() {
  const auto buffer = std::make_unique_for_overwrite<char[]>(MaxPacketSize);
  size_t filled = 0;
  while (!m_socket->isShutDown()) {
    // An unfinished frame stays at the front and the next read is appended: with 300 bytes left
    // over, new ones land at offset 300.
    const std::optional<size_t> count = _Recv(buffer.get() + filled, MaxPacketSize - filled);
    if (!count) continue;
    if (*count == 0) return;
    NetProfile::OnRecv(*count, Transport::TCP, NetProfile::Layer::Raw);
    std::string_view buffered(buffer.get(), filled + *count);
    if (!TakeFrames(buffered)) return;
    filled = buffered.size();
    if (buffered.data() != buffer.get()) std::memmove(buffer.get(), buffered.data(), filled);
  }
}

/// 0 when the connection is gone; nothing when it is worth another try.
std::optional<size_t> TCPSocket::_Recv(char* buffer, size_t room) {
  try {
    return m_socket->receive(buffer, room);
  } catch (const SocketError& error) {
    // The read timed out, which a quiet connection does; the loop then tests for shutdown again.
    if (error.code == EAGAIN) return {};
    FileLog::PushF("TCP recv exception[{0}]: {1}", error.code, error.what());
    if (error.code == ECONNRESET || error.code == ENETDOWN) return 0;
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return {};
  }
}

/// Leaves the beginning of the next frame. False for a corrupt stream.
bool TCPSocket::TakeFrames(std::string_view& buffered) {
  constexpr size_t kFrameHead = 8;
  for (std::string payload;;) {
    const NetCrypte::Result result = NetCrypte::Decrypte_CRC32(buffered, MaxPacketSize, payload);
    if (result != NetCrypte::Result::Complete) return result == NetCrypte::Result::Incomplete;
    // A payload of 100 bytes takes 108 off the front. An empty one is used up as well, but yields
    // no pack.
    buffered.remove_prefix(kFrameHead + payload.size());
    if (payload.empty()) continue;
    Ptr<EasyNetPack> pack = m_GetPackCallBack();
    pack->UnPack(payload, "TCP");
    NetHelper::LogRecv("TCP", pack.get(), 0, payload.size(), 0);
    m_recvs.Post({ENTcpMsg::Data, std::move(pack)});
  }
}

}  // namespace brelm
