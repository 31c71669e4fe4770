#pragma once
#include "core/systems/TSingleton.h"

namespace brelm {

/// The maker's own account service.
class BrSDKMgr : public TSingleton<BrSDKMgr> {
 public:
  /// Goes on with the result of the platform's login.
  void LoginCallBack(const std::string& info);
  std::string GetDeviceID() const;
};

}  // namespace brelm
