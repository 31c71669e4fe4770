/*
 * Plays skills in a running map and checks what they do tick by tick. Most tests set a victim
 * before the hero and press keys; watch() then steps the frames and notes which skills play and
 * when the victim loses health, and the test compares those lists with the expected ones. Frames
 * passed by run() or runUntil() are not noted, and some tests rely on that. The parameterized
 * fixture at the end cuts skills off after every possible number of ticks and checks that camera,
 * pools, bars and time scale return to what they were.
 */
#include "actors/components/ActorAttributeComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorWeaponControllerComponent.h"
#include "actors/states/StateEvents.h"
#include "ai/ActorBehaviorComponent.h"
#include "battle/compete/AutoBattleSys.h"
#include "battle/teams/BattleTeamMgr.h"
#include "client/Player.h"
#include "combat/damage/state/ActorRageComponent.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/CSkillHelper.h"
#include "combat/skills/combos/AttackComboMgr.h"
#include "combat/skills/combos/ComboConditionChecker.h"
#include "combat/skills/combos/SkillSys.h"
#include "combat/skills/plays/SpecialPlays.h"
#include "combat/skills/team/CombineSkillMgr.h"
#include "combat/skills/team/SyncPeerlessSys.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "combat/skills/timeline/SkillEffectHandle.h"
#include "core/events/EventArg.h"
#include "core/settings/LayerConstants.h"
#include "core/states/GameState.h"
#include "core/time/LockStep.h"
#include "core/time/TimeScaleSys.h"
#include "engine/effects/WeaponTrail.h"
#include "lua/CacheLuaVariable.h"
#include "math/LockStepQuery.h"
#include "math/random/RandomMgr.h"
#include "sdk/account/CAccMgr.h"
#include "tables/TableHelper.h"

namespace brelm {

namespace {

using testing::ElementsAre;

/// The hero before a boss that does not fight back.
struct Casting : testing::Test, Player {
  /// A skill, and how many milliseconds it had run.
  struct Hit {
    // GoogleTest finds this by its name and argument, so a failed comparison prints skill and time
    // instead of raw bytes.
    friend void PrintTo(const Hit& hit, std::ostream* out) { *out << hit.skill << " at " << hit.time; }
    int skill, time;
  };

  // Has to precede watch(), which reads the dummy's health in every frame. The health noted here
  // is the full one, with which the fixture for cut skills later restores the dummy.
  void face() {
    sitDown();
    dummy = spawn(kBoss, {0, 0, 2.2f});
    health = dummy->CurrentHP();
  }
  /// One who is pushed about, but outlasts a test.
  void faceTough(int monsterId, float ahead) {
    // Unlike face(), this does not prepare the map: the tests call sitDown() before it.
    dummy = spawn(monsterId, {0, 0, ahead});
    dummy->GetCreatureData()->SetMaxHP(100000);
    dummy->GetCreatureData()->SetCurrentHP(100000);
    health = dummy->CurrentHP();
  }
  /// One tick back: a victim loses its health in the tick after the one in which the blow has landed.
  static int skillTime() { return (hero()->fightLogicComponent->SkillRunTime * 1000).scalari() - 33; }
  static void fillRage(SceneActor* card) { card->RageComponent->SetValue(VInt(100)); }

  // Steps whole frames; the half frame of slack keeps rounding from adding or losing one. A skill
  // is noted when it differs from the last one noted, so the same skill cast twice in a row
  // appears once in skills but with each of its blows in hits. A frame gives at most one hit,
  // however many blows land in it.
  void watch(double seconds) {
    for (; seconds > kFrame / 2; seconds -= kFrame) {
      frame();
      if (playing() != 0 && (skills.empty() || skills.back() != playing())) skills.add(playing());
      // The exchange returns the health of the frame before and stores the new one, so a loss is
      // counted once and healing not at all.
      if (std::exchange(health, dummy->CurrentHP()) > dummy->CurrentHP()) hits.add({playing(), skillTime()});
    }
  }
  // The key is down for one frame, and that frame is part of the given time: press(key, 0.2)
  // watches 0.2 seconds in all.
  void press(Key key, double thenSeconds) {
    Input::press(key), watch(kFrame);
    Input::release(key), watch(thenSeconds - kFrame);
  }
  /// In the first tick that is not before that time.
  static auto hitAt(int skill, int time) {
    using namespace testing;
    // A tick lasts about 33 ms, so the first one at or after 240 ms comes before 274; the limit of
    // 35 leaves room for rounding.
    return FieldsAre(skill, AllOf(Ge(time), Lt(time + 35)));
  }

