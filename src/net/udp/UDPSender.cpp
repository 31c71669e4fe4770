/*
 * Sends datagrams and keeps each in `m_waitAckMsg` until it is acknowledged. Registration and
 * message slices both pass through `SendAndKeep`; after that an acknowledgement removes them,
 * while a request from the server or the timer sends the same bytes again. One mutex guards the
 * list and the index counter. It is held during `m_send`, so that delegate must not call back into
 * this object.
 */
#include "net/udp/UDPSender.h"

#include "core/files/NetCrypte.h"
#include "core/logging/FileLog.h"
#include "net/NetToken.h"
#include "net/frames/NetBinary.h"
#include "net/sockets/NetProfile.h"
#include "records/Enumeration.h"
#include "schema/enums/LockStepActionType.h"

namespace brelm {

void UDPSender::WaitAckMsg::RefreshTime() {
  ++m_sendCount;
  // Only the resend time moves. `m_sendTime` stays that of the first sending, so repeats do not
  // put off the loss of the link.
  m_resendTime = Clock::realTime() + UDPProtocol::NoAckResendTime / 1000.0;
}

uint16_t UDPSender::NextIndex() const {
  const std::lock_guard lock(m_lock);
  return m_currentSendIndex;
}

bool UDPSender::HasNothingUnderWay() const {
  const std::lock_guard lock(m_lock);
  return m_waitAckMsg.empty();
}

void UDPSender::Transmit(WaitAckMsg& waiting) {
  waiting.RefreshTime();
  m_send(waiting.m_data);
}

/// Listed before it goes out: on a fast link the acknowledgement would otherwise find nothing.
void UDPSender::SendAndKeep(UDPProtocol::Code type, uint16_t index, std::string_view payload) {
  m_waitAckMsg.push_back({type, index, *NetCrypte::EncryptCRC16(payload)});
  Transmit(m_waitAckMsg.back());
}

void UDPSender::_SendRegister(const NetToken& token) {
  NetBinaryWriter payload;
  token.PackUdpToken(payload.PushUInt16(0).PushByte(UDPProtocol::RegisterReq));
  const std::lock_guard lock(m_lock);
  FileLog::Push("UDP send register:", m_waitAckMsg.size());
  SendAndKeep(UDPProtocol::RegisterReq, 0, payload.getBytes());
}

void UDPSender::SendMessage(std::string_view message) {
  if (message.size() <= UDPProtocol::HeadLength + 1) return;
  const auto action = static_cast<uint8_t>(message[UDPProtocol::HeadLength]);
  // Held for the whole message, so that slices of two messages sent from different threads cannot
  // mix.
  const std::lock_guard lock(m_lock);
  // The limit of 130048 bytes includes the four leading ones, so at most 254 slices arise. Counted
  // numbers thus end at 253 and cannot be mistaken for the closing 255.
  if (message.size() > UDPProtocol::MaxPackDataLength) {
    return FileLog::Push("[error] UPD send data out of range[len,idx,act]: ", message.size(), m_currentSendIndex,
                         nameOf(LockStepActionType{action}));
  }
  std::string_view rest = UDPProtocol::GetBody(message);
  for (uint8_t number = UDPProtocol::SliceStart; !rest.empty(); ++number) {
    const std::string_view piece = rest.substr(0, UDPProtocol::MaxSliceLength);
    rest.remove_prefix(piece.size());
    NetBinaryWriter payload;
    payload.PushUInt16(m_currentSendIndex).PushByte(UDPProtocol::Msg);
    // `rest` is already shortened, so empty means this is the last piece: 1200 bytes of data go
    // out as 512, 512 and 176, numbered 1, 2 and 255.
    payload.PushByte(rest.empty() ? UDPProtocol::SliceEnd : number).PushByte(action).PushData(piece);
    SendAndKeep(UDPProtocol::Msg, m_currentSendIndex, payload.getBytes());
    NetProfile::OnSend(m_waitAckMsg.back().m_data.size(), Transport::UDP, NetProfile::Layer::Message);
    m_currentSendIndex = UDPProtocol::After(m_currentSendIndex);
  }
}

void UDPSender::_OnMsgAck(uint16_t index, UDPProtocol::Code type) {
  const std::lock_guard lock(m_lock);
  const auto isOfKind = [&](const WaitAckMsg& waiting) { return waiting.m_type == type; };
  // Searches from the back; `base()` then points just behind the match. With a registration and
  // slices 5, 6 and 7 waiting, an acknowledgement of slice 6 removes 5 and 6 and leaves the
  // others. For an unknown index the range is empty and nothing is removed.
  const auto behind = std::find_if(m_waitAckMsg.rbegin(), m_waitAckMsg.rend(), [&](const WaitAckMsg& waiting) {
                        return isOfKind(waiting) && waiting.m_sendIndex == index;
                      }).base();
  m_waitAckMsg.erase(std::remove_if(m_waitAckMsg.begin(), behind, isOfKind), behind);
}

void UDPSender::_Resend(uint16_t index) {
  const std::lock_guard lock(m_lock);
  const auto found = std::ranges::find(m_waitAckMsg, index, &WaitAckMsg::m_sendIndex);
  if (found == m_waitAckMsg.end()) return FileLog::PushF("UDP recv resend req[{0}], but no temp", index);
  FileLog::Push("UDP resend:", index);
  // Also restarts the 500 millisecond wait, so the timer does not repeat the datagram right after
  // this.
  Transmit(*found);
}

bool UDPSender::_CheckTimeOutResend(bool isAuthed) {
  const double now = Clock::realTime();
  const std::lock_guard lock(m_lock);
  for (size_t i = 0; i < std::min(m_waitAckMsg.size(), UDPProtocol::ResendCount); ++i) {
    WaitAckMsg& waiting = m_waitAckMsg[i];
    if (waiting.m_resendTime > now) continue;
    const int64_t elapsed = std::llround((now - waiting.m_sendTime) * 1000);
    // Age is looked at only when a resend is due. Sent at 0 and repeated every 500 milliseconds, a
    // datagram still goes out at exactly 4000 and ends the link at the next turn, near 4500.
    if (elapsed > UDPProtocol::AckDisconnectOutTime * 1000) {
      FileLog::Push("[error]UDP disconnect by confirm out time: ", elapsed, "index:", waiting.m_sendIndex,
                    "type:", waiting.m_type == UDPProtocol::Msg ? 0 : 2, "send count:", waiting.m_sendCount,
                    "length:", waiting.m_data.size(), "authed:", isAuthed);
      m_waitAckMsg.clear();
      return false;
    }
    Transmit(waiting);
    FileLog::PushF("udp resend by time out, out time:{0}, index:{1}, waitCount:{2}", elapsed, waiting.m_sendIndex,
                   m_waitAckMsg.size());
  }
  return true;
}

}  // namespace brelm
