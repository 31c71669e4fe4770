#pragma once
#include "battle/GamePassState.h"
#include "battle/triggers/BaseSceneTrigger.h"

namespace brelm {

// Triggers that give and take buffs.

/// Numbers: 1 to give it or else to take it, the monster or 0 for the player's cards, the buff.
class ChangeBuffTrigger : public BaseSceneTrigger {
  bool Execute() override;
};

/// A countdown on the screen, at whose end the bosses get a buff. Numbers: seconds and the buff. Text: the bosses.
class BossBuffCountdown : public BaseSceneTrigger {
 protected:
  void Begin();
  /// True once the time is up.
  bool CountDown(VInt deltaTime);

 private:
  void Show() const;

  VInt leftTime;
  int countDown = 0;
};

/// Counts once, in a boss's room, and sets the bosses on who has opened its door. It gives up when the dungeon moves
/// on.
class BossAddBuffTimerTrigger : public BossBuffCountdown {
  bool Prepare() override;
  bool Execute() override;
  void Update(VInt deltaTime) override;
  bool AreMyBosses(EventArg ids) const;
  void HandleActiveBoss() const;
  void HandleStopCountDown(EventArg ids, EventArg);
  void SetBossDoorActiveRid(EventArg ids, EventArg player);
  void CountDownReached();

  Ptr<GamePassState> m_curState;
  int64_t rid = 0;
};

/// Counts anew at every stage, and is cleared when a boss loses the buff. The boss -1 is every boss.
class BaiHuaAddBuffToBossTrigger : public BossBuffCountdown {
  bool Execute() override;
  void Update(VInt deltaTime) override;
  void EndExecute() override;
  void HandleEnterNextGuanKa(EventArg, EventArg);
  void ClearBuffInfo(EventArg buff, EventArg actor);
  void ForceClearBuffInfo(EventArg, EventArg);

  bool curStateIsOver = true, m_hasGivenBuff = false;
};

}  // namespace brelm
