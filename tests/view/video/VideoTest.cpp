/*
 * Checks video playback as scripts see it, the reading of captions, and the two players used for
 * splash videos. The fixture starts a client with rows for three videos, builds a window of labels
 * by path and adds the manager from a script, whose callbacks append to a text that told reads and
 * clears. Tests then let time run and compare events and visible labels with the rows. The splash
 * tests drive a player directly and check that its temporary textures are given back.
 */
#include "client/OnlineStage.h"
#include "core/settings/BrApplication.h"
#include "engine/media/Media.h"
#include "engine/media/VideoPlayer.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/widgets/UiPanel.h"
#include "engine/ui/widgets/UiRoot.h"
#include "engine/ui/widgets/UiTexture.h"
#include "view/video/EngineVideoPlayer.h"
#include "view/video/MediaPlayerManager.h"
#include "view/video/PluginVideoPlayer.h"
#include "view/video/captions/CaptionConfig.h"

namespace brelm {

namespace {

struct Cinema : testing::Test, OnlineStage {
  void SetUp() override {
    addRows("ResVideoList", R"(
- {ID: 1, videoName: intro.mp4, mediaPlayer: 1}
- {ID: 2, videoName: short.mp4, mediaPlayer: 2, waitTime: 1500}
- {ID: 3, videoName: broken.mp4, mediaPlayer: 2})");
    // Times are pairs of seconds and thirtieths: 0,15 to 1,15 is 0.5 to 1.5 seconds. In this raw
    // text the break in the greeting is a backslash and an n, which must reach the label as a real
    // line break.
    addRows("ResSubtitleList", R"(
- {ID: 1, name: intro.mp4, subtitle: ['0,15,1,15,Hello\nWorld'], introduction: ['0;15;1;15;9;Vanguard,Lin'],
   videoFlagInfo: ['0;15;2;15;1;2;-120;80;0;Tip,A,B|1;15,2;0']})");
    for (const char* name : {"intro", "short"})
      FileStore::write(concat(package, "/video/", name, "_H.mp4"), "length: 3");
    // A length that is no number makes the file exist but fail to play.
    FileStore::write(package + "/video/broken_H.mp4", "length: no");
    ASSERT_TRUE(start());

    window = SceneObject::create("Cinema");
    at("Screen")->addComponent<UiTexture>();
    at("CaptionPanel")->addComponent<UiPanel>();
    for (const std::string& label : {std::string("CaptionPanel/CaptionLabel"), std::string("Flag/Name"), kFlag + "Tip",
                                     kFlag + "Name1", kFlag + "Name2"}) {
      at(label)->addComponent<UiLabel>();
    }
    // Without "local" the names told, cinema and screen are global, so later scripts can use them.
    // The window's objects are made before the manager is added to it.
    script(R"(
      local window = classes.SceneObject.find('Cinema')
      told, cinema, screen = '', window:addComponent('MediaPlayerManager'), window.transform:find('Screen')
      local function tell(what) return function() told = told .. what .. ' ' end end
      cinema:OnMediaPlayerStarted('', tell 'start')
      cinema:OnMediaPlayerFinished('', tell 'end')
      cinema:OnMediaPlayerError(tell 'error'))");
  }

  /// Made if need be.
  Ptr<SceneObject> at(const std::string& path) const {
    Ptr<Transform> node = window->transform();
    // Walks down one name at a time, so a path may be given before its parents exist.
    for (const std::string& name : splitText(path, "/"))
      node = node->find(name) ? node->find(name) : SceneObject::create(name, node)->transform();
    return node->object();
  }
  // Gives "hidden" for an inactive object, which keeps it apart from a visible label with no text.
  std::string shown(const std::string& path) const {
    return at(path)->isActive() ? at(path)->component<UiLabel>()->text() : "hidden";
  }
  // Reads and clears in one step, so each check sees only what happened since the last one.
  static std::string told() { return script("local was = told told = '' return was").text(); }

