/*
 * Drives the timer scheduler by hand over two clocks and checks what is called, in which order and
 * when. The fixture turns callbacks into notes on the stage; pass() moves the real and the game
 * clock, runs one UpdateLogic and hands back the notes made since the last look. The scheduler is
 * one shared instance, so the clocks, the lockstep stage and the waiting events are state that the
 * steps of a test build on. A second fixture sets the server's wall clock as well, for dates,
 * zones and times of day.
 */
#include "core/time/TimerSys.h"

#include <gmock/gmock.h>

#include "core/time/ActorClock.h"
#include "core/time/LockStep.h"
#include "core/time/TimeString.h"
#include "engine/scene/Clock.h"
#include "engine/testing/TestStage.h"
#include "net/lockstep/LockStepManager.h"

using namespace brelm;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct TimerSysTest : testing::Test {
  TimerSys::CallBack note(std::string name) {
    // The mark "-1" keeps apart calls that get the event's own number from those that get -1, as a
    // call made inside the adding function or by a wait does.
    return [name](int seq) { TestStage::note(seq == -1 ? name + "-1" : name); };
  }
  /// What was called after so many seconds of real time and as many of game time.
  std::string pass(double real = 0, float game = 0) {
    // Both clocks must stand at the new time before UpdateLogic looks for what is due.
    Clock::advance(real);
    ActorClock::Set(ActorClock::Now() + VInt(game));
    timers.UpdateLogic(VInt::zero);
    return TestStage::takeCalls();
  }
  TestStage stage;
  TimerSys& timers = *TimerSys::Instance();
};

TEST_F(TimerSysTest, FiresWhatIsDueNewestFirst) {
  timers.AddTimerEventByLeftTime(note("a"), 1);
  timers.AddTimerEventByLeftTime(note("b"), 0);
  timers.AddTimerEventByLeftTime(note("real"), 1, true);
  timers.AddFrameEvtByLeftFrame(note("frame"), 0);
  bool isReady = false;
  EXPECT_NE(timers.AddWaitUntilEvent(note("wait"), [&] { return isReady; }), 0);
  EXPECT_EQ(TestStage::takeCalls(), "") << "never inside the adding call";
  // Timers go before frame events, though "frame" was added after "b".
  EXPECT_EQ(pass(), "b frame");
  isReady = true;
  EXPECT_EQ(pass(1), "real wait-1") << "the game clock stands still";
  EXPECT_EQ(pass(0, 1), "a");
  EXPECT_EQ(timers.AddWaitUntilEvent(note("now"), [] { return true; }), 0);
  EXPECT_EQ(TestStage::takeCalls(), "now-1");
}

TEST_F(TimerSysTest, RepeatsTimers) {
  EXPECT_EQ(timers.AddRepeatTimerEvent(note("never"), 1, 0), 0);
  EXPECT_EQ(timers.AddRepeatTimerEvent(note("once"), 1, 1, true), 0);
  EXPECT_EQ(TestStage::takeCalls(), "once-1");
  // Endless, on the real clock, with each gap half the one before: 2, 1, 0.5 and 0.25 seconds, so
  // it is due at 2, 3, 3.5 and 3.75. Steps of 0.25 add up exactly in a double, which lets the
  // times be compared for equality.
  const int shrinking = timers.AddRepeatTimerEvent(note("x"), 2, -1, false, true, 0.5f);
  std::vector<double> times;
  for (double time = 0.25; time < 4; time += 0.25) {
    if (!pass(0.25).empty()) times.push_back(time);
  }
  EXPECT_THAT(times, ElementsAre(2, 3, 3.5, 3.75));
  timers.RemoveTimerEvt(shrinking);
  EXPECT_EQ(pass(10), "");
}

TEST_F(TimerSysTest, RepeatsFrameEventsByCountOrUpToAFrame) {
  stage.frame();
  const int now = Clock::frameCount();
  EXPECT_EQ(timers.AddRepeatFrameEvent(note("x"), 1, 1, true, 0, note("end")), 0);
  // The limit is the current frame, so "y" is not called at all and only its end is, at once.
  EXPECT_EQ(timers.AddRepeatFrameEvent(note("y"), 1, 1, false, now, note("over")), 0);
  EXPECT_EQ(TestStage::takeCalls(), "x-1 end-1 over-1");
  timers.AddRepeatFrameEvent(note("last"), 2, 0, false, now + 5, note("lastEnd"));
  timers.AddRepeatFrameEvent(note("twice"), 1, 2, false, 0, note("twiceEnd"));
  std::string calls;
  for (int i = 0; i < 7; ++i) {
    stage.frame();
    calls += pass() + ";";
  }
  // With frames counted from now, "twice" comes at 1 and 2, "last" at 2 and 4. The next "last"
  // would be at 6, beyond the limit of 5, so its end comes along with the call at 4. In frame 2
  // the later added "twice" goes first.
  EXPECT_EQ(calls, "twice;twice twiceEnd-1 last;;last lastEnd;;;;");
}