  SceneActor* dummy = nullptr;
  // As of the last watched frame. After run() or runUntil() it is out of date, which lets a test
  // see whether health was lost meanwhile.
  VInt health;
  List<int> skills;
  List<Hit> hits;
};

TEST_F(Casting, ThreePressesPlayTheChainAndEachBlowLandsOnItsTick) {
  face();
  press(Key::J, 0.2);
  // Within the hard time: it waits for its end.
  press(Key::J, 0.1);
  EXPECT_EQ(playing(), 10101);
  watch(0.55);
  // This press comes at 0.2 + 0.1 + 0.55 = 0.85 seconds, when the second blow is playing.
  press(Key::J, 1.5);
  EXPECT_THAT(skills, ElementsAre(10101, 10102, 10103));
  EXPECT_THAT(hits, ElementsAre(hitAt(10101, 240), hitAt(10102, 240), hitAt(10103, 320)));
  EXPECT_EQ(playing(), 0);
}

TEST_F(Casting, APressBeforeOrAfterItsWindowDoesNotChain) {
  face();
  press(Key::J, 2 * kFrame);
  // Two frames into the blow is too early to be kept, and the press after a further second is too
  // late. That one begins the chain anew, so both hits belong to 10101. The list of skills would
  // show it only once.
  press(Key::J, 1);
  press(Key::J, 1);
  EXPECT_THAT(hits, ElementsAre(hitAt(10101, 240), hitAt(10101, 240)));
}

TEST_F(Casting, WhoStrikesCalmlyLosesNoTap) {
  constexpr int kTaps = 9;
  sitDown();
  const auto casts = Heard::of(EEventType::UI_Msg_Hero_SkillKey);
  // In frames. One of these paces meets the last frame of a blow.
  for (const int pace : {14, 17, 19, 25}) {
    casts->first.clear();
    // The tap itself is taken as two frames, so only the rest of the pace is run here.
    for (int tap = 0; tap < kTaps; ++tap) hit(Key::J), run((pace - 2) * kFrame);
    ASSERT_TRUE(rest());
    EXPECT_EQ(casts->first.count(), kTaps) << pace;
  }
  // A tap during another skill is kept too: pressed 0.3 seconds after it, the blow must begin
  // within a second.
  for (const Key skill : {Key::I, Key::Y, Key::N}) {
    hit(skill), run(0.3);
    hit(Key::J);
    EXPECT_TRUE(runUntil([] { return playing() == 10101; }, 1));
    ASSERT_TRUE(rest());
  }
}

TEST_F(Casting, SkillsLandOnTheirTicksAndThenCoolDown) {
  face();
  press(Key::I, 1.5);
  // Only 1.5 seconds after the first cast the key does nothing, hence no second hit of 10104. The
  // last press comes at 1.5 + 0.5 + 2 + 0.2 = 4.2 seconds and is accepted.
  press(Key::I, 0.5);
  press(Key::Y, 2);
  EXPECT_THAT(hits, ElementsAre(hitAt(10104, 400), hitAt(10105, 480)));
  watch(0.2);
  press(Key::I, 0.2);
  EXPECT_EQ(playing(), 10104);
}

TEST_F(Casting, ADodgeCutsABlowShortAndGoesWhereTheStickPoints) {
  face();
  const Vector3 start = hero()->GetPosition();
  press(Key::J, 0.1);
  // The stick must already be held when the dodge begins, as it gives the direction. The dodge
  // starts 0.1 seconds into a blow that would land at 240 ms, so no hit may follow.
  Input::press(Key::D);
  press(Key::N, 0.2);
  Input::release(Key::D);
  watch(1);
  EXPECT_THAT(skills, ElementsAre(10101, 10106));
  EXPECT_TRUE(hits.empty());
  EXPECT_NEAR(hero()->GetPosition().x - start.x, 3, 0.6);
}

TEST_F(Casting, ThePeerlessNeedsRageAndUsesItUp) {
  face();
  hero()->RageComponent->ClearRage();
  press(Key::L, 0.3);
  EXPECT_EQ(playing(), 0);
  fillRage(hero());
  press(Key::L, 0.3);
  EXPECT_FALSE(isCameraHome());
  // The rage is spent at the start of the play and not when the blow lands at 800 ms.
  EXPECT_LT(hero()->RageComponent->GetRageProcess(), 1);
  watch(4);
  EXPECT_THAT(hits, ElementsAre(hitAt(10107, 800)));
  EXPECT_TRUE(isCameraHome());
}

TEST_F(Casting, ADigitBringsAnotherCardWhoseAdjustmentIsItsOwn) {
  face();
  press(Key::Digit1, 1);
  ASSERT_EQ(hero()->m_cardID, kSwordsman);
  EXPECT_THAT(skills, ElementsAre(1, 2));
  for (const CardActor* card : BattleTeamMgr::Instance()->GetFightCards()) {
    const float away = Vector3::distance(card->gameObject()->transform()->position(), hero()->GetPosition());
    // Comparing the two conditions checks both ways: the hero is near, and every other card is
    // parked more than 100 units off.
    EXPECT_EQ(away > 100, card != hero()) << "only the hero's model is in the yard";
  }
  press(Key::I, 1.5);
  // The same key gives this card two blows 100 ms apart, where the spearman's 10104 has just the
  // one at 400.
  EXPECT_THAT(hits, ElementsAre(hitAt(10204, 400), hitAt(10204, 500)));
}

TEST_F(Casting, TwoCardsStrikeInTheCombinedSkillAndTheCasterLeadsAgain) {
  // In the sample's own the caster leads all the time.
  addRows("ResCombineSkillList", R"(
- {ID: 10108, SkillCaster: 101, Member: [101, 102], Skill: [{ApearTime: 0, ApearMember: 101, SkillID: 10109},
   {ApearTime: 700, ApearMember: 102, ApearGradualTime: 200, PosX: 1200, Radius: 500, SkillID: 10209,
    IsChangeCamera: 1, DisappearTime: 2000, DisapearGradualTime: 200}]})");
  face();
  const auto over = Heard::of(EEventType::CombineSkillOver);
  CombineSkillMgr& team = *CombineSkillMgr::Instance();
  press(Key::O, 0.3);
  EXPECT_EQ(playing(), 0) << "without rage";
  team.FillCombineValue();
  press(Key::O, 3);
  // Times are those of the leading card's own skill. The second card appears at 700 ms, so its
  // blow at 400 falls about 1100 ms into the whole; that it is noted as 10209 shows that this card
  // was leading then.
  EXPECT_THAT(hits, ElementsAre(hitAt(10109, 400), hitAt(10209, 400)));
  EXPECT_EQ(over->first.count(), 1);
  EXPECT_EQ(hero()->m_cardID, kSpearman);
  EXPECT_LT(team.GetCurrentCombineSkillRageProgress(), 0.1f);
  EXPECT_TRUE(isCameraHome());
  press(Key::J, 0.1);
  EXPECT_EQ(playing(), 10101);

  // Lets the blow end, so that playing() is 0 below only if the combined skill is refused.
  run(2);
  team.FillCombineValue();
  BattleTeamMgr::Instance()->GetCardByCardID(kSwordsman)->GetCreatureData()->SetCurrentHP(0);
  press(Key::O, 0.3);
  EXPECT_EQ(playing(), 0) << "the other has fallen";
}

TEST_F(Casting, WhomTheSpearmanThrowsUpHisPartnerStrikesTooAndHeGoesOnAsHeStands) {
  sitDown();
  faceTough(kSoldier, 3);
  CombineSkillMgr::Instance()->FillCombineValue();
  press(Key::O, 0.6);
  // These frames are run and not watched, so health keeps its value from the first 0.6 seconds. A
  // lower current health below therefore proves a second blow after the one in hits.
  ASSERT_TRUE(runUntil([] { return playing() == 0; }, 1));
  EXPECT_EQ(hits.count(), 1);
  EXPECT_LT(dummy->CurrentHP(), health) << "hers";
  press(Key::J, 0.1);
  EXPECT_EQ(playing(), 10101);
}

TEST_F(Casting, AllBlowsOfAnAutomaticChainReachWhomTheyPushBack) {
  sitDown();
  faceTough(kSoldier, 5);
  script("classes.AutoBattleSys.Instance:ChangeAutoBattleState(true)");
  // Stops as soon as the hero has walked up and begun his first blow, well before it lands, so
  // that watch() misses no hit.
  ASSERT_TRUE(runUntil([] { return playing() == 10101; }, 3));
  watch(1.7);
  const auto ofSkill = [](int skill) { return testing::Field(&Hit::skill, skill); };
  EXPECT_THAT(hits, ElementsAre(ofSkill(10101), ofSkill(10102), ofSkill(10103)));
}

TEST_F(Casting, TheFallenStayOutOfACombinedSkillAlsoWhenAnotherCouldBeCast) {
  // This row needs only the caster and so can be cast though his partner has fallen. It lists no
  // skills, so the blow of 10109 comes from the sample's own combined skill, played without the
  // fallen one's part.
  addRows("ResCombineSkillList", "- {ID: 10199, SkillCaster: 101, Member: [101]}");
  face();
  CombineSkillMgr::Instance()->FillCombineValue();
  BattleTeamMgr::Instance()->GetCardByCardID(kSwordsman)->GetCreatureData()->SetCurrentHP(0);
  press(Key::O, 3);
  EXPECT_THAT(hits, ElementsAre(hitAt(10109, 400)));
}

TEST_F(Casting, AHiddenSceneStaysSoWhenTheCameraHasArrived) {
  addRows("ResCombineSkillList", R"(
- {ID: 10108, SkillCaster: 101, Member: [101, 102], HideSceneTime: 1900, Skill: [{ApearTime: 0, ApearMember: 101,
   SkillID: 10109}, {ApearTime: 500, ApearMember: 102, SkillID: 10209, IsChangeCamera: 1, CameraBlend: 400,
   CameraPosX: 2000, CameraPosY: 2500, CameraPosZ: -5000, DisappearTime: 2000}]})");
  face();
  SceneObject::create("hides")->setTag("HideSceneTrigger");
  // The shift binds tighter than the mask, so this reads the single bit of the ground layer.
  const auto seesGround = [] { return (camera().cullingMask >> LayerConstants::Ground() & 1) != 0; };
  CombineSkillMgr::Instance()->FillCombineValue();
  press(Key::O, 0.1);
  ASSERT_FALSE(seesGround());
  // By now 1.5 seconds have passed. The camera began to move at 500 ms and arrived 400 ms later,
  // while the scene is to stay hidden until 1900. After one more second it must be visible.
  run(1.4);
  EXPECT_FALSE(seesGround());
  run(1);
  EXPECT_TRUE(seesGround());
}

TEST_F(Casting, AVictoryWhileTheSceneIsHiddenBringsTheSkyBack) {
  addRows("ResCombineSkillList", "- {ID: 10108, SkillCaster: 101, Member: [101], HideSceneTime: 2000}");
  face();
  // Set beforehand, so that the change to a plain colour and back can be seen.
  camera().clearMode = Camera::ClearMode::Sky;
  SceneObject::create("hides")->setTag("HideSceneTrigger");
  CombineSkillMgr::Instance()->FillCombineValue();
  press(Key::O, 0.3);
  ASSERT_EQ(camera().clearMode, Camera::ClearMode::Color);
  // Sent 0.3 seconds into a hiding of 2 seconds, so the sky cannot be back because the time ran
  // out. The handlers run within the call, and no frame is needed before the checks.
  EventSys::AddEventNow(EEventType::SetLevelStateType, box(ELevelStateType::Level_WaitAccount));
  EXPECT_EQ(camera().clearMode, Camera::ClearMode::Sky);
  EXPECT_FALSE(hero()->attributeComponent->IsInCombineSkill);
}

TEST_F(Casting, CardsWithFullRageJoinThePeerlessAndLeavingTheMapEndsIt) {
  face();
  CacheLuaVariable& map = CacheLuaVariable::Shared();
  map.m_isOpenSyncPeerless = 1, map.m_isMultiActorGame = true, map.m_maxLinkNum = 3;
  BattleTeamMgr::Instance()->MultiActorFightInScenes(CAccMgr::Instance()->RID, true);
  run(0.5);
  const List<CardActor*> cards = BattleTeamMgr::Instance()->GetMultiActors();
  ASSERT_EQ(cards.count(), 3);
  // Switches the cards' AI off so that they do not act by themselves, empties the rage of all and
  // fills that of the first two. The third has none and must stay out.
  const auto cast = [&] {
    for (CardActor* card : cards) card->SetAIEnable(false), card->RageComponent->ClearRage();
    run(2.5);
    fillRage(cards[0]), fillRage(cards[1]);
    press(Key::L, 1);
  };
  SyncPeerlessSys& team = *SyncPeerlessSys::Instance();

  cast();
  ASSERT_TRUE(team.m_isCastingSysncPeerless());
  EXPECT_EQ(playing(), 10107);
  ASSERT_TRUE(SkillState::ComboOf(cards[1]));
  EXPECT_EQ(SkillState::ComboOf(cards[1])->m_skillID, 10207);
  EXPECT_FALSE(SkillState::ComboOf(cards[2]));
  // A second after the key the skill has run for only about 0.4 seconds, so it has been standing
  // still.
  EXPECT_NEAR(skillTime(), 400, 70) << "held in the wind-up";
  watch(4);
  EXPECT_FALSE(team.m_isCastingSysncPeerless());
  EXPECT_EQ(playing(), 0);

  cast();
  ASSERT_TRUE(team.m_isCastingSysncPeerless());
  // The first round showed that the play is still going a second after the key, so here it is the
  // change of map that ends it.
  enter(kYard);
  EXPECT_FALSE(team.m_isCastingSysncPeerless());
}

TEST_F(Casting, AHitStopHoldsTheSkillAndEndsWithIt) {
  face();
  press(Key::J, 0.1);
  ActorFightLogicComponent& fight = *hero()->fightLogicComponent;
  const auto trail = SceneObject::create("trail")->addComponent<WeaponTrail>();
  // The trail must be registered with the hero for the stop to reach it.
  hero()->m_weaponTrails.add(trail);
  const int before = skillTime();
  // Five seconds is far longer than the test watches. The blow due at 240 ms must stay out during
  // the next half second, and only the dodge can lift the stop.
  fight.HandlePauseAnimation(VInt(5));
  watch(0.5);
  EXPECT_EQ(skillTime(), before);
  EXPECT_TRUE(hits.empty() && trail->paused);
  press(Key::N, 0.2);
  EXPECT_EQ(playing(), 10106);
  EXPECT_FALSE(fight.PauseAnimation() || trail->paused);
}

TEST_F(Casting, AnAttackThatOutlivesItsCastIsNotTakenOverByTheNext) {
  // The attack starts at 600 ms, but the hard time ends at 100. The second press at 0.3 seconds
  // therefore begins a new cast while the first attack is still to come, and each cast must yield
  // its own hit.
  addRows("ResSkillDisplayList",
          "- {ID: 10101, HardTime: [0, 100, 100], Attack: [{ID: 10101, Time: [600, 650], canstaytime: -1}]}");
  face();
  press(Key::J, 0.3);
  press(Key::J, 1);
  EXPECT_EQ(hits.count(), 2);
}

TEST_F(Casting, TheAutomaticChainPressesBlowsAndThenTheFinisher) {
  face();
  hero()->HandleAutoCastCombo(true, 1);
  watch(3);
  EXPECT_THAT(skills, ElementsAre(10101, 10102, 10104));
}

TEST_F(Casting, AskingForAKeyOnALockstepMapDrawsNothingFromTheCommonGenerator) {
  addRows("ResComBoList", R"(- {ID: {ID: 10101, ComboID: 4}, SkillID: 10103, NeedWeapon: 101, Key: "A", Begin: 2,
   Priority: 1, condition: [{type: 1, strParam: A}]})");
  face();
  press(Key::J, 0.45);
  LockStepQuery::Install([] { return true; });
  LockStep::Current().isOn = true;
  RandomMgr& chance = *RandomMgr::Instance();
  // Seeds the generator, draws one number and seeds it again. If the question below drew from it,
  // the next draw would be the second number of the series and differ.
  chance.SetRandomSeed(7);
  const int32_t next = chance.GetRandomSeed();
  chance.SetRandomSeed(7);
  EXPECT_TRUE(hero()->comboComponent->CheckSkillKeyInput("A"));
  EXPECT_EQ(chance.GetRandomSeed(), next);
  // Both switches are global, so they are put back for the tests that follow.
  LockStep::Current().isOn = false;
  LockStepQuery::Install(nullptr);
}

TEST_F(Casting, WhoMakesContentIsToldOnceOfEachRowThatIsMissing) {
  addRows("ResMonsterList",
          "- {ID: 299, monsterAttrID: 201, monsterModelResourcesID: 201, weaponID: 998, monsterBattleID: 997}");
  addRows("ResSkillList", "- {ID: 10111}");
  face();
  Log::setErrorsOnly(false);
  // Two monsters of the same kind meet the same missing rows twice, yet each row may be reported
  // once.
  for (const float side : {-2.f, 2.f}) spawn(299, {side, 0, 3});
  CSkillHelper::Instance()->GetCSkillCommonData(10111);
  const std::vector<Log::Line> log = TestStage::takeLog();
  for (const char* missing : {"ResWeaponList has no row 998", "ResMonsterBattleList has no row 997",
                              "ResSkillDisplayList has no row 10111"}) {
    EXPECT_EQ(std::ranges::count_if(log, [&](const Log::Line& line) { return line.text.ends_with(missing); }), 1)
        << missing;
  }
}

TEST_F(Casting, ACheckerThatIsAlwaysAppliedBarsTheRowsThatDoNotNameIt) {
  // Passes the rows that name its type and fails those that do not: the latter are put to
  // DefaultCheck, because IsAllways has the checker applied to them too.
  struct Bar : ComboConditionCheckerInterface {
    explicit Bar(int type) : type(type) {}
    int ConditionType() const override { return type; }
    bool IsAllways() const override { return true; }
    bool Check(const ResComboCondition&, const ComboState&) const override { return true; }
    bool DefaultCheck(const ComboState&) const override { return false; }
    int type;
  };
  face();
  ComboConditionChecker::AddConditionChecker(std::make_unique<Bar>(ComboConditionType::SkillUnlock));
  press(Key::J, 2);
  // Emptying the list also lets watch() note 10101 again if it plays, so the check for an empty
  // list below is meaningful.
  EXPECT_THAT(std::exchange(skills, {}), ElementsAre(10101)) << "that type has its checker already";
  ComboConditionChecker::AddConditionChecker(std::make_unique<Bar>(20));
  press(Key::J, 0.2);
  EXPECT_THAT(skills, testing::IsEmpty());
}

TEST_F(Casting, KeysThatAnActorDoesNotHaveDoNothing) {
  face();
  // Key "A" belongs to the hero; monsters have numbered ones. Neither an unknown key nor a null
  // combo may start anything.
  for (SceneActor* actor : {dummy, spawn(204, {3, 0, 0})}) {
    actor->comboComponent->PushComboByInputKey("A", false, true, nullptr, false, false, false);
    actor->comboComponent->ChangeTacticCombo(nullptr, nullptr, nullptr);
    EXPECT_FALSE(SkillState::ComboOf(actor));
  }
  // The counterproof: with a key that it has, the same boss does cast.
  dummy->comboComponent->PushComboByInputKey("2", false, false, nullptr, false, false, false);
  watch(0.2);
  EXPECT_TRUE(SkillState::ComboOf(dummy));
}

TEST_F(Casting, ABlowTurnsToWhoStandsBesideThePlayersHeroWhateverAutoBattleWasAfter) {
  sitDown();
  SceneActor* former = spawn(kSoldier, {0, 0, 6});
  AutoBattleSys::Instance()->ChangeAutoBattleState(true);
  // Makes sure that the automatic fight had really chosen this soldier; otherwise the rest would
  // prove nothing.
  ASSERT_TRUE(runUntil([&] { return hero()->behaviorComponent->GetCurTarget() == former; }, 2));
  AutoBattleSys::Instance()->ChangeAutoBattleState(false);
  ASSERT_TRUE(rest());
  // Now stands six units behind the hero. If the blow still turned to the former target, it would
  // miss the one who is 1.6 units to the side.
  former->SetLogicPosition(hero()->GetLogicPosition() - hero()->GetLogicForward() * 6, true);
  SceneActor* beside = spawn(kSoldier, {-1.6f, 0, 0});
  const VInt before = beside->CurrentHP();
  hit(Key::J);
  run(0.5);
  EXPECT_LT(beside->CurrentHP(), before);
}

TEST_F(Casting, ATacticWithoutAnimationLeavesTheSkillItsSpeed) {
  face();
  press(Key::J, 0.1);
  ActorFightLogicComponent& fight = *hero()->fightLogicComponent;
  fight.SetSkillSlowRate(VInt(3));
  ActorComboComponent& combos = *hero()->comboComponent;
  // Starts 10102 past the skill state while 10101 plays. The speed of 3 set before must not fall
  // back.
  combos.PushComboSkipSkillState(combos.GetComboBySkillID(10102, true), "A", true);
  EXPECT_EQ(fight.SkillSlowRate(), VInt(3));
}

TEST_F(Casting, WhatIsCastBesideThePeerlessTakesNeitherItsCameraNorItsCosts) {
  addRows("ResComBoList", "- {ID: {ID: 10110, ComboID: 1}, SkillID: 10104, NeedWeapon: 101, Key: I, Begin: 11}");
  face();
  fillRage(hero());
  press(Key::L, 0.3);
  ASSERT_FALSE(isCameraHome());
  // Adds 10104 beside the peerless, which goes on. What ends afterwards must still be the
  // peerless, with its own camera and costs.
  hero()->CastSkill("I");
  // As the entrance of a boss does.
  hero()->ClearAttack(true, false, -1, true, true);
  EXPECT_EQ(playing(), 0);
  EXPECT_TRUE(isCameraHome());
  // Rage is already spent 0.3 seconds into the peerless, so a full 100 means that it was given
  // back when the play was cut.
  EXPECT_EQ(hero()->RageComponent->GetValue(), VInt(100));
}

TEST_F(Casting, ACombinedSkillCanBeCastFromAHorseAndGivesTheWeaponBack) {
  constexpr int kHorse = 301;
  addRows("ResCombineSkillList", "- {ID: 10108, SkillCaster: 101, Member: [101], HideSceneTime: 2000}");
  addRows("ResComBoList",
          "- {ID: {ID: 10108, ComboID: 1}, SkillID: 10108, NeedWeapon: 101, Key: H, Begin: 151, IsHideWeapon: 1, "
          "condition: [{type: 5, intParam: [2]}]}");
  face();
  // On foot first and then mounted, in the same scene, so each round has to leave the hero ready
  // for the next.
  for (const bool rides : {false, true}) {
    SCOPED_TRACE(rides);
    if (rides) RideSwitchPlay::RideSwitch(hero(), kHorse, {kHorse}, 0, 0, true);
    ASSERT_TRUE(runUntil([&] { return hero()->viewComponent->m_isOnMount() == rides; }, 5));
    hero()->CastSkill("H");
    EXPECT_TRUE(runUntil([] { return hero()->attributeComponent->IsInCombineSkill; }, 1));
    ASSERT_TRUE(runUntil([] { return !hero()->attributeComponent->IsInCombineSkill && playing() == 0; }, 5));
    // The weapon is looked for only on foot, since in the saddle the test makes no demand on it.
    EXPECT_TRUE(rides || hero()->weaponControllerComponent->IsShowWeapon());
  }
}

TEST_F(Casting, ASkillHasItsOwnNumberAgainAfterARide) {
  constexpr int kHorse = 301;
  addRows("ResComBoList",
          "- {ID: {ID: 10204, ComboID: 1}, SkillID: 10204, NeedWeapon: 102, Key: B, Begin: 11, condition: [{type: 5, "
          "intParam: [2]}]}");
  face();
  press(Key::Digit1, 1);
  ASSERT_EQ(hero()->m_cardID, kSwordsman);
  for (const bool rides : {true, false}) {
    // Zero as the mount, with -1, gets the hero off again.
    RideSwitchPlay::RideSwitch(hero(), rides ? kHorse : 0, {rides ? kHorse : 0}, rides ? 0 : -1, 0, true);
    run(2);
    hero()->CastSkill("B");
    // In the saddle key B must not play under the number 10204; once dismounted it must do so
    // again.
    EXPECT_EQ(playing() == 10204, !rides);
    ASSERT_TRUE(rest());
  }
}

TEST_F(Casting, WhatIsCastBesideASkillLeavesItItsSuperArmour) {
  addRows("ResSkillDisplayList", "- {ID: 10101, HardTime: [0, 360, 600], SuperArmorTime: [0, 600]}");
  addRows("ResComBoList", "- {ID: {ID: 10110, ComboID: 1}, SkillID: 10102, NeedWeapon: 101, Key: I, Begin: 11}");
  face();
  press(Key::J, 0.4);
  ASSERT_TRUE(hero()->attributeComponent->m_isSkillSuperArmor());
  hero()->CastSkill("I");
  // The skill cast last and the one that the state plays are two different things here: CurSkill()
  // is already 10102 while playing() is still 10101, whose super armour runs to 600 ms.
  EXPECT_EQ(hero()->fightLogicComponent->CurSkill()->m_id, 10102);
  EXPECT_EQ(playing(), 10101);
  EXPECT_TRUE(hero()->attributeComponent->m_isSkillSuperArmor());
}

TEST_F(Casting, ACastEndsWithItsOwner) {
  face();
  const LifePtr<SceneActor> soldier = spawn(kSoldier, {3, 0, 0});
  for (const EEventType heard : {EEventType::UI_Msg_Hero_SkillKey, EEventType::SkillPlay}) {
    const LifePtr<SceneActor> caster = spawn(kSoldier, {3, 0, 0});
    // Holds the actor by a pointer that turns false on its death. The handler of the first round
    // stays registered and is called again in the second, where its own caster is long gone and
    // the check stops it.
    const auto destroy = [caster](auto&, auto&) {
      if (caster) GameActorMgrHelper::Instance()->Destroy(caster->m_SerialID, true);
    };
    EventSys::AddHandler(heard, destroy);
    // The caster is destroyed by a handler in the midst of this call, which must still return
    // without touching it.
    caster->comboComponent->PushComboByInputKey("1");
    EXPECT_FALSE(caster);
  }
}

TEST_F(Casting, WhoCastsBeforeHisFirstUpdateBeginsAtZero) {
  enter();
  SceneActor* soldier = nullptr;
  // Casts from within the event that ends the actor's setup, so the skill begins before the actor
  // has been updated once.
  EventSys::AddHandler(EEventType::SceneTrigger_ActorInitDone, [&](auto& actor, auto&) {
    soldier = as<SceneActor>(actor).get();
    soldier->comboComponent->PushComboByInputKey("1");
  });
  for (int i = 0; i < 8; ++i) {
    // Without this the wait below would be satisfied at once by the soldier of the round before.
    soldier = nullptr;
    create(kSoldier, {0, 0, 2})->SetAIEnable(false);
    ASSERT_TRUE(runUntil([&] { return soldier && soldier->fightLogicComponent->SkillRunTime > VInt::zero; }, 2));
    // The first run time above zero may be about two ticks at most; more would mean that time from
    // before the cast was counted in.
    EXPECT_LT(soldier->fightLogicComponent->SkillRunTime, VInt(0.07f));
  }
}

TEST_F(Casting, TheCityOffersBlowsOnlyToWhoMayHaveAll) {
  enter(kCity);
  const auto strikes = [](bool mayHaveAll) {
    return SkillSys::Instance()->GenActorSkill(kSpearman, false, mayHaveAll)->m_skillDic().contains("A");
  };
  // Asked in alternation, so an answer kept for one kind of caller would show up as a wrong one
  // for the other.
  EXPECT_TRUE(strikes(true));
  EXPECT_FALSE(strikes(false));
  EXPECT_TRUE(strikes(true));
}

/// The sample skills, by their hero; the soldier stands for all monsters, 0 for the combined skill.
struct CuttingShort : Casting, testing::WithParamInterface<int> {
  /// Leaving, coming in and mounting.
  static constexpr int kEverybody = 1;

