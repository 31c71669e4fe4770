#pragma once
#include "Ground.h"

namespace brelm {

/// The developer's log behind two switches. The start-up sets the first one from the client's configuration.
class Debugger {
 public:
  static bool& mEnableLog() { return processState<Switches>().log; }
  static bool& mEnableErrorLog() { return processState<Switches>().errorLog; }

  static void Log(std::string_view message) {
    if (mEnableLog()) engine::Log::plain(message);
  }
  static void LogWarning(std::string_view message) {
    if (mEnableLog()) engine::Log::warning(message);
  }
  static void LogError(std::string_view message) {
    if (mEnableErrorLog()) engine::Log::error(message);
  }

 private:
  struct Switches {
    bool log = true, errorLog = true;
  };
};

}  // namespace brelm
