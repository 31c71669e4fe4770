#pragma once

#include "core/systems/TCoreSystem.h"
#include "lua/LuaStringBuffer.h"
#include "net/CNetDealerCB.h"
#include "net/CNetSendOption.h"
#include "net/Command.h"

namespace engine {
class ScriptTable;
}

namespace brelm {

class NetToken;
class TCPNetMgr;
struct BrelmTokenData;
struct CSPackageBody;
struct SCBanRsp;

/// The way to the game server, for the system and for the scripts, and the login that opens it:
///
///   PlayerLogin       the account service gives a token, and with it the zones       -> PlayerLoginSuc
///   PlayerLoginToSvr  the link is opened, the zone selected, the account fetched     -> PlayerLoginToSvrSuc
///
/// Every failure on that way ends in an event, `PlayerLoginFail` or `PlayerLoginToSvrFail`. Main thread only. While the
/// system is not initialised, the static operations do nothing.
class CNetSys : public TCoreSystem<CNetSys>, public IUpdateable {
 public:
  using NetLoginedCallBack = Delegate<void(bool success)>;

  // ---- Messages

  /// The reply goes to the first callback when the server accepted the request and to the second when not, or when no
  /// reply came in time. One that cannot be abandoned outlasts a lost link. A new request has the sequence number 0.
  static void SendNetMsg(Command cmd, const Ptr<CSPackageBody>& body, const NetMsgCallBack& dCallBack = nullptr,
                         const NetMsgCallBack& failCallBack = nullptr, bool canAbandon = false,
                         const Ptr<CNetSendOption>& op = nullptr, int32_t seq = 0);
  /// An envelope that a script has encoded; the reply goes to the scripts.
  static void SendLuaNetMsg(Command cmd, int32_t seq, bool canAbandon, const LuaStringBuffer& bytes);
  /// Observes the replies and pushes of a command. The same handler is registered once only.
  static void RegisterMsgHandler(Command cmd, const NetMsgCallBack& handler, bool toLuaPB = false, bool toCSPB = true);
  static void UnRegisterMsgHandler(Command cmd, const NetMsgCallBack& handler);
  static void NetCallBackToLua(const Ptr<SCPackage>& msg);

  // ---- The link

  static Ptr<TCPNetMgr> LogicNetMgr();
  static bool CheckConnected();
  static bool CheckIsConnecting();
  /// Ends the logic connection, for good.
  static void DisconnectServer();
  /// Milliseconds after which waiting for a reply blocks the screen; 0 until the system has been initialised.
  static int32_t BlockTime();

  // ---- The login

  void LoginDir(const std::string& name, const std::string& loginType);
  void RefreshServerList(const std::string& loginType);
  /// Logs in at the account service unless the token is still good.
  void RefreshLoginToken(const NetLoginedCallBack& callBack, const std::string& loginType);
  void BrSDKLoginCallBack(const BrelmTokenData& data, const NetLoginedCallBack& callBack);
  void LoginLogicServer(int zid, bool isReconnect);
  /// The token stays.
  void Logout();
  /// Never none; one that is empty has expired.
  const Ptr<NetToken>& m_token();
  void ResetToken();
  void OnGameExit();

  static Ptr<ScriptTable> HandleBanData(const Ptr<SCBanRsp>& ban);
  /// A player who comes back must return to a battle of that kind.
  static bool needForceReEnterPvp(int areaType);
  /// An error that release builds keep to themselves.
  static void PrivateLog(const std::string& text);

  int GetExecuteOrder(SystemModuleType type) const override;
  void Init() override;
  void Update() override;
  void Release() override;

  /// The zone that is being entered, and the one that has been; 0 for none.
  int m_zid = 0, m_loginZid = 0;
  std::string m_userName;

 private:
  void ObserveLoginEvents();
  void SelectServerSucCallBack(const Ptr<SCPackage>& msg);
  void SelectServerFailCallBack(const Ptr<SCPackage>& msg);
  void SelectServerFail();

  Ptr<TCPNetMgr> m_logicNetMgr;
  Ptr<NetToken> _m_token;
  int32_t m_blockTime = 0;
  Delegate<void(int cmd, int seq, int error, bool isSuccess, const LuaStringBuffer& body)> m_luaHandleMsgFunc;
};

}  // namespace brelm
