/*
 * Answers the game's questions about memory, storage, identity, permissions and battery, choosing
 * at run time between the Android bridge, the iOS plug-in and fixed values. Memory and battery
 * readings are cached in two process-wide structs, DeviceMemory and DeviceBattery, whose clock
 * stamps decide when the device is asked again. The battery getters go through freshBattery, which
 * first gives RefreshBatteryData the chance to renew the cache and then reads it. Permission
 * requests leave through one set of methods, and the answers come back later through the methods
 * ending in Cb.
 */
#include "sdk/device/NativeUtils.h"

#include "core/events/EventSys.h"
#include "core/text/TextData.h"
#include "engine/scene/Clock.h"
#include "lua/CSCallLua.h"
#include "sdk/SDKManager.h"
#include "sdk/device/CustomiOSPlugin.h"
#include "sdk/device/Native.h"
#include "sdk/device/SDKSys.h"

namespace brelm {
namespace {

constexpr int kPhotoSavedText = 11041429, kPhotoNotSavedText = 11041430;
constexpr double kStillSeconds = 3, refreshBatteryInvertal = 1, recordCapacityInvertal = 10;
/// Properties of Android's battery manager.
constexpr int kChargeCounter = 1, kCurrentNow = 2, kChargePercent = 4;

// Keeps the native handles and the last readings between calls. The order of the timers is the
// index that GetRemainMemoryByTimer takes, and a timer that has not been refreshed yet answers
// with the whole system memory.
struct DeviceMemory {
  struct Timer {
    double period, refreshed = 0;
    int64_t megabytes = DeviceFacts::current().systemMemory;
  };
  List<Timer> timers{{300}, {10}};
  Ptr<NativeObject> systemService, memInfo;
  int m_memoryValue = 0;
  double m_lastInputTime = 0;

  NativeObject& activityManager() {
    if (!systemService)
      systemService = nativeObject(
          nativeObject(SDKSys::CurrentActivity()->call("getApplication"))->call("getSystemService", "activity"));
    return *systemService;
  }
};

struct DeviceBattery {
  Ptr<NativeObject> batteryManager, batteryReceive;
  int lastBatteryCapacity = -1, batteryCapacity = -1;
  float batteryElectricity = -1, batteryVoltage = -1;
  double refreshBatteryTick = 0, recordCapacityTick = 0;

