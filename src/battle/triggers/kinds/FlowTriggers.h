#pragma once
#include "battle/GamePassState.h"
#include "battle/triggers/BaseSceneTrigger.h"

namespace brelm {

// Triggers that move a dungeon on, and end it.

/// Counts down to the next state, and gives up if the dungeon moves on by itself. Numbers: seconds, 1 to show them.
/// Text: their title.
class SceneNextStateTimerTrigger : public BaseSceneTrigger {
 protected:
  bool Execute() override;
  void Update(VInt deltaTime) override;
  virtual VInt Length() const { return Number(0); }
  virtual void Show(int seconds) const;
  virtual void CountDownReached(bool isReached);

  VInt leftTime;

 private:
  int countDown = 0;
  Ptr<GamePassState> m_curState;
};

/// The same before the next layer of a team's trial. The scripts move on.
class SlPVEStartNextLayerTrigger : public SceneNextStateTimerTrigger {
  VInt Length() const override;
  void Show(int seconds) const override;
  void CountDownReached(bool isReached) override;
};

/// Announces the result. Numbers: 0 for victory or 1 for defeat, and seconds to count down first.
class SceneFinishTrigger : public BaseSceneTrigger {
  bool Execute() override;
  void Update(VInt deltaTime) override;
  void Release() override { StopListening(); }
  void CountDownReached();
  void OnStop(EventArg, EventArg) { CountDownReached(); }
  void OnPause(EventArg, EventArg) { b_Pause = true; }
  void OnContinue(EventArg, EventArg) { b_Pause = false; }

  VInt leftTime;
  int countDown = 0;
  bool b_Pause = false, isStop = false;
};

/// Shows the time of the fight. Numbers: seconds, which count up unless they are above 0, and those of the alarm.
class AddTimeTrigger : public BaseSceneTrigger {
  bool Execute() override;
  void Update(VInt deltaTime) override;
  void Show(int seconds);

  /// One clock is on the screen: the trigger that came last sets it for all.
  struct Clock {
    VInt endTime;
  };
  VInt lastTime;
  int oldCD = 0;
  bool isStop = true;
};

/// Number: 1 for the next pass, else the next state. Some modes show a screen between their stages.
class SceneNextStateTrigger : public BaseSceneTrigger {
 public:
  void SetStateExecute();

 private:
  bool Execute() override;
  void Release() override;
  void OnStageScreenClosed(EventArg, EventArg) { SetStateExecute(); }

  bool m_isWaiting = false;
};

/// Number: 1 for the next pass, else the next state.
class SceneEnmyNumTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Numbers: pass and batch.
class SceneSkipStateTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Number: 1 lets the monsters fight, else they stand by.
class SceneLevelNormalTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
class SceneMonsterStandby : public BaseSceneTrigger {
  bool Execute() override;
};
/// Numbers: the marks.
class SceneMarkEndTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// The next state after as many seconds as its first condition's first number. No kind has it.
class InitTimerTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Numbers: 1 and the switch for all AI; or 0, and the fight is over.
class StopMonsterDamageTrigger : public BaseSceneTrigger {
  bool Execute() override;
};

}  // namespace brelm
