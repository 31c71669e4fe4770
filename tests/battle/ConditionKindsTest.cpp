/*
 * Tries each kind of trigger condition from both sides: first with something that must leave it
 * waiting, then with something that must fulfil it. Three tables pair a condition with these two
 * steps, and `check` runs each pair against a fresh trigger on a swept stage. Steps send the event
 * that the condition's kind names; `check` stores it in `event` beforehand, so they work only when
 * run from there. The types tried are collected in a set, and at the end the test compares them
 * with the full list of kinds.
 */
#include "actors/kinds/NPCActor.h"
#include "ai/ActorBehaviorComponent.h"
#include "battle/BattleStage.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/triggers/conditions/ConditionKinds.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

namespace {

struct ConditionKindsTest : testing::Test, BattleStage {
  using Step = std::function<void()>;
  /// After `miss` the trigger must still wait, after `match` it must have fired.
  struct Case {
    // `miss` may be left empty and is then skipped. `match` must be set, since calling an empty
    // function throws.
    Ptr<TriggerCondition> condition;
    Step miss, match;
  };

  /// Sends the event of the present case.
  void tell(EventArg first = nullptr, EventArg second = nullptr) const { EventSys::AddEventNow(event, first, second); }
  // The parameters are captured by value and live on in the step, but `event` is read only when
  // the step runs. It has to be so, because a table is built whole before its first case has set
  // the event.
  Step told(Ptr<Object> first = nullptr, Ptr<Object> second = nullptr) {
    return [=, this] { tell(first, second); };
  }
  // The monster is spawned when the step runs, not when the table is built. Otherwise the sweep
  // before the case would have removed it.
  Step toldOf(int monsterID) {
    return [=, this] { tell(spawn(monsterID, {0, 0, 4})); };
  }
  Step toldAfter(Step change) {
    return [=, this] { change(), tell(); };
  }
  Step toldAfterScript(std::string chunk) {
    return toldAfter([chunk] { script(chunk); });
  }
  // Gives back the same soldier as long as one is listed, so the steps of a case can go on working
  // with it. A new one is spawned only if there is none.
  SceneActor* soldier() {
    return Fight::Monsters(kSoldier).empty() ? spawn(kSoldier, {0, 0, 4}) : Fight::Monsters(kSoldier)[0];
  }
  static void wound(SceneActor* actor, float share) {
    // Sets the health to a share of the maximum, whatever it was before: 0.25 leaves a quarter,
    // and a second call does not add to the first.
    actor->GetCreatureData()->SetCurrentHPVint(actor->GetCreatureData()->m_maxHP() * VInt(share));
  }
  static void remove(int monsterID) {
    for (const SceneActor* monster : Fight::Monsters(monsterID)) Fight::Creator().Destroy(monster->m_SerialID, true);
  }
  static Ptr<Object> text(const char* value) { return box(std::string(value)); }
  static Ptr<Object> texts(const List<std::string>& values) { return toValue(values).object(); }
  static CFightInfoSys& counts() { return *CFightInfoSys::Instance(); }

  void check(const List<Case>& cases) {
    for (const auto& [condition, miss, match] : cases) {
      SCOPED_TRACE(concat("condition ", condition->type));
      sweep();
      // Must come before either step, as `tell` sends whatever stands here. The lookup is used
      // unchecked, so the type has to be a known kind.
      event = ConditionKind::Find(condition->type)->eventID;
      const bool isStorm = condition->type == static_cast<int>(Cue::StormCreateMonsterCondition);
      // The storm condition is tried with a trigger of its own kind, which takes numbers. The
      // others share one kind that needs none.
      const auto waiting =
          isStorm ? row(Kind::StormCreateMonsterTrigger, {3, 1, 1, kArcher, 1000}) : row(Kind::CallBallistaTrigger);
      // Replaces the bell condition that `row` puts in, so the condition under test alone decides.
      waiting->condition = {condition};
      add(waiting, point());
      if (miss) miss();
      // Checked even without a `miss`, so adding the trigger must not fire it by itself.
      EXPECT_EQ(firings(waiting), 0);
      match();
      EXPECT_EQ(firings(waiting), 1);
      // Taking the errors empties the list, so the line below finds only what came later. This
      // lets the storm case have its one expected kind of error, and it also passes if there was
      // none.
      if (isStorm) EXPECT_THAT(TestStage::takeErrors(), testing::Each(testing::HasSubstr("Index = 3")));
      EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
      tried.insert(condition->type);
    }
  }