  void SetUp() override {
    face();
    if (GetParam() == kSwordsman || GetParam() == kHalberdier) {
      BattleTeamMgr::Instance()->TrySwitchCard(CAccMgr::Instance()->RID, GetParam(), true);
      run(1);
      ASSERT_EQ(hero()->m_cardID, GetParam());
    }
    // Everything from here on is noted only after the card has been switched and has come in, so
    // the state to return to is that of a hero at rest.
    buttons = Heard::of(EEventType::UI_Msg_PlayUIHide), bars = Heard::of(EEventType::UI_Msg_HideAllHP);
    fieldOfView = camera().fieldOfView, layers = camera().cullingMask;
    home = hero()->GetLogicPosition();
  }

  // Casts the skill again and again and cuts it after 0, 1, 2 and more ticks, until it has ended
  // by itself before the cut. A skill of ten ticks thus takes about eleven rounds. The first
  // failure stops the loop, so the trace names the earliest tick that leaves something behind.
  void cutAtEveryTick(SceneActor* actor, int skillID) {
    const auto isPlaying = [&] { return SkillState::ComboOf(actor) || actor->attributeComponent->IsInCombineSkill; };
    for (int ticks = 0, playsOn = true; playsOn && !HasFailure(); ++ticks) {
      SCOPED_TRACE(concat("skill ", skillID, " after ", ticks, " ticks"));
      // Earlier rounds may have moved both and wounded the dummy, so each begins from the same
      // places and with full health.
      hero()->SetLogicPosition(home, true);
      dummy->SetLogicPosition(home + VInt3(Vector3(0, 0, 2.2f)), true);
      dummy->GetMonsterData()->SetAttrValue(CreatureAttributeType::CurrentHP, CreatureAttributeValueType::Total,
                                            health);
      // The one that the cast will borrow.
      const Ptr<CCombo> combo = actor->comboComponent->GetComboBySkillID(skillID, true);
      ASSERT_TRUE(combo);
      // Given back at once, so that the count below includes it and the cast is handed this very
      // combo. After the cut at least as many must be free, or the cast has kept one.
      AttackComboMgr::Instance()->Store(combo);
      const int freeCombos = AttackComboMgr::Instance()->FreeCount();

      actor->comboComponent->ForceToPlayCombo(TableHelper::GetResCombo(combo->m_id, combo->m_comboIndex), false);
      ASSERT_EQ(SkillState::ComboOf(actor), combo);
      run(ticks * kFrame);
      // Has to be read before the cut, which ends the play in any case.
      playsOn = isPlaying();
      // The combined skill is ended first, as it spans several cards; the forced idle event then
      // takes this actor out of whatever it still plays.
      CombineSkillMgr::Instance()->Clear();
      IdleEvent idle;
      idle.IsForce = true;
      actor->TryChangeState(idle);

      ASSERT_FALSE(isPlaying());
      ASSERT_GE(AttackComboMgr::Instance()->FreeCount(), freeCombos);
      expectNothingLeft(*actor);
    }
  }

