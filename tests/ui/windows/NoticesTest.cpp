/*
 * Plays through the windows that interrupt the player: consent, splash video, unfit device,
 * waiting for the server and a lost link, and also checks how icons are placed over actors. Tests
 * start the client or enter a scene, open a window through script or native calls, tap its buttons
 * and look at what is open afterwards. The link test also steers how the game server answers, so
 * its order of cutting, refusing and answering matters.
 */
#include "client/OnlineStage.h"
#include "core/start/SplashManager.h"
#include "engine/device/Preferences.h"
#include "net/NetUIMgr.h"
#include "ui/BaseUITools.h"
#include "ui/windows/WindowStage.h"
#include "update/VersionUpdateManager.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/video/MediaExpandTools.h"

namespace brelm {
namespace {

struct Notices : WithWindows<OnlineStage>, testing::Test {
  // Waits for the window and then grants one more frame, so that it has had an update before a
  // test reads or taps it. The comma makes the result true whatever frame() returns.
  bool appears(const std::string& name) {
    return runUntil([&] { return isOpen(name); }, 2) && (frame(), true);
  }
};

TEST_F(Notices, AskForConsentOnceAndQuitWithoutIt) {
  constexpr char kFirst[] = "UserProtocolPrivacyUIWindow", kSecond[] = "UserAgreementPrivacyProtectionUIWindow";
  ASSERT_TRUE(start());
  // The script counts in a global that starts as nil, so a test can tell "not called yet" from a
  // number.
  const auto ask = [&] {
    script("UIManager.Open('UserProtocolPrivacyUIWindow', function() consents = (consents or 0) + 1 end)");
    return appears(kFirst);
  };
  ASSERT_TRUE(ask());
  EXPECT_THAT(text(kFirst, "TipsLabel"), testing::HasSubstr("Privacy policy, Privacy guide"));
  tap(kFirst, "btn_ok");
  ASSERT_TRUE(isGone(kFirst) && appears(kSecond));
  const Ptr<Transform> rows = node(kSecond, "CenterGrid");
  // Only the first row may be visible, filled with the storage entry. The second must be switched
  // off.
  EXPECT_TRUE(rows->child(0)->find("storage") && !rows->child(1)->object()->activeSelf());
  // Accepting the first window is not yet consent. The callback has to wait for the second one.
  EXPECT_TRUE(script("return consents == nil").boolean());
  tap(kSecond, "btn_ok");
  EXPECT_EQ(Preferences::integer("UserAgreementShow"), 1);

  // With UserAgreementShow stored, the first window's button alone gives consent. The count of 2
  // also shows that the earlier round called back exactly once.
  ASSERT_TRUE(ask());
  tap(kFirst, "btn_ok");
  EXPECT_TRUE(isGone(kSecond) && script("return consents == 2").boolean());
  ASSERT_TRUE(ask());
  // The frame lets the tap take effect before the quit flag is read.
  tap(kFirst, "btn_Refuse"), frame();
  EXPECT_TRUE(Engine::hasQuit());
}

TEST_F(Notices, GoOnAfterASplashVideoWhetherItPlaysOrIsMissing) {
  ASSERT_TRUE(start());
  const auto splash = make<SplashParameter>();
  int ends = 0;
  splash->videoPath = "missing.mp4";
  splash->endCallback = [&] { ++ends; };
  windows().SetWindowStatus("SplashWindow", true, 0, splash);
  // A missing file must still end the splash, or the start would wait for a video that can't
  // finish.
  EXPECT_TRUE(runUntil([&] { return ends > 0; }, 2));
  // One more frame gives a second, mistaken call of endCallback the chance to show up in the
  // count.
  frame();
  EXPECT_TRUE(isGone("SplashWindow") && ends == 1);
  EXPECT_THAT(TestStage::takeErrors(), testing::Each(testing::HasSubstr("missing.mp4")));

  // The same parameter object is used again, so ends goes on from 1 and must arrive at 2.
  splash->videoPath = MediaExpandTools::GetFilePath(SplashManager::VideoFor(16, 9), splash->pathType);
  windows().SetWindowStatus("SplashWindow", true, 0, splash);
  EXPECT_TRUE(runUntil([&] { return ends == 2; }) && isGone("SplashWindow"));
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
}

TEST_F(Notices, TellOfADeviceThatCannotPlay) {
  ASSERT_TRUE(start());
  script("UIManager.Open 'PhoneCannotPlayWindow'");
  ASSERT_TRUE(appears("PhoneCannotPlayWindow"));
  EXPECT_NE(text("PhoneCannotPlayWindow", "update_label"), "");
  tap("PhoneCannotPlayWindow", "ConfirmButton_yes"), frame();
  EXPECT_TRUE(Engine::hasQuit());
}

TEST_F(Notices, ShowTheWaitForTheServerAndAskAboutALostLink) {
  logIn();
  enter(kCity);
  // The place is taken while the button is still uncovered. The later tap goes to this point on
  // the screen and so meets whatever lies on top.
  const Vector2 logOut = placeOf(node("MainCityUIWindow", "logOut"));
  NetUIMgr::ShowLoading(true, NetLoadingType::TCP, 1, true, "Paying");
  ASSERT_TRUE(appears("NetLoadingWindow"));
  EXPECT_EQ(text("NetLoadingWindow", "text"), "Paying");
  tap(logOut), run(0.2);
  EXPECT_TRUE(isGone("Popupswindow")) << "it keeps the hands off";
  NetUIMgr::ShowLoading(false, NetLoadingType::TCP, 1);
  EXPECT_TRUE(isGone("NetLoadingWindow"));

  // The server hangs up on every new attempt.
  const auto refuses = std::make_shared<std::atomic<bool>>(true);
  Game().On(CS_CMD::CS_PROXY_SELECT_SERVER, [this, refuses](const standin::GameServer::Request& request) {
    *refuses ? Game().CutLinks() : Game().AnswerAsUsual(request);
  });
  Game().CutLinks();
  // The long limit leaves room for the silent attempts that are made before the player is asked.
  ASSERT_TRUE(runUntil([] { return isOpen("NetPopupsWindow"); }, 120));
  EXPECT_EQ(text("NetPopupsWindow", "right/text"), "Reconnect");
  EXPECT_TRUE(isGone("NetLoadingWindow"));
  *refuses = false;
  // The flag is already cleared, so the attempt started by this tap gets the usual answer.
  frame(), tap("NetPopupsWindow", "right");
  EXPECT_TRUE(await(&isLoggedIn) && runUntil([] { return isGone("NetLoadingWindow"); }));
  EXPECT_TRUE(isGone("NetPopupsWindow"));
}

TEST_F(Notices, StandOverHeadsAndInsideTheScreen) {
  enter();
  const Ptr<Camera> camera = FollowCamera::Shared().m_Camera;
  // Gives the world point at a share x of the screen's width, at half its height. Values above 1
  // lie to the right of the screen, and a negative depth lies behind the camera.
  const auto seenAt = [&](float x, float depth) { return camera->viewportToWorld({x, 0.5f, depth}); };
  const float half = static_cast<float>(windows().GetScreenWidth()) / 2;
  // Positions count from the middle of the screen, so the right edge is half of its width.
  EXPECT_NEAR(BaseUITools::WorldToScreenPos(seenAt(1, 5)).x, half, 1);
  // A point just outside is pulled back until the box of 100 fits, which puts its centre 50 from
  // the edge. At 1.2 the point is too far away and the result is a marker value instead of a
  // position.
  EXPECT_NEAR(BaseUITools::WorldToScreenPos(seenAt(1.02f, 5), {100, 100}).x, half - 50, 1);
  EXPECT_EQ(BaseUITools::WorldToScreenPos(seenAt(1.2f, 5), {100, 100}).x, BaseUITools::kOffScreen);
  EXPECT_EQ(BaseUITools::WorldToScreenPos(seenAt(0.5f, -5)).x, BaseUITools::kBehindCamera);

  const Ptr<Transform> icon = SceneObject::create("icon")->transform();
  SceneActor *soldier = spawn(kSoldier, {1, 0, 3}), *chief = spawn(kBoss, {-1, 0, 3});
  // Both zeros leave no time for the icon to be shown, so the result tells which actors keep it
  // regardless.
  const auto showsAfterItsTime = [&](SceneActor* actor) {
    return BaseUITools::SetPosition(icon, actor, 0, 0, HeadIconType::HP);
  };
  // The hero comes last on purpose, because the next line reads the position that his call left
  // behind.
  EXPECT_TRUE(showsAfterItsTime(chief) && showsAfterItsTime(hero()));
  EXPECT_GT(icon->localPosition().y, BaseUITools::WorldToScreenPos(hero()->GetPosition()).y + 50);
  // For a soldier the call must both return false and switch the icon off. It stands at the end
  // since the icon is shared by the calls above.
  EXPECT_FALSE(showsAfterItsTime(soldier) || icon->object()->activeSelf());
}

}  // namespace
}  // namespace brelm
