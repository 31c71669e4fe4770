/*
 * Runs whole skills on the test stage to check what further entries of a skill's display row do:
 * they call minions, turn the caster, slow the skill or hide bystanders. Table rows go in first,
 * then the stage is entered, and only then is a skill cast and time run. Results are read from the
 * live actors and from the caster's fight logic component, whose SkillRunTime is the clock for the
 * slow frames.
 */
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "ai/ActorBehaviorComponent.h"
#include "battle/compete/AutoBattleSys.h"
#include "client/Player.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/settings/LayerConstants.h"

namespace brelm {

namespace {

/// The hero's first blow, with other things on its timeline.
struct TimelineEntries : testing::Test, Player {
  // The entries are pasted into the row of skill 10101 as further columns, so they must be valid
  // inside the braces. The row has to be added before sitDown enters the stage.
  void giveTheBlow(const char* entries) {
    addRows("ResSkillDisplayList", concat("- {ID: 10101, HardTime: [0, 900, 1000], ", entries, "}"));
    sitDown();
  }
  // Gives the first match only, so a test should have one monster of that id. Null means none,
  // which lets runUntil take the result as its condition.
  static SceneActor* findMonster(int id) {
    for (SceneActor* actor : GameActorMgr::Instance()->GetAllActors()) {
      if (actor->GetSceneActorType() == ActorType::NPC && actor->GetMonsterData()->m_ID == id) return actor;
    }
    return nullptr;
  }
};

TEST_F(TimelineEntries, AMinionComesToTheCastersSideStrikesAndLeaves) {
  giveTheBlow(R"(CallMinion: [{StartTime: 100, EndTime: 1600, IntParam: [0, 500, 201, 180, 9001, 1],
   StrParam: ["1", "1", "2000,0"]}])");
  hit(Key::J);
  ASSERT_TRUE(runUntil([] { return findMonster(kSoldier); }, 0.3));
  SceneActor& minion = *findMonster(kSoldier);
  EXPECT_EQ(minion.attrCompCamp(), hero()->attrCompCamp());
  // The "2000,0" of StrParam is in thousandths: two metres to the right of the hero.
  EXPECT_LT(Vector3::distance(minion.GetPosition(), hero()->GetPosition() + Vector3::right * 2), 0.05f);
  EXPECT_LT(minion.GetLogicForward().vec3().z, -0.99f);
  EXPECT_EQ(minion.GetMonsterData()->GetTotal(CreatureAttributeType::MaxHP),
            hero()->GetMonsterData()->GetTotal(CreatureAttributeType::MaxHP));
  EXPECT_TRUE(SkillState::ComboOf(&minion));
  // He was found after 0.1 s at the earliest, so this look comes after 1.9 s, past the EndTime of
  // 1.6 s. He is still there then, and gone half a second later.
  run(1.8);
  EXPECT_TRUE(findMonster(kSoldier));
  run(0.5);
  EXPECT_FALSE(findMonster(kSoldier));
}

TEST_F(TimelineEntries, AMinionNeedsNoBuff) {
  giveTheBlow("CallMinion: [{StartTime: 100, EndTime: 600, IntParam: [0, 500, 201, 0, 0, 0]}]");
  // Without this only errors would be kept, and the loop below would have no ordinary lines to
  // look through.
  Log::setErrorsOnly(false);
  hit(Key::J);
  ASSERT_TRUE(runUntil([] { return findMonster(kSoldier); }, 0.3));
  // "uff" matches both "Buff" and "buff".
  for (const Log::Line& line : TestStage::takeLog()) EXPECT_THAT(line.text, testing::Not(testing::HasSubstr("uff")));
}

TEST_F(TimelineEntries, APositionMoveKeepsAMonsterFacingItsTarget) {
  addRows("ResSkillDisplayList",
          "- {ID: 20101, HardTime: [0, 900, 1000], PositionMove: [{Type: 4, StartTime: 350, EndTime: 680}]}");
  sitDown();
  // Only those who have a tree are turned; it need not run.
  SceneActor* soldier = spawn(kSoldier, {6, 0, 0}, Mind::Thinking);
  // The tree has to be there before the AI is switched off, or he would not count as one who can
  // be turned.
  ASSERT_TRUE(runUntil([&] { return soldier->behaviorComponent->IsAi(); }, 3));
  soldier->SetAIEnable(false);
  run(1);
  // He stands at x = 6 and the hero at 0, so facing the target means x = -1. Starting at z = -1
  // makes the turn visible. The looks come at 0.1, 0.5 and 0.9 s, before, within and after the
  // move from 0.35 to 0.68 s.
  soldier->moveComponent->SetForword(Vector3::back);
  soldier->behaviorComponent->SetAttackTarget(hero());
  soldier->comboComponent->PushComboByInputKey("1");
  ASSERT_TRUE(SkillState::ComboOf(soldier));
  // So far off he is not updated in every frame: each look keeps its distance from the ends of the move.
  run(0.1);
  EXPECT_LT(soldier->GetLogicForward().vec3().z, -0.99f);
  run(0.4);
  EXPECT_EQ(soldier->fightLogicComponent->m_posMoveTarget.get(), hero());
  EXPECT_LT(soldier->GetLogicForward().vec3().x, -0.99f);
  run(0.4);
  EXPECT_FALSE(soldier->fightLogicComponent->m_posMoveTarget);
}

