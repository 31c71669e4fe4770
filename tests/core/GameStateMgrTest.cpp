/*
 * Moves a started client between game states and checks where it ends up. A change is asked for by
 * an event, which names the state and a map; the map's file gives the scene, and frames are run
 * until loading is over. Refused changes must leave the present state standing, and leaving a
 * state must undo pause, slow motion and a switched-off AI. The fixture's change and load do the
 * waiting, so tests that look into the middle of a load send the event themselves.
 */
#include "core/states/GameStateMgr.h"

#include <gmock/gmock.h>

#include "actors/GameActorMgr.h"
#include "client/ClientStage.h"
#include "core/events/EventSys.h"
#include "core/files/FilePathTool.h"
#include "core/files/GlobalCrypto.h"
#include "core/start/GameRoot.h"
#include "core/states/GameState.h"
#include "core/time/TimeScaleSys.h"
#include "engine/scene/Clock.h"
#include "records/Codec.h"
#include "resources/LoadingSys.h"
#include "schema/map/map_file.h"

using namespace brelm;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsSupersetOf;

namespace {

struct GameStateMgrTest : testing::Test {
  GameStateMgrTest() {
    client.start();
    states = GameStateMgr::Instance();
    // Drops the lines of the start, so that errors found later belong to the test.
    TestStage::takeLog();
  }
  void change(EGameStateType state, const char* map = "") {
    EventSys::AddEventNow(EEventType::ChangeGameState, box(state), box(map));
    load();
  }
  void load() {
    // Runs at least three frames, because a progress of 0 also holds before loading has begun.
    // After that 0 means finished, and 600 frames, 20 seconds of game time, are the limit.
    for (int frame = 0; frame < 600 && (frame < 3 || LoadingSys::GetLoadingProgress() != 0); ++frame)
      client.stage.frame(1.0 / 30);
  }
  /// Writes a map for the editor's name or another one.
  void writeMap(const std::string& folder, const std::string& name, const std::string& sceneName) {
    // Only the scene name is filled in. An empty one gives a file that can be read but leads to no
    // scene.
    const auto map = make<ReqMap>();
    map->m_sceneName = sceneName;
    FileStore::write(concat(folder, "/MapFile/", name, ".mapFile"), encode(*map));
  }