TEST_F(TimerSysTest, ARecordIsFoundWhileItIsScheduledAndThenServesTheNextEvent) {
  const int seq = timers.AddTimerEventByLeftTime(note("late"), 5);
  TimerSys::TimerEvent* record = timers.GetTimerEventBySeq(seq);
  ASSERT_NE(record, nullptr);
  EXPECT_EQ(timers.GetFrameEventBySeq(seq), nullptr);
  record->m_destTime = VInt(1);
  EXPECT_EQ(pass(0, 1), "late");
  EXPECT_EQ(timers.GetTimerEventBySeq(seq), nullptr);

  auto unused = timers.GetTimerEvent(note("unused"), 0, 1, false, 1);
  // The pool hands the fired record out again under the next number, so a raw pointer kept past
  // the firing may come to show another event.
  EXPECT_EQ(std::pair(unused.get(), unused->m_seq), std::pair(record, seq + 1));
  timers.RecycleTimerEvent(std::move(unused));
  EXPECT_FALSE(record->m_callBack) << "the pool keeps nothing alive";

  // An event may remove itself from inside its own call, and must be out of the lookup at once.
  const auto endItself = [&](int own) {
    timers.RemoveFrameEvtByLeftFrameHandle(own);
    TestStage::note(timers.GetFrameEventBySeq(own) ? "found" : "gone");
  };
  timers.AddFrameEvent(timers.GetFrameEvent(endItself, 0, 0, -1, 0, nullptr));
  EXPECT_EQ(pass(), "gone");
  EXPECT_EQ(timers.WaitingCount(), 0);
}

TEST_F(TimerSysTest, CancelsWhatIsStillToComeInTheSamePass) {
  const int victim = timers.AddTimerEventByLeftTime(note("victim"), 0);
  // Added later, hence called first, while the victim is due in the same pass. The zero delay of
  // "next" does not bring it into the running pass.
  timers.AddTimerEventByLeftTime(
      [&](int) {
        timers.RemoveTimerEvt(victim);
        timers.AddTimerEventByLeftTime(note("next"), 0);
      },
      0);
  EXPECT_EQ(pass(), "");
  EXPECT_EQ(pass(), "next");
}

TEST_F(TimerSysTest, GoesOnAfterErrors) {
  const auto fail = [](int) { throw InvalidOperation("on purpose"); };
  timers.AddTimerEventByLeftTime(note("a"), 0);
  timers.AddTimerEventByLeftTime(fail, 0);
  EXPECT_EQ(pass(), "a");
  EXPECT_EQ(TestStage::takeErrors().size(), 1u);
  timers.AddFrameEvtByLeftFrame(note("b"), 0);
  timers.AddRepeatFrameEvent(note("c"), 0, 1, false, 0, fail);
  // The error of an end callback leaves UpdateLogic, unlike that of the timer above, which ends in
  // the log. pass() is left before it takes the notes, so the "c" of this pass turns up in the
  // next one, before "b".
  EXPECT_THROW(pass(), InvalidOperation);
  EXPECT_EQ(pass(), "c b") << "what failed at its end is over, the rest waits for the next pass";
  EXPECT_EQ(pass(), "");
}

TEST_F(TimerSysTest, RunsOnTheGameClockInALockstepBattle) {
  LockStep::Current().stage = ENLockStepStage::Run;
  // Asked for the real clock, yet 5 real seconds bring nothing: in this stage game time counts.
  timers.AddTimerEventByLeftTime(note("a"), 1, true);
  timers.Update();
  EXPECT_EQ(pass(5), "");
  EXPECT_EQ(pass(0, 1), "a");
}

TEST_F(TimerSysTest, AFrameEventEndsWithTheBattleWhoseFramesItCounts) {
  LockStep::Current().stage = ENLockStepStage::Run;
  timers.AddFrameEvtByLeftFrame(note("frame"), 1);
  LockStep::Current().stage = ENLockStepStage::None;
  EXPECT_EQ(pass(), "");
  EXPECT_EQ(timers.WaitingCount(), 0);
}

TEST_F(TimerSysTest, DropsTimersAtTheLogout) {
  auto held = make<Object>();
  timers.AddTimerEventByLeftTime([held](int) { TestStage::note("timer"); }, 0);
  timers.AddFrameEvtByLeftFrame(note("frame"), 0);
  timers.Reset();
  // Reset must let go of the callback itself; a copy left behind would hold the object and the
  // count would be 2.
  EXPECT_EQ(held->referenceCount(), 1u);
  EXPECT_EQ(pass(), "frame");
}

