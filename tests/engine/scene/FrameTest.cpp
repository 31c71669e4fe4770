/*
 * Checks the order of calls within a frame, the clocks, and how requests and routines wait.
 * Callbacks note words in the TestStage, stage.frame() runs one frame of the given seconds, and
 * the test compares all words since the last takeCalls(), which empties the list. An expected text
 * thus also proves what was not called. The routine tests add a host that notes the number of each
 * frame, which shows in which frame a routine went on.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Threads.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Engine.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/FrameTimes.h"
#include "engine/scene/Request.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

void note(const std::string& call) { TestStage::note(call); }

class FrameTest : public testing::Test {
 protected:
  TestStage stage;
};

/// Done when told; counts as an asset.
class Errand : public Request {
 public:
  // An errand is under way as soon as it is made, and with isReady left true it is done in the
  // next frame.
  explicit Errand(Kind kind = Kind::Asset) : Request(kind) { begin(); }
  using Kind = Request::Kind;
  bool isReady = true;

 private:
  bool poll() override { return isReady; }
  // Noted only when completeNow() forces the end; an errand that poll() finds ready completes
  // without it.
  void finish() override { note("finish"); }
};

// A frame of 0.04 s holds two fixed steps of 0.02 s, hence "fixed contacts" twice. The work is
// added in a mixed order, so only the step it belongs to can put it in its place.
TEST_F(FrameTest, TheStepsFollowEachOther) {
  class Everything : public Component {
    // Both routines run to their first wait right here, so their first words fall into the frame
    // that follows.
    void onWake() override { startRoutine(inFrame()), startRoutine(atEnd()); }
    void onStart() override { note("start"); }
    void onFixedStep() override { note("fixed"); }
    void onFrame() override { note("frame"); }
    void onLateFrame() override { note("late"); }
    void onDebugGui() override { note("gui"); }
    void onDestroy() override { note("destroy"); }
    Routine inFrame() {
      co_yield nextFrame;
      note("routine");
    }
    Routine atEnd() {
      co_yield endOfFrame;
      note("end");
      // Takes effect when the frame ends, after "end" and before "clean"; the routine goes with
      // its object and does not reach its last note.
      destroy(object());
      co_yield endOfFrame;
      note("never");
    }
  };
  const auto object = SceneObject::create("o");
  object->addComponent<Everything>();
  const auto errand = make<Errand>();
  errand->addCompleted([](const Ptr<Request>&) { note("completed"); });
  MainThread::post([] { note("posted"); });
  const std::pair<FrameStep, const char*> added[] = {
      {FrameStep::Render, "render"},       {FrameStep::Contacts, "contacts"}, {FrameStep::Panels, "panels"},
      {FrameStep::Animation, "animation"}, {FrameStep::Input, "input"},       {FrameStep::Completions, "media"},
      {FrameStep::CleanUp, "clean"},
  };
  for (const auto& [step, name] : added) FrameLoop::add(step, [name = name] { note(name); });

  stage.frame(0.04);
  EXPECT_EQ(stage.takeCalls(),
            "posted start fixed contacts fixed contacts input frame routine completed media animation late panels "
            "render gui end destroy clean");
}

// The entry with order 2 is added first and still runs last. The two with order 1 run as they were
// added, and the error of the first keeps neither "1" nor "2" from running.
TEST_F(FrameTest, AddedWorkRunsByOrderAndSurvivesErrors) {
  // Has a name because remove() needs the same delegate again.
  const Delegate<void()> second = [] { note("2"); };
  FrameLoop::add(FrameStep::Render, second, 2);
  FrameLoop::add(
      FrameStep::Render, [] { throw InvalidOperation("broken"); }, 1);
  FrameLoop::add(
      FrameStep::Render, [] { note("1"); }, 1);
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "1 2");
  EXPECT_EQ(stage.takeErrors().size(), 1u);
  FrameLoop::remove(FrameStep::Render, second);
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "1");
  // Without drawing the Render step is left out, and with it the work added there.
  FrameLoop::setDrawing(false);
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "");
}

class Runner : public Component {
 public:
  std::string name;
  void onStart() override { note(name + ".start"); }
  void onFrame() override { note(name); }
  void onLateFrame() override { note(name + ".late"); }
};

// Early has the order -1 and is called before the others in each of the three passes, though it
// was added last.
TEST_F(FrameTest, FrameCallbacksRunByOrderNumberThenByCreation) {
  class Early : public Runner {};
  registerComponent<Runner>("Runner");
  registerComponent<Early, Runner>("Early").order(-1);
  const auto object = SceneObject::create("o");
  const auto a = object->addComponent<Runner>(), b = object->addComponent<Runner>();
  const auto c = object->addComponent<Early>();
  a->name = "a", b->name = "b", c->name = "c";
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "c.start a.start b.start c a b c.late a.late b.late");
  a->setEnabled(false);
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "c b c.late b.late");
  // Back on, a takes its old place before b, as creation counts and not the time of enabling; it
  // does not start again.
  a->setEnabled(true);
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "c a b c.late a.late b.late");
}

// The runner is made in the middle of the onFrame pass, so it misses that one, but the later start
// and late passes of the same frame take it in. Its name is set in time because onStart does not
// run within addComponent.
TEST_F(FrameTest, WhatIsMadeDuringAPassJoinsTheNextOfEachKind) {
  class Maker : public Component {
    void onFrame() override {
      if (object()->component<Runner>()) return;
      object()->addComponent<Runner>()->name = "new";
      note("made");
    }
  };
  SceneObject::create("o")->addComponent<Maker>();
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "made new.start new.late");
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "new new.late");
}

// Game time is 0.4 + 1 * 0.5 + 1 * 0 = 0.9, while real time adds the full lengths: 0.4 + 1 + 1 =
// 2.4.
TEST_F(FrameTest, AllClocksMoveTogether) {
  Clock::setUtcTicks(100 * Clock::kTicksPerSecond);
  Clock::setZoneOffset(3600);
  stage.frame(0.4);
  EXPECT_EQ(Clock::frameCount(), 1);
  EXPECT_FLOAT_EQ(Clock::delta(), 0.4f);
  EXPECT_DOUBLE_EQ(Clock::fixedTime(), 0.4);
  Clock::setTimeScale(0.5);
  stage.frame(1);
  EXPECT_FLOAT_EQ(Clock::delta(), 0.5f);
  EXPECT_FLOAT_EQ(Clock::unscaledDelta(), 1);
  EXPECT_DOUBLE_EQ(Clock::time(), 0.9);
  Clock::setTimeScale(0);
  stage.frame(1);
  EXPECT_DOUBLE_EQ(Clock::time(), 0.9);
  EXPECT_DOUBLE_EQ(Clock::fixedTime(), 0.9);
  EXPECT_DOUBLE_EQ(Clock::realTime(), 2.4);
  // 100 s at the start and 2.4 s of real time are 102.4 s of 10,000,000 ticks each; the zone adds
  // 3600 s, or 36,000,000,000 ticks.
  EXPECT_EQ(Clock::utcTicks(), 1'024'000'000);
  EXPECT_EQ(Clock::localTicks(), 37'024'000'000);
  EXPECT_THROW(Clock::setTimeScale(-1), InvalidArgument);
}

// 100 frames of 0.01 s give exactly 50 steps of 0.02 s, with none lost to rounding. A frame of an
// hour gives 50 more and not 180,000, so a long halt does not bring a flood of steps.
TEST_F(FrameTest, FiftyFixedStepsAreExactlyOneSecondAndTheMostThatIsMadeUp) {
  int steps = 0;
  FrameLoop::add(FrameStep::Contacts, [&steps] { ++steps; });
  stage.frames(100, 0.01);
  EXPECT_EQ(steps, 50);
  stage.frame(3600);
  EXPECT_EQ(steps, 100);
}

// ---- Requests

TEST_F(FrameTest, RequestsCompleteTogetherInALaterFrame) {
  // The "?" would show a handler that is called before its request counts as done.
  const auto handler = [](const char* name) {
    return [name](const Ptr<Request>& request) { note(name + std::string(request->isDone() ? "" : "?")); };
  };
  const auto scene = make<Errand>(Errand::Kind::Scene), slow = make<Errand>(),
             bundle = make<Errand>(Errand::Kind::Bundle);
  slow->isReady = false;
  const Request::Handler removed = handler("removed");
  scene->addCompleted(removed);
  scene->addCompleted(handler("scene"));
  scene->removeCompleted(removed);
  slow->addCompleted(handler("slow"));
  bundle->addCompleted(handler("bundle"));
  EXPECT_FALSE(scene->isDone());
  stage.frame();
  // The bundle was made last and is still first, so it is not the order of making that counts. The
  // removed handler is silent, and slow is still waiting.
  EXPECT_EQ(stage.takeCalls(), "bundle scene");
  // On a request that is done, a handler is called at once, without a frame.
  scene->addCompleted(handler("late"));
  EXPECT_EQ(stage.takeCalls(), "late");
  EXPECT_LT(slow->progress(), 1);
  // Ends the request although poll() would still say no: finish comes first, then the handlers.
  // The second call does nothing.
  slow->completeNow();
  slow->completeNow();
  EXPECT_EQ(stage.takeCalls(), "finish slow");
  EXPECT_EQ(slow->progress(), 1);
}

// Input comes before Completions in a frame, so this errand could be done in the very frame that
// made it; it has to wait for the next.
TEST_F(FrameTest, ARequestStartedInAFrameIsNotDoneInIt) {
  Ptr<Errand> errand;
  FrameLoop::add(FrameStep::Input, [&] {
    if (!errand) errand = make<Errand>();
  });
  stage.frame();
  EXPECT_FALSE(errand->isDone());
  stage.frame();
  EXPECT_TRUE(errand->isDone());
}

// ---- Routines

class Host : public Component {
 public:
  // Counts from 1, so "2:" marks the second onFrame, and words behind it were noted later in that
  // frame or before the next.
  int frames = 0;
  void onFrame() override { note(std::to_string(++frames) + ":"); }
};

class RoutineTest : public FrameTest {
 protected:
  // The stage belongs to the base class and is therefore ready before this object is made.
  Ptr<Host> host = SceneObject::create("host")->addComponent<Host>();
};

// A plain number waits one frame, whatever its value. A second endOfFrame, asked for at the end of
// frame 3, means the end of frame 4. Waiting for an errand that is done takes no time, so "still"
// follows "errand" directly.
TEST_F(RoutineTest, TheFirstStepRunsAtOnceAndWaitsEndWhenTheyShould) {
  const auto errand = make<Errand>();
  errand->isReady = false;
  // The errand is a parameter because those are copied into the coroutine; a capture would be gone
  // with the lambda after this statement, while the routine goes on.
  host->startRoutine([](Ptr<Request> errand) -> Routine {
    note("now");
    co_yield 5;
    note("number");
    co_yield seconds(0.04);
    note("seconds");
    co_yield endOfFrame;
    note("end");
    co_yield endOfFrame;
    note("end");
    co_yield errand;
    note("errand");
    co_yield errand;
    note("still");
  }(errand));
  EXPECT_EQ(stage.takeCalls(), "now");
  stage.frames(2);
  EXPECT_EQ(stage.takeCalls(), "1: number 2:");
  stage.frames(2);
  EXPECT_EQ(stage.takeCalls(), "3: seconds end 4: end");
  stage.frame();
  errand->isReady = true;
  errand->addCompleted([](const Ptr<Request>&) { note("completed"); });
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "5: 6: errand still completed");
}

TEST_F(RoutineTest, GameTimeStopsButRealTimeAndFramesGoOn) {
  host->startRoutine([]() -> Routine {
    co_yield realSeconds(0.02);
    note("real");
    co_yield seconds(0.02);
    note("game");
  }());
  // With scale 0 the wait in real seconds ends in frame 1, but the one in game seconds stands
  // still until the scale is 1 again.
  Clock::setTimeScale(0);
  stage.frames(3);
  EXPECT_EQ(stage.takeCalls(), "1: real 2: 3:");
  Clock::setTimeScale(1);
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "4: game");
}

// Waits after the last number too, so countTo(2) ends a frame after its "2", and countTo(0) ends
// in its first step. The name is taken by value, as a reference would not outlive the first wait.
Routine countTo(int last, std::string name) {
  for (int i = 1; i <= last; ++i) {
    note(name + std::to_string(i));
    co_yield nextFrame;
  }
}

// The first wait is for a routine that runs already, the others for new ones, which start at once:
// b1 comes in the same frame as a-done. As countTo(0) has no wait, b-done and c-done share a
// frame.
TEST_F(RoutineTest, OneRoutineWaitsForAnother) {
  const Routine other = host->startRoutine(countTo(2, "a"));
  host->startRoutine([](Routine other) -> Routine {
    co_yield other;
    note("a-done");
    co_yield countTo(1, "b");
    note("b-done");
    co_yield countTo(0, "c");
    note("c-done");
  }(other));
  stage.frames(3);
  EXPECT_EQ(stage.takeCalls(), "a1 1: a2 2: a-done b1 3: b-done c-done");
}

// All 100,000 routines end within startRoutine, before the first frame. If each went on inside the
// call of the one before, the stack would grow with their number.
TEST_F(RoutineTest, ALoopOverRoutinesThatEndAtOnceIsNoDeeperThanOne) {
  host->startRoutine([]() -> Routine {
    for (int i = 0; i < 100'000; ++i) co_yield countTo(0, "");
    note("done");
    co_yield seconds(1e12);
    note("after 30,000 years");
  }());
  stage.frames(2);
  EXPECT_EQ(stage.takeCalls(), "done 1: 2:");
}

// The address sanitizer tells of what stays behind.
TEST_F(RoutineTest, AResetFreesRoutinesInTheMiddleOfTheirWaits) {
  class Waiting : public Component {
   public:
    static Routine inner(Ptr<Request> errand) { co_yield errand; }
    static Routine outer(Ptr<Request> errand) { co_yield inner(errand); }
  };
  const auto errand = make<Errand>();
  errand->isReady = false;
  SceneObject::create()->addComponent<Waiting>()->startRoutine(Waiting::outer(errand));
  // Leaves outer waiting for inner, and inner for an errand that does not get ready; the end of
  // the fixture has to free both.
  stage.frame();
}

TEST_F(RoutineTest, ARoutineEndsWithItsHostNotWithTheEnabledFlag) {
  // Its destructor notes the moment when the routine's own variables are freed, which is what the
  // test watches.
  struct Locals {
    std::string name;
    ~Locals() { note(name); }
  };
  const auto start = [&](const Ptr<Host>& host, const std::string& name) {
    return host->startRoutine([](std::string name) -> Routine {
      const Locals locals{name};
      for (;;) co_yield nextFrame;
    }(name));
  };
  const auto other = SceneObject::create("other")->addComponent<Host>();
  const auto a = start(host, "a-freed"), b = start(other, "b-freed"), c = start(other, "c-freed");
  // The flag silences the host's onFrame but not its routine; only switching off the object ends
  // that, and at once.
  host->setEnabled(false);
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "1:");
  EXPECT_FALSE(a.isDone());
  host->object()->setActive(false);
  EXPECT_TRUE(a.isDone());
  EXPECT_EQ(stage.takeCalls(), "a-freed");
  // A copy of the handle stands for the same routine. Destroying the object then ends the one that
  // is left without waiting for the end of the frame.
  Routine(b).stop();
  destroy(other->object());
  EXPECT_EQ(stage.takeCalls(), "b-freed c-freed");
  // A host that is off takes no routine: the handle is done from the start and an error names the
  // host.
  EXPECT_TRUE(start(host, "refused").isDone());
  EXPECT_THAT(stage.takeErrors(), ElementsAre(HasSubstr("host")));
}

// Code that is running cannot be cut off, so the stop takes hold at the next wait. Switching the
// host on again does not bring the routine back.
TEST_F(RoutineTest, ARoutineThatStopsItselfRunsOnToItsNextWait) {
  host->startRoutine([](Ptr<Host> host) -> Routine {
    host->object()->setActive(false);
    note("goes on");
    co_yield nextFrame;
    note("never");
  }(host));
  host->object()->setActive(true);
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "goes on 1:");
}

// For the waiting outer routine, the one that failed has simply ended. The error is logged once,
// with the host's object as its context.
TEST_F(RoutineTest, AnErrorEndsOnlyItsRoutine) {
  host->startRoutine([]() -> Routine {
    co_yield []() -> Routine {
      co_yield nextFrame;
      throw InvalidOperation("broken routine");
    }();
    note("outer goes on");
  }());
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "1: outer goes on");
  const auto log = stage.takeLog();
  ASSERT_EQ(log.size(), 1u);
  EXPECT_THAT(log[0].text, HasSubstr("broken routine"));
  EXPECT_EQ(log[0].context, host->object());
}

// Disabling the host only keeps its frame numbers out of the notes; the routines belong to the
// other component. Stopping by name leaves those of other names running.
TEST_F(RoutineTest, RegisteredRoutinesStartAndStopByName) {
  class Named : public Component {
   public:
    Routine count(int last) { return countTo(last, "n"); }
    Routine blink() { return countTo(9, "blink"); }
  };
  registerComponent<Named>("Named").method("count", &Named::count).method("blink", &Named::blink);
  const auto named = host->object()->addComponent<Named>();
  host->setEnabled(false);
  named->startRoutine("count", 3);
  named->startRoutine("blink");
  EXPECT_EQ(stage.takeCalls(), "n1 blink1");
  named->stopRoutine("count");
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "blink2");
  named->stopAllRoutines();
  stage.frame();
  EXPECT_EQ(stage.takeCalls(), "");
  EXPECT_THROW(named->startRoutine("unknown"), KeyMissing);
}

// By hand there is no host and no clock: step() runs to the next wait and does not care whether
// its 100 seconds have passed. An error reaches the caller and ends the routine, after which
// step() returns false.
TEST_F(RoutineTest, AnyoneMayStepARoutineByHand) {
  Routine routine = []() -> Routine {
    co_yield seconds(100);
    throw InvalidOperation("out");
  }();
  EXPECT_TRUE(routine.step());
  EXPECT_EQ(routine.wait().seconds, 100);
  EXPECT_THROW(routine.step(), InvalidOperation);
  EXPECT_TRUE(routine.isDone());
  EXPECT_FALSE(routine.step());
}

// Only the middle one of three frames has the sleeper switched on, so the report must pick that
// one. It sleeps in real time, whatever length the stage gives the frame.
TEST_F(FrameTest, TheReportNamesWhoHeldUpASlowFrame) {
  class Sleeper : public Component {
   public:
    void onFrame() override { std::this_thread::sleep_for(std::chrono::milliseconds(20)); }
  };
  FrameTimes::start();
  stage.frame();
  const auto object = SceneObject::create("bed");
  object->addComponent<Sleeper>();
  stage.frame();
  object->setActive(false);
  stage.frame();

  const std::string report = FrameTimes::report();
  // The slowest stands first, with its largest part first.
  const size_t slowest = report.find("  frame ");
  ASSERT_NE(slowest, std::string::npos) << report;
  EXPECT_THAT(report.substr(slowest, report.find(';', slowest) - slowest), HasSubstr("Sleeper")) << report;
}

}  // namespace
}  // namespace engine
