/*
 * Stages whole battles and checks what the player gets to see of them: who keeps a model when
 * places are limited, when effects and the boss bar appear, how a clash between hero and boss
 * runs, and how models fade. The fixture takes its battle from BattleStage; a test enters the map,
 * puts monsters at offsets from the hero, lets time pass with run or runUntil, and then reads
 * actors, singletons or the events that were heard. Extra table rows go in before the map is
 * entered.
 */
#include "actors/states/StateEvents.h"
#include "battle/BattleStage.h"
#include "battle/compete/ClashGrowth.h"
#include "battle/compete/CompetePlay.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "battle/display/ShowOptimizeSys.h"
#include "battle/display/SinglePlayerShowActorRule.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "core/settings/Constants.h"
#include "core/settings/IGameStart.h"
#include "core/time/TimeScaleSys.h"
#include "engine/device/DeviceFacts.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "update/Version.h"
#include "view/quality/QualitySys.h"

namespace brelm {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct DisplayTest : testing::Test, BattleStage {
  /// Without waiting for its model.
  SceneActor* place(int monsterID, const Vector3& fromHero) {
    const auto at = point(fromHero);
    at->m_pointType = static_cast<int>(PointType::PT_Monster);
    at->m_id = monsterID;
    return Fight::Creator().InitNewMonster(at);
  }
  // The in-view list is grouped by view type, so the groups are added up; a count of one group
  // would miss actors that the others hold.
  static int shown() {
    int count = 0;
    for (const auto& actors : Fight::Actors().GetInViewActors()) count += actors.count();
    return count;
  }
  /// With monsters that stand still, of whom so many are shown.
  void enterWithBudget(int budget) {
    // The start sets the budget of the quality level; a map takes what is there when it is prepared.
    ASSERT_TRUE(start());
    script("Account.PlayAlone()");
    ShowOptimizeSys::Shared().MaxShowActorNum = budget;
    enter();
    Fight::EnableAI(false);
  }
};

TEST_F(DisplayTest, AFullBudgetStillHasRoomForTheBoss) {
  constexpr int kBudget = 12;
  enterWithBudget(kBudget);
  // Five rows of five: number 0 stands at (-2, 0, 4), number 24 at (2, 0, 8). Twenty-five want
  // twelve places, and the boss then comes at z 10, behind them all, so nearness alone would not
  // bring him into view.
  for (int i = 0; i < 25; ++i) place(kSoldier, {static_cast<float>(i % 5 - 2), 0, static_cast<float>(4 + i / 5)});
  run(2);
  // Eleven to thirteen pass here; once the boss has come, twelve is a hard ceiling.
  EXPECT_NEAR(shown(), kBudget, 1);
  const SceneActor* boss = place(kBoss, {0, 0, 10});
  run(1);
  EXPECT_TRUE(boss->m_isInView());
  EXPECT_LE(shown(), kBudget);

  // The flag on an actor and the list it stands for must agree, and an NPC is in exactly one of
  // the two lists, in view or ready: comparing two bools with NE fails both for neither and for
  // both.
  for (BaseSceneActor* actor : Fight::Actors().GetActorByType(ActorType::NPC)) {
    EXPECT_EQ(actor->ActorIsInViewList(),
              Fight::Actors().GetInViewActors()[actor->ActorViewEnumType()].contains(actor));
    EXPECT_NE(actor->ActorIsInViewList(), actor->ActorIsInReadyList());
  }
}

TEST_F(DisplayTest, WhoGivesWayToANearerOneOfTheCrowdDoesSoOnce) {
  constexpr int kBudget = 12, kSeenFromAfar = 209;
  addRows("ResMonsterList", concat("- {ID: ", kSeenFromAfar,
                                   ", name: Ensign, monsterAttrID: 201, monsterModelResourcesID: 201, quality: 1, "
                                   "weaponID: 201, monsterBattleID: 201, Displayrange: 100}"));
  enterWithBudget(kBudget);
  // Nobody is there at once. The far rows come first, and fill the budget.
  GameActorMgrHelper::Instance()->EnableStreamLoading = true;
  List<SceneActor*> crowd;
  // Rows of eight that come closer: number 0 stands at z 11.5, number 39 at z 7.5. Every third is
  // the far-seen kind, fourteen of the forty, so later and nearer arrivals compete with those
  // already shown.
  for (int i = 0; i < 40; ++i)
    crowd.add(place(i % 3 == 0 ? kSeenFromAfar : kSoldier,
                    {static_cast<float>(i % 8) - 3.5f, 0, 11.5f - static_cast<float>(i / 8)}));
  OrderedMap<SceneActor*, int> departures;
  OrderedSet<SceneActor*> seen;
  // The condition is used as a probe and returns false, so all five seconds are run. Only the
  // change from shown to hidden counts: seen.remove succeeds just for a soldier who was in view at
  // an earlier look, and whoever is still waiting for a first place adds nothing.
  runUntil(
      [&] {
        for (SceneActor* soldier : crowd) {
          if (soldier->ActorIsInViewList()) {
            seen.add(soldier);
          } else if (seen.remove(soldier)) {
            ++departures[soldier];
          }
        }
        return false;
      },
      5);
  // Without a single departure the loop below would pass while checking nothing. A count of 2
  // would mean that a soldier came back and was pushed out again, which the player sees as
  // flicker.
  ASSERT_FALSE(departures.empty());
  for (const auto& [soldier, count] : departures) EXPECT_EQ(count, 1);
}

TEST_F(DisplayTest, WhoGetsFarAwayLeavesTheViewAndComesBack) {
  addRows("ResConstantList", "- {ID: 2000161, value: 70}");
  enter();
  SceneActor* soldier = spawn(kSoldier, {0, 0, 5});
  const VInt3 near = soldier->GetLogicPosition();
  soldier->SetLogicPosition(near - VInt3::forward * VInt(56), true);
  // Leaving the view has to give up the model too, and coming back has to bring both, hence the
  // two halves of each condition.
  EXPECT_TRUE(runUntil([&] { return !soldier->ActorIsInViewList() && !soldier->gameObject(); }, 2));
  soldier->SetLogicPosition(near, true);
  EXPECT_TRUE(runUntil([&] { return soldier->m_isInView() && soldier->gameObject(); }, 2));

  const auto rule = as<ShowActorBaseRule>(ShowActorRuleInterface::Create(ShowActorRuleEnum::Single));
  // The rule takes the squared distance: 5 metres go in as 25 and allow 155.25 degrees. The angle
  // narrows from 180 at 3 metres to 70 at 10.
  for (const auto& [metres, degrees] : {std::pair(3.f, 180.f), {5, 155.25f}, {6, 125}, {6.5f, 98.56f}, {10, 70}})
    EXPECT_NEAR(rule->AllowedViewAngle(metres * metres), degrees, 0.01) << metres;
}

TEST_F(DisplayTest, BudgetsOfEffectsAndTheBossBar) {
  enter();
  SceneActorShowCtrlSys& budget = *SceneActorShowCtrlSys::Instance();
  budget.SetCountLimit(CountLimit::HitFx, 1);
  // Asking is also taking: with a limit of 1 the first call uses up the place, so the same
  // question is refused right after.
  EXPECT_TRUE(budget.CheckCountLimit(CountLimit::HitFx));
  EXPECT_FALSE(budget.CheckCountLimit(CountLimit::HitFx));

  QualitySys::SetQuality(QualityType::ParticleQuality, QualityLevel::Low);
  EventSys::AddEventNow(EEventType::ManualChangeQuality);
  // An empty name is how an effect is refused.
  const auto shows = [&](int cardID) {
    return !budget.CheckEnableAttackSkillEffect(teams().GetCardByCardID(cardID), "fx").empty();
  };
  // The braces guarantee that the four calls run from left to right, which matters because each
  // answer may depend on those before. The second card is refused, yet the first is still served,
  // and so is a third one after it.
  EXPECT_THAT((List<int>{shows(kSwordsman), shows(kHalberdier), shows(kSwordsman), shows(kSpearman)}),
              ElementsAre(1, 0, 1, 1));

  SceneActor *boss = spawn(kBoss, {0, 0, 5}), *rival = spawn(kArcher, {2, 0, 5});
  ear->forget();
  // The bar does not jump to a new target at the first hit: boss, rival, rival gives #203, #203
  // and only then #202.
  for (SceneActor* hurt : {boss, rival, rival}) budget.ShowBossHPBar(true, hurt), run(2);
  EXPECT_THAT(heard(EEventType::UI_Msg_ShowBossHP), ElementsAre("true #203", "true #203", "true #202"));
  run(5);
  // The place that was used up at the start is free again by now, though the limit has not been
  // set anew.
  EXPECT_TRUE(budget.CheckCountLimit(CountLimit::HitFx));
}

TEST_F(DisplayTest, TheBarOfABossWhoIsLeftBehindGoesOnce) {
  addRows("ResConstantList", "- {ID: 2008085, value: 6000}");
  enter();
  SceneActor* boss = spawn(kBoss, {0, 0, 4});
  GameActorMgr::Instance()->SetCurrentTargetBoss(boss);
  const VInt3 near = boss->GetLogicPosition();
  run(0.5);
  ear->forget();
  // The boss returns after forget(), so a message caused by his return would turn up in the next
  // round's list or, after the last round, in the check for silence below. The second round shows
  // that the bar can go again once he has been back.
  for (int round = 0; round < 2; ++round) {
    boss->SetLogicPosition(near - VInt3::forward * VInt(20), true);
    run(0.5);
    EXPECT_THAT(heard(EEventType::UI_Msg_ShowBossHP), ElementsAre("false #203"));
    ear->forget();
    boss->SetLogicPosition(near, true);
    run(0.5);
  }
  EXPECT_THAT(heard(EEventType::UI_Msg_ShowBossHP), IsEmpty());
}

TEST(HitEffects, AreMildWhileAStoreReviewsTheClient) {
  struct Release : Object, IGameStart {
    bool IsRELEASE() const override { return true; }
  };
  TestStage stage;
  Constants::SetGameStart(make<Release>());
  DeviceFacts::current().platform = Platform::Android;
  for (const bool isUnderReview : {false, true}) {
    Version::SetPrePublish(isUnderReview);
    // A new object for each round keeps an answer from the first from being reused in the second.
    EXPECT_EQ(make<SceneActorShowCtrlSys>()->CheckEnableAttackSkillEffect(nullptr, "hit_effect1"),
              isUnderReview ? "hit_effect_1.prefab" : "hit_effect1.prefab");
  }
}

TEST_F(DisplayTest, AnElitesDeathTakesTheScreenForAMoment) {
  enter();
  SceneActor *between = spawn(kSoldier, {0, 0, -2}), *beyond = spawn(kSoldier, {0, 0, 9});
  SceneActor* elite = spawn(kArcher, {0, 0, 1});
  // The same death is played twice, 0.8 seconds apart, and the later one sets the end: at 1.8
  // seconds time still runs at 0.2, and at 2.5, which is 1.7 after the second, it is normal and
  // the hidden soldier is back.
  const auto fall = [=] { SceneActorShowCtrlSys::Instance()->HandleEliteMonsterDeadCameraEffect(hero(), "", elite); };
  fall();
  EXPECT_TRUE(between->IsForceHide());
  EXPECT_FALSE(beyond->IsForceHide());
  run(0.8);
  fall();
  run(1);
  EXPECT_EQ(TimeScaleSys::PublcTimeScale(), VInt(0.2f)) << "the second has fallen later";
  run(0.7);
  EXPECT_FALSE(between->IsForceHide());
  EXPECT_EQ(TimeScaleSys::PublcTimeScale(), VInt::One);
}

// ---- The clash

TEST(ClashGrowthTest, RampsHoldsAndHelpsEachSideOnceInARow) {
  const ClashGrowth::Tuning tuning{2, VInt(0.5f), 2, 2, VInt(0.3f), VInt(0.7f)};
  ClashGrowth growth;
  List<float> factors;
  // One step is one second. The first low share starts a climb over two steps, 1.5 and 2, which is
  // then held for two more. The next low share gives 1, as that side has just been helped; the
  // high shares then help the other side, down through 0.75 to 0.5.
  for (const float share : {0.5f, 0.1f, 0.5f, 0.5f, 0.5f, 0.1f, 0.9f, 0.9f})
    factors.add(growth.UpdateMonsterFrameAddCoefficient(tuning, VInt(share), 1).scalar());
  EXPECT_THAT(factors, ElementsAre(1, 1.5f, 2, 2, 2, 1, 0.75f, 0.5f));
}

TEST_F(DisplayTest, AClashIsWonByTappingAndLostWithout) {
  enter();
  CompetePlay& clash = *CompetePlay::Instance();
  for (const bool taps : {true, false}) {
    sweep();
    clash.Clear();
    SceneActor *boss = spawn(kBoss, {0, 0, 3}), *bystander = spawn(kSoldier, {3, 0, 0});
    EXPECT_EQ(clash.SelectCompeteActor(hero()), nullptr);
    // Until this is set the boss is no candidate, as the call before shows. A successful choice
    // starts the cooldown, so the same question finds nobody right after.
    boss->GetMonsterData()->m_forceTrigger = 1;
    boss->GetMonsterData()->m_APMVincrements = 4;
    ASSERT_EQ(clash.SelectCompeteActor(hero()), boss);
    EXPECT_EQ(clash.SelectCompeteActor(hero()), nullptr) << "both cool down";

    // Both have to be in the clash state before StartCompete; the end of this test shows what
    // happens when one is not.
    for (SceneActor* actor : {boss, static_cast<SceneActor*>(hero())}) actor->TryChangeState(CompeteEvent::Default());
    clash.StartCompete(hero(), boss);
    EXPECT_TRUE(bystander->IsForceHide());
    // When tapping, a tap is added at each look before the state is read; the clash must end by
    // itself within seven seconds either way. The event then carries 1 for a win, -1 for a loss,
    // and 0 when it is broken off.
    ASSERT_TRUE(runUntil([&] { return taps ? clash.AddPlayerValue() : void(), !clash.m_state(); }, 7));
    run(3);
    EXPECT_THAT(heard(EEventType::CompeteState), ElementsAre("true", taps ? "false 1" : "false -1"));
    EXPECT_FALSE(bystander->IsForceHide());
    EXPECT_NE(hero()->StateType, ActorStateType::Compete);
    if (taps) EXPECT_TRUE(hero()->buffComponent->GetCurBuffById(9001));
  }

  sweep();
  clash.Clear();
  SceneActor *boss = spawn(kBoss, {0, 0, 3}), *other = spawn(kBoss, {1, 0, 3});
  // The other boss would qualify by now, so only the running clash can be the reason that nobody
  // is chosen.
  other->GetMonsterData()->m_forceTrigger = 1;
  for (SceneActor* actor : {boss, static_cast<SceneActor*>(hero())}) actor->TryChangeState(CompeteEvent::Default());
  clash.StartCompete(hero(), boss);
  EXPECT_EQ(clash.SelectCompeteActor(hero()), nullptr) << "one at a time";
  Fight::Creator().Destroy(boss->m_SerialID, true);
  run(3);
  EXPECT_THAT(heard(EEventType::CompeteState), ElementsAre("true", "false 0"));
  EXPECT_NE(hero()->StateType, ActorStateType::Compete) << "whose partner is taken away is let go";

  other->TryChangeState(CompeteEvent::Default());
  ASSERT_EQ(other->StateType, ActorStateType::Compete);
  // The hero has just been let go and does not enter the state again, so this clash lacks one
  // side.
  clash.StartCompete(hero(), other);
  EXPECT_TRUE(runUntil([&] { return other->StateType != ActorStateType::Compete; }, 3))
      << "so is who stands there alone";
}

TEST(ActorFade, SwapsShadersForItsTimeAndSwapsThemBack) {
  BattleStage map;
  map.enter();
  const auto opaque = Shader::find("trvn/CharactorStandardRoughness");
  const auto clear = Shader::find("trvn/CharactorStandardRoughnessAlpha");
  // If both were missing, the shader comparisons below would compare null with null.
  ASSERT_TRUE(opaque && clear);
  SceneActor* soldier = map.spawn(map.kSoldier, {0, 0, 3});
  // Held here so that the material can still be read after its actor has been destroyed.
  const Ptr<Material> skin = soldier->gameObject()->componentInChildren<Renderer>()->material();
  SceneActorShowCtrlSys& show = *SceneActorShowCtrlSys::Instance();

  // A quarter of the two seconds gives 0.25 on the way in and 0.75 on the way out. After 2.1
  // seconds the opaque shader is back in both directions, even after fading out.
  for (const bool fadeIn : {true, false}) {
    show.StartActorFade(soldier, fadeIn, 2);
    map.run(0.5);
    EXPECT_EQ(skin->shader(), clear);
    EXPECT_NEAR(skin->getFloat("_AlphaValue"), fadeIn ? 0.25 : 0.75, 0.03);
    map.run(1.6);
    EXPECT_EQ(skin->shader(), opaque);
  }

  show.SetActorTransparent(soldier, 0.4f);
  map.run(0.2);
  EXPECT_EQ(skin->getFloat("_AlphaValue"), 0.4f);
  show.SetActorTransparent(soldier, 1);
  EXPECT_EQ(skin->shader(), opaque);

  // No time passes between these lines: destroying the actor must itself end the fade, or the next
  // user of the pooled model would get the transparent shader.
  show.StartActorFade(soldier, false, 2);
  Fight::Creator().Destroy(soldier->m_SerialID, true);
  EXPECT_EQ(skin->shader(), opaque) << "the model goes back to its pool";
}

}  // namespace

}  // namespace brelm
