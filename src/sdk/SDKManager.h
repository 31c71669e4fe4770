#pragma once
#include <optional>

#include "sdk/channels/SDKBaseMgr.h"

namespace engine {
class ScriptTable;
class Texture;
}  // namespace engine

namespace brelm {

/// The face of all platform services. It hides which edition this is, and asks for that anew at every call:
///
///   the maker's own    logs in at the account service, and is paid through the game server
///   Halvern, PLIX, QV  do both through their channel, which is chosen once for the process. Here only QV has one;
///                      the others get one that refuses
///
/// Here stands what the system itself calls; what only scripts call is in SDKManagerForScripts.cpp. No wait sign is
/// left standing by a channel that cannot or will not answer. Main thread only.
class SDKManager {
 public:
  using Text = const std::string&;

  SDKManager() = delete;
  static void Register();
  static const Ptr<SDKBaseMgr>& GetSdkMgr();

  // ---- The account (SDKManager.cpp)
  static void SDKLogin(const OnLoginCallBackHandler& onLogin, const OnSwitchAccountCallBackHandler& onSwitchAccount,
                       const LoginData& loginData, Text debugOpenID);
  /// A channel's switch of accounts reaches nobody after this one.
  static void SDKAutoLogin(const OnLoginCallBackHandler& onLogin, const OnSwitchAccountCallBackHandler& onSwitchAccount,
                           const LoginData& loginData, Text debugOpenID);
  static bool NeedAutoLogin(int checkRet);
  /// Out of the channel, out of the game, and both.
  static void SDKLogoutOnly();
  static void SwitchGameAccount();
  static void SDKLogout();
  static void SwitchAccountOnly();
  static void SwitchAccount();
  /// Lets the channel ask the player.
  static void ExitGame();
  /// Ends the program.
  static void QuitGame();
  /// The documents that the windows of consent link to. No edition has an address for them.
  static MaybeText GetPrivacyUserUrl() { return {}; }
  static MaybeText GetPrivacyGuideUrl() { return {}; }
  static MaybeText GetPrivacyChildrenUrl() { return {}; }
  static MaybeText GetThirdPartyUrl() { return {}; }

  static Text GetUserid() { return Shared().m_userid; }
  static void SetUserid(Text userId) { Shared().m_userid = userId; }
  static Text GetLoginOpenId() { return GetUserid(); }
  /// The app id that the channel's login has named.
  static Text GetChannelID() { return Shared().m_channelID; }
  static void SetChannelID(Text channelId) { Shared().m_channelID = channelId; }
  /// Missing in the maker's edition.
  static MaybeText GetChannelFromPlatform();
  /// Never empty.
  static std::string GetPkgChannel();
  // What the PLIX publisher's login has answered.
  static void SetPLIXUserid(Text userId);
  static void SetPLIXTimestamp(int timestamp);
  static void SetPLIXSign(Text sign);
  static void SetPLIXVipLevel(Text vipLevel);
  static void OnLanguageChange();

  // ---- Zones
  static bool IsNeedHvDir();
  static void RequestServerList();
  /// Without a queue the player enters the chosen zone at once.
  static void QueueJoin(Text zoneId, Text queFlag);
  static std::string GetAddr(Text domain);
  static void AsynGetAddrByName(Text domain, const Delegate<void(Text address)>& callBack);

  // ---- Payment (SDKManagerPay.cpp)
  /// A product that the table lacks for this channel gets a hint, and no callback.
  static void Pay(int payId, Text goodsName, Text goodsDec, bool isFirstCharge, const PayCallBackDelegate& payCb);
  static void CheckCanBuy(int payId, const Delegate<void(const PayExtraInfo&)>& canBuyCB);
  static int GetPayChannel();

  // ---- The platform and the device (SDKManagerPlatform.cpp)
  /// No callback after a failure. A notice for another channel leaves a gap in the list.
  static void GetNotices(const Delegate<void(const Ptr<ScriptTable>& notices)>& callback);
  static void OpenURL(Text url, bool needEmbed, int orientation);
  using CaptureCallback = Delegate<void(Text filePath, const Ptr<Texture>& texture)>;
  static void CaptureScreen(float width, float height, Text path, const CaptureCallback& done);
  static int GetBGameCenterStatus();
  static void SetAGameCenterStatus(int status);
  static void SetBGameCenterStatus(int status);
  static void SetGameCenterOpenId(Text openId);
  static void ClearGameCenterStatus();
  /// The package does not come from a store.
  static bool IsOutPackage();
  /// The first answer holds for the device.
  static bool CheckEmulator();
  static std::string GetUserAgent();
  static std::string GetOAID() { return ""; }

  // ---- Reports, for which no edition has a service yet
  static void PostCheckUpdateEvent() {}
  static void PostCheckUpdateSucEvent() {}
  static void PostStartDownload() {}
  static void PostDownloadUpdateFail(int /*errorCode*/) {}
  static void PostDownloadFinish() {}
  static void InitTrevlySDK(Text /*appId*/) {}
  /// Tells the crash reports who plays, if the platform has them.
  static void SetTrevlyUserId(Text rid);

 private:
  struct State {
    Ptr<SDKBaseMgr> sdkmgr;
    std::string m_userid, m_channelID;
    std::optional<bool> m_isEmulator;
  };
  static State& Shared() { return processState<State>(); }

  static bool HasChannel();
  /// Tells whether the channel has taken the matter in hand.
  static bool AskChannel(const Delegate<void(SDKBaseMgr&)>& request);
  static void LoginAtChannel(const Delegate<void(SDKBaseMgr&)>& login);
  static void PayAllowed(const Purchase& purchase);
  static bool _checkEmulator();
};

}  // namespace brelm