TEST_F(TimelineEntries, SlowFramesEaseBackAndTakeTheirBuffAlong) {
  giveTheBlow("slowframe: {startTime: 100, endTime: 400, rate: 3, recovertime: 300, buff: [9001]}");
  ActorFightLogicComponent& fight = *hero()->fightLogicComponent;
  // Waits on the skill's own clock, which the slow frames are timed by, and not on the stage's.
  const auto rateAt = [&](float time) {
    EXPECT_TRUE(runUntil([&] { return fight.SkillRunTime.scalar() >= time; }, 3));
    return fight.SkillSlowRate().scalar();
  };
  const auto attack = [] { return hero()->GetMonsterData()->GetTotal(CreatureAttributeType::PhysicalAttack); };
  const VInt plain = attack();
  hit(Key::J);
  EXPECT_EQ(rateAt(0.3f), 3);
  EXPECT_GT(attack(), plain);
  // Recovery runs from 0.4 to 0.7 s, so 0.55 is half way: 3 - 2 * 0.15 / 0.3 = 2. The tolerance
  // allows for the frame in which the time is reached.
  EXPECT_NEAR(rateAt(0.55f), 2, 0.15);
  EXPECT_EQ(rateAt(0.8f), 1);
  EXPECT_EQ(attack(), plain);
}

TEST_F(TimelineEntries, SlowFramesOfWhatWasCastBesideDoNotHoldUpTheNextSkill) {
  addRows("ResComBoList", "- {ID: {ID: 10110, ComboID: 1}, SkillID: 10101, NeedWeapon: 101, Key: I, Begin: 1}");
  giveTheBlow("slowframe: {startTime: 100, endTime: 400, rate: 3, recovertime: 300}");
  const ActorFightLogicComponent& fight = *hero()->fightLogicComponent;
  hit(Key::I);
  hero()->CastSkill("I");
  // Just after 0.5 s the recovery is a third done and the rate about 2.3, so the next skill begins
  // while the slowing still lasts.
  ASSERT_TRUE(runUntil([&] { return fight.SkillRunTime > VInt(0.5f); }, 3));
  ASSERT_GT(fight.SkillSlowRate(), VInt::One);
  hit(Key::N);
  EXPECT_EQ(fight.SkillSlowRate(), VInt::One);
  EXPECT_TRUE(rest());
}

TEST_F(TimelineEntries, AnAIRestsDuringSlowFramesAndIsThenAsScriptsHaveLeftIt) {
  addRows(
      "ResSkillDisplayList",
      "- {ID: 20101, HardTime: [0, 900, 1000], slowframe: {startTime: 100, endTime: 800, rate: 2, recovertime: 100}}");
  sitDown();
  SceneActor* soldier = spawn(kSoldier, {0, 0, 2}, Mind::Thinking);
  const auto thinks = [=] { return soldier->behaviorComponent->Runing; };
  const auto isSlow = [=] { return soldier->fightLogicComponent->SkillSlowRate() > VInt::One; };
  EXPECT_TRUE(runUntil(thinks, 3));
  for (const bool isOn : {true, false}) {
    soldier->SetAIEnable(isOn);
    // A soldier who thinks may have begun an attack himself; the pushed one must not fall into it.
    ASSERT_TRUE(runUntil([=] { return !SkillState::ComboOf(soldier); }, 3));
    soldier->comboComponent->PushComboByInputKey("1");
    EXPECT_TRUE(runUntil(isSlow, 1));
    // Its turn comes once in a while.
    run(1);
    EXPECT_FALSE(thinks());
    EXPECT_TRUE(runUntil([=] { return !isSlow(); }, 2));
    // With the AI on he must think again within two seconds. With it off the wait must run out, as
    // the end of the slow frames may not switch on what a script switched off.
    EXPECT_EQ(runUntil(thinks, 2), isOn);
  }
}

TEST_F(TimelineEntries, ThoseInTheConeOfAShotVanishUntilItsEnd) {
  giveTheBlow("SceneDisappear: [{StartTime: 0, EndTime: 500, Angle: 30000, Radius: 8000}]");
  SceneActor *ahead = spawn(kSoldier, {0, 0, 5}), *aside = spawn(kSoldier, {5, 0, 0}),
             *far = spawn(kSoldier, {0, 0, 9});
  // He stands within the cone too, about 11 degrees off its middle, but is hidden before the shot.
  // Its end must give back only what the shot itself took.
  SceneActor* hidden = spawn(kSoldier, {1, 0, 5});
  // There are two ways to be hidden, the forced flag and the renderer's layer, and an actor is
  // seen only if neither applies.
  const auto isSeen = [](const SceneActor* actor) {
    return !actor->IsForceHide() && actor->viewComponent->rendererLayer() != LayerConstants::HideActor();
  };
  hidden->SetAcotrForceHide(true);
  hit(Key::J);
  EXPECT_FALSE(isSeen(ahead));
  EXPECT_TRUE(isSeen(aside) && isSeen(far));
  run(0.6);
  EXPECT_TRUE(isSeen(ahead));
  EXPECT_FALSE(isSeen(hidden)) << "a script has hidden him";
}

TEST_F(TimelineEntries, APositionMoveLeavesThePlayersHeroToTheStick) {
  giveTheBlow("PositionMove: [{Type: 4, StartTime: 10, EndTime: 800}]");
  spawn(kSoldier, {0, 0, 6});
  // Goes into auto battle and out again, so that the hero is back under the player's control when
  // the blow falls.
  for (const bool isOn : {true, false}) AutoBattleSys::Instance()->ChangeAutoBattleState(isOn), run(0.2);
  ASSERT_TRUE(rest());
  hit(Key::J);
  run(0.3);
  // Shows that the skill still plays, within the move's 10 to 800 ms; otherwise an empty target
  // would prove nothing.
  ASSERT_NE(playing(), 0);
  EXPECT_FALSE(hero()->fightLogicComponent->m_posMoveTarget);
}

}  // namespace

}  // namespace brelm
