/*
 * Runs the start-up and the restart within the test's own process, and checks their steps, what
 * they store and what they leave behind. A test prepares files, preferences or systems before
 * client.start(), since the start reads them on its way to the login. The restart tests then call
 * RestartMgr::ReStart(), which just begins the work; runToLogin() runs the frames that finish it.
 */
#include <gmock/gmock.h>

#include "actors/GameActorMgr.h"
#include "client/ClientStage.h"
#include "client/Stages.h"
#include "core/events/EventSys.h"
#include "core/start/GameRoot.h"
#include "core/start/GameStart.h"
#include "core/systems/RegisterSystem.h"
#include "core/systems/TCoreSystem.h"
#include "core/time/TimerSys.h"
#include "engine/device/Preferences.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "update/RestartMgr.h"

/// Of the sanitizers that the tests run with.
extern "C" size_t __sanitizer_get_current_allocated_bytes();

using namespace brelm;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

struct StartTest : testing::Test {
  /// What the start-up has told of its steps since the last time.
  static std::vector<std::string> steps() {
    std::vector<std::string> steps;
    for (const Log::Line& line : TestStage::takeLog()) {
      // Cuts off the seven characters of the mark, so "===>>> PlaySplash end" becomes "PlaySplash
      // end".
      if (line.text.starts_with("===>>> ")) steps.push_back(trimText(line.text.substr(7)));
    }
    return steps;
  }
  ClientStage client;
};

TEST_F(StartTest, EverySystemThatAPhaseMakesIsEnteredByItsModule) {
  // A system with neither a way to create it nor leave to wait for its first use would be missing
  // when its phase comes.
  for (const auto& [name, system] : SystemRegistry::All())
    EXPECT_TRUE(system.m_create || system.m_initOpt == SysInitOption::WhenUsing) << name;
}

TEST_F(StartTest, GoesStepByStepToTheLogin) {
  FileStore::write(client.writable + "/pre_config.cf", R"({"Log": true})");
  ASSERT_TRUE(client.start());
  const std::vector<std::string> environment = {"GameStart.LoadDLL  RUN_WITH_DLL = False",
                                                "GameStart.SetupEnv  RUN_WITH_DLL = False      RUN_WITH_DE_LUA = True",
                                                "GameStart.SetSDKPlatform", "GameStart.InitVersion"};
  std::vector<std::string> expected = {"GameStart.Start"};
  // Once because the package is new, once as always.
  for (int i = 0; i < 2; ++i) expected.insert(expected.end(), environment.begin(), environment.end());
  for (const char* step :
       {"PlaySplash start", "PlaySplash end", "GameStart.CheckUpdateByDLL",
        "GameStart.OnEndUpdate    needRestart = False", "GameStart.StartGame", "GameStart.Start_Android"})
    expected.push_back(step);
  EXPECT_EQ(steps(), expected);
  EXPECT_TRUE(GameRoot::Instance()->m_initSysDone());
}

TEST_F(StartTest, GameTimeRunsForTimers) {
  ASSERT_TRUE(client.start());
  int fired = 0;
  TimerSys::Instance()->AddTimerEventByLeftTime([&](int) { ++fired; }, 0.05f);
  client.stage.frame();
  // One frame is shorter than the 0.05 seconds asked for. Ten more are longer, and the timer must
  // have fired once and not again.
  EXPECT_EQ(fired, 0);
  for (int frame = 0; frame < 10; ++frame) client.stage.frame();
  EXPECT_EQ(fired, 1);
}

TEST_F(StartTest, TellsEachStageOnce) {
  Stages stages;
  // Look() tells what is new since the last look: nothing before the start, four stages after it,
  // and nothing once the scene is closed.
  EXPECT_THAT(stages.Look(), IsEmpty());
  ASSERT_TRUE(client.start());
  EXPECT_THAT(stages.Look(), SizeIs(4));
  SceneSet::close(SceneSet::find("GameRoot"));
  client.stage.frame();
  EXPECT_THAT(stages.Look(), IsEmpty());
  EXPECT_TRUE(stages.AreDone()) << "another scene has taken the place of the first";
}

TEST_F(StartTest, ANewPackageDropsTheOldOnesCache) {
  // Both values differ from those of the package, which marks it as new, so scripts and checksums
  // stored under the old one have to go.
  Preferences::set("BRELM_PACKAGE_VERSION", "0.9");
  Preferences::set("BRELM_BUILD_NUMBER", "1");
  FileStore::write(client.writable + "/Lua/GameManager.lua", "old");
  FileStore::write(client.writable + "/assets_md5.json", "{}");
  ASSERT_TRUE(client.start());
  EXPECT_FALSE(FileStore::isFolder(client.writable + "/Lua"));
  EXPECT_FALSE(FileStore::isFile(client.writable + "/assets_md5.json"));
  EXPECT_EQ(Preferences::text("BRELM_PACKAGE_VERSION"), "1.0.0");
}

