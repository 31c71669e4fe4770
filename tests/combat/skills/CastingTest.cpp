#include "actors/components/ActorAttributeComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/states/StateEvents.h"
#include "battle/teams/BattleTeamMgr.h"
#include "client/Player.h"
#include "combat/damage/state/ActorRageComponent.h"
#include "combat/skills/combos/AttackComboMgr.h"
#include "combat/skills/team/CombineSkillMgr.h"
#include "combat/skills/team/SyncPeerlessSys.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "combat/skills/timeline/SkillEffectHandle.h"
#include "core/states/GameState.h"
#include "core/time/TimeScaleSys.h"
#include "lua/CacheLuaVariable.h"
#include "tables/TableHelper.h"
#include "view/camera/EventValues.h"

namespace brelm {

namespace {

using testing::ElementsAre;

/// The hero before a boss that does not fight back.
struct Casting : testing::Test, Player {
  /// A skill, and how many milliseconds it had run.
  struct Hit {
    int skill, time;
  };

  void face() {
    sitDown();
    dummy = spawn(kBoss, {0, 0, 2.2f});
    health = dummy->CurrentHP();
  }
  static int skillTime() { return (hero()->fightLogicComponent->SkillRunTime * 1000).scalari(); }
  static void fillRage(SceneActor* card) { card->RageComponent->SetValue(VInt(100)); }

  void watch(double seconds) {
    for (; seconds > kFrame / 2; seconds -= kFrame) {
      frame();
      if (playing() != 0 && (skills.empty() || skills.back() != playing())) skills.add(playing());
      if (std::exchange(health, dummy->CurrentHP()) > dummy->CurrentHP()) hits.add({playing(), skillTime()});
    }
  }
  void press(Key key, double thenSeconds) {
    Input::press(key), watch(kFrame);
    Input::release(key), watch(thenSeconds - kFrame);
  }
  /// In the first tick that is not before that time.
  static auto hitAt(int skill, int time) {
    using namespace testing;
    return FieldsAre(skill, AllOf(Ge(time), Lt(time + 35)));
  }

