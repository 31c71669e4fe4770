/*
 * Checks the event bus: who hears an event, when, and what happens if a handler fails, leaves or
 * posts again. AddEvent queues and a later frame or logic tick dispatches, while AddEventNow calls
 * the handlers at once when used on the main thread. Listeners write down what reaches them, and
 * the tests compare that record after each dispatch. Scripts take part through one handler per
 * event that calls LuaEvent.HandleEvent, and the parameters of known events are checked against
 * the types they expect.
 */
#include "core/events/EventSys.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "actors/data/MonsterData.h"
#include "combat/damage/records/DamageInfo.h"
#include "core/CoreModule.h"
#include "core/events/DllBridge.h"
#include "core/events/EventParameters.h"
#include "core/systems/SystemManager.h"
#include "core/time/LockStep.h"
#include "engine/base/Threads.h"
#include "engine/script/ScriptError.h"
#include "engine/testing/TestStage.h"
#include "lua/CLuaSys.h"
#include "schema/enums/EGameStateType.h"

using namespace brelm;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr uint32_t kPause = 9001, kExit = 9002;

/// Writes down what it hears.
struct Listener : Object {
  void hear(const Ptr<Object>& what, const Ptr<Object>&) { heard.push_back(toText(what)); }
  // Takes its parameters by value, so bind has to cope with that too; upper case tells its records
  // apart from those of hear.
  void hearLouder(Ptr<Object> what, Ptr<Object>) { heard.push_back(upperText(toText(what))); }
  void fail(const Ptr<Object>&, const Ptr<Object>&) { throw InvalidOperation("no ears"); }
  std::vector<std::string> take() { return std::exchange(heard, {}); }
  std::vector<std::string> heard;
};

class EventSysTest : public testing::Test {
 protected:
  // Goes through the SystemManager, as a running client would, so that the bus itself decides
  // whether this is its moment to dispatch.
  void frame() { SystemManager::Instance()->OnUpdate(); }
  int logged() { return static_cast<int>(TestStage::takeErrors().size()); }

  TestStage stage;
  const Ptr<Listener> listener = make<Listener>();
};

TEST_F(EventSysTest, QueuesAnEventOnceAndDispatchesPerFrame) {
  EventSys::AddHandler(kPause, bind(listener, &Listener::hear));
  // The second registration of the same method on the same object adds nothing, or every event
  // would be heard twice.
  EventSys::AddHandler(kPause, bind(listener, &Listener::hear));
  EventSys::AddHandler(kExit, bind(listener, &Listener::hear));
  const Ptr<Object> a = box("a");
  // Four posts, three events: the second repeats the same box and is dropped. The third differs in
  // its second parameter and the fourth in the identity of the box.
  EventSys::AddEvent(kPause, a);
  EventSys::AddEvent(kPause, a);
  EventSys::AddEvent(kPause, a, a);
  EventSys::AddEvent(kPause, box("a"));
  EXPECT_THAT(listener->take(), IsEmpty());
  frame();
  EXPECT_THAT(listener->take(), ElementsAre("a", "a", "a")) << "an equal text in another box is another event";

  EventSys::AddEvent(kPause, box("old"));
  EventSys::AddEvent(kExit, box("exit"));
  // Removes the waiting "old" of the same type and queues "new" at the end, so "exit" is now ahead
  // of it.
  EventSys::AddOnlyEventPerFrame(kPause, box("new"));
  frame();
  EXPECT_THAT(listener->take(), ElementsAre("exit", "new"));
}

TEST_F(EventSysTest, WaitsForTheLogicTickWhileALockstepBattleRuns) {
  EventSys::AddHandler(kPause, bind(listener, &Listener::hear));
  // Posts the event again from within its own dispatch. If the bus went on through the growing
  // queue, this would never end.
  EventSys::AddHandler(kPause, [](const Ptr<Object>& what, const Ptr<Object>&) { EventSys::AddEvent(kPause, what); });
  // While a lockstep battle runs, frames no longer dispatch; only UpdateLogic does.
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
  // The failing handler comes first, so hear is skipped for kPause. The next event in the queue is
  // not affected, and exactly one error is logged.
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
  // Leaves in the middle of the dispatch and takes both of the listener's handlers along.
  // hearLouder, whose turn is next, must no longer be called, yet the other listener behind it
  // must not be skipped.
  EventSys::AddHandler(kPause, [&](const Ptr<Object>&, const Ptr<Object>&) { EventSys::RemoveHander(listener.get()); });
  EventSys::AddHandler(kPause, bind(listener, &Listener::hearLouder));
  EventSys::AddHandler(kPause, bind(other, &Listener::hear));
  EventSys::AddEventNow(kPause, box("a"));
  EventSys::AddEventNow(kPause, box("b"));
  EXPECT_THAT(listener->take(), ElementsAre("a"));
  EXPECT_THAT(other->take(), ElementsAre("a", "b"));
  // A newly made binding equals the one registered earlier, since object and method are the same;
  // no handle has to be kept for the removal.
  EventSys::RemoveHandleByEventType(kPause, bind(other, &Listener::hear));
  EventSys::AddEventNow(kPause, box("c"));
  EXPECT_THAT(other->take(), IsEmpty());
}

