#pragma once
#include <string>

namespace brelm {

/// The program's own plug-in on iOS.
class CustomiOSPlugin {
 public:
  /// Asks the attribution service where the installation came from.
  static void ReqASAJsonStr(const std::string& token);
  static void SaveASAJsonStr(const std::string& record, const std::string& error);
  static void SetUserAgent(const std::string& userAgent);
};

}  // namespace brelm