  // The values lie close to the border where they can. A score of 49 waits and 50 fires, so the
  // limit itself counts, while batch 2 still waits and only 3 fires. The door's "3,1,2" is met by
  // "2,3,1", so the order is free, but "1,2" lacks a number. `Trial` outlives a sweep: the own
  // score of 60 is first tried with the 50 that the case before has left, so these rows depend on
  // their order.
  List<Case> onEvents() {
    return {
        {when(Cue::Default), {}, told()},
        {when(Cue::BossDeath), {}, toldOf(kBoss)},
        {when(Cue::SceneTrigger_InitSceneOver), {}, told()},
        {when(Cue::CloseSceneLoading), {}, told()},
        {when(Cue::CheckCollider, {3}), told(box(4)), told(box(3))},
        {when(Cue::CheckCollider, {kSoldier, 3}), [&] { tell(box(3), box(hero()->m_SerialID)); },
         [&] { tell(box(3), box(soldier()->m_SerialID)); }},
        {when(Cue::SceneNextMonsterFinish, {}, {"2;1"}), told(box(2), box(2)), told(box(2), box(1))},
        {when(Cue::SceneTrigger_ScenePlayFinish, {}, {"A", "", "C"}), told(texts({"B", "B"})), told(texts({"A", "B"}))},
        {when(Cue::SceneTrigger_PlayerPlayFinish, {}, {"bow"}), told(text("wave")), told(text("bow"))},
        {when(Cue::SceneTrigger_CameraPlayFinish, {}, {"pan"}), told(text("zoom")), told(text("pan"))},
        {when(Cue::SceneTrigger_MonsterPlayFinish, {7}, {"roar"}), told(text("roar"), box(8)),
         told(text("roar"), box(7))},
        {when(Cue::SceneTrigger_MoviePlay_Finish, {}, {"intro"}), told(box(1)), told(text("intro"))},
        {when(Cue::DungeonMoveMainCameraEnd, {-1, 9, 2}), told(box(-1), box(8)), told(box(-1), box(9))},
        {when(Cue::CheckTimeCondition), told(box(1)), told(box(0))},
        {when(Cue::CheckClearMonsterByID, {kArcher}), told(box(kSoldier)), told(box(kArcher))},
        {when(Cue::CheckClearMonsterByID, {kArcher}), toldOf(kArcher),
         toldAfter([&] { slay(Fight::Monsters(kArcher)[0]); })},
        {when(Cue::CheckBossDoorActive, {}, {"3,1,2"}), told(text("1,2")), told(text("2,3,1"), box(int64_t{5}))},
        {when(Cue::CheckSceneObjectState, {1}, {"tag", "a,b"}), told(box(true), texts({"x", "a", "b"})),
         told(box(true), texts({"tag", "a", "b"}))},
        {when(Cue::CheckActorBlockValue, {50}), told(box(0.3f)), told(box(0.0f))},
        {when(Cue::CheckSceneMarkTriggerCondition, {4, 0, 5}), told(box(4)), [&] { tell(box(5)), tell(box(5)); }},
        {when(Cue::CheckColliderInTime, {60000, 7, 0, 1}), [&] { tell(box(6), box(hero()->m_SerialID)); },
         [&] { script("function ScenarioSys:GetFubenTime() return 75 end"), tell(box(7), box(hero()->m_SerialID)); }},
        {when(Cue::SlPVEScoreGet, {50}), toldAfterScript("Trial.score = 49"), toldAfterScript("Trial.score = 50")},
        {when(Cue::SlPVEOwnScoreGet, {60}), told(), toldAfterScript("Trial.score = 60")},
        {when(Cue::SlPVETeamMonsterBatch, {2}), toldAfterScript("Trial.batch = 2"), toldAfterScript("Trial.batch = 3")},
    };
  }

