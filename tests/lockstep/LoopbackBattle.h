#pragma once
#include <deque>
#include <string>
#include <vector>

#include "client/MapStage.h"
#include "net/CNetDealerCB.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepNetMgr.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "net/lockstep/actions/LockStepData.h"
#include "schema/enums/CS_ERRNO.h"
#include "schema/wire/battle.h"

namespace brelm {

/// A battle server in the test's own process. It takes the place of the sockets, and speaks the bytes of the real one.
struct LoopbackBattle {
  static LoopbackBattle& Shared() { return processState<LoopbackBattle>(); }
  static constexpr int kArea = 77, kSeed = 20240229;

  /// An action for the open frame: its type and what follows.
  void add(const std::string& message);
  void add(LockStepActionType type, const FrameAction& info);
  /// As the player with that index would send it.
  void addAs(int roleIndex, LockStepActionType type, const LockStepData& data);
  void closeFrame();
  int openFrame() const { return static_cast<int>(frames.size()); }

  /// The actions of frames 1, 2 ...; the last one is open.
  std::vector<std::vector<std::string>> frames{{}};

  // ---- What a test may spoil
  bool isLinkUp = false, acceptsLink = true, relaysClient = true;
  CS_ERRNO refusal{};
  /// Sent once in place of the missed frames.
  std::optional<std::string> forgedState;

  // ---- What the client has done
  int entries = 0;
  std::vector<std::string> sent;
  Ptr<Object> popup;

  std::deque<Delegate<void()>> underWay;
  NetMsgCallBack onFrameSync;
};

/// The whole client in a duel against a second player, who does what the test adds.
struct LockStepStage : MapStage {
  static constexpr int64_t kOwnRid = 1001, kOtherRid = 1002;
  static constexpr int kOwnIndex = 0, kOtherIndex = 1;
  /// Side by side against monsters.
  static constexpr int kTeamBattle = 4;

  ~LockStepStage();

  /// Enters the area and loads its map. No frame has run yet.
  void connect();
  /// Both players come with the first frame.
  void admitPlayers();
  /// All of that, and on until both stand there.
  void enterDuel();
  /// So many frames of the server, and the rendered frames of that time.
  void tick(int count = 1);

  static CardActor* other();
  static int ranFrame() { return LockStepNetMsgLogic::GetCurServerFrame(); }

  LoopbackBattle& server = LoopbackBattle::Shared();
  double framesPerSecond = 30;
  int map = kArena;
  /// This client is that of the second player, and `other()` its own hero.
  bool isSecondPlayer = false;

 private:
  double owed_ = 0;
};

}  // namespace brelm
