#include "net/CNetSys.h"
#include "net/NetUIMgr.h"

namespace brelm {

void NetUIMgr::ShowLoading(bool, NetLoadingType, int, bool, const std::string&) { pending("NetUIMgr::ShowLoading"); }
void NetUIMgr::ClearLoading(NetLoadingType) { pending("NetUIMgr::ClearLoading"); }

void CNetSys::SendNetMsg(int32_t, const Ptr<CSPackageBody>&, const NetMsgCallBack&, const NetMsgCallBack&, bool,
                         const Ptr<CNetSendOption>&, int32_t) {
  pending("CNetSys::SendNetMsg");
}
void CNetSys::RegisterMsgHandler(int32_t, const NetMsgCallBack&, bool, bool) { pending("CNetSys::RegisterMsgHandler"); }
int32_t CNetSys::BlockTime() {
  pending("CNetSys::m_blockTime");
  return 0;
}

void CNetSys::DisconnectServer() { pending("CNetSys::DisconnectServer"); }

}  // namespace brelm
