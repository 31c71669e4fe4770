#pragma once
#include "core/systems/TSingleton.h"

namespace brelm {

/// The maker's own account service.
class BrSDKMgr : public TSingleton<BrSDKMgr> {
 public:
  void GetDir(const std::string& appName, uint32_t timeStamp, const std::string& sign,
              const Delegate<void(const std::string&)>& onSuccess, const Delegate<void()>& onFailure);
  std::string GetDeviceModel() const;
  std::string GetDeviceOS() const;
  /// Goes on with the result of the platform's login.
  void LoginCallBack(const std::string& info);
  std::string GetDeviceID() const;
};

}  // namespace brelm
