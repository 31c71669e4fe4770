#pragma once
#include "Ground.h"

namespace brelm::GenericPool {

/// What the pools have to tell their developer.
struct Logger {
  static void Debug(std::string_view msg) { Log::plain(msg); }
  static void Warning(std::string_view msg) { Log::warning(msg); }
  static void Error(std::string_view msg) { Log::error(msg); }
};

}  // namespace brelm::GenericPool
