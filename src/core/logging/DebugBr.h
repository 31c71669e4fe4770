#pragma once
#include "Ground.h"

namespace brelm {

/// The developer's log for traces that somebody switches on while hunting a fault. Off at the start.
class DebugBr {
 public:
  static bool& IsDebugOut() { return processState<Switch>().isOn; }

  static void Log(std::string_view message, const Ptr<Object>& context = nullptr) {
    if (IsDebugOut()) engine::Log::plain(message, context);
  }
  static void LogWarning(std::string_view message, const Ptr<Object>& context = nullptr) {
    if (IsDebugOut()) engine::Log::warning(message, context);
  }
  static void LogError(std::string_view message, const Ptr<Object>& context = nullptr) {
    if (IsDebugOut()) engine::Log::error(message, context);
  }
  static void LogException(const ErrorReport& exception, const Ptr<Object>& context = nullptr) {
    if (IsDebugOut()) engine::Log::exception(exception, context);
  }

 private:
  struct Switch {
    bool isOn = false;
  };
};

}  // namespace brelm