  // Succeeds only with both handles; if either is missing, both are asked for again on the next
  // call. Registering a null receiver for BATTERY_CHANGED leaves no listener behind: Android hands
  // back the last sticky intent, whose extras hold the battery values.
  bool connect() {
    if (batteryManager && batteryReceive) return true;
    NativeObject& activity = *SDKSys::CurrentActivity();
    batteryManager = nativeObject(activity.call("getSystemService", "batterymanager"));
    batteryReceive = nativeObject(
        activity.call("registerReceiver", nullptr,
                      NativeBridge::create("android.content.IntentFilter", "android.intent.action.BATTERY_CHANGED")));
    return batteryManager && batteryReceive;
  }
  float property(int id) const { return static_cast<float>(batteryManager->call("getIntProperty", id).number()); }
};

const DeviceBattery& freshBattery() {
  NativeUtils::RefreshBatteryData();
  return processState<DeviceBattery>();
}

}  // namespace

// ---- Memory and storage

int64_t NativeUtils::GetRemainMemory() {
  int64_t megabytes = DeviceFacts::current().systemMemory;
  if (!onAndroid()) return megabytes;
  guard([&] {
    auto& memory = processState<DeviceMemory>();
    if (!memory.memInfo) memory.memInfo = NativeBridge::create("android/app/ActivityManager$MemoryInfo");
    memory.activityManager().call("getMemoryInfo", memory.memInfo);
    // Android gives bytes, and the shift by 20 makes megabytes of them: 2147483648 becomes 2048.
    // This assignment comes last, so the system total stands until the device has answered.
    megabytes = memory.memInfo->field("availMem").integer() >> 20;
  });
  return megabytes;
}

int64_t NativeUtils::GetRemainMemoryByTimer(int timer) {
  // The names are bound by reference, so the assignments below update the stored timer and not a
  // copy. Only 0 and 1 name an entry.
  auto& [period, refreshed, megabytes] = processState<DeviceMemory>().timers[timer];
  if (Clock::time() - refreshed > period) {
    refreshed = Clock::time();
    megabytes = GetRemainMemory();
  }
  return megabytes;
}

int NativeUtils::GettCurrentProcessMemoryImmediately() {
  double kilobytes = 0;
  guard([&] {
    if (onIPhone()) kilobytes = CustomiOSPlugin::GetUsedMemory();
    if (!onAndroid()) return;
    // Android takes an array of process ids and returns one entry for each, so a list with just
    // this process has its answer at index 0.
    const List<Value> processes{NativeBridge::classOf("android.os.Process")->call("myPid")};
    const Value infos = processState<DeviceMemory>().activityManager().call("getProcessMemoryInfo", toValue(processes));
    kilobytes = Convert<List<Ptr<NativeObject>>>::from(infos)[0]->call("getTotalPss").number();
  });
  // The figures of both platforms are taken as kilobytes, so 262144 gives 256. On other platforms
  // the result is 0.
  return static_cast<int>(kilobytes / 1024);
}

int NativeUtils::GettCurrentProcessMemory() {
  auto& memory = processState<DeviceMemory>();
  // Touches and measurements both move m_lastInputTime, so a new measurement needs more than three
  // seconds since the later of the two. While the player keeps touching the screen the old value
  // is returned, which is 0 before the first measurement.
  if (Clock::time() - memory.m_lastInputTime > kStillSeconds) {
    memory.m_lastInputTime = Clock::time();
    memory.m_memoryValue = GettCurrentProcessMemoryImmediately();
  }
  return memory.m_memoryValue;
}

void NativeUtils::OnPressNotified() { processState<DeviceMemory>().m_lastInputTime = Clock::time(); }

// From here on the iOS plug-in also answers for the desktop, wherever its fallback is the answer there.

int64_t NativeUtils::GetStorageFreeSize() {
  return onAndroid() ? SDKSys::GetStorageFreeSize() : CustomiOSPlugin::IosGetStorageFreeSize();
}

// ---- What it is

bool NativeUtils::CheckEmulator() {
  // The helper counts signs of an emulator; a real phone may show one.
  return onAndroid() && NativeBridge::classOf("com.brelmnative.NativeHelper")
                                ->call("CheckEmulator", SDKSys::CurrentActivity())
                                .integer() > 1;
}

// The emulator question goes to SDKManager here, not to the method of the same name above.
std::string NativeUtils::GetDeviceTypeName() { return SDKManager::CheckEmulator() ? "(Emulator)" : "(phone)"; }
std::string NativeUtils::GetDeviceName() {
  return BrApplication::devicesName() + (SDKManager::CheckEmulator() ? GetDeviceTypeName() : "");
}
std::string NativeUtils::GetTeleCom() {
  return onAndroid() ? SDKSys::GetTeleCom() : onIPhone() ? CustomiOSPlugin::GetTeleCom() : "";
}
std::string NativeUtils::GetUserAgent() { return onIPhone() ? CustomiOSPlugin::GetUserAgent() : ""; }
int NativeUtils::GetWindowOffset() {
  return onAndroid() ? SDKSys::GetWindowOffset() : CustomiOSPlugin::GetIphoneOffset();
}

// ---- Permissions

bool NativeUtils::MicIsOpen() { return onAndroid() ? SDKSys::MicIsOpen() : CustomiOSPlugin::MicIsOpen(); }
bool NativeUtils::PushIsOpen() {
  return onAndroid() ? SDKSys::PushIsOpen() : onIPhone() && CustomiOSPlugin::PushIsOpen();
}
bool NativeUtils::PhoneIsOpen() { return onAndroid() && SDKSys::PhoneIsOpen(); }
bool NativeUtils::StorageIsOpen() { return onAndroid() && SDKSys::StorageIsOpen(); }
// This and the next two ask the iOS plug-in without looking at the platform, so its answer also
// counts on Android.
bool NativeUtils::LocalNetWorkIsOpen() { return CustomiOSPlugin::LocalNetWorkIsOpen(); }
bool NativeUtils::BlueToothIsOpen() { return CustomiOSPlugin::BlueToothIsOpen(); }
bool NativeUtils::PhotoIsOpen() { return CustomiOSPlugin::PhotoIsOpen(/*checkDetermined=*/false); }
void NativeUtils::GoToAppSetting() { onAndroid() ? SDKSys::GoToAppSetting() : CustomiOSPlugin::GoToAppSetting(); }
void NativeUtils::GoToPushSetting() { onAndroid() ? SDKSys::GoToPushSetting() : CustomiOSPlugin::GoToAppSetting(); }
void NativeUtils::ReqMicPermission(const Delegate<void()>& granted) {
  onAndroid() ? SDKSys::ReqMicPermissions(granted) : CustomiOSPlugin::ReqMicPermission(granted);
}
void NativeUtils::ReqMicPermissionCb() {
  onAndroid() ? SDKSys::ReqMicPermissionsCB() : CustomiOSPlugin::ReqMicPermissionCB();
}
void NativeUtils::ReqStoragePermissionCb() { SDKSys::ReqStoragePermissionCb(); }
void NativeUtils::ReqPhoto() { CustomiOSPlugin::ReqPhoto(); }
void NativeUtils::OnSavePhotoResult(bool success) {
  CSCallLua::AddHintTips(TextData::GetText(success ? kPhotoSavedText : kPhotoNotSavedText));
}
void NativeUtils::CreateSkyvaneSDK() {
  // Off Android the finish event is raised straight away, so that code waiting for it goes on
  // there too.
  onAndroid() ? SDKSys::CreateSkyvaneSDK() : EventSys::AddEventNow(EEventType::SDK_Msg_SkyvaneSDKCreateFinish);
}

// ---- The battery

void NativeUtils::RefreshBatteryData() {
  auto& battery = processState<DeviceBattery>();
  const double now = Clock::time();
  if (now - battery.refreshBatteryTick < refreshBatteryInvertal) return;
  // Stamped before the platform check and the connection, so that a failed connection is also
  // tried again at most once a second. Until a reading succeeds the fields keep their initial -1.
  battery.refreshBatteryTick = now;
  if (!onAndroid() || !battery.connect()) return;
  if (now - battery.recordCapacityTick > recordCapacityInvertal) {
    battery.recordCapacityTick = now;
    // Must run before batteryCapacity is overwritten below, since it saves the value of the
    // previous refresh.
    battery.lastBatteryCapacity = battery.batteryCapacity;
  }
  const float charge = toMA(battery.property(kChargeCounter)), percent = battery.property(kChargePercent);
  // Works out the full capacity from the present charge and its percentage: a counter of 2000000
  // becomes 2000 mAh through toMA, and at 50 percent that gives 2000 / 0.5 = 4000. The check on
  // percent also prevents a division by zero; without usable values the capacity is -1.
  battery.batteryCapacity = percent > 0 && charge >= 0 ? static_cast<int>(charge / (percent / 100)) : -1;
  battery.batteryElectricity = toMA(battery.property(kCurrentNow));
  // Android reports the voltage in thousandths, so 4100 becomes 4.1 V. If the intent lacks the
  // extra, the default gives 0.
  battery.batteryVoltage =
      static_cast<float>(battery.batteryReceive->call("getIntExtra", "voltage", 0).number() / 1000);
}

int NativeUtils::CurrentElectricityCapacity() { return freshBattery().batteryCapacity; }
float NativeUtils::CurrentElectricity() { return freshBattery().batteryElectricity; }
float NativeUtils::CurrentVoltage() { return freshBattery().batteryVoltage; }
// Milliamperes are turned into amperes before multiplying: 500 mA at 4 V gives 0.5 * 4 = 2 W. A
// negative current, which includes the unknown -1, gives -1.
float NativeUtils::Power() { return CurrentElectricity() < 0 ? -1 : CurrentElectricity() / 1000 * CurrentVoltage(); }

float NativeUtils::LeftUsageTime() {
  const DeviceBattery& battery = freshBattery();
  if (battery.batteryElectricity < 0) return -1;
  // The floor of 1 keeps the divisor in the return line above zero when the two capacities are
  // equal or the newer one is larger.
  const double usedPerSecond =
      std::max(battery.lastBatteryCapacity - battery.batteryCapacity, 1) / recordCapacityInvertal;
  return static_cast<float>(battery.batteryCapacity / usedPerSecond / 3600);
}

}  // namespace brelm
