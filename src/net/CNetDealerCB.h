#pragma once
#include "core/events/CDealerCB.h"

namespace brelm {

struct SCPackage;

/// Receives a reply or a push of the game server.
using NetMsgCallBack = Delegate<void(const Ptr<SCPackage>& msg)>;

/// A handler of one command, with its wishes for how the messages are unpacked.
class CNetDealerCB : public CDealerCB<NetMsgCallBack> {
 public:
  CNetDealerCB(NetMsgCallBack callBack, bool toLuaPB, bool toCSPB)
      : CDealerCB(std::move(callBack)), m_toLuaPB(toLuaPB), m_toCSPB(toCSPB) {}

  const bool m_toLuaPB;
  const bool m_toCSPB;
};

}  // namespace brelm
