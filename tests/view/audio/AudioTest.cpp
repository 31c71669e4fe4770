/*
 * Asks for music, effects and voices in a running game and judges them by the AudioSources that
 * really play. Clips arrive late, fades take time and a loading screen holds sounds back, so much
 * here turns on the order of request, arrival, pause and view change. Completions note their names
 * in TestStage, and takeCalls shows which were answered and in what order. The fixture joins a
 * player to helpers that listen, count items and post the loading screen's events; LoopAudio and
 * the weighted draw of voices are tested without it.
 */
#include "actors/components/ActorController.h"
#include "battle/Fight.h"
#include "battle/teams/BattleTeamMgr.h"
#include "client/Player.h"
#include "combat/FightStage.h"
#include "core/events/EventSys.h"
#include "engine/animation/TimelineDirector.h"
#include "engine/assets/AssetStore.h"
#include "engine/base/SharedLogic.h"
#include "engine/device/Preferences.h"
#include "engine/media/AudioClip.h"
#include "engine/media/Media.h"
#include "resources/ResourceMgr.h"
#include "view/audio/AudioButtonExpand.h"
#include "view/audio/AudioSys.h"
#include "view/audio/BattleSoundCtrlSys.h"
#include "view/audio/LoopAudio.h"
#include "view/audio/MainCitySoundManager.h"
#include "view/audio/playback/AudioManagers.h"
#include "view/quality/QualitySys.h"

namespace brelm {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

struct Ears : testing::Test, Player {
  static AudioSys& audio() { return *AudioSys::Instance(); }
  static AudioManagers& managers() { return *audio().Managers(); }

