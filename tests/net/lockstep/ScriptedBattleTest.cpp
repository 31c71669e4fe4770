/*
 * Plays one duel through the Lua functions that scripts call, and checks what they answer against
 * the server and the managers. The steps share one stage, so their order counts: the clock needs
 * ticks behind it, and the surrender comes last because it ends the connection.
 */
#include "net/lockstep/LockStepStage.h"

namespace brelm {
namespace {

TEST(LockStepScripts, ReadTheClockSwitchCardsAndLeave) {
  LockStepStage duel;
  duel.enterDuel();
  const auto holds = [&](const char* truth) {
    return duel.script(concat("local W = WrapSys; return ", truth)) == true;
  };
  duel.tick(150);
  EXPECT_TRUE(holds("W.GetIsLockStepServer() and W.GetLockStepBattleVoiceParams()[1] == 77"));
  EXPECT_TRUE(holds("W.GetPVPBattlePassTime() > 0 and W.GetPVPBattleLeftTime() < W.GetPVPBattelAllTime()"));

  // A switch happens when the server's frame brings it back.
  const size_t before = duel.server.Received().size();
  ASSERT_TRUE(holds("W.ChangeFightCard(102, 0)"));
  // The request was accepted, yet card 101 still fights until the frame returns.
  EXPECT_TRUE(holds("W.GetCurrentCardId() == 101"));
  ASSERT_TRUE(duel.await([&] { return duel.server.Received().size() > before; }));
  duel.tick(45);
  EXPECT_TRUE(holds("W.GetCurrentCardId() == 102"));

  duel.script("classes.LockStepManager.Instance:AddNeedServerCaulDead(5)");
  EXPECT_TRUE(LockStepManager::Instance()->isNeedServerCaulDead(5));
  duel.script("WrapSys.SendSurrenderAction(); WrapSys.ReqExitFrameAsyncArea()");
  EXPECT_FALSE(LockStepNetMgr::Instance()->CheckConnected());
}

}  // namespace

}  // namespace brelm
