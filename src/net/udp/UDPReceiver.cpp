/*
 * Turns slices that arrive in any order into whole messages. `_OnMsg` checks, acknowledges and
 * stores a slice, `DeliverInOrder` takes out those that follow the last one without a gap, and
 * `Assemble` joins them until the closing slice hands the message on. A gap leads to a resend
 * request. Before registration slices pile up in `m_waitRecvMsg` without a window check, which
 * `OnRegistered` makes up for.
 */
#include "net/udp/UDPReceiver.h"

#include "core/files/NetCrypte.h"
#include "core/logging/FileLog.h"
#include "engine/scene/Clock.h"
#include "net/frames/NetBinary.h"
#include "net/sockets/NetHelper.h"
#include "net/sockets/NetProfile.h"
#include "records/Enumeration.h"
#include "schema/enums/LockStepActionType.h"

namespace brelm {

void UDPReceiver::OnRegistered() {
  m_isRegistered = true;
  std::erase_if(m_waitRecvMsg, [&](const auto& held) { return !_CheckIndex(held.first); });
  // They have been acknowledged, so the server will not send them again.
  DeliverInOrder();
}

// Accepts what lies ahead of the last slice. After 100 that is 101 to 2099. After 65000 the
// numbering is about to wrap, as 67000 exceeds 65535, so an index such as 5 passes too.
bool UDPReceiver::_CheckIndex(int index) const {
  constexpr int kRange = UDPProtocol::MsgIndexRefRange;
  const int last = m_lastReciverMsgIndex;
  if (index >= last) return index > last && index < last + kRange;
  return index < kRange && last + kRange > UDPProtocol::MsgMaxIndex;
}

/// A recent slice comes again because its acknowledgement was lost.
void UDPReceiver::_CheckInvalidSendAck(int index) {
  // Distance back across the wrap: with 3 as the last slice, 65530 is 3 - 65530 + 65535 = 8 behind
  // and is acknowledged again. Index 5000 after 100 comes out as 60635 and gets no answer.
  const int behind = m_lastReciverMsgIndex - index + (index > m_lastReciverMsgIndex ? UDPProtocol::MsgMaxIndex : 0);
  if (behind < UDPProtocol::MsgIndexRefRange) SendIndex(UDPProtocol::MsgAck, index);
}

void UDPReceiver::_OnMsg(std::string_view payload) {
  constexpr size_t kLeast = UDPProtocol::HeadLength + 2;
  if (payload.size() < kLeast) return FileLog::Push("[error]UDP recv invalid length:", payload.size());
  const int index = UDPProtocol::GetIndex(payload);
  NetHelper::LogBinaryData("recv", index, payload);
  if (m_isRegistered && !_CheckIndex(index)) {
    _CheckInvalidSendAck(index);
    return FileLog::Push("UDP recvs msg invalid index:", index, m_lastReciverMsgIndex);
  }
  if (index == _GetCurrentNeedMsgIndex()) {
    int endOfRun = index;
    // One acknowledgement covers the whole run: if 8 was missing and 9 and 10 are held, 10 is
    // sent. Counting `held` down bounds the walk even though indexes wrap.
    for (size_t held = m_waitRecvMsg.size(); held > 0 && m_waitRecvMsg.contains(UDPProtocol::After(endOfRun)); --held)
      endOfRun = UDPProtocol::After(endOfRun);
    SendIndex(UDPProtocol::MsgAck, endOfRun);
  }
  m_waitRecvMsg[index] = payload.substr(UDPProtocol::HeadLength);
  NetProfile::OnRecv(payload.size(), Transport::UDP, NetProfile::Layer::Message);
  if (m_isRegistered) DeliverInOrder();
}

void UDPReceiver::DeliverInOrder() {
  while (!m_waitRecvMsg.empty()) {
    const auto next = m_waitRecvMsg.extract(_GetCurrentNeedMsgIndex());
    if (!next) return AskIfMissed();
    // Set before `Assemble`, which passes this index on with the message.
    m_lastReciverMsgIndex = next.key();
    Assemble(next.mapped());
  }
}

void UDPReceiver::Assemble(std::string_view part) {
  const auto number = static_cast<uint8_t>(part[0]), action = static_cast<uint8_t>(part[1]);
  if (m_recvTemp) {
    *m_recvTemp += part.substr(2);
  } else if (number == UDPProtocol::SliceStart || number == UDPProtocol::SliceEnd) {
    // The first slice keeps its action byte in front of the data; later ones add data only. The
    // view given to `m_deliver` is valid only during that call.
    m_recvTemp = part.substr(1);
  } else {
    NetHelper::LogBinaryData("discard", m_lastReciverMsgIndex, part);
    return FileLog::Push("[error] UDP recv slice start error[sliceIndex,len,act]:", number, part.size(),
                         nameOf(LockStepActionType{action}));
  }
  if (number == UDPProtocol::SliceEnd) m_deliver(*std::exchange(m_recvTemp, std::nullopt), m_lastReciverMsgIndex);
}

void UDPReceiver::AskIfMissed() {
  const int needed = _GetCurrentNeedMsgIndex();
  const double now = Clock::realTime();
  // Asks for one index at a time, and at most once in 33 milliseconds, however often slices arrive
  // behind the gap.
  if (m_waitRecvMsg.contains(needed) || now < m_minNextResendTime) return;
  m_minNextResendTime = now + UDPProtocol::minResendDuration / 1000.0;
  SendIndex(UDPProtocol::Resend, needed);
  FileLog::Push("UDP req resend[idx,ridx]: ", needed, m_lastReciverMsgIndex);
}

void UDPReceiver::SendIndex(UDPProtocol::Code code, int index) {
  m_send(*NetCrypte::EncryptCRC16(
      NetBinaryWriter().PushUInt16(0).PushByte(code).PushUInt16(static_cast<uint16_t>(index)).getBytes()));
}

}  // namespace brelm
