/*
 * Frames text with two counts when writing, and cuts bytes off the front of the unread rest when
 * reading.
 */
#include "net/frames/NetBinary.h"

namespace brelm {

NetBinaryWriter& NetBinaryWriter::PushString(const MaybeText& text) {
  if (text.isMissing()) return PushUInt16(0);
  const std::string& bytes = text;
  PushUInt16(static_cast<uint16_t>(textLength(bytes)));
  size_t count = bytes.size();
  // A count of 300 goes out as 0xAC, 0x02: the low seven bits with the high bit set, then 300 >>
  // 7.
  for (; count >= 0x80; count >>= 7) PushByte(static_cast<uint8_t>(count | 0x80));
  return PushByte(static_cast<uint8_t>(count)).PushData(bytes);
}

std::string_view NetBinaryReader::popData(uint16_t len) {
  const std::string_view taken = m_rest.substr(0, len);
  m_rest.remove_prefix(taken.size());
  return taken;
}

}  // namespace brelm