  SceneActor* dummy = nullptr;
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
  press(Key::J, 1.5);
  EXPECT_THAT(skills, ElementsAre(10101, 10102, 10103));
  EXPECT_THAT(hits, ElementsAre(hitAt(10101, 240), hitAt(10102, 240), hitAt(10103, 320)));
  EXPECT_EQ(playing(), 0);
}

TEST_F(Casting, APressBeforeOrAfterItsWindowDoesNotChain) {
  face();
  press(Key::J, 2 * kFrame);
  press(Key::J, 1);
  press(Key::J, 1);
  EXPECT_THAT(hits, ElementsAre(hitAt(10101, 240), hitAt(10101, 240)));
}

TEST_F(Casting, SkillsLandOnTheirTicksAndThenCoolDown) {
  face();
  press(Key::I, 1.5);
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
  EXPECT_LT(hero()->RageComponent->GetRageProcess(), 1);
  watch(4);
  EXPECT_THAT(hits, ElementsAre(hitAt(10107, 800)));
  EXPECT_TRUE(isCameraHome());
}

TEST_F(Casting, ADigitBringsAnotherCardWhoseAdjustmentIsItsOwn) {
  face();
  press(Key::Digit2, 1);
  ASSERT_EQ(hero()->m_cardID, kSwordsman);
  EXPECT_THAT(skills, ElementsAre(1, 2));
  press(Key::I, 1.5);
  EXPECT_THAT(hits, ElementsAre(hitAt(10204, 400), hitAt(10204, 500)));
}

TEST_F(Casting, TwoCardsStrikeInTheCombinedSkillAndTheCasterLeadsAgain) {
  face();
  const auto over = Heard::of(EEventType::CombineSkillOver);
  CombineSkillMgr& team = *CombineSkillMgr::Instance();
  press(Key::O, 0.3);
  EXPECT_EQ(playing(), 0) << "without rage";
  team.FillCombineValue();
  press(Key::O, 3);
  EXPECT_THAT(hits, ElementsAre(hitAt(10109, 400), hitAt(10209, 400)));
  EXPECT_EQ(over->first.count(), 1);
  EXPECT_EQ(hero()->m_cardID, kSpearman);
  EXPECT_LT(team.GetCurrentCombineSkillRageProgress(), 0.1f);
  EXPECT_TRUE(isCameraHome());
  press(Key::J, 0.1);
  EXPECT_EQ(playing(), 10101);
}

TEST_F(Casting, AVictoryWhileTheSceneIsHiddenBringsTheSkyBack) {
  addRows("ResCombineSkillList", "- {ID: 10108, SkillCaster: 101, Member: [101], HideSceneTime: 2000}");
  face();
  SceneObject::create("hides")->setTag("HideSceneTrigger");
  CombineSkillMgr::Instance()->FillCombineValue();
  press(Key::O, 0.3);
  ASSERT_EQ(camera().clearMode, Camera::ClearMode::Color);
  EventSys::AddEventNow(EEventType::SetLevelStateType, box(ELevelStateType::Level_WaitAccount));
  EXPECT_EQ(camera().clearMode, Camera::ClearMode::Sky);
  EXPECT_FALSE(hero()->attributeComponent->IsInCombineSkill);
}

TEST_F(Casting, NoSampleSkillLeavesAnythingBehindWhereverItIsCutShort) {
  face();
  const auto buttons = Heard::of(EEventType::UI_Msg_PlayUIHide), bars = Heard::of(EEventType::UI_Msg_HideAllHP);
  const auto isShown = [](const Ptr<Heard>& heard) { return heard->first.empty() || IsTrue(heard->first.back()); };
  const float fieldOfView = camera().fieldOfView;
  const uint32_t layers = camera().cullingMask;
  const VInt3 home = hero()->GetLogicPosition();
  const auto cutEverywhere = [&](SceneActor* actor, int skillID) {
    ActorFightLogicComponent& fight = *actor->fightLogicComponent;
    for (int ticks = 0, playsOn = true; playsOn; ++ticks) {
      SCOPED_TRACE(concat("skill ", skillID, " after ", ticks, " ticks"));
      hero()->SetLogicPosition(home, true);
      dummy->SetLogicPosition(home + VInt3(Vector3(0, 0, 2.2f)), true);
      dummy->GetMonsterData()->SetAttrValue(CreatureAttributeType::CurrentHP, CreatureAttributeValueType::Total,
                                            health);
      const Ptr<CCombo> spare = actor->comboComponent->GetComboBySkillID(skillID, true);
      ASSERT_TRUE(spare);
      AttackComboMgr::Instance()->Store(spare);
      const int freeCombos = AttackComboMgr::Instance()->FreeCount();
      actor->comboComponent->ForceToPlayCombo(TableHelper::GetResCombo(spare->m_id, spare->m_comboIndex), false);
      ASSERT_TRUE(SkillState::ComboOf(actor));
      run(ticks * kFrame);
      playsOn = bool(SkillState::ComboOf(actor));
      IdleEvent idle;
      idle.IsForce = true;
      actor->TryChangeState(idle);

      ASSERT_FALSE(SkillState::ComboOf(actor));
      ASSERT_EQ(AttackComboMgr::Instance()->FreeCount(), freeCombos);
      ASSERT_FALSE(actor->comboComponent->CurrCCombo());
      ASSERT_FALSE(fight.PauseAnimation());
      // What is under way may run out.
      runUntil([&] { return isCameraHome() && isShown(buttons) && fight.skillEffectHandle().IsEmpty(); }, 2);
      ASSERT_TRUE(isCameraHome());
      ASSERT_TRUE(isShown(buttons));
      ASSERT_TRUE(isShown(bars));
      ASSERT_TRUE(fight.skillEffectHandle().IsEmpty());
      ASSERT_EQ(TimeScaleSys::Instance()->Coefficient, VInt::One);
      ASSERT_EQ(fight.SkillSlowRate(), VInt::One);
      ASSERT_NEAR(camera().fieldOfView, fieldOfView, 0.1);
      ASSERT_EQ(camera().cullingMask, layers);
    }
  };

  for (const int card : {kSpearman, kSwordsman, kHalberdier}) {
    BattleTeamMgr::Instance()->TrySwitchCard(BattleTeamMgr::kLocalPlayer, card, true);
    run(1);
    ASSERT_EQ(hero()->m_cardID, card);
    for (int number = 1; number <= 7 && !HasFailure(); ++number) cutEverywhere(hero(), card * 100 + number);
  }
  for (const int skillID : {20101, 20201, 20301, 20302, 20501}) {
    if (!HasFailure()) cutEverywhere(spawn(skillID / 100, {0, 0, 10}), skillID);
  }
}

TEST_F(Casting, CardsWithFullRageJoinThePeerlessAndLeavingTheMapEndsIt) {
  face();
  CacheLuaVariable& map = CacheLuaVariable::Shared();
  map.m_isOpenSyncPeerless = 1, map.m_isMultiActorGame = true, map.m_maxLinkNum = 3;
  BattleTeamMgr::Instance()->MultiActorFightInScenes(BattleTeamMgr::kLocalPlayer, true);
  run(0.5);
  const List<CardActor*> cards = BattleTeamMgr::Instance()->GetMultiActors();
  ASSERT_EQ(cards.count(), 3);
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
  EXPECT_NEAR(skillTime(), 400, 70) << "held in the wind-up";
  watch(4);
  EXPECT_FALSE(team.m_isCastingSysncPeerless());
  EXPECT_EQ(playing(), 0);

  cast();
  ASSERT_TRUE(team.m_isCastingSysncPeerless());
  enter(kYard);
  EXPECT_FALSE(team.m_isCastingSysncPeerless());
}

}  // namespace

}  // namespace brelm
