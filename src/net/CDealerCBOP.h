#pragma once
#include "engine/scene/Clock.h"
#include "net/CNetDealerCB.h"
#include "net/CNetSendOption.h"

namespace brelm {

struct CSPackage;

/// A request that waits for its reply.
class CDealerCBOP : public CDealerCB<NetMsgCallBack> {
 public:
  /// It belongs to the parent target, or without one to the target of the callback.
  CDealerCBOP(NetMsgCallBack callBack, Ptr<CNetSendOption> op, Ptr<CSPackage> req, const Ptr<Object>& parentTarget)
      : CDealerCB(std::move(callBack)),
        m_op(std::move(op)),
        m_sendTime(Clock::realTime()),
        m_req(std::move(req)),
        m_cbTarget(parentTarget ? parentTarget : Ptr<Object>(cb.target())) {}

  Object* Target() const override { return m_cbTarget.raw(); }

  const Ptr<CNetSendOption> m_op;
  /// When it was sent last, in seconds since the start.
  double m_sendTime;
  /// Kept so that it can be sent again.
  const Ptr<CSPackage> m_req;
  int32_t m_autoRetryTimes = 0;
  const Ptr<Object> m_cbTarget;
  /// It is scheduled to be sent again.
  bool m_isAddWaitQueue = false;
};

}  // namespace brelm
