/*
 * Plays sounds and videos on a stage without real devices: short texts or hand-made file heads
 * stand for the media, and frames of a chosen length stand for time. A test writes an asset or a
 * package file, starts a source or player, runs frames and compares the position or the events
 * noted meanwhile. Events are gathered as words in the stage's list of calls, so both their order
 * and their number are checked. The clip test looks at how a length is found in each kind of file.
 */
#include "engine/media/Media.h"

#include <gmock/gmock.h>

#include "engine/device/FileStore.h"
#include "engine/media/AudioClip.h"
#include "engine/media/AudioSource.h"
#include "engine/media/MediaPlayer.h"
#include "engine/media/MediaTexture.h"
#include "engine/media/VideoPlayer.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/Clock.h"
#include "engine/ui/UiStage.h"

namespace engine {
namespace {

class MediaTest : public testing::Test {
 protected:
  MediaTest() { registerMedia(); }

  template <class T>
  static Ptr<T> place() {
    return SceneObject::create()->addComponent<T>();
  }
  // The clip is set after the component has woken, so the source stays silent until a test calls
  // play().
  static Ptr<AudioSource> source(float seconds) {
    const auto source = place<AudioSource>();
    source->setClip(make<AudioClip>(seconds));
    return source;
  }
  // The path is the same each time, so a player opens whatever the latest call has written.
  static std::string video(const std::string& content) {
    const std::string path = FileStore::folder(FileStore::Folder::Package) + "/splash.mp4";
    FileStore::write(path, content);
    return path;
  }
  UiStage stage;
};

// Writes each number with its lowest byte first, in the given count of bytes: {8000, 4} gives 40
// 1F 00 00. WAV and Ogg heads both use this order.
std::string bytes(std::initializer_list<std::pair<int64_t, int>> numbers) {
  std::string result;
  for (auto [number, size] : numbers) {
    for (; size-- > 0; number >>= 8) result += static_cast<char>(number);
  }
  return result;
}

TEST_F(MediaTest, ClipsFromTextWavAndOgg) {
  // The fields are chunk size, format, channels, samples per second, bytes per second, bytes per
  // sample frame and bits. The lengths below rest on 8000 frames of 4 bytes, or 32000 bytes a
  // second.
  const std::string format = "fmt " + bytes({{16, 4}, {1, 2}, {2, 2}, {8000, 4}, {32000, 4}, {4, 2}, {16, 2}});
  // The extra chunk claims 3 bytes but takes up 4, since chunks are padded to an even size. A
  // reader that forgets the padding would miss the format behind it.
  const std::string wav = "RIFF" + bytes({{0, 4}}) + "WAVE" + "LIST" + bytes({{3, 4}, {0, 4}}) + format;
  const std::string header = "\x01vorbis" + bytes({{0, 4}, {2, 1}, {48000, 4}});
  const std::string page = bytes({{0, 2}});
  AssetStore::addFile("a.ogg", "length: 2.5");
  // The chunk states 48000 bytes though 60000 follow. Its own size counts: 48000 / 32000 = 1.5
  // seconds.
  AssetStore::addFile("b.wav", wav + "data" + bytes({{48000, 4}}) + std::string(60000, '\0'));
  // A stream written without knowing its end leaves the largest size there. The length then comes
  // from the 48000 bytes that are present.
  AssetStore::addFile("streamed.wav", wav + "data" + bytes({{0xFFFFFFFF, 4}}) + std::string(48000, '\0'));
  // The last page holds the position of the final sample: 72000 at 48000 a second makes 1.5
  // seconds.
  AssetStore::addFile("c.ogg", "OggS" + page + bytes({{0, 8}}) + header + "OggS" + page + bytes({{72000, 8}}));
  const float lengths[] = {2.5f, 1.5f, 1.5f, 1.5f};
  const char* paths[] = {"a.ogg", "b.wav", "c.ogg", "streamed.wav"};
  for (int i = 0; i < 4; ++i) {
    const auto clip = AssetStore::load<AudioClip>(paths[i]);
    ASSERT_TRUE(clip) << paths[i];
    EXPECT_EQ(clip->length(), lengths[i]) << paths[i];
    // A copy is another clip with the same samples.
    EXPECT_EQ(clip->clone()->samples(), clip->samples());
    EXPECT_NE(clip->clone(), clip);
  }
  AssetStore::addFile("cut.wav", wav);
  // Cut after 12 bytes, just before the sample rate, so no length can be worked out.
  AssetStore::addFile("cut.ogg", "OggS" + header.substr(0, 12));
  AssetStore::addFile("endless.ogg", "length: .inf");
  for (const char* path : {"cut.wav", "cut.ogg", "endless.ogg"})
    EXPECT_FALSE(AssetStore::load<AudioClip>(path)) << path;
  // One error for each file, and taking them clears the list.
  EXPECT_EQ(TestStage::takeErrors().size(), 3);
}

TEST_F(MediaTest, SourcesEndInRealTimeAndPause) {
  const auto sound = source(1);
  EXPECT_FALSE(sound->isPlaying()) << "there was no clip when it woke";
  stage.frame(5);
  sound->pitch = 2;
  sound->play();
  // Sound runs on real time: with a scale of 0 a frame of 0.25 at pitch 2 still moves it by 0.5.
  Clock::setTimeScale(0);
  stage.frame(0.25);
  EXPECT_EQ(sound->time(), 0.5f);
  sound->pause();
  EXPECT_FALSE(sound->isPlaying());
  // The time spent in pause does not count, however long it is.
  stage.frame(5);
  sound->unpause();
  EXPECT_TRUE(sound->isPlaying());
  EXPECT_EQ(sound->time(), 0.5f);
  stage.frame(0.25);
  EXPECT_FALSE(sound->isPlaying());
  // A sound that has come to its end is not paused, so this must not start it again.
  sound->unpause();
  EXPECT_FALSE(sound->isPlaying());

  sound->loop = true;
  sound->play();
  // 0.75 at pitch 2 is 1.5, which in a looped clip of one second is 0.5.
  stage.frame(0.75);
  EXPECT_TRUE(sound->isPlaying());
  EXPECT_EQ(sound->time(), 0.5f);
  // Another clip stops the sound, even if it holds the same samples.
  sound->setClip(sound->clip()->clone());
  EXPECT_FALSE(sound->isPlaying());
  sound->object()->setActive(false);
  // An inactive object cannot sound; the source plays once the object is active again.
  sound->play();
  EXPECT_FALSE(sound->isPlaying());
  sound->object()->setActive(true);
  EXPECT_TRUE(sound->isPlaying());
}

TEST_F(MediaTest, TemplatesNameTheirGroupAndSourcesTakeThemOver) {
  AssetStore::addFile("sounds/main.mixer", "groups: [music, skill, skill_far]");
  AssetStore::addFile("sounds/skill.prefab", R"(
object: skill
components:
  - AudioSource: {group: skill, mixer: $main.mixer, volume: 0.5, rollOff: Custom, rollOffCurve: [[0, 1], [1, 0]]}
)");
  const auto mixer = AssetStore::load<AudioMixer>("sounds/main.mixer");
  ASSERT_TRUE(mixer);
  // The search matches part of a name, and an empty text matches all; group() further down wants
  // the full name, so "ski" finds nothing.
  EXPECT_EQ(mixer->findGroups("").size(), 3);
  EXPECT_EQ(mixer->findGroups("skill").size(), 2);
  EXPECT_FALSE(mixer->group("ski"));

  const auto model = AssetStore::load<Template>("sounds/skill.prefab")->object()->component<AudioSource>();
  EXPECT_EQ(model->output, mixer->group("skill"));
  const auto sound = place<AudioSource>();
  // Assigns all settings in one go, including the output group and the curve, so none has to be
  // copied by hand.
  sound->settings() = model->settings();
  EXPECT_EQ(sound->output, mixer->group("skill"));
  EXPECT_EQ(sound->rollOffCurve.keys().size(), 2);
  sound->output = mixer->group("music");
  EXPECT_EQ(sound->object()->clone()->component<AudioSource>()->output, mixer->group("music"));
  EXPECT_TRUE(TestStage::takeErrors().empty());
}

Ptr<VideoPlayer> notingPlayer(const std::string& address) {
  const auto player = SceneObject::create()->addComponent<VideoPlayer>();
  player->address = address;
  player->onReady = [](const Ptr<VideoPlayer>& one) {
    TestStage::note("ready" + std::to_string(one->picture()->width()));
  };
  // The events are only noted. Tests compare the words in order, separated by blanks, and each
  // reading empties the list.
  player->onEnded = [](const Ptr<VideoPlayer>&) { TestStage::note("ended"); };
  player->onFailed = [](const Ptr<VideoPlayer>&, const std::string&) { TestStage::note("failed"); };
  return player;
}

TEST_F(MediaTest, VideosComeToTheirEnd) {
  const auto player = notingPlayer(video("length: 1\nsize: [640, 360]"));
  player->play();
  EXPECT_TRUE(player->isPlaying());
  // No event comes from within play() itself; the earliest is in the next frame.
  EXPECT_EQ(TestStage::takeCalls(), "");
  stage.frame(0.5);
  EXPECT_EQ(TestStage::takeCalls(), "ready640");
  stage.frame(0.5);
  player->pause();
  stage.frame(5);
  player->play();
  // The frame that made the player ready moved nothing, the one after it moved 0.5, and the 5
  // seconds in pause do not count. Another 0.5 reaches the length of 1.
  EXPECT_EQ(player->time(), 0.5f);
  stage.frame(0.5);
  EXPECT_EQ(TestStage::takeCalls(), "ended");
  EXPECT_FALSE(player->isPlaying());

  // Neither content describes a length or a size, yet a player must become ready within these ten
  // short frames, or a game that waits for the event would hang.
  for (const char* content : {"", "\x01\x02 a real film"}) {
    player->address = video(content);
    player->play();
    stage.frames(10, 0.02);
    EXPECT_EQ(TestStage::takeCalls().substr(0, 5), "ready") << "nobody waits forever";
  }
}

TEST_F(MediaTest, MissingAndBrokenVideosFailAndCanBeTriedAgain) {
  for (const std::string& address : {std::string("/nowhere.mp4"), video("length: [1"), video("length: 1\nsize: 5")}) {
    const auto player = notingPlayer(address);
    // Added behind the noting handler, which stays in place. The count lives inside the lambda and
    // starts anew for each player: the first attempt and two more make three failures. A player
    // must therefore accept play() from within its own failure event.
    player->onFailed += [tries = 0](const Ptr<VideoPlayer>& one, const std::string&) mutable {
      if (++tries < 3) one->play();
    };
    player->play();
    stage.frames(6);
    EXPECT_EQ(TestStage::takeCalls(), "failed failed failed") << address;
  }
}

TEST_F(MediaTest, TestsFireTheEvents) {
  // From here on nothing happens by itself: even a missing file brings no failure in fifty
  // seconds, and events come only from fire(). With no file read, the picture has a width of 1280.
  VideoPlayback::setManual(true);
  const auto player = notingPlayer("/nowhere.mp4");
  player->play();
  stage.frames(5, 10);
  EXPECT_EQ(TestStage::takeCalls(), "");
  player->fire(VideoPlayback::Event::Ready);
  stage.frames(5, 10);
  player->fire(VideoPlayback::Event::Ended);
  EXPECT_EQ(TestStage::takeCalls(), "ready1280 ended");
}

TEST_F(MediaTest, TheSecondPlayerShowsItsPicturesOnAWidget) {
  const auto widget = place<UiTexture>();
  const auto player = widget->object()->addComponent<MediaPlayer>();
  const auto shown = widget->object()->addComponent<MediaTexture>();
  shown->player = player;
  shown->widget = widget;
  // Called with the new picture so that a game can fit the widget to it. It is expected once, not
  // in each frame.
  shown->fit = [](const Ptr<Texture>& picture, const Ptr<UiTexture>&) {
    TestStage::note("fit" + std::to_string(picture->height()));
  };
  player->listener = [](const Ptr<MediaPlayer>&, VideoPlayback::Event event, int code) {
    TestStage::note(concat("event", std::to_string(static_cast<int>(event)), ":", std::to_string(code)));
  };
  // The last argument says whether to start at once. With false the player waits for play(), and
  // it cannot play before a frame has run.
  player->open(MediaPlayer::Location::Package, video("length: 1\nsize: [640, 360]"), false);
  EXPECT_FALSE(player->canPlay() || player->isPlaying());
  player->play();
  // The first frame makes it ready and the second moves it by 500 milliseconds.
  stage.frames(2, 0.5);
  EXPECT_EQ(TestStage::takeCalls(), "event0:0 fit360");
  EXPECT_EQ(widget->mainTexture(), player->picture());
  EXPECT_EQ(player->milliseconds(), 500);
  player->rewind();
  EXPECT_EQ(player->milliseconds(), 0);
  // Told to start at once, the player reports the missing file by itself in the next frame, as
  // event 2 with code 100.
  player->open(MediaPlayer::Location::Absolute, "/nowhere.mp4", true);
  stage.frame();
  EXPECT_EQ(TestStage::takeCalls(), "event2:100");
}

}  // namespace
}  // namespace engine
