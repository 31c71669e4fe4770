#pragma once
#include <string>

namespace brelm {

/// Sends files to the developers' work chat.
class TolkuoBotTool {
 public:
  /// Zipped, under that name, to the address of `ClientConfig::LOG_BOT_URL`. The player sees the tip if it fails.
  static void PushFile(const std::string& filePath, const std::string& uploadName, const std::string& key,
                       const std::string& failTip);
  /// As it is, and without a tip.
  static void PushFileNoZip(const std::string& filePath, const std::string& key);
};

}  // namespace brelm