  /// The clips that play, by their own names: what an item believes to hold does not count.
  static List<std::string> heard(const std::string& group = "") {
    // Searches the whole scene and filters by path: the group "hit/" keeps a clip under
    // /sounds/hit/ and lists "cut" for hit/cut, while the empty default keeps whatever lies under
    // /sounds/. A clip that plays twice is listed twice, which the checks against doubling count
    // on.
    List<std::string> clips;
    for (const Ptr<AudioSource>& source : SceneObject::findComponents<AudioSource>()) {
      if (source->isPlaying() && source->clip()->path().find("/sounds/" + group) != std::string::npos)
        clips.add(source->clip()->name());
    }
    return clips;
  }
  // Returns as soon as the group sounds. Expecting silence with it costs the whole wait, as in the
  // test of the floating soldier.
  bool hears(const std::string& group) {
    return runUntil([&] { return !heard(group).empty(); }, 3);
  }
  // The managers' own tally, to set against heard(): an item that was not handed back would still
  // be counted though nothing sounds.
  static int counted() {
    int count = 0;
    for (const auto& [name, group] : managers().m_groupMgr.Groups()) count += group.m_playingItems.count();
    return count;
  }
  static void setQuality(QualityLevel level) {
    QualitySys::SetQualityLevel(QualityType::SceneQuality, level, false);
    QualitySys::Instance()->UpdateQualityLevel(QualityType::SceneQuality);
  }
  // Posts the event alone, without making a view; it is handled before the call returns.
  static void loadingWindow(bool isOpen) {
    EventSys::AddEventNow(EEventType::UI_Msg_ViewRealOpenClose, box(isOpen), box("PVPLoadingView"));
  }
  /// In the yard, with every clip forgotten, so that each comes late.
  void beginInSilence() {
    enter();
    audio().Clear();
  }
  // The pointer is captured, not the text, so the name must outlive the sound; the tests pass
  // literals.
  static AudioSys::Completion noting(const char* call) {
    return [call] { TestStage::note(call); };
  }
};

TEST_F(Ears, MusicFollowsThePlaceAndAFightLeavesNothingBehind) {
  enter(kCity);
  run(1.5);
  EXPECT_THAT(heard(), UnorderedElementsAre("city", "forge"));
  EXPECT_FLOAT_EQ(managers().m_constantItemMgr.m_sysBgmItem->m_source->volume, 0.5f);

  sitDown(kDungeon);
  ASSERT_TRUE(runUntil([] { return heard() == List<std::string>{"fort"}; }, 3));
  // Over the line, to the three soldiers of the camp, who are kept from fighting.
  hero()->m_ActorController->Transfer(VInt3(Vector3(16, 1, 10)));
  // The soldiers are looked up anew in each round of the wait, so that one who appears meanwhile
  // is kept from fighting too.
  EXPECT_TRUE(runUntil([] {
    for (SceneActor* enemy : GameActorMgr::Instance()->GetEnemys(hero())) enemy->SetAIEnable(false);
    return !heard("atmosphere/").empty() && script("return WrapSys.GetCurrentPassState()").text() == "1,1";
  }));
  spawn(kSoldier, {0, 0, 2});
  hit(Key::J);
  EXPECT_TRUE(hears("attack/swing"));
  EXPECT_TRUE(hears("hit/"));
  run(1);

  // Fifty cries from fifty places.
  setQuality(QualityLevel::Medium);
  int ended = 0, most = 0;
  for (int i = 0; i < 50; ++i)
    BattleSoundCtrlSys::Instance()->Play("hit/block", {4.f * static_cast<float>(i), 0, 0}, 1, [&] { ++ended; });
  frame();
  // After a single frame no more than this many of the fifty can have been answered; the others
  // have to wait for later frames.
  EXPECT_LE(ended, BattleSoundCtrlSys::ms_playCntPerFrame);
  // The comma records the peak before it tests for the end, so the last frame counts too. At
  // medium quality the peak has to be four clips at once.
  EXPECT_TRUE(runUntil([&] { return most = std::max(most, heard("hit/").count()), ended == 50; }, 3));
  EXPECT_EQ(most, 4);

  setQuality(QualityLevel::High);
  // Both sounds are still under way when the place changes. Afterwards the city's own two may be
  // heard and counted, and nothing may be left on the watch list.
  audio().PlayUniqueEffect("uniqueskill/gong", true);
  audio().PlayEffect(1019, Vector3::zero);
  enter(kCity);
  run(1.5);
  EXPECT_THAT(heard(), UnorderedElementsAre("city", "forge"));
  EXPECT_EQ(counted(), 2);
  EXPECT_EQ(managers().m_playHelper.WatchedItems(), 0);
}

TEST_F(Ears, AClipThatComesLateHeedsWhatWasAskedSince) {
  beginInSilence();
  // The fort is loaded beforehand and the city is not, so the city's clip arrives after the fort
  // was asked for, and the later request has to win.
  audio().PreLoadAudio("scenebgm/fort", 1, nullptr, true);
  audio().PlayMusic("scenebgm/city");
  audio().PlayMusic("scenebgm/fort");
  run(1);
  EXPECT_THAT(heard(), ElementsAre("fort"));
  audio().PlayMusic("scenebgm/city");
  frame();
  EXPECT_THAT(heard(), ElementsAre("fort")) << "it fades out first";
  // A pause in the middle of the fade must not lose the piece that waits for its turn.
  audio().GamePauseSound(true);
  audio().GameResumeSound();
  run(1);
  EXPECT_THAT(heard(), ElementsAre("city"));

  audio().Clear();
  audio().PlayMusic("scenebgm/city");
  // The stop comes before the clip does, whose arrival must not start the music.
  audio().StopMusic();
  run(1);
  EXPECT_THAT(heard(), IsEmpty());

  audio().PlayMusic("scenebgm/fort");
  // The clip arrives during the pause and has to stay silent, but the request is kept: ResumeMusic
  // starts it without another frame.
  audio().PauseMusic();
  run(1);
  EXPECT_THAT(heard(), IsEmpty());
  // The game's pause does not take the script's away.
  audio().GamePauseSound(true);
  audio().GameResumeSound();
  audio().ResumeMusic();
  EXPECT_THAT(heard(), ElementsAre("fort"));

  // The second effect takes the place of the first before that has sounded. The replaced one does
  // not report, so "swung" is the sole note.
  audio().PlayEffectOfPlayer("attack/heavy", Vector3::zero, 1, noting("replaced"));
  audio().PlayEffectOfPlayer("attack/swing", Vector3::zero, 1, noting("swung"));
  ASSERT_TRUE(hears("attack/"));
  EXPECT_EQ(TestStage::takeCalls(), "");
  run(0.5);
  EXPECT_EQ(TestStage::takeCalls(), "swung");
  // The one item left is the music; the effect has been handed back.
  EXPECT_EQ(counted(), 1);
}

TEST_F(Ears, ALoadingScreenHoldsMusicAndLeavesTheStageToAView) {
  enter(kCity);
  // Whether the clips are there or not, and whichever music is asked for first.
  for (const bool isViewFirst : {false, true}) {
    audio().Clear();
    if (isViewFirst) audio().PreLoadAudio("scenebgm/city", 1, nullptr, true);
    loadingWindow(true);
    // The flag marks the piece of a view. It alone is heard once the loading screen is gone, even
    // if the city was asked for after it, and the city waits for ResumeBgm.
    if (isViewFirst) audio().PlayMusic("ui/victory", true);
    audio().PlayMusic("scenebgm/city");
    MainCitySoundManager::Instance()->InitSound();
    if (!isViewFirst) audio().PlayMusic("ui/victory", true);
    // An effect behind the loading screen is dropped and its completion is not called, which is
    // why the last takeCalls of this test is empty.
    audio().PlayEffect("hit/cut", Vector3::zero, 1, noting("dropped"));
    audio().PlayingLoadingCacheSound();
    run(0.5);
    EXPECT_THAT(heard(), IsEmpty());
    loadingWindow(false);
    run(0.5);
    EXPECT_THAT(heard(), ElementsAre("victory"));
    // The clips have been loaded by now, so both sounds are back without a frame in between.
    audio().ResumeBgm();
    EXPECT_THAT(heard(), UnorderedElementsAre("city", "forge"));
  }

  // The view closes before the scene's clips have come.
  audio().Clear();
  loadingWindow(true);
  audio().PlayMusic("scenebgm/city");
  MainCitySoundManager::Instance()->InitSound();
  audio().PlayMusic("ui/victory", true);
  loadingWindow(false);
  // There is no clip to start yet, so the return to the scene's music has to be remembered until
  // the clips come.
  audio().ResumeBgm();
  EXPECT_TRUE(runUntil([] { return heard("scenebgm/").count() + heard("maincity/").count() == 2; }, 3));

  loadingWindow(true);
  audio().PlayMusic("scenebgm/fort");
  loadingWindow(false);
  run(1.5);
  EXPECT_THAT(heard(), UnorderedElementsAre("fort", "forge"));
  EXPECT_EQ(TestStage::takeCalls(), "");

  // The forge is tied to a place in the city and falls silent when the hero is far away; the music
  // goes with him.
  hero()->m_ActorController->Transfer(VInt3(Vector3(-18, 0, 0)));
  run(0.2);
  EXPECT_THAT(heard(), ElementsAre("fort")) << "the smith is out of earshot";
}

TEST_F(Ears, TheMusicThatWasAskedForLastIsHeardWhateverCameBetween) {
  beginInSilence();
  // Leaves time for loading and fading, then demands exactly one piece, so an old one that still
  // sounds fails as well.
  const auto expectPiece = [&](const char* what, const char* piece) {
    run(1.5);
    EXPECT_THAT(heard(), ElementsAre(piece)) << what;
  };
  audio().PlayMusic("scenebgm/city");
  run(1);
  audio().StopMusic();
  audio().PlayMusic("ui/victory", true);
  run(1);
  // The music was stopped before the view had its own, so there is nothing to bring back, and the
  // next request must still be heard.
  audio().ResumeBgm();
  audio().PlayMusic("scenebgm/city");
  expectPiece("stopped before a view had its own", "city");

  audio().PlayMusic("scenebgm/fort");
  frame();
  // Must not revive the city, which is still fading out, in place of the fort that was asked for
  // after it.
  audio().ResumeBgm();
  expectPiece("a view closes while the old piece fades out", "fort");

  loadingWindow(true);
  audio().PlayMusic("scenebgm/city");
  audio().PlayMusic("scenebgm/city");
  audio().PlayMusic("ui/victory", true);
  loadingWindow(false);
  expectPiece("the view keeps the stage", "victory");
  // Now that the loading screen is gone, an ordinary request takes over from the view's piece
  // without a ResumeBgm.
  audio().PlayMusic("scenebgm/fort");
  expectPiece("asked for twice behind a loading screen", "fort");
}

TEST_F(Ears, AVoiceIsNotDoubledAndComesAgainHoweverItEnded) {
  beginInSilence();
  const auto speak = [](int64_t uid) { audio().OnPlayVoiceRefresh(uid, "vioce/fall", Vector3::zero); };
  // Three requests from two speakers make two voices: the repeated one is ignored while the first
  // still waits for its clip.
  speak(1), speak(1), speak(2);
  ASSERT_TRUE(hears("vioce/"));
  EXPECT_EQ(heard().count(), 2);

  // A voice may end by itself, be cleared, be stopped by name, or be dropped behind a loading
  // screen. The speaker has to be free again each time, or his next request would be taken for a
  // double and stay silent.
  const Delegate<void()> endings[] = {
      [&] { run(1); },
      [&] { audio().ClearPlayingMusic(), run(1); },
      [&] { audio().StopUIAudio("vioce/fall"); },
      [&] { run(1), loadingWindow(true), speak(1), loadingWindow(false); },
  };
  for (const auto& end : endings) {
    end();
    EXPECT_THAT(heard(), IsEmpty());
    // The clip is loaded by now, so the voice is heard at once.
    speak(1);
    EXPECT_THAT(heard(), ElementsAre("fall"));
  }
}

TEST_F(Ears, WhoeverWaitsIsAnswered) {
  beginInSilence();
  const auto note = [](const std::string& sound) { TestStage::note(sound); };
  // The first name has no group and the second no clip, yet whoever waits for them is answered
  // with the name he asked for, in the order of the requests.
  for (const char* sound : {"1", "hit/none", "hit/cut"}) audio().PreLoadAudio(sound, 2, note);
  run(0.5);
  EXPECT_EQ(TestStage::takeCalls(), "1 hit/none hit/cut");
  audio().PreLoadAudio("hit/thud", 1, note);
  audio().PlayEffect("hit/thud", Vector3::zero, 1, noting("cancelled"));
  // Loading is cancelled under two waiters and cleared under a third. Each must still get his
  // answer, or he would wait for good.
  ResourceMgr::CancelLoadingRes();
  audio().PreLoadAudio("hit/block", 1, note);
  audio().Clear();
  EXPECT_EQ(TestStage::takeCalls(), "cancelled hit/thud hit/block");

  audio().PreWarmAudioPlayItem();
  audio().PlayEffect("nowhere/cut", Vector3::zero, 1, noting("no-group"));
  audio().PlayEffect("hit/none", Vector3::zero, 1, noting("no-clip"));
  // Asked for before "again" but noted after it, because this sound starts with a delay.
  audio().PlayEffect(1019, Vector3::zero, 1, noting("delayed"));
  audio().PlayEffect("hit/thud", Vector3::zero, 1, noting("again"));
  ASSERT_TRUE(hears("hit/"));
  EXPECT_THAT(heard(), ElementsAre("thud"));
  EXPECT_TRUE(hears("uniqueskill/"));
  run(1.5);
  EXPECT_EQ(TestStage::takeCalls(), "no-group no-clip again delayed");
  // The sounds have ended, so the items they used must be back in the pool.
  EXPECT_EQ(managers().m_clipPool.PooledItems(), 32);
  // Sounds that do not exist were asked for on purpose, so errors about them must not count
  // against this test.
  TestStage::takeErrors();
}

TEST_F(Ears, WeakenedMusicRecoversAndScriptsSetTheVolumes) {
  // Gives the skill sounds a row that weakens the music's group while it leaves the other groups
  // alone.
  addRows("ResAudioSoundList", "- {ID: 9, group: Skill, weak: [{group: scenebgm, volume: 20, fade: 100}]}");
  enter();
  run(1.5);
  const Ptr<AudioSource> music = managers().m_constantItemMgr.m_sysBgmItem->m_source;
  script(
      "classes.AudioSys.Instance:PlayEffect('skill/rush', classes.Vector3(0, 0, 0), 0.5, function() rushed = true "
      "end)");
  ASSERT_TRUE(hears("skill/"));
  // The music is still at its full 0.5 when the rush is first heard. Shortly after the rush has
  // ended it is near 0.25, and half a second later it is back.
  EXPECT_FLOAT_EQ(music->volume, 0.5f);
  const Ptr<AudioPlayItem> rush = managers().m_groupMgr.Groups().at("skill").m_playingItems[0];
  // The 0.5 that was asked for comes out as 0.4 at the source, a factor of 0.8.
  EXPECT_FLOAT_EQ(rush->m_source->volume, 0.4f);
  // The script passed a zero position, and the sound is expected where the hero stands.
  EXPECT_EQ(rush->m_trans->position(), hero()->GetPosition());
  ASSERT_TRUE(runUntil([] { return script("return rushed") == Value(true); }, 1));
  run(0.25);
  EXPECT_NEAR(music->volume, 0.25f, 0.05f);
  run(0.5);
  EXPECT_NEAR(music->volume, 0.5f, 0.04f);

  script(
      "classes.AudioSys.Instance:SetAudioSettingVal('bgMusicVal', 20) classes.AudioSys.Instance:SetBgmMusicValue(10)");
  frame();
  EXPECT_FLOAT_EQ(music->volume, 0.1f);
  // SetBgmMusicValue(10) leaves the stored setting alone, which keeps the 20 from the call before
  // it.
  EXPECT_EQ(Preferences::number("bgMusicVal"), 20);
}

TEST_F(Ears, ACrowdIsMergedAndItsStepsComeInEveryCycle) {
  beginInSilence();
  // Three cries within 0.2 of each other become one item near the middle one. It plays at 0.45
  // where 0.5 was asked for, and each of the three completions is still called.
  for (const float x : {5.9f, 6.f, 6.1f})
    BattleSoundCtrlSys::Instance()->Play("hit/block", hero()->GetPosition() + Vector3(x, 0, 0), 0.5f, noting("cry"));
  ASSERT_TRUE(hears("hit/"));
  const auto& hits = managers().m_groupMgr.Groups().at("hit").m_playingItems;
  ASSERT_EQ(hits.count(), 1);
  EXPECT_FLOAT_EQ(hits[0]->m_volume, 0.45f);
  EXPECT_LT(Vector3::distance(hits[0]->m_trans->position(), hero()->GetPosition() + Vector3(6, 0, 0)), 1.5f);
  run(0.5);
  EXPECT_EQ(TestStage::takeCalls(), "cry cry cry");
  // The last argument tells when the cry was due: 0.2 seconds late is too late, and the call says
  // so by returning false.
  EXPECT_FALSE(
      BattleSoundCtrlSys::Instance()->Play("vioce/fall", {}, 1, nullptr, static_cast<float>(Clock::time()) - 0.2f));

  // Somebody who is gone does not silence those behind him.
  SceneActor* gone = spawn(kSoldier, {3, 0, 3});
  managers().m_specialMgr.AddMoveStateVoice(*gone, {0.5f}, "move/step", 1);
  GameActorMgrHelper::Instance()->Destroy(gone->m_SerialID, true);
  spawn(kSoldier, {0, 0, 11}, Mind::Thinking);
  int steps = 0;
  bool wasHeard = false;
  EXPECT_TRUE(runUntil([&] {
    const bool isHeard = !heard("move/").empty();
    // Counts beginnings, not frames: heard, heard, silent, heard gives 1, 1, 1, 2. The exchange is
    // skipped in silence, so the line after it has to clear wasHeard.
    steps += isHeard && !std::exchange(wasHeard, isHeard);
    wasHeard = isHeard;
    return steps == 2;
  }));
}

TEST_F(Ears, ABlowOnArmourThatHoldsIsHeardWithoutACry) {
  beginInSilence();
  SceneActor* chief = spawn(kBoss, {0, 0, 3});
  constexpr int kThrust = 10101;
  // Several blows, since a single one without a cry would prove little if cries are drawn by
  // chance.
  for (int blow = 0; blow < 8; ++blow) {
    FightStage::queueBlow(hero(), chief, kThrust);
    ASSERT_TRUE(hears("hit/"));
    EXPECT_THAT(heard("vioce/"), IsEmpty());
    run(0.5);
  }
}

TEST_F(Ears, ASprintIsHeardOnceWhoeverIsOnTheField) {
  beginInSilence();
  // Card 0 stands for whoever is on the field already, without a switch. After the switch, a rush
  // from the former fighter as well would be listed as a second one.
  for (const int card : {0, kHalberdier}) {
    if (card) BattleTeamMgr::Instance()->TrySwitchCard(Fight::LocalRid(), card);
    run(2.5);
    EventSys::AddEventNow(EEventType::ChangeToFullSpeedRun);
    ASSERT_TRUE(hears("skill/"));
    EXPECT_THAT(heard("skill/"), ElementsAre("rush"));
  }
}

TEST_F(Ears, TheNoiseOfABattleGrowsWithItsEnemiesAndFadesWithoutThem) {
  beginInSilence();
  const Ptr<AudioSource> noise = managers().m_constantItemMgr.m_atmosItem->m_source;
  // The source has to be playing even at volume 0: without enemies the noise runs on unheard
  // instead of being stopped.
  const auto settlesAt = [&](float volume) {
    return runUntil([&] { return noise->isPlaying() && approximately(noise->volume, volume); }, 5);
  };
  List<SceneActor*> enemies;
  // Three enemies give 0.8 * 0.3 = 0.24 and seven give 0.8 * 0.6 = 0.48; the second round adds
  // four to the three already there.
  for (const auto& [count, volume] : {std::pair{3, 0.8f * 0.3f}, {7, 0.8f * 0.6f}}) {
    while (enemies.count() < count) enemies.add(spawn(kSoldier, {static_cast<float>(enemies.count() - 3), 0, 5}));
    EXPECT_TRUE(settlesAt(volume)) << count;
  }
  for (SceneActor* enemy : enemies) GameActorMgrHelper::Instance()->Destroy(enemy->m_SerialID, true);
  EXPECT_TRUE(settlesAt(0));
}

TEST_F(Ears, WhoFloatsCriesOnceAndMakesRoomForOthers) {
  beginInSilence();
  SceneActor* soldier = spawn(kSoldier, {0, 0, 3});
  // Height does not count: this place is 9 away on the ground though 30 above, and lies within the
  // limit. The next is about 11.3 away on the ground (the root of 8 * 8 + 8 * 8) and lies outside.
  EXPECT_TRUE(audio().GetFloatingStateVoiceLimit(hero()->GetPosition() + Vector3(9, 30, 0)));
  EXPECT_FALSE(audio().GetFloatingStateVoiceLimit(hero()->GetPosition() + Vector3(8, 0, 8)));
  // The second flight needs a cry of its own, so the silence after the first must not last beyond
  // it.
  for (int flight = 0; flight < 2; ++flight) {
    audio().AddFloatingStateVoice(soldier, {0.1f}, "hit/thud", 1);
    ASSERT_TRUE(hears("hit/"));
    ASSERT_TRUE(runUntil([] { return heard("hit/").empty(); }, 3));
    EXPECT_FALSE(hears("hit/")) << "the next cycle of his animation is silent";
  }
}

TEST_F(Ears, ATimelineHandsItsSoundsToTheScripts) {
  ASSERT_TRUE(start());
  // The script puts a blank after each id, so one string shows both how many came and in which
  // order.
  script("asked = '' classes.DllBridge.InjectionAudioCallback(function(id) asked = asked .. id .. ' ' end)");
  AssetStore::addFile("opening.timeline", R"(
timeline: opening
tracks:
  - AudioPlayableTrack:
      clips:
        - AudioPlayableAsset: {start: 0, length: 0.2, audioId: horn}
        - AudioPlayableAsset: {start: 0.2, length: 0.2, audioId: drum}
)");
  const auto director = SceneObject::create()->addComponent<TimelineDirector>();
  director->timeline = AssetStore::load<Timeline>("opening.timeline");
  director->play();
  // The two clips end at 0.4, so this runs past both.
  run(0.6);
  EXPECT_EQ(script("return asked").text(), "horn drum ");
}

TEST(LoopAudio, ItBeginsItsSourceAnewAndSwitchesItselfOffWithoutOne) {
  TestStage stage;
  registerMedia();
  LoopAudio::Shared().callBack = [](const auto&, const auto&, const std::string& group) { TestStage::note(group); };
  // Without a source the component switches itself off, but the shared callback is still told of
  // the group "bgm".
  EXPECT_FALSE(SceneObject::create()->addComponent<LoopAudio>()->enabled());
  EXPECT_EQ(TestStage::takeCalls(), "bgm");

  const auto source = SceneObject::create()->addComponent<AudioSource>();
  source->setClip(make<AudioClip>(12.f));
  source->object()->addComponent<LoopAudio>()->loopTime = 1;
  source->play();
  // Twelve frames of 0.25 make 3 in all. The highest time seen is near 1 if the source is begun
  // anew at loopTime, give or take about a frame.
  const auto longestRun = [&] {
    float longest = 0;
    for (int frame = 0; frame < 12; ++frame) stage.frame(0.25), longest = std::max(longest, source->time());
    return longest;
  };
  EXPECT_NEAR(longestRun(), 1, 0.3f);
  // A source that loops by itself is left alone, so the clip of 12 runs on past 2.5.
  source->loop = true;
  EXPECT_GT(longestRun(), 2.5f);
}

TEST(RandomVoices, WhatTheWeightsLeaveIsSilence) {
  TestStage stage;
  const SharedLogic::Tick inBattleLogic;
  std::set<int> whole, half;
  // So many draws that even the smallest weight above zero, 20 in a hundred, is practically sure
  // to turn up.
  for (int draw = 0; draw < 2000; ++draw) {
    // 60 and 40 fill the hundred, so there is no silence, and the weight 0 is not drawn. Below, 30
    // and 20 leave 50, which come out as -1.
    whole.insert(AudioButtonExpand::GetRandomGroup({60, 0, 40}));
    half.insert(AudioButtonExpand::GetRandomGroup({30, 20}));
  }
  EXPECT_THAT(whole, ElementsAre(0, 2));
  EXPECT_THAT(half, ElementsAre(-1, 0, 1));
}

}  // namespace

}  // namespace brelm
