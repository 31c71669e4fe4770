#pragma once

#include "sdk/account/BrSDK.h"
#include "sdk/account/BrelmSDKTools.h"
#include "sdk/account/BrelmTokenData.h"

namespace brelm {

/// What a report on a role may tell.
enum class eExtInfo {
  GameName,
  OpenID,
  RoleID,
  RoleName,
  RoleOldName,
  RoleLev,
  ServerID,
  ZoneID,
  ZoneName,
  Balance,
  VipLev,
  PartyName,
  CreateTimes,
  ExtInfo
};

/// The client of the maker's own account service. A login goes in two steps:
///
///   Login           the device or the channel finds out who plays       "1;open id;app id;token"
///   LoginCallBack   the service vouches for that                        BrelmTokenData
///
/// Binding another account goes the same way. The service also knows the zones, and makes and checks orders. Every
/// failure comes as a result, and nothing is tried again. An answer goes to whoever asked for it, whatever was begun
/// meanwhile. No line of the log holds a token. Main thread only.
class BrSDKMgr : public Component {
 public:
  using Text = const std::string&;
  using RoleInfo = OrderedMap<eExtInfo, std::string>;
  using OnGetDirSucCallBack = Delegate<void(Text zones)>;
  using OnGetDirFailCallBack = Delegate<void()>;

  /// Makes the component and its messages known by name.
  static void Register();
  /// Joins the object of BrelmSDKTools when there is none.
  static const Ptr<BrSDKMgr>& Instance();
  /// Chooses the channel of the last login and, once, the device's side.
  void InitBrSDK(bool isDebug);
  /// Drops the callbacks.
  void Destory();
  /// Destroys the object, and with it all that is under way.
  void Dispose();

  // ---- The account (BrSDKMgrLogin.cpp)
  /// For a channel that does the first step by itself.
  void SetLoginHandle(const OnLoginCallBackHandler& onLogin, const OnSwitchAccountCallBackHandler& onSwitchAccount);
  /// The way "debug" skips the first step and takes the name for granted.
  void Login(const OnLoginCallBackHandler& onLogin, const OnSwitchAccountCallBackHandler& onSwitchAccount,
             const LoginData& loginData, Text debugOpenID);
  /// Without a callback the last one stays.
  void SetAccountBinding(bool isBind, const LoginData& loginData, const OnLoginBindAccount& onBindAccount);
  void SetBindAccountCallBack(const OnLoginBindAccount& callBack) { m_onSetAccountBind = callBack; }
  void GuestLoginUUID();
  void GameCenterLogin();
  /// Without an id the player is not signed in.
  void HandleAuthenticated(Text playerId);
  void Logout();
  void ResetPlayerLoginType() { BrelmSDKTools::ResetPlayerLoginType(); }
  /// The channel's app id, and the way that the player has chosen.
  Text GetPlatformSDKLoginType() const { return m_strLoginType; }
  Text GetPlayerLoginType() const { return m_strPlayerLoginType; }

  void GetDir(Text appName, uint32_t timeTrap, Text sign, const OnGetDirSucCallBack& success,
              const OnGetDirFailCallBack& failure);

  // ---- Orders (BrSDKMgrPay.cpp)
  /// The callback hears of the order, and later of the payment.
  void Pay(Text productId, const OnPayCallBackHandler& onPay, Text custom, Text param);
  /// The same, but it hears of the order only when that fails.
  void PayToSDK(Text productId, const OnPayCallBackHandler& onPay, Text custom, Text param);
  void GetPayOrderByProduct(Text productId, Text custom, Text param, const Delegate<void(Text order)>& onOrder);

  // ---- Messages of the device, by their names; pieces are separated by ";"
  /// "1;open id;app id;token", or "0;;LOGIN_CANCEL", or "0" and a reason.
  void LoginCallBack(Text result);
  void OnSwitchAccount(Text result);
  /// "True" to bind or "False" to unbind, and the way to log in.
  void OnSetAccountBinding(Text wish);
  /// The guest's id, and "1" when nobody is to hear of the login.
  void GuestUUIDCallBack(Text result);
  /// "0": cancelled. "1;2": paid. "1;1;receipt;product;…": paid, if the service agrees.
  void PayCallBack(Text result);
  void SetHttpType(Text number);

