#pragma once
#include "net/CNetDealerCB.h"
#include "net/CNetSendOption.h"

namespace brelm {

class TCPNetMgr;
struct CSPackageBody;

/// The game's connections to its servers.
class CNetSys {
 public:
  /// Sends a request on the logic connection. The reply goes to the first callback when the server accepted the request
  /// and to the second when not, or when no reply came in time. A new request has the sequence number 0.
  static void SendNetMsg(int32_t cmd, const Ptr<CSPackageBody>& body, const NetMsgCallBack& dCallBack,
                         const NetMsgCallBack& failCallBack, bool canAbandon, const Ptr<CNetSendOption>& op,
                         int32_t seq = 0);
  /// Observes the replies and pushes of a command. The same handler is registered once only.
  static void RegisterMsgHandler(int32_t cmd, const NetMsgCallBack& handler, bool toLuaPB, bool toCSPB);

  /// The logic connection, and whether it is up.
  static Ptr<TCPNetMgr> LogicNetMgr();
  static bool CheckConnected();
  /// Ends the logic connection, for good.
  static void DisconnectServer();

  /// Milliseconds after which waiting for a reply blocks the screen; 0 until the system has been initialised.
  static int32_t BlockTime();
};

}  // namespace brelm
