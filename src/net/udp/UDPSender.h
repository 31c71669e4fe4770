#pragma once

#include <deque>
#include <mutex>

#include "engine/scene/Clock.h"
#include "net/udp/UDPProtocol.h"

namespace brelm {

class NetToken;

/// The sending half of the reliable link: it cuts messages into slices and keeps each datagram until it has been
/// acknowledged. From any thread.
class UDPSender {
 public:
  explicit UDPSender(SendDatagram send) : m_send(std::move(send)) {}

  void _SendRegister(const NetToken& token);
  /// A message as the action encoder writes it: three bytes that are not sent, the action type, data.
  void SendMessage(std::string_view message);
  uint16_t NextIndex() const;
  bool HasNothingUnderWay() const;

  /// Of that datagram and of all of its kind that went out before it.
  void _OnMsgAck(uint16_t index, UDPProtocol::Code type);
  void _Resend(uint16_t index);
  /// Sends again what is overdue. False when something has waited so long that the link counts as lost; nothing waits
  /// after that.
  bool _CheckTimeOutResend(bool isAuthed);

 private:
  struct WaitAckMsg {
    void RefreshTime();

    UDPProtocol::Code m_type;
    uint16_t m_sendIndex;
    std::string m_data;
    int m_sendCount = 0;
    double m_sendTime = Clock::realTime(), m_resendTime = 0;
  };

  void SendAndKeep(UDPProtocol::Code type, uint16_t index, std::string_view payload);
  void Transmit(WaitAckMsg& waiting);

  const SendDatagram m_send;
  mutable std::mutex m_lock;
  uint16_t m_currentSendIndex = 1;
  /// In the order of their first sending.
  std::deque<WaitAckMsg> m_waitAckMsg;
};

}  // namespace brelm
