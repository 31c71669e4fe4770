#pragma once

#include "Ground.h"

namespace brelm {

/// Who may allow what.
enum class PrivateType { Mic = 1, Push = 2, Phone = 10, Storage = 11, LocalNetWork = 20, BlueTooth = 21, Photo = 22 };

/// What the game wants of the device, whatever the platform: each operation asks Android or iOS, and has a fixed answer
/// elsewhere. Main thread only.
class NativeUtils {
 public:
  // ---- Memory, in megabytes
  /// All of it where the device does not tell.
  static int64_t GetRemainMemory();
  /// The same, at most 300 seconds old for timer 0 and 10 for timer 1.
  static int64_t GetRemainMemoryByTimer(int timer);
  static int GettCurrentProcessMemoryImmediately();
  /// Asking takes its time, so the last answer stands until the player has kept still for three seconds.
  static int GettCurrentProcessMemory();
  /// The player has touched something.
  static void OnPressNotified();

  // ---- Storage, in bytes
  static int64_t GetStorageFreeSize();
  static bool CheckFreeSizeEnough(int64_t size) { return size < GetStorageFreeSize(); }

  // ---- What it is
  static bool CheckEmulator();
  static std::string GetDeviceTypeName();
  static std::string GetDeviceName();
  static std::string GetTeleCom();
  static std::string GetUserAgent();
  /// What a notch takes, in pixels.
  static int GetWindowOffset();

  // ---- Permissions
  static bool MicIsOpen();
  static bool PushIsOpen();
  static bool PhoneIsOpen();
  static bool StorageIsOpen();
  static bool LocalNetWorkIsOpen();
  static bool BlueToothIsOpen();
  static bool PhotoIsOpen();
  static void GoToAppSetting();
  static void GoToPushSetting();
  static void ReqMicPermission(const Delegate<void()>& granted);
  static void ReqPhoto();

  /// Ends in the event `SDK_Msg_SkyvaneSDKCreateFinish`.
  static void CreateSkyvaneSDK();

  // ---- Answers of the device
  static void OnSavePhotoResult(bool success);
  static void ReqMicPermissionCb();
  static void ReqStoragePermissionCb();

  // ---- The battery, read once a second at most; -1 where the device does not tell
  /// Devices answer in thousandths or in millionths, and only the size says which.
  static float toMA(float value) { return value < 10000 ? value : value / 1000; }
  static void RefreshBatteryData();
  /// In mAh, mA, V, W and hours.
  static int CurrentElectricityCapacity();
  static float CurrentElectricity();
  static float CurrentVoltage();
  static float Power();
  static float LeftUsageTime();
};

}  // namespace brelm