  // ---- Told to the device, unless this is an editor
  void CreatRole(const RoleInfo& info) { Report(&BrSDK::CreatRole, info); }
  void EnterGame(const RoleInfo& info) { Report(&BrSDK::EnterGame, info); }
  void GameUpdeteLevel(const RoleInfo& info) { Report(&BrSDK::GameUpdeteLevel, info); }
  void GameUpdateRoleName(const RoleInfo& info) { Report(&BrSDK::GameUpdateRoleName, info); }
  void ExitGame();
  void CustomerService(int type) { Device().CustomerService(type); }

  // ---- Channel and device
  List<std::string> GetBrSDKChannelLabel() const { return Tools().GetBrSDKChannelLabel(); }
  std::string GetBrSDKChannelLabelKey() const { return Tools().GetBrSDKChannelLabelKey(); }
  /// They throw FormatError when the configuration has no number there.
  int GetBrSDKLoginChannelID() const { return ConfiguredNumber(GameDataConfig::eLoginChannel); }
  int GetBrSDKPayChannelID() const { return ConfiguredNumber(GameDataConfig::ePayChannel); }
  std::string GetBrSDKPayChannelStr() const { return Tools().GetGameDataConfigByType(GameDataConfig::ePayChannel); }
  std::string GetBrSDKAppID() const { return Tools().GetGameDataConfigByType(GameDataConfig::eGameID); }
  std::string GetSDKPlatformKey() const { return Device().GetChannelLabel(); }
  std::string GetDeviceID() const { return Device().GetDeviceID(); }
  std::string GetDeviceModel() const { return Device().GetDeviceModel(); }
  std::string GetDeviceOS() const { return Device().GetDeviceOS(); }

 private:
  static constexpr char m_strSDKVer[] = "2";

  struct State {
    Ptr<BrSDKMgr> _instance;
  };
  static State& Shared() { return processState<State>(); }

  /// A login or a binding on its way to the service.
  struct AccountRequest {
    HttpType kind;
    std::string openId, playerLoginType;
    /// A binding leaves the player with the channel of before.
    std::string formerLoginType;
    OnLoginCallBackHandler onLogin;
    OnLoginBindAccount onBind;
  };

  static BrelmSDKTools& Tools() { return *BrelmSDKTools::Instance(); }
  static int ConfiguredNumber(GameDataConfig kind);
  static void ActivateChannelOf(Text loginType);
  static bool IsEditor();
  static std::string NewGuid();
  BrSDK& Device() const { return m_BrSDK ? *m_BrSDK : *m_noDevice; }
  void Report(void (BrSDK::*operation)(Text), const RoleInfo& info);
  void Request(HttpType kind, std::initializer_list<TokenStruct> parameters, const BrelmSDKTools::ReadWWW& onReply);

  bool IsBinding() const { return m_eHttpCallBack == HttpType::m_nBind || m_eHttpCallBack == HttpType::m_unBind; }
  void LoginOnDevice(Text loginType);
  void OnDeviceRefused(Text result, bool isCancelled);
  void OnTooFewPieces(Text result);
  void OnLoginReply(const AccountRequest& request, Text reply);
  void OnBindReply(const AccountRequest& request, Text reply);

  Ptr<BrSDK> m_BrSDK;
  const Ptr<BrSDK> m_noDevice = make<BrSDK>();
  /// What the next result of the device is for.
  HttpType m_eHttpCallBack = HttpType::m_nLogin;
  std::string m_strPlayerLoginType, m_strLoginType, m_strBrToken;
  OnLoginCallBackHandler m_onLogin;
  OnLoginBindAccount m_onSetAccountBind;
  OnSwitchAccountCallBackHandler m_onSwitchAccount;
  OnPayCallBackHandler m_onPay;
};

}  // namespace brelm
