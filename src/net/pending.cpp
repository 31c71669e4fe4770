#include "net/CNetSys.h"
#include "net/LockStepNetMsgLogic.h"

namespace brelm {

int LockStepNetMsgLogic::GetCurServerFrame() {
  pending("LockStepNetMsgLogic::GetCurServerFrame");
  return 0;
}

void CNetSys::SendNetMsg(int32_t, const Ptr<CSPackageBody>&, const NetMsgCallBack&, const NetMsgCallBack&, bool,
                         const Ptr<CNetSendOption>&, int32_t) {
  pending("CNetSys::SendNetMsg");
}
void CNetSys::RegisterMsgHandler(int32_t, const NetMsgCallBack&, bool, bool) { pending("CNetSys::RegisterMsgHandler"); }
int32_t CNetSys::BlockTime() {
  pending("CNetSys::m_blockTime");
  return 0;
}

}  // namespace brelm
