/*
 * Plays a client from its first scene through the windows that come before the login, and checks
 * what the player reads there, what his clicks lead to and what the server is asked for. Where an
 * UpdateStage is used, the test opens GameRoot and waits for a view by its name before touching
 * it, since windows come up some frames later. A script that an update has stored is tried at the
 * next start, after RestartMgr. Apart from that start-up, script functions are looked up without a
 * client, and the launcher's windows are opened once more through BrelmWindowMgr.
 */
#include <gmock/gmock.h>

#include "core/events/EventSys.h"
#include "core/start/SplashManager.h"
#include "core/text/LocationManager.h"
#include "engine/device/Preferences.h"
#include "engine/physics/Collider.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/events/UIBrEventTigger.h"
#include "update/RestartMgr.h"
#include "update/SmallPkgManager.h"
#include "update/UpdateStage.h"
#include "update/launcher/KVconfig.h"
#include "update/launcher/VerUpdateCSCallLuaDel.h"
#include "update/launcher/VerUpdateSplashWindow.h"
#include "update/launcher/VersionUpdateWindow.h"

namespace brelm {
namespace {

TEST(Launcher, TheSplashEndsInTheAgreementUntilThatIsAccepted) {
  UpdateStage client(ClientStage::Splash::Shown);
  SceneSet::open("GameRoot");
  ASSERT_TRUE(client.awaitView("PrivacyView"));
  EXPECT_EQ(client.label("PrivacyView", "content"), "Please read and accept the terms of use and the privacy policy.");
  EXPECT_TRUE(client.standIn.Web().Requests("/version").empty()) << "nothing is sent before";

  const Ptr<SceneObject> yes = client.part("PrivacyView", "ConfirmButton");
  const auto listener = VerUpdateUIEventListener::Get(yes);
  // A listener whose collider is off must swallow the click, so the key that records the consent
  // is still missing after it.
  yes->component<Collider>()->setEnabled(false);
  listener->onClick();
  EXPECT_FALSE(Preferences::has(VerUpdateSplashWindow::_localKey));
  yes->component<Collider>()->setEnabled(true);
  listener->onClick();
  // The second click on the accepted window must not start the launcher again, which would show as
  // another request for /version below.
  listener->onClick();
  ASSERT_TRUE(client.runToLogin());
  EXPECT_EQ(Preferences::integer(VerUpdateSplashWindow::_localKey), 1);
  EXPECT_FALSE(SplashManager::InstanceIfExists());
  EXPECT_EQ(client.standIn.Web().Requests("/version").size(), 1u);
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
}

TEST(Launcher, AVideoThatIsMissingHoldsNobodyUpButARefusalQuits) {
  UpdateStage client(ClientStage::Splash::Shown);
  FileStore::remove(client.package + "/video");
  SceneSet::open("GameRoot");
  client.answer("PrivacyView", "RefuseButton");
  client.stage.frame();
  EXPECT_TRUE(Engine::hasQuit());
  // Both ids come back as a message that names the id; the wording differs between the call with
  // arguments and the one without.
  EXPECT_EQ(KVconfig::GetStrById(103, {"one"}), "Unknown:103");
  EXPECT_EQ(KVconfig::GetStrById(104), "No KVConfig id:104");
}

TEST(Launcher, ItsScriptTellsOfTheStoryAndAnUpdateCanMendIt) {
  UpdateStage client;
  // The damaged script is fetched during this start and does its harm at the next one: the first
  // login comes without errors, the second start logs the decryption error and still reaches the
  // update window, through which version 2 replaces the file.
  client.service().Offer("1", {{"/Lua/VerUpdate/VerUpdateLuaLauncher.lua", "damaged"}});
  SceneSet::open("GameRoot");
  ASSERT_TRUE(client.awaitView("update_daily"));
  EXPECT_THAT(client.label("introduction", "line"), testing::StartsWith("The empire, long divided"));
  LocationManager::ChangeLanguage(static_cast<int>(LANGUAGE::CHINESE));
  VerUpdateUIEventListener::Get(SceneObject::find("introduction"))->onClick();
  EXPECT_EQ(client.label("introduction", "line"), "三人于桃园结义。");
  client.answer("update_daily", "ConfirmButton_yes");
  ASSERT_TRUE(client.runToLogin());
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());

