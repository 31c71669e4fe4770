#pragma once

#include "Ground.h"
#include "core/time/DateTime.h"

namespace brelm {

class NetBinaryWriter;
struct BrelmTokenData;

/// Who the player is, as the account service has vouched for it; or the key to one battle server.
class NetToken : public Object {
 public:
  explicit NetToken(int64_t token = 0) : m_UID(static_cast<uint64_t>(token)) {}

  /// Numbers that cannot be read are 0.
  void UpdateToken(const BrelmTokenData& data);
  /// After a day, and while it has never been filled.
  bool isExpired() const;
  void Pack(NetBinaryWriter& writer) const;
  void PackUdpToken(NetBinaryWriter& writer) const;

  uint64_t m_UID;
  uint32_t m_TimeStamp = 0;
  uint16_t m_Ver = 1, m_TokenIndex = 0;
  std::string m_strToken, m_openid, m_brOpenID, m_EncryptAppName;
  /// The account's roles by zone, as JSON.
  std::string m_strRoleInfo;
  DateTime m_RecvTime;
};

}  // namespace brelm
