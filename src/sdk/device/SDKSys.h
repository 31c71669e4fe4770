#pragma once

#include "engine/device/DeviceFacts.h"
#include "engine/device/NativeBridge.h"
#include "sdk/device/Native.h"

namespace brelm {

/// `Debug` is whatever the device does not name, and every other platform.
enum class NetType { None, Mobile, Wifi, Debug };

/// The bridge to Android. Elsewhere it has fixed answers, but for the four that say so. Main thread only.
class SDKSys {
 public:
  /// The application's main activity, as the channel configuration names it.
  static const Ptr<NativeObject>& m_ajc();
  static const Ptr<NativeObject>& CurrentActivity();
  /// A method of the main activity.
  template <class... A>
  static void CallStatic(const std::string& method, const A&... arguments) {
    if (onAndroid()) m_ajc()->call(method, arguments...);
  }

  // ---- The network
  /// Asked once; after that the device tells of every change.
  static Reachability NetworkReachability();
  static void SetNetworkReachability(Reachability reachability);
  static void OnNativeNetStateUpdate(Reachability reachability) { SetNetworkReachability(reachability); }
  static NetType GetNetWorkTypeEnum();
  static std::string GetNetWorkType() { return AskText("GetNetWorkType", "debug"); }
  static std::string GetTeleCom() { return AskText("GetTeleCom", "debug"); }

  // ---- The device
  static std::string GetIMEI() { return AskText("getIMEI", ""); }
  static std::string GetIMSI() { return AskText("getIMSI", ""); }
  static std::string GetAndroidId() { return AskText("getAndroidId", ""); }
  static std::string GetAndroidIMEI() { return ""; }
  static std::string GetAdresseMAC();
  /// In bytes.
  static int64_t GetStorageFreeSize();
  static void CreateSkyvaneSDK() { CallStatic("CreateSkyvaneSDK"); }

  // ---- On Android only
  static int GetWindowOffset() { return static_cast<int>(m_ajc()->call("GetWindowOffset").integer()); }
  static bool MicIsOpen() { return m_ajc()->call("MicIsOpen").boolean(); }
  static bool StorageIsOpen() { return m_ajc()->call("StorageIsOpen").boolean(); }
  static bool PushIsOpen() { return m_ajc()->call("PushIsOpen").boolean(); }

  // ---- Permissions. The system asks the player once; after that the way leads to the settings.
  static bool PhoneIsOpen() { return false; }
  static void ReqDefaultPermissions() {}
  static void RequestPhoneStatePermission() {}
  static void RequestStoragePermission() { CallStatic("RequestStoragePermission"); }
  static void GoToAppSetting() { CallStatic("GoToAppSetting"); }
  static void GoToPushSetting() { CallStatic("GoToPushSetting"); }
  /// Calls back once the microphone may be used. A later request takes the place of this one.
  static void ReqMicPermissions(const Delegate<void()>& granted);
  /// Copies the picture into the album, as soon as that is allowed.
  static void SaveToPhoto(const std::string& path);
  /// The player has allowed it.
  static void ReqMicPermissionsCB();
  static void ReqStoragePermissionCb();

 private:
  struct State {
    bool m_hasInitNetworkReachability = false;
    Reachability m_networkReachability = Reachability::None;
    Ptr<NativeObject> _m_ajc, currentActivity;
    Delegate<void()> m_reqMicPermissionsCB, m_reqStoragePermissionsCB;
  };
  static State& Shared() { return processState<State>(); }

  static std::string AskText(const std::string& method, const char* elsewhere);
};

}  // namespace brelm
