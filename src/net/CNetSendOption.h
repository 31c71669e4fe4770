#pragma once
#include "Ground.h"

namespace brelm {

/// How a request to the game server travels and how its reply comes back. Times are milliseconds.
class CNetSendOption : public Object {
 public:
  CNetSendOption();

  /// From here on waiting blocks the screen: 0 never does; below 0 there is no sign of waiting at all.
  int32_t m_startBlock;
  int32_t m_timeout = 8000;
  bool m_hasRspMsg = true;
  /// The reply goes to the scripts as bytes, or to C++ as a record.
  bool m_toLuaPB = false;
  bool m_toCSPB = true;
  /// Dropped instead of sent again.
  bool m_canAbandon = false;
  bool m_cbAfterErrorWin = false;
  bool m_needErrorTips = true;
};

}  // namespace brelm