TEST_F(EventSysTest, ScriptsObserveAndPost) {
  registerCore();
  EventSys::AddLuaEventHandler(9000u);
  // Registering twice counts once here too, as the single logged error below shows.
  EventSys::AddLuaEventHandler(9000u);
  const auto behind = make<Listener>();
  EventSys::AddHandler(9000u, bind(behind, &Listener::hear));
  EventSys::AddEventNow(9000u, box("alarm"));
  EXPECT_EQ(logged(), 1) << "there is no script function yet";
  // Unlike the throwing handler in the test above, a failing script call does not stop the
  // handlers behind it.
  EXPECT_THAT(behind->take(), ElementsAre("alarm"));

  make<CLuaSys>()->Init();
  const auto run = [](const char* chunk) { return CLuaSys::Instance()->DoString(chunk); };
  // renew does nothing for now; it is a hook that a later chunk replaces to act in the middle of a
  // dispatch.
  run("heard = '' function renew() end"
      " LuaEvent = {HandleEvent = function(event, what) heard = heard .. event .. what renew(event) end}");
  // Only " now " is heard before the next frame; " later" waits in the queue.
  run("classes.EventSys.AddEventNow(9000, ' now ') classes.EventSys.AddEvent(9000, ' later')");
  EXPECT_EQ(run("return heard").text(), "9000 now ");
  // Event 2 does not accept a number, and the script learns of it from the call itself, not from a
  // later dispatch.
  const char* pausesWithANumber = "classes.EventSys.AddEvent(2, 5)";
  EXPECT_THROW(run(pausesWithANumber), ScriptError);
  frame();
  EventSys::RemoveLuaEventHandle(9000u);
  EventSys::AddEventNow(9000u, box("unheard"));
  EXPECT_EQ(run("return heard").text(), "9000 now 9000 later");

  // The script leaves and registers again while being called. The new registration counts from the
  // next event on; otherwise the same event would come round again without end.
  run("heard = '' function renew(event)"
      " classes.EventSys.RemoveLuaEventHandle(event) classes.EventSys.AddLuaEventHandler(event) end");
  EventSys::AddLuaEventHandler(9000u);
  EventSys::AddEventNow(9000u, box(" once"));
  EXPECT_EQ(run("return heard").text(), "9000 once") << "though it has begun anew meanwhile";

  // After this the client's text lookup calls the script function, with the label as its argument.
  run("classes.DllBridge.InjectorGetTextForLabel(function(label) return 'label ' .. label end)");
  EXPECT_EQ(DllBridge::GetTextForLabel()(12), "label 12");
}

TEST(EventParameters, AreThoseOfTheEvent) {
  const Ptr<Object> none, flag = box(true), number = box(7), text = box("true"), damage = make<DamageInfo>();
  const struct {
    EEventType event;
    Ptr<Object> param1, param2;
    bool fits;
  } cases[] = {
      {EEventType::GamePause, flag, none, true},
      {EEventType::GamePause, text, flag, true},
      {EEventType::GamePause, number, none, false},
      {EEventType::GamePause, none, none, false},
      {EEventType::ChangeGameState, box(EGameStateType::LoginState), none, true},
      {EEventType::ChangeGameState, box(1.5f), none, false},
      {EEventType::DamageStatistics, damage, none, true},
      {EEventType::DamageStatistics, damage, damage, false},
      {EEventType::Dungeon_PickReward, none, make<MonsterData>(), true},
      {EEventType::Dungeon_PickReward, none, damage, false},
      {EEventType::UI_Msg_TouchAlpha, number, box(Vector3()), true},
      {EEventType::UI_Msg_TouchAlpha, number, box(Vector2()), false},
      {EEventType::GameExit, damage, number, true},
  };
  for (const auto& [event, param1, param2, fits] : cases) {
    // Stays empty when the parameters are accepted; the comparison below relies on every refusal
    // having a message.
    std::string refusal;
    try {
      checkEventParameters(static_cast<uint32_t>(event), param1, param2);
    } catch (const InvalidArgument& error) {
      refusal = error.message();
    }
    EXPECT_EQ(refusal.empty(), fits) << nameOf(event) << ": " << refusal;
  }
}

TEST_F(EventSysTest, OtherThreadsOnlyPost) {
  // From here on the bus can tell the main thread from others.
  MainThread::claim();
  std::thread([] { EventSys::AddEvent(kPause, box("lost")); }).join();
  EXPECT_EQ(EventSys::InstanceIfExists(), nullptr) << "a late thread does not bring the bus to life";
  EXPECT_EQ(logged(), 1);

  // Registering on the main thread creates the bus, so the posts of other threads now have
  // somewhere to go.
  EventSys::AddHandler(kPause, bind(listener, &Listener::hear));
  // Joining a poster from inside a handler must not hang.
  EventSys::AddHandler(kExit, [](const Ptr<Object>&, const Ptr<Object>&) {
    // Away from the main thread even AddEventNow only queues. The event was posted during the
    // first frame's dispatch, so it is heard in the second.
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
  // Only the fixture still holds the listener: the bus has let go of the reference inside its
  // binding.
  EXPECT_EQ(listener->referenceCount(), 1u);
  // Posting brings up a new bus that knows neither the old handler nor the old event.
  EventSys::AddEvent(kPause, box("new"));
  frame();
  EXPECT_THAT(listener->take(), IsEmpty());
}

}  // namespace
