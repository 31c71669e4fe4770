/*
 * Checks who may change the speed of the game and which clock the counters follow. Requests carry
 * a kind, and a running stronger kind turns weaker ones away; the scale that wins is multiplied by
 * a base scale and written to the engine's clock. Frame times come from that clock, or from
 * lockstep when it is on.
 */
#include "core/time/TimeScaleSys.h"

#include <gtest/gtest.h>

#include "actors/GameActorMgr.h"
#include "core/time/GameTime.h"
#include "core/time/LockStep.h"
#include "core/time/TimeCount.h"
#include "engine/scene/Clock.h"
#include "engine/testing/TestStage.h"

using namespace brelm;

namespace {

struct TimeScaleSysTest : testing::Test {
  bool ask(TSTypeState what, TimeScaleType kind, float scale, TimeScaleType after = TimeScaleType::None) {
    return system.SetTimeScale({kind, after, VInt(scale), what});
  }
  TestStage stage;
  // Declared after the stage, so the stage already exists when the system is fetched.
  TimeScaleSys& system = *TimeScaleSys::Instance();
};

TEST_F(TimeScaleSysTest, LetsStrongerEffectsPrevail) {
  using enum TSTypeState;
  using enum TimeScaleType;
  EXPECT_TRUE(ask(Start, SkillBullet, 0.3f));
  EXPECT_FLOAT_EQ(Clock::timeScale(), 0.3f);
  EXPECT_FALSE(ask(Start, SkillBullet, 0.5f));
  EXPECT_TRUE(ask(Start, EliteDeath, 0.1f));
  // Both requests are made, because the second is skipped only if the first is granted. A weaker
  // kind can neither start nor end anything while EliteDeath holds.
  EXPECT_FALSE(ask(Start, SkillBullet, 0.3f) || ask(Revert, SkillBullet, 1));
  // A negative scale ends the kind without touching the clock, which therefore stays at 0.1.
  EXPECT_FALSE(ask(Revert, EliteDeath, -1)) << "the kind goes, the scale stays";
  EXPECT_EQ(system.ScaleType(), None);
  EXPECT_FLOAT_EQ(Clock::timeScale(), 0.1f);
  EXPECT_TRUE(ask(Start, Pause, 0));
  EXPECT_TRUE(ask(Revert, SkillBullet, 1)) << "handed to who ends the pause";
  EXPECT_TRUE(ask(Set, Pause, 0.3f, SkillBullet));
  EXPECT_EQ(system.ScaleType(), SkillBullet);
}

TEST_F(TimeScaleSysTest, MultipliesTheBaseScale) {
  system.SetBaseTimeScale(VInt(2));
  ask(TSTypeState::Start, TimeScaleType::Victory, 0.5f);
  // The clock gets the product, 2 * 0.5 = 1.
  EXPECT_EQ(Clock::timeScale(), 1);
  system.SetBaseTimeScale(VInt::zero);
  EXPECT_EQ(system.TimeScale(), VInt::One);
  EXPECT_EQ(TestStage::takeErrors(), std::vector<std::string>{" BaseTimeScale Error Set zero "});
  system.SetBaseTimeScale(VInt(4));
  // This value leaves the base out: it is still 0.5 although the base is 4.
  EXPECT_EQ(TimeScaleSys::PublcTimeScale(), VInt(0.5f));
  system.Release();
  EXPECT_EQ(Clock::timeScale(), 1);
}

TEST_F(TimeScaleSysTest, CountsFramesAsTheMapDoes) {
  stage.frame(0.5);
  EXPECT_EQ(TimeScaleSys::FrameCount(), Clock::frameCount());
  EXPECT_EQ(TimeScaleSys::DeltaTime(), VInt(0.5f));
  LockStep::Current().isOn = true;
  // No frame ran in between, so the new value comes from the switch alone.
  EXPECT_EQ(TimeScaleSys::DeltaTime(), VInt::Raw(333));
}

TEST_F(TimeScaleSysTest, CountsDownOnTheChosenClock) {
  TimeCount game(TimeCountType::ScaledNormal), real(2), standard;
  for (TimeCount* count : {&game, &real, &standard}) count->SetValue(5);
  // The two clocks move by different amounts to tell the counters apart. 5 - 7 stops at 0, 5 - 1
  // gives 4, and the scaled clock did not move.
  GameTime::Shared().m_unScaledRealTime += 7;
  GameTime::Shared().m_realTime += 1;
  EXPECT_EQ(game.Value(), 5);
  EXPECT_EQ(real.Value(), 0);
  EXPECT_EQ(standard.Value(), 4);
}

TEST_F(TimeScaleSysTest, ARefusedBaseChangesNothing) {
  system.SetBaseTimeScale(-1);
  EXPECT_EQ(system.BaseTimeScale(), VInt::One);
  EXPECT_TRUE(ask(TSTypeState::Start, TimeScaleType::SkillBullet, 0.5f));
}

}  // namespace
