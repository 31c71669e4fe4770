/*
 * Calls Android's main activity and a few helper classes by name, and turns their answers into the
 * game's types. The activity handles, the network state and the waiting permission callbacks live
 * in one process-wide State. A request for a closed permission stores its callback and shows a
 * dialog; the callback runs only when ReqMicPermissionsCB or ReqStoragePermissionCb is called
 * later.
 */
#include "sdk/device/SDKSys.h"

#include "core/logging/Debugger.h"
#include "core/text/TextData.h"
#include "engine/device/Preferences.h"
#include "lua/CSCallLua.h"
#include "sdk/account/BrelmSDKTools.h"
#include "sdk/device/Native.h"

namespace brelm {
namespace {

/// The class of the Android player that runs the engine.
constexpr char kPlayerClass[] = "com.brelm.player.Player";
constexpr int kPermissionTitle = 10001807, kNotNowButton = 10001805, kAskButton = 11041464, kSettingsButton = 11041465;

// Pairs the preference that remembers an earlier request with the activity method that makes it,
// and holds the text ids for the first and the later dialogs.
struct Permission {
  const char *askedKey, *request;
  int firstTips, laterTips;
};
constexpr Permission kMicrophone{"BRELM_MicPermissions", "ReqMicPermissions", 11041462, 11041463};
constexpr Permission kStorage{"BRELM_StoragePermissions", "RequestStoragePermission", 11041460, 11041461};

// The first time, agreeing leads to the system's request; afterwards it leads to the settings.
// Declining writes nothing, so the first text appears again next time, and the waiting callback
// stays stored.
void explain(const Permission& permission) {
  const bool isFirst = Preferences::text(permission.askedKey).empty();
  // Captures by value because the dialog may call this after explain has returned.
  const auto agreed = [=] {
    if (!isFirst) return SDKSys::GoToAppSetting();
    Preferences::set(permission.askedKey, "true");
    SDKSys::CallStatic(permission.request);
  };
  CSCallLua::ShowNetPopupsWindow(
      TextData::GetText(kPermissionTitle), TextData::GetText(isFirst ? permission.firstTips : permission.laterTips),
      TextData::GetText(isFirst ? kAskButton : kSettingsButton), agreed, TextData::GetText(kNotNowButton), [] {});
}

}  // namespace

const Ptr<NativeObject>& SDKSys::m_ajc() {
  Ptr<NativeObject>& activity = Shared()._m_ajc;
  // Looked up again as long as the handle is empty. A configured package "com.example.game" gives
  // the class "com.example.game.MainActivity".
  if (!activity)
    activity = NativeBridge::classOf(BrelmSDKTools::Instance()->GetGameDataConfigByType(GameDataConfig::ePackageName) +
                                     ".MainActivity");
  return activity;
}

const Ptr<NativeObject>& SDKSys::CurrentActivity() {
  Ptr<NativeObject>& activity = Shared().currentActivity;
  if (!activity) activity = nativeObject(NativeBridge::classOf(kPlayerClass)->field("currentActivity"));
  return activity;
}

std::string SDKSys::AskText(const std::string& method, const char* elsewhere) {
  return onAndroid() ? nativeText(m_ajc()->call(method)) : elsewhere;
}

NetType SDKSys::GetNetWorkTypeEnum() {
  constexpr std::string_view kMobile[] = {"2G", "3G", "4G", "Mobile", "EtherNet"};
  const std::string type = GetNetWorkType();
  // The comparison is exact, including case. Text that matches no name, such as the "debug"
  // returned off Android, becomes NetType::Debug, which NetworkReachability reports as
  // LocalNetwork.
  if (std::ranges::count(kMobile, type)) return NetType::Mobile;
  return type == "Wifi" ? NetType::Wifi : type == "None" ? NetType::None : NetType::Debug;
}

Reachability SDKSys::NetworkReachability() {
  if (!Shared().m_hasInitNetworkReachability) {
    const NetType type = GetNetWorkTypeEnum();
    Shared().m_networkReachability = type == NetType::None     ? Reachability::None
                                     : type == NetType::Mobile ? Reachability::Carrier
                                                               : Reachability::LocalNetwork;
    // Only this line sets the flag. An update that arrives through SetNetworkReachability before
    // the first query is therefore replaced by the device's own answer.
    Shared().m_hasInitNetworkReachability = true;
  }
  return Shared().m_networkReachability;
}

void SDKSys::SetNetworkReachability(Reachability reachability) {
  const Reachability before = std::exchange(Shared().m_networkReachability, reachability);
  if (before != reachability) Debugger::Log(concat("[SDKSys]Network Reachability from:", before, " to:", reachability));
}

std::string SDKSys::GetAdresseMAC() {
  return onAndroid()
             ? nativeText(
                   NativeBridge::classOf("com.brelm.device.brelm_device")->call("GetAdresseMAC", CurrentActivity()))
             : "";
}

int64_t SDKSys::GetStorageFreeSize() {
  return onAndroid() ? NativeBridge::classOf("com.brelm.utils.NativeUtils")->call("getStorageFreeSize").integer() : 0;
}

void SDKSys::ReqMicPermissions(const Delegate<void()>& granted) {
  if (!MicIsOpen()) {
    // Stored before the dialog opens, so that it is in place whenever the answer comes. If the
    // microphone is already open, the callback runs at once, before this method returns.
    Shared().m_reqMicPermissionsCB = granted;
    explain(kMicrophone);
  } else if (granted) {
    granted();
  }
}

void SDKSys::SaveToPhoto(const std::string& path) {
  if (!StorageIsOpen()) {
    // The path is copied because the reference may be gone by the time permission is given. The
    // retry checks the permission again from the start.
    Shared().m_reqStoragePermissionsCB = [path] { SaveToPhoto(path); };
    return explain(kStorage);
  }
  const std::string file = path.substr(path.rfind('/') + 1);
  // Passes the file name without folder and last extension: "/a/b/pic.01.png" gives "pic.01".
  // Without a slash, rfind returns npos and adding 1 wraps to 0, so the whole path counts as the
  // name; without a dot nothing is cut.
  CallStatic("SavePhotos", path, file.substr(0, file.rfind('.')));
}

void SDKSys::ReqMicPermissionsCB() {
  // The slot is emptied before the callback runs, so a new request made inside the callback is
  // kept and a repeated answer does nothing.
  if (const auto granted = std::exchange(Shared().m_reqMicPermissionsCB, nullptr)) granted();
}

void SDKSys::ReqStoragePermissionCb() {
  if (const auto granted = std::exchange(Shared().m_reqStoragePermissionsCB, nullptr)) granted();
}

}  // namespace brelm
