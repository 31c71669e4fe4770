#pragma once

namespace brelm {

/// What the game wants of the device, whatever the platform.
class NativeUtils {
 public:
  static std::string GetTeleCom();
  /// In megabytes.
  static int GettCurrentProcessMemoryImmediately();
  /// The player has touched something.
  static void OnPressNotified();

  // Answers of the device.
  static void OnSavePhotoResult(bool success);
  static void ReqMicPermissionCb();
  static void ReqStoragePermissionCb();
};

}  // namespace brelm
