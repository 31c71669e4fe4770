#pragma once

#include "Ground.h"
#include "core/files/WireBytes.h"

namespace brelm {

class EasyNetPack;

/// The reliable link's side of a datagram's payload: an index (u16), one of the codes, and what that code carries.
///
///   RegisterReq  the token (u64)
///   RegisterAck  0 (u32) for a welcome
///   MsgAck       an index (u16): that slice has come, and all before it
///   Resend       indexes (u16) of slices that are missed
///   Msg          the slice's number in its message, the message's action type, data
///
/// Only slices have an index, from 1 to 65535 and then from 1 again.
struct UDPProtocol {
  enum Code : uint8_t { RegisterReq = 2, RegisterAck, MsgAck, Resend, Msg };

  static constexpr size_t HeadLength = 3, MinPacketSize = 4, MaxPacketLength = 262144;
  static constexpr size_t MaxSliceLength = 512, MaxPackDataLength = 254 * MaxSliceLength;
  /// Slices are numbered from the first; the last of every message, and so an only one, has the other.
  static constexpr uint8_t SliceStart = 1, SliceEnd = 255;
  static constexpr int MsgMaxIndex = 65535;
  /// The width of the receiver's window, and how many slices it holds before it gives up.
  static constexpr int MsgIndexRefRange = 2000, MsgWaitRecvMaxCount = 200;
  /// So many of the oldest datagrams are watched at a time.
  static constexpr size_t ResendCount = 50;
  /// Seconds until an unacknowledged datagram ends the link, and of silence until the server is asked for a sign of
  /// life.
  static constexpr int AckDisconnectOutTime = 4, QuietTime = 1;
  /// Milliseconds until a datagram goes out again, and between two requests for one.
  static constexpr int NoAckResendTime = 500, minResendDuration = 33;

  static constexpr uint16_t After(int index) { return static_cast<uint16_t>(index % MsgMaxIndex + 1); }

  /// The caller has seen that the bytes are there.
  static uint16_t GetIndex(std::string_view bytes, size_t offset = 0) {
    return readLittleEndian<uint16_t>(bytes.substr(offset));
  }
  /// What follows the head and the byte behind it.
  static std::string_view GetBody(std::string_view payload) { return payload.substr(MinPacketSize); }
};

enum class EQuequeEnetry { data, authed, auth_fail, close };

/// What the socket's threads have to tell the main thread.
struct CQueueEnry {
  EQuequeEnetry m_eType;
  Ptr<EasyNetPack> data = nullptr;
};

/// Puts a framed datagram on the wire.
using SendDatagram = Delegate<void(std::string_view datagram)>;

}  // namespace brelm