  client.service().Offer(
      "2", {{"/Lua/VerUpdate/VerUpdateLuaLauncher.lua", GlobalCrypto::Encrypte(GlobalCrypto::Compress(""))}});
  RestartMgr::ReStart(false);
  client.answer("update_daily", "ConfirmButton_yes");
  ASSERT_TRUE(client.runToLogin());
  // The path in the message begins with the writable folder, which shows that it was the cached
  // copy that could not be read.
  EXPECT_THAT(TestStage::takeErrors(),
              testing::Contains(testing::HasSubstr("lua file decrypte error:" + client.writable)));
  EXPECT_EQ(client.version(), "2");
}

TEST(Launcher, FindsAFunctionOfItsScriptsByTwoNames) {
  TestStage stage;
  const auto scripts = make<ScriptEnvironment>();
  scripts->run("Tips = {Count = function() return 3 end}", "");
  EXPECT_EQ(VerUpdateCSCallLuaDel::ExecLuaFunc(scripts, "Tips", "Count")->invoke<int>(), 3);
  // A missing table gives an empty result without a word in the log, whereas a null environment is
  // reported; ElementsAre admits that one message and no other.
  EXPECT_FALSE(VerUpdateCSCallLuaDel::ExecLuaFunc(scripts, "Nobody", "Count"));
  EXPECT_FALSE(VerUpdateCSCallLuaDel::ExecLuaFunc(nullptr, "Tips", "Count"));
  EXPECT_THAT(TestStage::takeErrors(), testing::ElementsAre("ExecLuaFunc : luaEnv is null!"));
}

TEST(Launcher, ItsWindowsHaveTwinsInTheWindowFramework) {
  UpdateStage client;
  SceneSet::open("GameRoot");
  ASSERT_TRUE(client.runToLogin());
  BrelmWindowMgr& windows = *BrelmWindowMgr::Instance();
  // These buttons carry a UIBrEventTigger instead of the launcher's listener, so
  // UpdateStage::answer cannot press them.
  const auto touch = [&](const std::string& view, const std::string& button) {
    client.stage.frames(60);
    client.part(view, button)->component<UIBrEventTigger>()->onClick();
  };

  windows.SetWindowStatus("VersionUpdateWindow", true);
  ASSERT_TRUE(client.awaitView("update_loading"));
  EXPECT_THAT(client.label("tableRoot", "RuleText"), testing::HasSubstr("Yellow Turbans"));
  // Stays empty until the window calls back, so a missing answer is told apart from a "no".
  std::optional<bool> answer;
  // 3 << 20 is 3 * 1,048,576 = 3,145,728 bytes, which the label shows as 3.00MB.
  as<VersionUpdateWindow>(windows.GetWindow("VersionUpdateWindow"))
      ->UpdateDailyInfo(3 << 20, [&](bool isYes) { answer = isYes; }, /*enableCancel=*/true);
  EXPECT_THAT(client.label("update_daily", "updat_label"), testing::HasSubstr("3.00MB"));
  touch("update_daily", "ConfirmButton_no");
  EXPECT_EQ(answer, false);
  windows.SetWindowStatus("VersionUpdateWindow", false);

  windows.SetWindowStatus("SmallPkgDownloadWindow", true);
  ASSERT_TRUE(client.awaitView("progressInfoLeft"));
  // The event is delivered within the call, so the label can be read without a frame in between.
  EventSys::AddEventNow(EEventType::SmallPkgProcessStateChange, box(ProcessState::Finished));
  EXPECT_EQ(client.label("finish", "Label"), "Touch to go on");
  touch("SmallPkgDownloadWindow", "finish");
  EXPECT_TRUE(client.await([] { return !SceneObject::find("finish"); }));
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
}

}  // namespace
}  // namespace brelm
