/*
 * Drives the root object of the client from outside and looks at what changes. Input comes as a
 * pre_config.cf in the writable folder, as messages of the device, or as events, and simulated
 * frames carry it through. Results are read from shared settings, clocks, notes left by callbacks
 * and the log. Most of the tests start the client first; those on the configuration file can call
 * GameRoot without that.
 */
#include "core/start/GameRoot.h"

#include <gmock/gmock.h>

#include "ai/BehaviorUpdateManager.h"
#include "client/ClientStage.h"
#include "core/events/EventSys.h"
#include "core/settings/ClientConfig.h"
#include "core/settings/Constants.h"
#include "core/systems/SystemManager.h"
#include "core/time/ActorClock.h"
#include "core/time/GameTime.h"
#include "core/time/TimeScaleSys.h"
#include "core/time/TimerSys.h"
#include "engine/data/Json.h"
#include "engine/device/NativeBridge.h"
#include "engine/scene/Clock.h"
#include "sdk/SDKManager.h"
#include "sdk/channels/OverSeaSDKMgr.h"
#include "sdk/channels/QVSDKMgr.h"
#include "update/SmallPkgManager.h"
#include "update/VersionUpdateManager.h"
#include "update/downloads/DownloadFileSizeThreadRequest.h"

using namespace brelm;
using testing::AllOf;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;

