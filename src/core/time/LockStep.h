#pragma once
#include "Ground.h"
#include "math/VInt.h"

namespace brelm {

/// How far a lockstep battle has come.
enum class ENLockStepStage { None = 0, Enter = 1, LoadScene = 2, ReqState = 3, StateSync = 4, Run = 5 };

/// What everybody asks about lockstep, in a header that costs nothing. The battle itself lives in `net/lockstep`, which
/// keeps this up to date.
struct LockStep {
  static constexpr char LOG_NAME[] = "LockStepLog";
  /// The length of a logic frame in seconds.
  static constexpr VInt FRAME_TIME = VInt::Raw(333);

  /// The current map is a lockstep map.
  static bool IsOn() { return Current().isOn; }
  /// The frame by which the map goes: the server's on a lockstep map, the rendered one on others.
  static int Frame();
  /// The server's frame whose logic ran last; 0 before the first.
  static int ServerFrame() { return Current().frame; }
  /// While a battle runs, timers and queued events go by the server's frames.
  static bool IsRunning() { return Current().stage == ENLockStepStage::Run; }
  /// The battle had begun and has lost its link: what it had planned for its next ticks waits for them.
  static bool IsInterrupted();

  /// The logic of a server frame is running.
  static bool IsInLogicTick() { return Current().isInLogicTick; }
  /// The battle's log is being written. Ask before putting a line together is dear.
  static bool IsLogging();
  /// Appends a line to it: the pieces, with nothing between them.
  template <class... Pieces>
  static void Log(const Pieces&... pieces) {
    if (IsLogging()) WriteLog(concat(pieces...));
  }

  // ---- For those who run the battle

  struct Battle {
    bool isOn = false;
    ENLockStepStage stage = ENLockStepStage::None;
    int frame = 0;
    /// From the first frame. Until then `ActorClock` stands at 0.
    bool hasSetActorTime = false;
    bool isInLogicTick = false;
    /// The link was lost since the battle was entered. It stays set after the link is back.
    bool isReconnecting = false;
    Delegate<void(const std::string& line)> writeLog;
  };
  static Battle& Current() { return processState<Battle>(); }

 private:
  static void WriteLog(const std::string& line);
};

}  // namespace brelm