  ClientStage client;
  Ptr<GameStateMgr> states;
};

TEST_F(GameStateMgrTest, EntersAMapByItsFile) {
  change(EGameStateType::GameState, "village");
  EXPECT_EQ(states->ScenceName(), "Village") << "without folder and extension";
  EXPECT_TRUE(states->CheckNowIsInFight());
  client.stage.frames(3);
  EXPECT_EQ(BaseGameState::ProgressValue(), 1);
}

TEST_F(GameStateMgrTest, StaysWhereItIsWithoutAScene) {
  // Four changes that cannot succeed: no map file, a state without a handler, a map without a
  // scene, and a file that cannot be read. The list of errors below covers the first three; the
  // last is judged by the unchanged state and scene.
  change(EGameStateType::GameState, "nowhere");
  change(EGameStateType::LoadingState);
  writeMap(client.writable, "unfinished", "");
  change(EGameStateType::GameState, "unfinished");
  FileStore::write(client.writable + "/MapFile/damaged.mapFile", "\x0a\x7fshort");
  change(EGameStateType::GameState, "damaged");
  EXPECT_EQ(client.state(), EGameStateType::LoginState);
  EXPECT_EQ(states->ScenceName(), "Login");
  EXPECT_THAT(TestStage::takeErrors(),
              IsSupersetOf({"can not find mapfile :nowhere", "[no handle GameStateType]LoadingState",
                            "no scene in mapfile :unfinished"}));
}

TEST_F(GameStateMgrTest, FindsAndReadsMapFiles) {
  writeMap(client.writable, "village", "Updated");
  const Ptr<ReqMap> map = GameStateMgr::LoadMapFile("village");
  EXPECT_EQ(map->m_sceneName, "Updated") << "the cache wins over the package";
  // Parts that the file lacks come back as an empty list and a null pointer, so users of a map
  // have to expect both.
  EXPECT_TRUE(map->m_mapItemList.empty());
  EXPECT_FALSE(map->m_navInfo);

  const std::string path = client.writable + "/MapFile/mapEditorExport.mapFile";
  writeMap(client.writable, "mapEditorExport", "Plain");
  EXPECT_EQ(GameStateMgr::LoadMapFile("mapEditorExport")->m_sceneName, "Plain");
  const std::string frame = "\x11\x11\x11\x11";
  // Replaces the plain file with its enciphered form between two four-byte marks. The same name
  // must give the same map, so the loader tells the two forms apart by content and reads the file
  // anew at each call.
  FileStore::write(path, frame + GlobalCrypto::Encrypte(FileStore::read(path)) + frame);
  EXPECT_EQ(GameStateMgr::LoadMapFile("mapEditorExport")->m_sceneName, "Plain");

  // A damaged file in the writable folder is an error. The loader does not fall back to the
  // package, though that has a village too.
  FileStore::write(client.writable + "/MapFile/village.mapFile", "\x0a\x7fshort");
  EXPECT_THROW(GameStateMgr::LoadMapFile("village"), FormatError);
}

TEST_F(GameStateMgrTest, LeavesTheOldStateAtNormalSpeed) {
  change(EGameStateType::GameState, "village");
  EventSys::AddEventNow(EEventType::SetNeedLoadingUI, box(true));
  // Both ways of changing must tidy up, with the loading screen and without it. The event before
  // the loop sets the first case.
  for (const bool isLight : {false, true}) {
    SCOPED_TRACE(isLight);
    if (isLight) EventSys::AddEventNow(EEventType::SetNeedLoadingUI, box(false));
    // Paused in the middle of a slow shot.
    TimeScaleSys::Instance()->SetTimeScale({.m_scaleType = TimeScaleType::SkillBullet, .m_scale = VInt(0.3f)});
    // The pause comes on top of the slow shot, so two things have to be undone: lifting the pause
    // alone would leave the speed at 0.3.
    EventSys::AddEventNow(EEventType::GamePause, box(true));
    ASSERT_EQ(Clock::timeScale(), 0);
    GameActorMgr::Instance()->EnableAI = false;
    change(EGameStateType::GameState, "village");
    EXPECT_TRUE(GameActorMgr::Instance()->EnableAI);
    EXPECT_EQ(Clock::timeScale(), 1);
    EXPECT_EQ(TimeScaleSys::Instance()->ScaleType(), TimeScaleType::None);
    EXPECT_FALSE(GameRoot::Instance()->m_bePause());
  }
}

TEST_F(GameStateMgrTest, AFailingServiceKeepsNoStateFromEnding) {
  change(EGameStateType::GameState, "village");
  EventSys::AddEventNow(EEventType::SetNeedLoadingUI, box(true));
  EventSys::AddHandler(EEventType::LeaveStateFinish,
                       [](const Ptr<Object>& state, const Ptr<Object>&) { TestStage::note(concat(toInt64(state))); });
  struct Broken : BaseGameState {
    void LevelAgainLeave() override { throw InvalidOperation("broken"); }
  };
  // Leaves a state the manager does not know of. The exception thrown inside is logged, and
  // LeaveStateFinish still goes out, carrying 0 as the state.
  make<Broken>()->Leave();
  EXPECT_THAT(TestStage::takeErrors(), Contains("InvalidOperation: broken"));
  EXPECT_EQ(TestStage::takeCalls(), "0") << "observers still hear of it";
}

TEST_F(GameStateMgrTest, LogoutGoesToTheLogin) {
  change(EGameStateType::MainCityState, "village");
  EXPECT_EQ(client.state(), EGameStateType::MainCityState);
  EventSys::AddEventNow(EEventType::UI_Msg_LoginOut);
  load();
  EXPECT_EQ(client.state(), EGameStateType::LoginState);
  // Added after the first logout has loaded, so a note could only come from the second one, which
  // finds the login already there.
  EventSys::AddHandler(EEventType::OnStartLoadingScene, [](auto&&...) { TestStage::note("loading"); });
  EventSys::AddEventNow(EEventType::UI_Msg_LoginOut);
  EXPECT_EQ(TestStage::takeCalls(), "") << "once is enough";

  // Sent directly because change would wait for the end. After one frame the login is still the
  // current state while the map loads, and the logout must win over that load instead of being
  // dropped as needless.
  EventSys::AddEventNow(EEventType::ChangeGameState, box(EGameStateType::MainCityState), box("village"));
  client.stage.frame();
  ASSERT_EQ(client.state(), EGameStateType::LoginState) << "the first map is loading";
  EventSys::AddEventNow(EEventType::UI_Msg_LoginOut);
  load();
  EXPECT_EQ(client.state(), EGameStateType::LoginState);
  EXPECT_EQ(states->ScenceName(), "Login");
}

TEST_F(GameStateMgrTest, KnowsHowTheBattleStands) {
  using enum ELevelStateType;
  EventSys::AddHandler(EEventType::SetLevelStateType,
                       [](const Ptr<Object>& state, const Ptr<Object>&) { TestStage::note(concat(toInt64(state))); });
  std::vector<int> over;
  // Walks through the numbers 0 to 14 and collects those that count as the end of a battle. It
  // leaves 14 as the current state for the checks below.
  for (int state = 0; state <= 14; ++state) {
    GameState::SetLevelStateType(ELevelStateType{state}, false);
    if (GameState::CheckHasGameOver()) over.push_back(state);
  }
  EXPECT_THAT(over, ElementsAre(3, 4, 8, 9, 13));
  // Sets the state it already has. With true the observers hear of it all the same, while 0 to 13,
  // set with false, leave no note. The repetition does not overwrite the last state, which stays
  // the one before 14.
  GameState::SetLevelStateType(Level_WaitAccount, true);
  client.stage.frame();
  EXPECT_EQ(TestStage::takeCalls(), "14") << "told again though nothing changed";
  EXPECT_EQ(GameState::GetLastLevelStateType(), Level_InWaitArea);
}

}  // namespace
