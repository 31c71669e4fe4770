#pragma once
#include <string>

#include "Ground.h"
#include "engine/device/DeviceFacts.h"

namespace brelm {

/// What platform and installation say about the program, asked once and then remembered. After `Init` any thread may
/// read the facts that it names.
class BrApplication {
 public:
  /// Asks for platform, folders, device, identifier and debug build, all that other threads want to know.
  static void Init();

  static Platform platform();
  static bool isDebugBuild();
  static const std::string& identifier();
  static const std::string& applicationVersion();
  static const std::string& devicesName();

  // Folders, without a slash at the end.
  static const std::string& dataPath();
  static const std::string& persistentDataPath();
  static const std::string& streamingAssetsPath();
  static const std::string& temporaryCachePath();

  /// A store is reviewing the client, says the update service.
  static bool& isUnderReview();

  static int targetFrameRate();
  static void setTargetFrameRate(int framesPerSecond);
};

}  // namespace brelm