struct ServerClockTest : TimerSysTest {
  ServerClockTest() {
    Clock::setUtcTicks(DateTime::FromUnixTime(0).Ticks());
    timers.Update();
  }
  /// Sets the server's wall clock to a time of 6 January 2024.
  void setTime(int hour, int minute, int second) {
    // Midnight in UTC less the zone's offset is midnight in the zone: with 8 hours, 1704499200 -
    // 28800. A second of -1 works too and gives the last second before the minute.
    const int64_t midnight = 1704499200 - timers.UtcNeedSeconds();
    timers.UpdateCurrentDataTime((midnight + hour * 3600 + minute * 60 + second) * 1000);
  }
};

TEST_F(ServerClockTest, FollowsTheDeviceBetweenCorrections) {
  EXPECT_EQ(timers.GetCurrentDateMTimes(), 0);
  EXPECT_EQ(timers.GetCurrentDate().Hour(), 8);
  timers.UpdateCurrentDataTime(5'000);
  EXPECT_EQ(timers.GetCurrentDateMTimes(), 5'000);
  Clock::advance(3);
  timers.Update();
  EXPECT_EQ(timers.GetCurrentDateMTimes(), 8'000);
}

TEST_F(ServerClockTest, KnowsTheCalendarOfItsZone) {
  setTime(23, 59, 59);
  EXPECT_EQ(timers.GetCurrentYear() * 10000 + timers.GetCurrentMonth() * 100 + timers.GetCurrentDay(), 20240106);
  EXPECT_EQ(timers.GetCurrentWeekOfDay(), 6);
  EXPECT_EQ(timers.GetCurrentDayOfYear(), 6);
  EXPECT_EQ(timers.GetCurrentHMSTime(), 86399);
  // Opened 172799 seconds ago, one short of two days, which counts as 1.
  timers.SetOpenServerTime(static_cast<uint32_t>(timers.GetCurrentDateTime() - 2 * 86400 + 1));
  EXPECT_EQ(timers.GetOpenServerDays(), 1);
  timers.SetUTCZone(9);
  EXPECT_EQ(timers.GetCurrentDay(), 7);
  EXPECT_EQ(timers.GetCurrentTimeStr(), "00:59:59");
}

TEST_F(ServerClockTest, CountsTowardsATimeOfDay) {
  const std::tuple<int, double, int> kCases[] = {{-1, 1, 1}, {0, 0, 86400}, {1, 86399, 86399}};
  // At five sharp the two differ: the first gives 0, the second a whole day.
  for (const auto& [second, toFive, toDaily] : kCases) {
    setTime(5, 0, second);
    EXPECT_EQ(timers.GetLeftSecondsByFive(), toFive);
    EXPECT_EQ(timers.GetSecondsToDailyTime(5, 0, 0), toDaily);
  }
  setTime(5, 0, 4);
  const int now = timers.GetCurrentDateTime();
  EXPECT_EQ(timers.GetUtcTime(false, 5, 0, 4), now);
  // 5:00:03 passed a second ago, so false leads to tomorrow's, 86400 - 1 seconds ahead, and true
  // to today's.
  EXPECT_EQ(timers.GetUtcTime(false, 5, 0, 3), now + 86399);
  EXPECT_EQ(timers.GetUtcTime(true, 5, 0, 3), now - 1);
}

TEST_F(ServerClockTest, WaitsOnceForTheNextDayHoweverOftenThePlayerLogsIn) {
  const int before = timers.WaitingCount();
  for (int login = 0; login < 3; ++login) timers.Add5AMEvent();
  EXPECT_EQ(timers.WaitingCount(), before + 1);
  for (int step = 0; step < 3; ++step) pass(86400);
  EXPECT_EQ(timers.WaitingCount(), before + 1) << "it renews itself";
}

TEST(DateTime, KnowsLeapYearsAndTimesBefore1970) {
  EXPECT_EQ(DateTime::FromUnixTime(1709164800).Day(), 29);
  const DateTime before = DateTime::FromUnixTime(-1);
  EXPECT_EQ(before.Year() * 10000 + before.Month() * 100 + before.Day(), 19691231);
  // Hour and second, without the minute: 23 * 100 + 59. A time before 1970 has to be rounded down
  // to its day, not towards zero.
  EXPECT_EQ(before.Hour() * 100 + before.Second(), 2359);
  EXPECT_EQ(DateTime().DayOfWeek(), 1);
}

}  // namespace
