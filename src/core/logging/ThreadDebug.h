#pragma once
#include <string_view>

#include "Ground.h"

namespace brelm {

/// The developer's log for other threads: their messages wait, with the calls that led to them, until the main thread
/// writes one of each kind per frame.
class ThreadDebug {
 public:
  /// Nothing is kept while the log lets only errors through.
  static void Log(std::string_view message);
  static void LogError(std::string_view message);
  static void OnUpdate();
};

}  // namespace brelm