  const std::string kFlag = "FlagRoot/MovieFlagItem/PosRoot/FlagMask/Flag/Type2/";
  Ptr<SceneObject> window;
};

TEST_F(Cinema, AScriptPlaysVideosWithCaptionsOnBothBackEnds) {
  // Compared again at the end, so the test does not depend on textures that others hold.
  const int texturesBefore = RenderTexture::temporariesOut();
  script("cinema:SetMovie('intro.mp4', screen)");
  run(1);
  EXPECT_EQ(told(), "start ");
  EXPECT_EQ(shown("CaptionPanel/CaptionLabel"), "Hello\nWorld");
  EXPECT_EQ(shown("Flag/Name"), "Lin");
  // The second name adds nothing to the text, so its label is visible but still empty at one
  // second.
  EXPECT_EQ(shown(kFlag + "Tip") + shown(kFlag + "Name1") + shown(kFlag + "Name2"), "TipA");
  EXPECT_EQ(at("FlagRoot/MovieFlagItem/PosRoot")->transform()->localPosition(), Vector3(-120, 80, 0));
  // Now 2.3 seconds in: the caption ended at 1.5, while the flag lasts until 2.5 and has got its
  // second name.
  run(1.3);
  EXPECT_EQ(shown("CaptionPanel/CaptionLabel") + shown("Flag/Name"), "hidden");
  EXPECT_EQ(shown(kFlag + "Name1") + shown(kFlag + "Name2"), "AB");
  // At 3.3 seconds the film of three has ended.
  run(1);
  EXPECT_EQ(told(), "end ");

  script("cinema:Stop() cinema:SetMovie('short.mp4', screen)");
  // The end is told within 1.1 seconds although the file is three long. The longer run after it
  // shows that the end is not told again.
  run(1.1);
  EXPECT_EQ(told(), "start end ");
  run(3);
  EXPECT_EQ(told(), "") << "one end is told once";

  script("cinema:SetMovie('broken.mp4', screen)");
  // A failure is not told at once: nothing by 2.9 seconds, one error by 3.9.
  run(2.9);
  EXPECT_EQ(told(), "");
  run(1);
  EXPECT_EQ(told(), "error ");
  EXPECT_EQ(script("return classes.MediaPlayerManager.isVideoFrame"), Value(true));
  // The flag was still set after the error, so it is the destruction that has to clear it.
  destroyNow(window);
  EXPECT_FALSE(MediaPlayerManager::Shared().isVideoFrame);
  EXPECT_EQ(RenderTexture::temporariesOut(), texturesBefore);
}

TEST_F(Cinema, AScriptFetchesAVideoAndAPicture) {
  standIn.Web().Put("/content/video/late_H.mp4", "length: 1");
  standIn.Web().Put("/face.png", make<Texture>(4, 4)->toPng());
  // The film written by SetUp lies in the package, whereas the late one is not in the cache yet.
  EXPECT_EQ(script("return WrapSys.FileIsStreamingExist('intro.mp4') and not WrapSys.FileIsExistFromCache('late.mp4')"),
            Value(true));
  // The results go into the globals face and refusal, since they arrive in later frames. The last
  // call carries a header and a body, and its failure comes back as the text '-1'.
  script(R"(
    WrapSys.CreateDownLoadTask('late.mp4')
    WrapSys.StartDownLoadTask()
    WrapSys.StartWWWTexture('http://standin:8080/face.png', function(_, picture) face = picture end)
    WrapSys.StartWWWTexture('http://standin:8080/none', function(text) refusal = text end, {a = 'b'}, 'body'))");
  EXPECT_TRUE(await([] {
    return script("return WrapSys.GetDownFileProgress('late.mp4') == 1 and face ~= nil and refusal == '-1'") ==
           Value(true);
  }));
  EXPECT_EQ(standIn.Web().Requests("/none").at(0).body, "body");
  EXPECT_EQ(script("return WrapSys.FileIsExistFromCache('late.mp4')"), Value(true));
  EXPECT_EQ(script("WrapSys.VideoDeleteFile('late.mp4') return WrapSys.FileIsExist('late.mp4')"), Value(false));
  // Only the folders on the way are made; the last part is taken as a file name, so no run.txt
  // appears.
  script(concat("WrapSys.CheckAndCreateDir('", writable, "/logs/today/run.txt')"));
  EXPECT_THAT(FileStore::list(writable + "/logs", true), testing::ElementsAre("today/"));
}

TEST(Captions, ALineIsReadWhateverStandsBetweenItsNumbers) {
  TestStage stage;
  // The first line uses wide commas: 3 seconds and 15 thirtieths make 3500 milliseconds. The
  // second does not start with numbers and must yield time 0 and no text.
  const CaptionConfig wide("1，0，3，15，你好", ConfigTypeEnum::Subtitle), bare("Hello 1;2", ConfigTypeEnum::Subtitle);
  EXPECT_EQ(concat(wide.StartTime, " ", wide.EndTime, " ", wide.Captionvalue), "1000 3500 你好");
  EXPECT_EQ(concat(bare.EndTime, bare.Captionvalue), "0");
  // An introduction shows what follows the comma, as with Lin above, so a single word leaves
  // nothing to show.
  EXPECT_EQ(CaptionConfig("0;0;1;0;2;Alone", ConfigTypeEnum::Introduction).Captionvalue, "");
  // A time that cannot be read is put more than 2e9 milliseconds ahead, over 23 days, so the
  // change does not come during a film.
  EXPECT_GT(CaptionConfig("0;0;1;0;0;1;0;0;0;A,B|soon", ConfigTypeEnum::VideoFlag).videoFlagInfo->changeTime[0], 2e9);
}

TEST(Splash, ItFillsTheScreenAndGivesUpAfterFourAttempts) {
  TestStage stage;
  const auto root = SceneObject::create()->addComponent<UiRoot>();
  const auto widget = SceneObject::create("Texture", root->transform())->addComponent<UiTexture>();
  widget->setSize(400, 300);
  const auto player = widget->object()->addComponent<EngineVideoPlayer>();
  player->Init("Splash Video Player");
  // The shape 400 to 300 is kept at a height of 1000: the width would be 1333.3 and becomes 1334,
  // so no gap is left at the side.
  EXPECT_EQ(concat(widget->width(), "x", widget->height()), "1334x1000");

  player->VideoPath("none.mp4", 2).ErrorCallback([] { TestStage::note("given-up"); }).Play();
  const auto video = widget->object()->component<VideoPlayer>();
  int attempts = 0;
  // Each failure but the last starts another attempt. The limit of 9 ends the loop if the player
  // never gives up.
  for (; video->isPlaying() && attempts < 9; ++attempts) video->fire(VideoPlayback::Event::Failed);
  EXPECT_EQ(attempts, 4);
  EXPECT_EQ(TestStage::takeCalls(), "given-up");
  player->Release();
  EXPECT_EQ(RenderTexture::temporariesOut(), 0);
  // The failed attempts may have reported errors, which are expected here and so taken away.
  TestStage::takeErrors();
}

TEST(Splash, TheEditorsPlayerPausesRewindsAndIsReleasedByItsOwnEnd) {
  TestStage stage;
  registerMedia();
  const std::string film = BrApplication::persistentDataPath() + "/splash.mp4";
  FileStore::write(film, "length: 1");
  for (const auto& [path, told] : {std::pair{film, "ready ready end"}, {film + ".none", "error"}}) {
    const auto widget = SceneObject::create()->addComponent<UiTexture>();
    const auto player = widget->object()->addComponent<PluginVideoPlayer>();
    // Releases the player from within its own callback, which it has to survive. The word is
    // copied because the parameter is gone when the callback runs.
    const auto ending = [&](std::string how) { return [&, how] { player->Release(), TestStage::note(how); }; };
    player->Init("Splash Video Player");
    player->VideoPath(path, 4).InReadyCallback([] { TestStage::note("ready"); });
    player->FinishCallback(ending("end")).ErrorCallback(ending("error")).Play();
    // Three quarters of a second, so the film of one second is still playing when it is paused.
    for (int frame = 0; frame < 3; ++frame) stage.frame(0.25);
    if (path == film) {
      player->Pause();
      const float paused = player->GetPlayTime();
      stage.frame(0.25);
      EXPECT_TRUE(paused > 0 && player->GetPlayTime() == paused);
      player->Continue();
      player->Rewind();
      EXPECT_EQ(player->GetPlayTime(), 0);
      // After the rewind 1.5 seconds pass, enough to reach the end of the film once more from the
      // start.
      for (int frame = 0; frame < 6; ++frame) stage.frame(0.25);
    }
    EXPECT_EQ(TestStage::takeCalls(), told);
    // The comparison counts as 1 for the missing file and 0 for the good one, so exactly one error
    // is expected for the former.
    EXPECT_EQ(TestStage::takeErrors().size(), path != film);
    EXPECT_FALSE(widget->mainTexture());
    EXPECT_EQ(RenderTexture::temporariesOut(), 0);
  }
}

}  // namespace

}  // namespace brelm