  // What belongs to the play must be gone at once; what has a time of its own gets some seconds.
  // The waits run frames, so the immediate checks have to come first.
  void expectNothingLeft(const SceneActor& actor) {
    ActorFightLogicComponent& fight = *actor.fightLogicComponent;
    EXPECT_FALSE(actor.comboComponent->CurrCCombo());
    EXPECT_FALSE(fight.PauseAnimation());
    EXPECT_TRUE(isCameraHome());
    EXPECT_EQ(camera().cullingMask, layers);
    // The last message counts. If none was ever sent, nothing was hidden.
    const auto isShown = [](const Ptr<Heard>& heard) { return heard->first.empty() || isTrue(heard->first.back()); };
    EXPECT_TRUE(isShown(bars));
    // These run out by themselves: the hiding of the buttons, which belongs to no play, and slow motion.
    EXPECT_TRUE(runUntil([&] { return fight.skillEffectHandle().IsEmpty(); }, 1.5));
    EXPECT_TRUE(runUntil([&] { return isShown(buttons); }, 1.5));
    EXPECT_TRUE(runUntil([] { return TimeScaleSys::Instance()->Coefficient == VInt::One; }, 3));
    EXPECT_EQ(fight.SkillSlowRate(), VInt::One);
    EXPECT_NEAR(camera().fieldOfView, fieldOfView, 0.1);
  }

