/*
 * Runs one datagram connection on two worker threads. The receive thread looks the server up,
 * opens the socket, sends the registration and only then starts the send thread. Requests go from
 * m_sends through LSStream::Pack to m_sender; datagrams that decrypt are split by their protocol
 * code between m_sender and m_receiver, and results are posted to m_recvs. Both helpers write
 * through _Send, which uses m_socket without a check for null, so Open must succeed before either
 * of them sends.
 */
#include "net/udp/UDPSocketNew.h"

#include <random>

#include "core/files/NetCrypte.h"
#include "core/logging/FileLog.h"
#include "net/frames/NetBinary.h"
#include "net/lockstep/LSStream.h"
#include "net/sockets/NetHelper.h"
#include "net/sockets/NetProfile.h"

namespace brelm {
namespace {

/// How often the threads look at their clocks while nothing happens.
constexpr std::chrono::milliseconds kUdpLook{2};
constexpr int kFirstLocalPort = 20000, kLocalPortSpread = 1000, kBindAttempts = 20;

}  // namespace

UDPSocketNew::UDPSocketNew(GetPackCallBack getPack)
    : m_GetPackCallBack(std::move(getPack)),
      m_sender([this](std::string_view datagram) { _Send(datagram); }),
      m_receiver([this](std::string_view datagram) { _Send(datagram); },
                 [this](std::string_view message, int index) { OnMessage(message, index); }) {}

void UDPSocketNew::Connect(const std::string& host, const std::string& bakIp, int port, const NetToken& token) {
  FileLog::Push("UDP connect:", host, bakIp, port);
  // The lambda copies host, bakIp and token because the caller's strings may be gone before the
  // thread uses them.
  m_recvThread = std::make_unique<Worker>("udp receive", [=, this](const Worker&) {
    try {
      m_remote = NetHelper::GetIPEndPoint(host, bakIp, port, m_closed);
      if (!Open()) return;
    } catch (const std::exception& error) {
      return FileLog::Push("UDP connect exception:", error.what());
    }
    m_sender._SendRegister(token);
    // Lives on this thread's stack and refers to the copied token, so it has to end before the
    // lambda does. It goes out of scope when _RecvThread returns.
    const Worker sendThread("udp send", [&](const Worker&) { _SendThread(token); });
    _RecvThread();
  });
}

bool UDPSocketNew::Open() {
  // Close sets m_closed under the same lock. Either this sees the flag and makes no socket, or
  // Close sees the socket and shuts it down.
  const std::lock_guard lock(m_lock);
  if (m_closed) return false;
  m_socket = std::make_unique<Socket>(Socket::Kind::Datagrams, m_remote);
  BindLocalPort();
  return true;
}

void UDPSocketNew::BindLocalPort() {
  int port = kFirstLocalPort + static_cast<int>(std::random_device()() % kLocalPortSpread);
  // A port that was found available can be taken before the bind, so the search goes on behind it:
  // after 20345 fails, it starts at 20346. The failure of attempt 20 is thrown on to the handler
  // in Connect.
  for (int attempt = 1;; ++attempt, ++port) {
    port = NetHelper::FindAvailablePort(port);
    try {
      m_socket->bind(m_remote.wildcard(port));
      return FileLog::Push("UDP bind port:", port);
    } catch (const SocketError&) {
      if (attempt == kBindAttempts) throw;
    }
  }
}

void UDPSocketNew::Close() {
  if (!m_recvThread) return;
  m_sends.Close();
  {
    const std::lock_guard lock(m_lock);
    m_closed = true;
    if (m_socket) m_socket->shutDown();
  }
  // The threads use m_socket without the lock, so they must have ended before it is freed.
  m_recvThread = nullptr;
  m_socket = nullptr;
  FileLog::Push("UDP Socket Close");
}

/// A datagram that does not get out is like one that is lost on the way.
void UDPSocketNew::_Send(std::string_view datagram) {
  if (m_socket->isShutDown()) return FileLog::Push("[error]UDP send failed, Socket is null");
  NetProfile::OnSend(datagram.size(), Transport::UDP, NetProfile::Layer::Raw);
  try {
    m_socket->sendTo(datagram, m_remote);
  } catch (const SocketError& error) {
    FileLog::PushF("[error]UDP send exception[{0}]: {1}", error.code, error.what());
  }
}

bool UDPSocketNew::IsLifeInDoubt() const {
  // Anything the server answers to the renewed registration refreshes m_lastHeard in _OnRecv and
  // so ends the doubt.
  return m_authed && m_isUsable && m_sender.HasNothingUnderWay() &&
         m_lastHeard + UDPProtocol::QuietTime < Clock::realTime();
}

void UDPSocketNew::_SendThread(const NetToken& token) {
  // The wait is limited to kUdpLook, so the resend and quiet checks below also run when there are
  // no requests.
  for (std::vector<Ptr<CSPackage>> requests; m_sends.Await(requests, kUdpLook);) {
    for (const Ptr<CSPackage>& request : requests) {
      guard([&] {
        if (const auto message = LSStream::Pack(request, m_sender.NextIndex())) m_sender.SendMessage(*message);
      });
    }
    // Read once, since the receive thread may set it meanwhile: the check and the posted entry
    // must mean the same state.
    const bool isAuthed = m_authed;
    // Before the registration the timeouts always count; afterwards they count only while the
    // connection is usable.
    if ((!isAuthed || m_isUsable) && !m_sender._CheckTimeOutResend(isAuthed))
      m_recvs.Post({isAuthed ? EQuequeEnetry::close : EQuequeEnetry::auth_fail});
    if (IsLifeInDoubt()) m_sender._SendRegister(token);
  }
}

void UDPSocketNew::_RecvThread() {
  std::string buffer(UDPProtocol::MaxPacketLength, '\0');
  while (!m_socket->isShutDown()) {
    // Takes all waiting datagrams before idling. A receive error also counts as nothing there, so
    // it leads to the wait instead of a tight loop.
    if (_Recv(buffer)) continue;
    m_receiver.OnIdle();
    m_socket->waitReadable(kUdpLook);
  }
}

/// Tells whether a datagram was there.
bool UDPSocketNew::_Recv(std::string& buffer) {
  try {
    Endpoint sender;
    const auto length = m_socket->receiveFrom(buffer.data(), buffer.size(), sender);
    // A datagram from another sender is dropped, but still returns true so that the next one is
    // read at once.
    if (length && sender == m_remote) {
      NetProfile::OnRecv(*length, Transport::UDP, NetProfile::Layer::Raw);
      _OnRecv({buffer.data(), *length});
    }
    return length.has_value();
  } catch (const SocketError& error) {
    if (error.code != ENOTSOCK) Log::error(FormatText("udp recv SocketException[{0}]: {1}", error.code, error.what()));
    FileLog::PushF("udp recv SocketException[{0}({1})]: {2}", strerrorname_np(error.code), error.code, error.what());
  } catch (const std::exception& error) {
    Log::error(concat("udp recv exception: ", error.what()));
    FileLog::Push("udp recv exception: ", error.what());
  }
  return false;
}

void UDPSocketNew::_OnRecv(std::string_view datagram) {
  if (datagram.size() < UDPProtocol::MinPacketSize)
    return FileLog::Push("[error]UDP recv invalid length:", datagram.size());
  // A failed decryption becomes an empty payload and is caught by the same length check as one
  // that is too short.
  const std::string payload = NetCrypte::DecryptCRC16(datagram).value_or("");
  if (payload.size() < UDPProtocol::MinPacketSize)
    return FileLog::Push("[error]UDP recv decrypt CRC16 failed:", payload.size(), datagram.size());

  m_lastHeard = Clock::realTime();
  NetBinaryReader body(std::string_view(payload).substr(UDPProtocol::HeadLength));
  switch (const auto code = static_cast<uint8_t>(payload[UDPProtocol::HeadLength - 1])) {
    case UDPProtocol::RegisterAck:
      return _OnRegisterAck(payload);
    case UDPProtocol::MsgAck:
      if (body.Left() >= sizeof(uint16_t)) m_sender._OnMsgAck(body.popUInt16(), UDPProtocol::Msg);
      return;
    // Carries a run of two-byte indices; an odd byte at the end is ignored, so 5 bytes ask for two
    // messages.
    case UDPProtocol::Resend:
      while (body.Left() >= sizeof(uint16_t)) m_sender._Resend(body.popUInt16());
      return;
    case UDPProtocol::Msg:
      m_receiver._OnMsg(payload);
      if (m_receiver.IsOverrun()) m_recvs.Post({EQuequeEnetry::close});
      return;
    default:
      FileLog::PushF("UDP recv protocol[{0}] error", code);
  }
}

void UDPSocketNew::_OnRegisterAck(std::string_view payload) {
  const bool isWhole = payload.size() >= UDPProtocol::HeadLength + sizeof(uint32_t);
  // An answer too short to hold a result counts as 1, a refusal.
  const auto result = isWhole ? readLittleEndian<uint32_t>(payload, UDPProtocol::HeadLength) : 1;
  // A server that has forgotten a registered client gives no sign of life.
  if (!m_authed || result == 0) m_sender._OnMsgAck(0, UDPProtocol::RegisterReq);
  // Later acknowledgements stop here, so authed is posted once.
  if (m_authed) return;
  if (!isWhole) {
    FileLog::Push("UDP register fail by length:", payload.size());
    return m_recvs.Post({EQuequeEnetry::auth_fail});
  }
  FileLog::Push("UDP register ack:", result, payload.size());
  if (result != 0) {
    FileLog::Push("UDP register fail");
    return m_recvs.Post({EQuequeEnetry::auth_fail});
  }
  FileLog::PushF("UDP register success: index[{0}]", 0);
  // Set before the entry is posted, so whoever takes the entry already finds Authed() true.
  m_authed = true;
  m_recvs.Post({EQuequeEnetry::authed});
  m_receiver.OnRegistered();
}

void UDPSocketNew::OnMessage(std::string_view message, int index) {
  const Ptr<EasyNetPack> pack = m_GetPackCallBack();
  pack->UnPackUDP(message, index);
  m_recvs.Post({EQuequeEnetry::data, pack});
}

}  // namespace brelm
