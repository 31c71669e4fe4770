#pragma once
#include <string>
#include <vector>

#include "engine/base/Log.h"

namespace engine {

/// A process of its own for one test: every state is new, time moves only when the test says so (from the beginning of
/// 2020, UTC), the log is kept instead of printed. Make one first in each test; it cleans up when it goes.
class TestStage {
 public:
  TestStage();
  ~TestStage();
  TestStage(const TestStage&) = delete;
  TestStage& operator=(const TestStage&) = delete;

  /// Lets the time pass and runs one frame.
  void frame(double seconds = 0.02);
  void frames(int count, double seconds = 0.02);

  /// Notes a call, from anywhere in the test.
  static void note(const std::string& call);
  /// What was noted since the last time, separated by blanks.
  static std::string takeCalls();

  /// Errors and exceptions that were logged since the last time.
  static std::vector<std::string> takeErrors();
  /// Every line of the log since the last time.
  static std::vector<Log::Line> takeLog();
};

}  // namespace engine