TEST_F(StartTest, ABrokenPackageEndsTheStart) {
  FileStore::remove(client.package + "/BUILD_NUMBER");
  SceneSet::open("GameRoot");
  client.stage.frames(5);
  EXPECT_FALSE(GameRoot::Instance());
  EXPECT_THAT(TestStage::takeErrors(), Contains(HasSubstr("BUILD_NUMBER")));
  EXPECT_FALSE(Preferences::has("BRELM_PACKAGE_VERSION")) << "the next start looks at the package again";
}

// ---- Restart

/// What of the last game is still held by anybody but this.
struct Remains {
  Ptr<Object> start = SceneObject::findComponent<GameStart>(), root = GameRoot::Instance(),
              events = EventSys::Instance(), timers = TimerSys::Instance();
  std::vector<uint32_t> holders() const {
    std::vector<uint32_t> others;
    // Goes by pointers, because a list of Ptr copies would raise the very counts that are read.
    // The one taken off is the reference that Remains itself holds; 0 means that nobody else has
    // one.
    for (const Ptr<Object>* one : {&start, &root, &events, &timers})
      others.push_back(one->identity()->referenceCount() - 1);
    return others;
  }
};

TEST_F(StartTest, ARestartLeavesNothingOver) {
  ASSERT_TRUE(client.start());
  size_t before = 0;
  for (int restart = 0; restart < 8; ++restart) {
    const Remains last;
    // A running timer and a handler give the restart something to release; either could keep the
    // old game alive.
    TimerSys::Instance()->AddRepeatTimerEvent([](int) {}, 1, -1);
    EventSys::AddHandler(EEventType::GamePause, [](const Ptr<Object>&, const Ptr<Object>&) {});
    const int objects = SceneObject::findComponents<Transform>(true).count();

    // Changed so that the check after the restart can tell a new manager, with its default, from
    // the old one.
    GameActorMgr::Instance()->EnableAI = false;
    RestartMgr::ReStart(false);
    // The old game may still be in its login state here, which is why runToLogin() also waits for
    // this to turn false.
    EXPECT_TRUE(RestartMgr::Restarting());
    ASSERT_TRUE(client.runToLogin());
    EXPECT_FALSE(RestartMgr::Restarting());
    EXPECT_TRUE(GameActorMgr::Instance()->EnableAI);
    EXPECT_NE(GameRoot::Instance(), last.root);
    EXPECT_EQ(SceneObject::findComponents<Transform>(true).count(), objects);
    EXPECT_THAT(last.holders(), ElementsAre(0, 0, 0, 0));
    EXPECT_THAT(TestStage::takeErrors(), IsEmpty());

    client.standIn.Web().ForgetRequests();
    // The first ones still fill caches that stay.
    if (restart == 1) before = __sanitizer_get_current_allocated_bytes();
  }
  // Measured from the end of the second restart to the end of the eighth. A leak of 100 bytes at
  // each restart would make 600 and fail, while small changes pass.
  EXPECT_LT(__sanitizer_get_current_allocated_bytes(), before + 500) << "bytes after six more restarts";
}

TEST_F(StartTest, ARestartRemembersWhetherItLoggedOutAndSparesWhatSdksOwn) {
  ASSERT_TRUE(client.start());
  const Ptr<SceneObject> ours = SceneObject::create("ours"), theirs = SceneObject::create("VeyraGameObject");
  // Kept objects outlive a change of scenes, so it takes the restart itself to destroy ours, even
  // though it is inactive. The other is spared for its name, both times.
  for (const auto& object : {ours, theirs}) SceneSet::keep(object);
  ours->setActive(false);
  for (const bool logsOut : {false, true}) {
    RestartMgr::ReStart(logsOut);
    EXPECT_EQ(RestartMgr::HasLogout(), logsOut);
    ASSERT_TRUE(client.runToLogin());
  }
  EXPECT_FALSE(ours);
  EXPECT_TRUE(theirs);
}

// A system that starts normally but throws when it is released.
struct Stubborn : TCoreSystem<Stubborn> {
  void Init() override { TestStage::note("init"); }
  void Release() override { throw InvalidOperation("stays"); }
};

TEST_F(StartTest, ARestartGoesOnWhenASystemFailsToEnd) {
  // Registered before the start, which makes the systems of this phase. The second "init" shows
  // that the restart made a new one although the old one failed to end.
  RegisterSystem<Stubborn>(SysInitOption::GameInit);
  ASSERT_TRUE(client.start());
  RestartMgr::ReStart(false);
  ASSERT_TRUE(client.runToLogin());
  EXPECT_EQ(TestStage::takeCalls(), "init init");
  EXPECT_THAT(TestStage::takeErrors(), ElementsAre(HasSubstr("stays")));
}

}  // namespace
