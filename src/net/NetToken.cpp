/*
 * Fills the token from the account service's text fields and writes its numbers into packets.
 */
#include "net/NetToken.h"

#include <charconv>

#include "net/frames/NetBinary.h"
#include "sdk/account/BrelmTokenData.h"

namespace brelm {
namespace {

template <class T>
T numberOrZero(const std::string& text) {
  const std::string digits = trimText(text);
  T value = 0;
  const char* end = digits.data() + digits.size();
  // Text must be a number to its end: "12" gives 12, "12a" stops early and gives 0. A number too
  // large for T, such as 70000 for 16 bits, leaves value untouched at 0.
  return std::from_chars(digits.data(), end, value).ptr == end ? value : 0;
}

}  // namespace

void NetToken::UpdateToken(const BrelmTokenData& data) {
  m_UID = numberOrZero<uint64_t>(data.m_strBrelmOpenID);
  m_TimeStamp = numberOrZero<uint32_t>(data.m_strTime);
  m_TokenIndex = numberOrZero<uint16_t>(data.m_strKeyIndex);
  m_strToken = data.m_strBrelmToken;
  // The day of validity runs from this local time, not from the service's m_strTime.
  m_RecvTime = DateTime::Now();
  m_openid = data.m_strOpenID;
  m_brOpenID = data.m_strBrelmOpenID;
  m_strRoleInfo = data.m_strRoleInfo;
  m_EncryptAppName = data.m_strEncryptAppName;
}

bool NetToken::isExpired() const { return DateTime::Now().Ticks() - m_RecvTime.Ticks() > DateTime::kTicksPerDay; }
void NetToken::Pack(NetBinaryWriter& writer) const {
  writer.PushUInt64(m_UID).PushUInt32(m_TimeStamp).PushUInt16(m_Ver);
}
void NetToken::PackUdpToken(NetBinaryWriter& writer) const { writer.PushUInt64(m_UID); }

}  // namespace brelm
