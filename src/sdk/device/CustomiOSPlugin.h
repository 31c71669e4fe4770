#pragma once
#include "Ground.h"
#include "engine/device/NativeBridge.h"

namespace brelm {

struct IADInfo;

/// The program's own plug-in on iOS, the native class "CustomiOSPlugin", whose functions have the names of these.
/// Where it is missing each has the answer that stands here. Main thread only, but for the addresses.
class CustomiOSPlugin {
 public:
  using Text = const std::string&;

  // ---- The device
  static std::string GetOSVersion() { return Ask("0", "GetOSVersion").text(); }
  static std::string GetPhoneVersion() { return Ask("0", "GetPhoneVersion").text(); }
  static std::string GetIDFA() { return Ask("0", "GetIDFA").text(); }
  static std::string GetIDFV() { return Ask("0", "GetIDFV").text(); }
  static std::string GetTeleCom() { return Ask("0", "GetTeleCom").text(); }
  /// In kilobytes.
  static float GetUsedMemory() { return static_cast<float>(Ask(0, "GetUsedMemory").number()); }
  static int64_t IosGetStorageFreeSize() { return Ask(INT64_MAX, "IosGetStorageFreeSize").integer(); }
  static int GetIphoneOffset() { return static_cast<int>(Ask(0, "GetIphoneOffset").integer()); }
  static void SaveToPhoto(Text path) { Ask({}, "SaveToPhoto", path); }

  // ---- Permissions
  static bool MicIsOpen() { return Ask(false, "MicIsOpen").boolean(); }
  static bool LocalNetWorkIsOpen() { return Ask(false, "LocalNetWorkIsOpen").boolean(); }
  static bool PhotoIsOpen(bool checkDetermined) { return Ask(false, "PhotoIsOpen", checkDetermined).boolean(); }
  static bool BlueToothIsOpen() { return Ask(false, "BlueToothIsOpen").boolean(); }
  static bool PushIsOpen();
  static void GoToAppSetting() { Ask({}, "GoToAppSetting"); }
  static void ReqDefaultPermission() { Ask({}, "ReqDefaultPermission"); }
  static void ReqPhoto() { Ask({}, "ReqPhoto"); }
  static void ReqMicPermission(const Delegate<void()>& granted);
  /// The player has allowed it.
  static void ReqMicPermissionCB();

  // ---- Addresses
  static int FindAvailablePort() { return static_cast<int>(Ask(0, "FindAvailablePort").integer()); }
  /// The address to use, "&&", and "ipv4" or "ipv6".
  static std::string GetIPv6(Text host, Text port) { return Ask(host + "&&ipv4", "GetIPv6", host, port).text(); }
  /// The server's own address, unless the device is on a network of IPv6 alone.
  static std::string getIPType(Text serverIp, Text serverPort);

  // ---- The browser's name, which the device sends when asked and which is kept from run to run
  static void ReqUserAgent() { Ask({}, "ReqUserAgent"); }
  static void SetUserAgent(Text userAgent);
  static std::string GetUserAgent();

  // ---- Which advertisement the installation came from: the device gives a token, the service a record for it
  static void GetASAAttribution() { Ask({}, "GetASAAttribution"); }
  /// Tries again until three requests of this process have failed.
  static void ReqASAJsonStr(Text token);
  static void SaveASAJsonStr(Text record, Text error);
  /// What was saved; a record that cannot be read is logged and says nothing.
  static Ptr<IADInfo> GetIADInfo();

 private:
  struct State {
    Delegate<void()> m_micCb;
    int m_ASACountTimer = 0;
  };
  static State& Shared() { return processState<State>(); }

  /// None where it is missing.
  static Ptr<NativeObject> Plugin();
  template <class... A>
  static Value Ask(const Value& fallback, Text function, const A&... arguments) {
    const Ptr<NativeObject> plugin = Plugin();
    const Value answer = plugin ? plugin->call(function, arguments...) : Value();
    return answer.isNone() ? fallback : answer;
  }
};

}  // namespace brelm