  // `miss` and `match` add up here. For two soldiers, the miss sends one soldier and an archer,
  // and the match brings the second soldier. In the row {0, 2} the same soldier is told twice and
  // counts once, so it takes the archer to reach 2. Where both steps are the same, the first
  // leaves the count at one and the second completes it.
  List<Case> onCounts() {
    const auto killed = [this](int monsterID) { return [=, this] { tell(spawn(monsterID, {0, 0, 4}), hero()); }; };
    const auto hitHero = [this] { counts().ComboAdd(true, false), run(0.1); };
    // This step and `guard` don't use `tell`. They go through the fight statistics, which must
    // raise the event themselves for the trigger to fire.
    const auto cast = [] { counts().HandlePassCastSkillTimes(55); };
    const auto guard = [] { counts().HandlePassGuardCount(); };
    return {
        {when(Cue::KillMonsterNum, {kSoldier, 2}), [&] { toldOf(kSoldier)(), toldOf(kArcher)(); }, toldOf(kSoldier)},
        {when(Cue::CheckKillNumMonster, {0, 2}), [&] { tell(soldier()), tell(soldier()); }, toldOf(kArcher)},
        {when(Cue::CheckKillNumMonsterConditionNew, {5, 1}), killed(kSoldier), killed(kBoss)},
        {when(Cue::CheckPlayerKillQualityNumCondition, {4, 1}), killed(kSoldier),
         [=] { counts().AddPlayerKillMonsterQualityCount(4), killed(kSoldier)(); }},
        {when(Cue::CheckKilledNumInTime, {80000, 1}), [&] { counts().resetFinishLevelData(), tell(soldier()); },
         [&] { EventSys::AddEventNow(EEventType::KillComboAdd, soldier(), hero()), run(0.1), tell(soldier()); }},
        {when(Cue::SceneTrigger_Kill_Monster, {0}), toldAfter([&] { soldier(); }), toldAfter([&] { slay(soldier()); })},
        {when(Cue::SceneTrigger_Kill_Monster, {0, kArcher}), toldOf(kArcher),
         toldAfter([&] { soldier(), slay(Fight::Monsters(kArcher)[0]); })},
        {when(Cue::Scene_HuixingCount, {0}), toldOf(kSoldier), toldAfter([&] { slay(soldier()); })},
        {when(Cue::CheckMonsterNum, {2, kSoldier, 2, 4}), [&] { soldier(); }, toldOf(kSoldier)},
        {when(Cue::StormCreateMonsterCondition), told(), toldOf(kSoldier)},
        {when(Cue::CheckPlayerBeHitTimes, {2}), toldAfter(hitHero), toldAfter(hitHero)},
        {when(Cue::CheckCastSkill, {55, 2}), cast, cast},
        {when(Cue::CheckGuardCount, {2}), guard, guard},
        {when(Cue::CheckDamageBlockSuccTimes, {1, 66}), [] { counts().HandlePassDamageBlockSuccessTimes(hero(), 65); },
         [] { counts().HandlePassDamageBlockSuccessTimes(hero(), 66); }},
    };
  }

