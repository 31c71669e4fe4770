#pragma once

#include "Ground.h"

namespace brelm {

enum class ePlatformChannel { auto_, guest, google, facebook, gamecenter, vmk, debug, plix, qv, platform_end };

/// Between the ways to log in and the records of the channel configuration.
class BrSDKPlatform {
 public:
  /// Throws IndexOutOfRange.
  static std::string GetPlatfromName(ePlatformChannel channel);
  static std::string GetGameDataKeyByLoginType(const std::string& loginType);
  static std::string GetBrSDKParamLogin(const std::string& key);
};

}  // namespace brelm
