#pragma once
#include <string>

#include "Ground.h"
#include "sdk/account/BrelmTokenData.h"

namespace engine {
class Texture;
}

namespace brelm {

/// The face of all platform services.
class SDKManager {
 public:
  static void SDKLogin(const OnLoginCallBackHandler& onLogin, const OnSwitchAccountCallBackHandler& onSwitchAccount,
                       const LoginData& DicLoginData, const std::string& strDebugOpenID);
  static void SDKAutoLogin(const OnLoginCallBackHandler& onLogin, const OnSwitchAccountCallBackHandler& onSwitchAccount,
                           const LoginData& DicLoginData, const std::string& strDebugOpenID);
  static void RequestServerList();
  static std::string GetAddr(const std::string& domain);
  static std::string GetChannelID();
  static std::string GetOAID();
  static std::string GetUserAgent();
  static int GetBGameCenterStatus();
  static void SetAGameCenterStatus(int status);
  static void SetGameCenterOpenId(const std::string& openId);
  static std::string GetLoginOpenId();
  /// Starts the crash reports.
  static void InitTrevlySDK(const std::string& appId);
  /// Tells the crash reports who plays.
  static void SetTrevlyUserId(const std::string& rid);

  static void SetUserid(const std::string& userId);
  static void SetChannelID(const std::string& channelId);
  static void SDKLogout();

  // What the PLIX publisher's login has answered.
  static void SetPLIXUserid(const std::string& userId);
  static void SetPLIXTimestamp(int timestamp);
  static void SetPLIXSign(const std::string& sign);
  static void SetPLIXVipLevel(const std::string& vipLevel);
  static void OnLanguageChange();

  /// The device is an emulator of a phone.
  static bool CheckEmulator();
  /// The package does not come from a store.
  static bool IsOutPackage();
  using CaptureCallback = Delegate<void(const std::string& filePath, const Ptr<Texture>& texture)>;
  static void CaptureScreen(int width, int height, const std::string& path, const CaptureCallback& done);

  /// Lets the channel ask the player.
  static void ExitGame();
  /// Ends the program.
  static void QuitGame();
};

}  // namespace brelm
