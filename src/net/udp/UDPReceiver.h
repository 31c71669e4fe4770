#pragma once

#include <optional>
#include <unordered_map>

#include "net/udp/UDPProtocol.h"

namespace brelm {

/// The receiving half of the reliable link: it acknowledges slices, holds those that come early, asks for those that
/// are missed, and joins them to messages in their order. It belongs to the receive thread.
class UDPReceiver {
 public:
  /// Gets the action type and the data, with the index of the last slice.
  using Deliver = Delegate<void(std::string_view message, int index)>;

  UDPReceiver(SendDatagram send, Deliver deliver) : m_send(std::move(send)), m_deliver(std::move(deliver)) {}

  /// Until then slices are only held.
  void OnRegistered();
  void _OnMsg(std::string_view payload);
  /// Nothing comes: perhaps the last slices were lost, and only the server knows.
  void OnIdle() { AskIfMissed(); }
  /// So much waits behind a gap that the link counts as lost.
  bool IsOverrun() const { return m_isRegistered && std::ssize(m_waitRecvMsg) > UDPProtocol::MsgWaitRecvMaxCount; }

 private:
  uint16_t _GetCurrentNeedMsgIndex() const { return UDPProtocol::After(m_lastReciverMsgIndex); }
  bool _CheckIndex(int index) const;
  void _CheckInvalidSendAck(int index);
  void DeliverInOrder();
  void Assemble(std::string_view part);
  void AskIfMissed();
  void SendIndex(UDPProtocol::Code code, int index);

  const SendDatagram m_send;
  const Deliver m_deliver;
  bool m_isRegistered = false;
  int m_lastReciverMsgIndex = 0;
  /// Slice number, action type and data, by index.
  std::unordered_map<int, std::string> m_waitRecvMsg;
  /// The message that has begun.
  std::optional<std::string> m_recvTemp;
  double m_minNextResendTime = 0;
};

}  // namespace brelm
