#pragma once

#include "client/OnlineStage.h"
#include "core/time/LockStep.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepNetMgr.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "net/lockstep/actions/LockStepData.h"

namespace brelm {

/// The whole client in a lockstep battle at the stand-in, with a second player who does what the test adds.
struct LockStepStage : OnlineStage {
  static constexpr int kArea = 77;
  static constexpr int64_t kOwnRid = 1001, kOtherRid = 1002;
  static constexpr int kOwnIndex = 0, kOtherIndex = 1;
  /// The map on which they fight side by side.
  static constexpr int kTeamBattle = 4;

  /// Before the start, and after `map` was chosen.
  void allowAutoBattle();
  /// Logs in if need be, enters the area and loads its map. No frame has run yet.
  void connect();
  /// Both players come with the open frame.
  void admitPlayers();
  /// All of that, and on until both stand there.
  void enterDuel();
  /// So many frames of the server, and the rendered frames of that time.
  void tick(int count = 1);
  /// Closes the server's frame, and waits until a client that is connected has the news.
  void closeFrame();

  /// As the second player would send it.
  void addAsOther(LockStepActionType type, const LockStepData& data);
  int entries() { return static_cast<int>(Game().Requests(CS_CMD::CS_AREA_CMD_ENTER).size()); }
  static void loseLink() { LockStepNetMgr::Instance()->OnDisconnect(); }

  static CardActor* other();
  static int ranFrame() { return LockStep::ServerFrame(); }

  standin::BattleServer& server = servers().Battle();
  double framesPerSecond = 30;
  int map = kArena;
  /// This client is that of the second player, and `other()` its own hero.
  bool isSecondPlayer = false;

 private:
  double owed_ = 0;
  int lastMarker_ = 0;
};

}  // namespace brelm
