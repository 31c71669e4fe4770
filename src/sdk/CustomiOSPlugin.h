#pragma once
#include <string>

namespace brelm {

/// The program's own plug-in on iOS.
class CustomiOSPlugin {
 public:
  static std::string GetIDFV();
  /// The address as it is reached on a network that has only IPv6.
  static std::string getIPType(const std::string& address, const std::string& port);
  /// Asks the attribution service where the installation came from.
  static void ReqASAJsonStr(const std::string& token);
  static void SaveASAJsonStr(const std::string& record, const std::string& error);
  static void SetUserAgent(const std::string& userAgent);
};

}  // namespace brelm
