#include "net/lockstep/LockStepStage.h"

#include "battle/teams/BattleContextMgr.h"
#include "battle/teams/BattleTeamMgr.h"
#include "net/lockstep/LSStream.h"
#include "net/lockstep/LockStepEnterBattle.h"
#include "net/lockstep/actions/LockStepAction.h"
#include "records/Codec.h"
#include "schema/enums/CardTeamType.h"
#include "schema/wire/battle.h"
#include "schema/wire/envelope.h"
#include "schema/wire/shared_cards.h"

namespace brelm {

void LockStepStage::allowAutoBattle() {
  addRows("ResAutoBattleList", concat("- {ID: ", map, ", difficulty: '', Aiview: 10000}"));
}

void LockStepStage::connect() {
  if (state() == EGameStateType::StateNone || !isLoggedIn()) logIn();
  const std::string player = isSecondPlayer ? concat(kOtherRid, ", 2") : concat(kOwnRid, ", 1");
  script(concat("local area, map = ", kArea, ", ", map, "; local rid, camp = ", player) + R"(
    Account.PlayAlone(rid)
    BattleFieldSys:Enter(area, map, camp))");
  const auto noteMarker = [this](const Ptr<SCPackage>& push) {
    const FrameSyncItem& item = *push->body->frameSyncItem;
    if (item.action == static_cast<int>(LockStepActionType::eSerevr_Frame)) lastMarker_ = item.frame;
  };
  LockStepNetMgr::Instance()->RegisterMsgHandler(static_cast<int>(CS_CMD::SC_AREA_CMD_FRAME_SYNC_PUSH), noteMarker,
                                                 false, true);
  if (!await(&LockStepNetMsgLogic::CheckCanPreMove) ||
      !runUntil([] { return LockStepManager::Instance()->m_EnterMap->IsEnterFinish(); })) {
    throw InvalidOperation("The arena has not loaded\n" + joinText(TestStage::takeErrors(), "\n"));
  }
}

void LockStepStage::admitPlayers() { server.Admit({{kOwnRid}, {kOtherRid}}, 300); }

void LockStepStage::enterDuel() {
  connect();
  admitPlayers();
  const auto isShown = [](const CardActor* card) { return card && card->gameObject(); };
  while (!isShown(hero()) || !isShown(other()) || ranFrame() < 10) {
    // Bounds the wait, so that a battle that never starts ends in an error with the collected
    // messages and not in a hang.
    if (server.OpenFrame() > 600)
      throw InvalidOperation("The players have not come\n" + joinText(TestStage::takeErrors(), "\n"));
    tick();
  }
}

void LockStepStage::tick(int count) {
  for (; count > 0; --count) {
    closeFrame();
    // The fraction of a rendered frame carries over in owed_. Where a server frame is worth 0.4 of
    // one, two ticks render nothing, the third renders one and 0.2 stays owed. Comparing with
    // 0.999 forgives rounding in the sums.
    for (owed_ += framesPerSecond * kFrame; owed_ > 0.999; --owed_) stage.frame(1 / framesPerSecond);
  }
}

void LockStepStage::closeFrame() {
  const int frame = server.OpenFrame();
  // Asked first: a client that registers a moment after the frame was closed never gets its marker.
  const auto& channel = LockStepNetMgr::Instance();
  const bool isExpected = channel->CheckConnected();
  server.CloseFrame();
  // The other threads get a moment in any case. No frame is rendered meanwhile, so that their rate is the test's.
  const auto isOnItsWay = [&] { return isExpected && channel->CheckConnected() && lastMarker_ < frame; };
  for (int wait = 0; wait < 3 || (isOnItsWay() && wait < 10000); ++wait) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    // Messages have to be handled here, noteMarker among them, since no rendered frame does it
    // during the wait.
    channel->Update();
  }
}

void LockStepStage::addAsOther(LockStepActionType type, const LockStepData& data) {
  const auto pack = make<CSPackage>();
  pack->body = LockStepManager::Instance()->GetAction(type)->GetActionString(data, type);
  // Without the head that the link replaces.
  std::string action = LSStream::Pack(pack, 0).value().substr(3);
  // Only some actions say who acts. Of the others that byte is part of what they are about.
  constexpr char kAnybody = 99;
  std::string byHim = action;
  // A trial byte shows whether the second one is a role: if 99 comes back as role_index, the real
  // action gets the second player's index there, else its bytes stay as they were.
  byHim.at(1) = kAnybody;
  const int size = static_cast<int>(action.size());
  if (LSStream::UnPackAction(action[0], byHim, 1, size - 1)->role_index == kAnybody) action.at(1) = kOtherIndex;
  server.Add(action);
}

CardActor* LockStepStage::other() { return BattleTeamMgr::Instance()->GetMainCard(kOtherRid); }

}  // namespace brelm
