#pragma once

#include "Ground.h"

namespace brelm {

/// The bridge to Android.
class SDKSys {
 public:
  static std::string GetNetWorkType();
  static std::string GetIMEI();
  static std::string GetIMSI();
  static std::string GetAndroidId();
};

}  // namespace brelm