  List<Case> onActors() {
    constexpr int kBuff = 9001;
    const auto comesWithin = [this](float metres) {
      // The distance is kept squared, so 1.9 metres is written as 3.61, below the 4 that belongs
      // to the row's 2000, and 2.1 as 4.41, above it. The event follows at once, with no frame
      // between that could measure the distance anew.
      return [=, this] { soldier()->m_DistHeroSq = metres * metres, tell(soldier()); };
    };
    const auto hasArmour = [this](int value) {
      return [=, this] {
        // Each step spawns a boss of its own, so the one from `miss` is still standing there with
        // its value when `match` runs.
        SceneActor* boss = spawn(kBoss, {0, 0, 6});
        boss->GetCreatureData()->SetCurrentPABodyValue(value);
        tell(boss);
      };
    };
    const auto guideTo = [](const char* id) {
      // The ID goes in both as a number and as text, so it must consist of digits, or `stoi`
      // throws.
      hero()->HandleTaskGuide(true, false, TaskGuideEvent::TaskGuideType::NavPositionID, {}, std::stoi(id), id);
    };
    // Shares are set on both sides of a limit: with 30 in the row, a soldier at 40 percent waits
    // and one at 25 fires. Some steps change the hero, and a sweep does not heal it. The case that
    // wounds it therefore stands last, and one added after it would begin with a hero at 0.3 of
    // its health.
    return {
        {when(Cue::SceneTrigger_ActorInSight, {kArcher}), toldOf(kSoldier), toldOf(kArcher)},
        {when(Cue::SceneTrigger_InitMonsterComplete, {kArcher}), toldOf(kSoldier), toldOf(kArcher)},
        {when(Cue::SceneTrigger_NPCInProtectionKilled, {0}), toldOf(kSoldier),
         [&] { soldier()->SetPointType(PointType::PT_NPC), tell(soldier()); }},
        {when(Cue::SceneTrigger_MonsterHPChange, {kSoldier, 30}), [&] { wound(soldier(), 0.4f), tell(soldier()); },
         [&] { wound(soldier(), 0.25f), tell(soldier()); }},
        {when(Cue::MonsterChangeToStandBy, {kSoldier}), toldOf(kSoldier),
         toldAfter([&] { soldier()->SetAttrCompCamp(CampType::WhiteCamp); })},
        {when(Cue::MonsterFinishPatrol, {kSoldier}), toldAfter([&] { soldier()->GetMonsterData()->m_patrolType = 2; }),
         toldAfter([&] { soldier()->GetMonsterData()->m_patrolType = 0; })},
        {when(Cue::MonsterAlive, {kArcher, kSoldier}), [&] { soldier(), toldOf(kArcher)(); },
         toldAfter([&] { slay(soldier()); })},
        {when(Cue::CheckNonexistBuffByID, {kBuff}),
         [&] { Fight::AddBuff(soldier(), kBuff), run(0.1), toldOf(kArcher)(); },
         [&] { remove(kSoldier), toldOf(kArcher)(); }},
        {when(Cue::CheckBuffNum, {kSoldier, kBuff, 1, 2}), [&] { tell(soldier()); },
         [&] { Fight::AddBuff(soldier(), kBuff), run(0.1); }},
        {when(Cue::SceneTrigger_ActorToHeroDis, {kSoldier, 2000}), comesWithin(2.1f), comesWithin(1.9f)},
        {when(Cue::CheckAIHasSign, {kSoldier, 3}), toldAfter([&] {
           // A newly spawned soldier may not have its agent yet, and the sign needs one. `match`
           // can do without the wait because it gets the same soldier.
           runUntil([&] { return soldier()->behaviorComponent->AIAgent(); }), soldier()->AddAISign(2, 5);
         }),
         toldAfter([&] { soldier()->AddAISign(3, 5); })},
        {when(Cue::CheckAIEnable, {0}), told(), toldAfter([] { Fight::EnableAI(false); })},
        {when(Cue::CheckFuideArrowState, {0, 12}), {}, toldAfter([=] { guideTo("11"); })},
        // The practice yard keeps it full.
        {when(Cue::CheckPeerless, {1}), toldAfter([] { hero()->GetCreatureData()->SetCurrentPeerless(VInt::zero); }),
         toldAfter([] { hero()->GetCreatureData()->SetCurrentPeerless(hero()->GetCreatureData()->m_maxPeerless()); })},
        {when(Cue::CheckBossPAValue, {kBoss, 50}), hasArmour(10), hasArmour(0)},
        {when(Cue::CheckTeamCardHP, {-1, 80}), [&] { wound(hero(), 0.5f), run(0.1); },
         [&] { wound(hero(), 0.3f), run(0.1); }},
    };
  }

  EEventType event{};
  std::set<int> tried;
};

TEST_F(ConditionKindsTest, EachWaitsForWhatItsRowSays) {
  addRows("ResSceneTriggerList", R"(
- {ID: 62, name: wave, type: 106, numParam: [2, 1, 1, 201, 1000], m_RemoveType: 1, Difficulty: "", isComplete: 1})");
  enter();
  // Replaces the functions that the score and batch conditions ask, so the cases steer them
  // through the global `Trial`. Both scores read the same field. It comes after `enter`, since a
  // function can only be put into `TeamPVESys` once that table exists.
  script(R"(
    Trial = {score = 0, batch = 1}
    function TeamPVESys.GetCurBatch() return Trial.batch end
    function TeamPVESys.GetCurTotalScore() return Trial.score end
    function TeamPVESys.GetCurOwnScore() return Trial.score end
    function TeamPVESys.GetCanBeginNextPass() return true end)");
  check(onEvents());
  check(onCounts());
  check(onActors());
  // Collects the names of all kinds without a case, so that one failure lists every gap. A new
  // kind makes the test fail until a table has a case for it.
  List<std::string> untried;
  for (const ConditionKind& kind : ConditionKind::All()) {
    if (!tried.contains(static_cast<int>(kind.type))) untried.add(nameOf(kind.type));
  }
  EXPECT_THAT(untried, testing::IsEmpty());
}

}  // namespace

}  // namespace brelm