  Ptr<Heard> buttons, bars;
  // Together with the layers and the place, the state before the first cast, to which each cut has
  // to lead back.
  float fieldOfView = 0;
  uint32_t layers = 0;
  VInt3 home;
};

TEST_P(CuttingShort, AtAnyTickLeavesNothingBehind) {
  if (GetParam() == 0) {
    cutAtEveryTick(hero(), 10108);
    EXPECT_EQ(hero()->m_cardID, kSpearman);
  } else if (GetParam() == kEverybody) {
    for (const int skillID : {1, 2, 3}) {
      cutAtEveryTick(hero(), skillID);
      EXPECT_FALSE(hero()->attributeComponent->IsCallCardSkill);
    }
  } else if (GetParam() == kSoldier) {
    // The monster's number is the skill's without its last two digits: 20301 and 20302 are both
    // cast by a 203. Each caster is spawned apart from the dummy.
    for (const int skillID : {20101, 20201, 20301, 20302, 20501})
      cutAtEveryTick(spawn(skillID / 100, {0, 0, 10}), skillID);
  } else {
    // For card 101 these are 10101 to 10107; the combined skill has a parameter of its own.
    for (int number = 1; number <= 7; ++number) cutAtEveryTick(hero(), GetParam() * 100 + number);
  }
}

INSTANTIATE_TEST_SUITE_P(SampleSkills, CuttingShort,
                         testing::Values(101, 102, 103, 0, CuttingShort::kEverybody, MapStage::kSoldier));

}  // namespace
}  // namespace brelm