namespace {

struct GameRootTest : testing::Test {
  std::string preConfig() const { return client.writable + "/pre_config.cf"; }
  /// A message of the device to the root object.
  void tell(const std::string& handler, const std::string& text) {
    NativeBridge::sendMessage("_GameRoot", handler, text);
    client.stage.frame();
  }
  ClientStage client;
};

TEST_F(GameRootTest, ATestDeviceChangesTheConfiguration) {
  // Each entry probes one rule: "TRUE" counts as true in spite of its capitals, 0 and "many" leave
  // the download numbers as they were, and the number 1 is not accepted as true. QVAppId ends up
  // in base 64, so "app" becomes "YXBw".
  FileStore::write(preConfig(), R"({"updateUrl": "http://standin:8080/here", "GM": "TRUE", "UpdateMaxDownloadNum": 0,
                                    "SmallPkgMaxDownloadNum": "many", "QVAppId": "app", "UseGetRangeFirst": 1})");
  const int downloads = VersionUpdateManager::m_maxDownloadNum(), small = SmallPkgManager::m_maxDownloadNum();
  // Set to true beforehand, so that finding false later proves the file was applied.
  DownloadFileSizeThreadRequest::Shared().USE_GET_RANGE_FIRST = true;
  GameRoot::InitGameConstants();
  EXPECT_EQ(ClientConfig::Shared().UPDATE_URL, "http://standin:8080/here");
  EXPECT_EQ(ClientConfig::Shared().UPDATE_URL_TEST, "http://standin:8080/here");
  EXPECT_EQ(ClientConfig::Shared().NOTICE_URL, "http://standin:8080/notice/") << "as the package has it";
  EXPECT_TRUE(Constants::Shared().m_pre_isShowGM);
  EXPECT_EQ(VersionUpdateManager::m_maxDownloadNum(), downloads);
  EXPECT_EQ(SmallPkgManager::m_maxDownloadNum(), small) << "a number that does not parse counts as missing";
  EXPECT_FALSE(DownloadFileSizeThreadRequest::Shared().USE_GET_RANGE_FIRST) << "only \"true\" is true";
  EXPECT_EQ(Constants::Shared().m_pre_QVAppId, "YXBw");
  // A second file with another address must have no effect, because the configuration is read once
  // per process state.
  FileStore::write(preConfig(), R"({"updateUrl": "http://there"})");
  GameRoot::InitGameConstants();
  EXPECT_EQ(ClientConfig::Shared().UPDATE_URL, "http://standin:8080/here") << "read once";
}

TEST_F(GameRootTest, SetPreKeepsTheOtherSettings) {
  // Setting one key reads the file, changes that entry and writes the whole object back, so GM is
  // still there after FileLog is set.
  GameRoot::SetPre("GM", "true");
  GameRoot::SetPre("FileLog", "true");
  EXPECT_EQ(FileStore::read(preConfig()), R"({"GM":"true","FileLog":"true"})");
  FileStore::write(preConfig(), "{damaged");
  // Text that does not parse is left untouched: neither replaced by a fresh object nor a reason to
  // throw.
  GameRoot::SetPre("GM", "false");
  EXPECT_EQ(FileStore::read(preConfig()), "{damaged");
  EXPECT_TRUE(client.start()) << "the start goes on without it";
}

TEST_F(GameRootTest, PauseStopsTheGameAndNothingElse) {
  ASSERT_TRUE(client.start());
  TimeScaleSys& timeScale = *TimeScaleSys::Instance();
  timeScale.SetTimeScale({.m_scaleType = TimeScaleType::SkillBullet, .m_scale = VInt(0.5f)});
  const auto pause = [](bool on) { EventSys::AddEventNow(EEventType::GamePause, box(on)); };
  pause(true);
  // Pausing twice needs one resume. The second pause must not take the stopped clock for the speed
  // to return to, or the game would stay at 0 instead of going back to 0.5.
  pause(true);
  client.stage.frame();
  // A copy taken after one paused frame. The next frame lasts a full second, which moves the real
  // time by 1 and the game time not at all.
  const GameTime before = GameTime::Shared();
  client.stage.frame(1);
  EXPECT_EQ(GameTime::Shared().m_gameTime, before.m_gameTime);
  EXPECT_FLOAT_EQ(GameTime::Shared().m_realTime, before.m_realTime + 1);
  pause(false);
  EXPECT_EQ(Clock::timeScale(), 0.5f);
  EXPECT_EQ(timeScale.ScaleType(), TimeScaleType::SkillBullet);

  pause(true);
  // The slow shot is withdrawn during the pause. Resuming must therefore use the scale that holds
  // now, 1, and not the 0.5 that held when a pause began.
  timeScale.SetTimeScale({.m_scaleType = TimeScaleType::SkillBullet, .m_tsTypeState = TSTypeState::Revert});
  pause(false);
  EXPECT_EQ(Clock::timeScale(), 1) << "the shot has ended meanwhile";
}

TEST_F(GameRootTest, AfterAMonthTimePassesAsEvenlyAsInTheFirstMinute) {
  ASSERT_TRUE(client.start());
  // One frame of 2592000 seconds. A float of that size moves in steps of 0.25, so adding 0.02 to
  // it would be lost; the clocks need a finer way to count.
  client.stage.frame(30 * 86400);
  client.stage.frame();
  for (const bool ignoresTimeScale : {false, true})
    TimerSys::Instance()->AddTimerEventByLeftTime([](int) { TestStage::note("rang"); }, 0.5f, ignoresTimeScale);
  // 24 frames of 0.02 seconds make 0.48, just short of the timers' 0.5. Two more make 0.52, and
  // both timers have rung, the one that ignores the time scale and the one that follows it.
  for (int frame = 0; frame < 24; ++frame) {
    const VInt before = ActorClock::Now();
    client.stage.frame();
    EXPECT_NEAR((ActorClock::Now() - before).scalar(), 0.02f, 0.0002f);
  }
  EXPECT_EQ(TestStage::takeCalls(), "");
  client.stage.frames(2);
  EXPECT_EQ(TestStage::takeCalls(), "rang rang");
}

TEST_F(GameRootTest, AnErrorInAPassEndsThePassAndNotTheFrame) {
  ASSERT_TRUE(client.start());
  // The exception is logged and ends the update pass, yet the late pass of the same frame still
  // runs.
  SystemManager::Instance()->RegisterUpdate([] { throw InvalidOperation("broken"); });
  SystemManager::Instance()->RegisterLateUpdate([] { TestStage::note("late"); });
  GameRoot::ms_gameFPS() = 60;
  client.stage.frame();
  EXPECT_THAT(TestStage::takeErrors(), Contains("InvalidOperation: broken"));
  EXPECT_EQ(BehaviorUpdateManager::UPDATE_FRAME_INTERVAL(), 4);
  // With updates stopped the broken handler is not called, so no new error appears. The late pass
  // runs once in each of the two frames, which gives "late late".
  GameRoot::StopUpdate() = true;
  client.stage.frame();
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
  EXPECT_EQ(TestStage::takeCalls(), "late late") << "this pass goes on during a restart";
}

TEST_F(GameRootTest, HearsTheDevice) {
  ASSERT_TRUE(client.start());
  OverSeaSDKMgr::SetPayCallBack([](bool paid) { TestStage::note(paid ? "paid" : "unpaid"); });
  // Three statuses lead to two calls, so one of them tells the callback nothing.
  for (const char* status : {"0", "1", "2"}) tell("PLIXPayCallback", status);
  EXPECT_EQ(TestStage::takeCalls(), "paid unpaid");

  // Fields are split at the semicolons and the fourth is the signature. It is kept although "soon"
  // is no number.
  tell("PLIXLoginCallback", "x;me;soon;signed");
  EXPECT_EQ(OverSeaSDKMgr::GetSign(), "signed") << "whatever the time stamp says";
  // Empties the log, so that the error looked for below comes from the next message.
  TestStage::takeLog();
  tell("ASAJsonCallback", R"({"other": 1})");
  EXPECT_THAT(TestStage::takeErrors(), Contains(HasSubstr(" not contain key Version3.1")));
}

TEST_F(GameRootTest, KeepsTheTokenToItself) {
  // Has to be written before the start, since the configuration is read once.
  FileStore::write(preConfig(), R"({"Log": true})");
  ASSERT_TRUE(client.start());
  tell("SdkInitCallback", "1;fine");
  EXPECT_TRUE(QVSDKMgr::m_bInitSucess());
  QVSDKMgr::SetPayCallBack([](bool paid) { TestStage::note(paid ? "paid" : "unpaid"); });
  // The whole text is compared: "10" means paid, while its beginning "1" and the longer "100" do
  // not.
  for (const char* result : {"10", "1", "100"}) tell("SdkPayCallback", result);
  EXPECT_EQ(TestStage::takeCalls(), "paid unpaid unpaid");

  tell("SdkLoginCallback", R"(1;{"userID": "me", "appID": "app", "token": "secret"};)");
  EXPECT_EQ(SDKManager::GetUserid(), "me");
  // Three logins that must fail: an object without its closing brace, a result with no data, and
  // an object without a user. The user of the earlier login stays.
  tell("SdkLoginCallback", R"(1;{"token": "secret")");
  tell("SdkLoginCallback", "1");
  tell("SdkSwitchAccountCallback", R"({"token": "secret"})");
  EXPECT_EQ(SDKManager::GetUserid(), "me") << "a login without its facts has failed";
  bool isTold = false;
  // Goes through every line taken from the log, including those of the failed logins, where an
  // error that quoted its input would give the token away.
  for (const Log::Line& line : TestStage::takeLog()) {
    EXPECT_THAT(line.text, Not(HasSubstr("secret")));
    isTold |= line.text == "SdkCallBack Login info=> 1;me;app;";
  }
  EXPECT_TRUE(isTold);
}

}  // namespace
