#include "net/lockstep/LockStepStage.h"

namespace brelm {
namespace {

TEST(LockStepScripts, ReadTheClockSwitchCardsAndLeave) {
  LockStepStage duel;
  duel.map = duel.kTeamBattle;
  duel.enterDuel();
  const auto holds = [&](const char* truth) { return duel.script(concat("local W = WrapSys; return ", truth)) == true; };
  duel.tick(150);
  EXPECT_TRUE(holds("W.GetIsLockStepServer() and W.GetLockStepBattleVoiceParams()[1] == 77"));
  EXPECT_TRUE(holds("W.GetPVPBattlePassTime() > 0 and W.GetPVPBattleLeftTime() < W.GetPVPBattelAllTime()"));

  // A switch happens when the server's frame brings it back.
  EXPECT_TRUE(holds("W.ChangeFightCard(102, 0) and W.GetCurrentCardId() == 101"));
  EXPECT_TRUE(duel.await([&] { return duel.tick(), holds("W.GetCurrentCardId() == 102"); }));

  duel.script("classes.LockStepManager.Instance:AddNeedServerCaulDead(5)");
  EXPECT_TRUE(LockStepManager::Instance()->isNeedServerCaulDead(5));
  duel.script("WrapSys.SendSurrenderAction(); WrapSys.ReqExitFrameAsyncArea()");
  EXPECT_FALSE(LockStepNetMgr::Instance()->CheckConnected());
}

}  // namespace

}  // namespace brelm
