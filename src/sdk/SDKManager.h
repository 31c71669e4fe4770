#pragma once
#include "Ground.h"

namespace brelm {

/// The face of all platform services.
class SDKManager {
 public:
  /// Tells the crash reports who plays.
  static void SetTrevlyUserId(const std::string& rid);
};

}  // namespace brelm
