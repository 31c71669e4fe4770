#include "core/events/EventSys.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "core/CoreModule.h"
#include "core/events/DllBridge.h"
#include "core/systems/SystemManager.h"
#include "core/time/LockStep.h"
#include "engine/base/Threads.h"
#include "engine/testing/TestStage.h"
#include "lua/CLuaSys.h"
#include "net/lockstep/LockStepManager.h"

using namespace brelm;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr auto kPause = EEventType::GamePause;
constexpr auto kExit = EEventType::GameExit;

/// Writes down what it hears.
struct Listener : Object {
  void hear(const Ptr<Object>& what, const Ptr<Object>&) { heard.push_back(toText(what)); }
  void hearLouder(Ptr<Object> what, Ptr<Object>) { heard.push_back(upperText(toText(what))); }
  void fail(const Ptr<Object>&, const Ptr<Object>&) { throw InvalidOperation("no ears"); }
  std::vector<std::string> take() { return std::exchange(heard, {}); }
  std::vector<std::string> heard;
};

class EventSysTest : public testing::Test {
 protected:
  void frame() { SystemManager::Instance()->OnUpdate(); }
  int logged() { return static_cast<int>(TestStage::takeErrors().size()); }

  TestStage stage;
  const Ptr<Listener> listener = make<Listener>();
};

TEST_F(EventSysTest, QueuesAnEventOnceAndDispatchesPerFrame) {
  EventSys::AddHandler(kPause, bind(listener, &Listener::hear));
  EventSys::AddHandler(kPause, bind(listener, &Listener::hear));
  EventSys::AddHandler(kExit, bind(listener, &Listener::hear));
  const Ptr<Object> a = box("a");
  EventSys::AddEvent(kPause, a);
  EventSys::AddEvent(kPause, a);
  EventSys::AddEvent(kPause, a, a);
  EventSys::AddEvent(kPause, box("a"));
  EXPECT_THAT(listener->take(), IsEmpty());
  frame();
  EXPECT_THAT(listener->take(), ElementsAre("a", "a", "a")) << "an equal text in another box is another event";

  EventSys::AddEvent(kPause, box("old"));
  EventSys::AddEvent(kExit, box("exit"));
  EventSys::AddOnlyEventPerFrame(kPause, box("new"));
  frame();
  EXPECT_THAT(listener->take(), ElementsAre("exit", "new"));
}

TEST_F(EventSysTest, WaitsForTheLogicTickWhileALockstepBattleRuns) {
  EventSys::AddHandler(kPause, bind(listener, &Listener::hear));
  EventSys::AddHandler(kPause, [](const Ptr<Object>& what, const Ptr<Object>&) { EventSys::AddEvent(kPause, what); });
  LockStep::Current().stage = ENLockStepStage::Run;
  EventSys::AddEvent(kPause, box("a"));
  frame();
  EXPECT_THAT(listener->take(), IsEmpty());
  EventSys::Instance()->UpdateLogic();
  EXPECT_THAT(listener->take(), ElementsAre("a")) << "posted during the dispatch: next time";
  EventSys::Instance()->UpdateLogic();
  EXPECT_THAT(listener->take(), ElementsAre("a"));
}

TEST_F(EventSysTest, AnErrorEndsOneEventOnly) {
  EventSys::AddHandler(kPause, bind(listener, &Listener::fail));
  EventSys::AddHandler(kPause, bind(listener, &Listener::hear));
  EventSys::AddHandler(kExit, bind(listener, &Listener::hear));
  EventSys::AddEvent(kPause);
  EventSys::AddEvent(kExit, box("exit"));
  frame();
  EXPECT_THAT(listener->take(), ElementsAre("exit"));
  EXPECT_EQ(logged(), 1);
}

TEST_F(EventSysTest, HandlersLeaveWithoutHarmToTheNext) {
  const Ptr<Listener> other = make<Listener>();
  EventSys::AddHandler(kPause, bind(listener, &Listener::hear));
  EventSys::AddHandler(kPause, [&](const Ptr<Object>&, const Ptr<Object>&) { EventSys::RemoveHander(listener.get()); });
  EventSys::AddHandler(kPause, bind(listener, &Listener::hearLouder));
  EventSys::AddHandler(kPause, bind(other, &Listener::hear));
  EventSys::AddEventNow(kPause, box("a"));
  EventSys::AddEventNow(kPause, box("b"));
  EXPECT_THAT(listener->take(), ElementsAre("a"));
  EXPECT_THAT(other->take(), ElementsAre("a", "b"));
  EventSys::RemoveHandleByEventType(kPause, bind(other, &Listener::hear));
  EventSys::AddEventNow(kPause, box("c"));
  EXPECT_THAT(other->take(), IsEmpty());
}

TEST_F(EventSysTest, ScriptsObserveAndPost) {
  registerCore();
  EventSys::AddLuaEventHandler(9000u);
  EventSys::AddLuaEventHandler(9000u);
  EventSys::AddEventNow(9000u);
  EXPECT_EQ(logged(), 1) << "there is no script function yet";

  make<CLuaSys>()->Init();
  const auto run = [](const char* chunk) { return CLuaSys::Instance()->DoString(chunk); };
  run("heard = '' LuaEvent = {HandleEvent = function(event, what) heard = heard .. event .. what end}");
  run("classes.EventSys.AddEventNow(9000, ' now ') classes.EventSys.AddEvent(9000, ' later')");
  EXPECT_EQ(run("return heard").text(), "9000 now ");
  frame();
  EventSys::RemoveLuaEventHandle(9000u);
  EventSys::AddEventNow(9000u, box("unheard"));
  EXPECT_EQ(run("return heard").text(), "9000 now 9000 later");

  run("classes.DllBridge.InjectorGetTextForLabel(function(label) return 'label ' .. label end)");
  EXPECT_EQ(DllBridge::GetTextForLabel()(12), "label 12");
}

TEST_F(EventSysTest, OtherThreadsOnlyPost) {
  MainThread::claim();
  std::thread([] { EventSys::AddEvent(kPause, box("lost")); }).join();
  EXPECT_EQ(EventSys::InstanceIfExists(), nullptr) << "a late thread does not bring the bus to life";
  EXPECT_EQ(logged(), 1);

  EventSys::AddHandler(kPause, bind(listener, &Listener::hear));
  // Joining a poster from inside a handler must not hang.
  EventSys::AddHandler(kExit, [](const Ptr<Object>&, const Ptr<Object>&) {
    std::thread([] { EventSys::AddEventNow(kPause, box("posted")); }).join();
  });
  EventSys::AddEvent(kExit);
  frame();
  EXPECT_THAT(listener->take(), IsEmpty());
  frame();
  EXPECT_THAT(listener->take(), ElementsAre("posted"));
}

TEST_F(EventSysTest, NothingSurvivesARestart) {
  EventSys::AddHandler(kPause, bind(listener, &Listener::hear));
  EventSys::AddEvent(kPause, box("old"));
  SystemManager::Instance()->ReleaseMgrs();
  EXPECT_EQ(listener->referenceCount(), 1u);
  EventSys::AddEvent(kPause, box("new"));
  frame();
  EXPECT_THAT(listener->take(), IsEmpty());
}

}  // namespace
