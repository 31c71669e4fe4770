#pragma once
#include "Ground.h"

namespace brelm {

/// How far a lockstep battle has come.
enum class ENLockStepStage { None = 0, Enter = 1, LoadScene = 2, ReqState = 3, StateSync = 4, Run = 5 };

/// What all of battle logic asks about lockstep, in a header that costs nothing.
struct LockStep {
  static constexpr char LOG_NAME[] = "LockStepLog";

  /// The current map is a lockstep map.
  static bool IsOn();
  /// The server's frame on a lockstep map, the rendered frame on others.
  static int Frame();

  /// The logic of a server frame is running.
  static bool IsInLogicTick();
  /// The battle's log is being written. Ask before putting a line together is dear.
  static bool IsLogging();
  /// Appends a line to it: the pieces, with nothing between them.
  template <class... Pieces>
  static void Log(const Pieces&... pieces) {
    if (IsLogging()) WriteLog(concat(pieces...));
  }

 private:
  static void WriteLog(const std::string& line);
};

}  // namespace brelm
