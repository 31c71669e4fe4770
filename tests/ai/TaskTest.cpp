/*
 * Runs behaviour trees on spawned actors and checks what their tasks answer or bring about.
 * `answerOf` wraps a task in a small tree that turns its status into one of two signs on the
 * actor's agent, and reads the answer from there. The table `kSteps` goes through it row by row on
 * a single soldier, so a row starts from the state that earlier rows have left. The other tests
 * mostly give a tree directly and watch positions, states or signs while time runs, and the last
 * two deal with trees that are loaded from files.
 */
#include "actors/kinds/NPCActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/animation/AnimationContext.h"
#include "ai/AiStage.h"
#include "ai/BehaviorTreeAsset.h"
#include "ai/BehaviorUpdateManager.h"
#include "engine/assets/BundleBuilder.h"
#include "schema/tables/npcs.h"

namespace brelm {
namespace {

using testing::ContainsRegex;

struct Tasks : testing::Test, AiStage {
  /// Runs the task, after a search for a target, until it has answered.
  TreeStatus answerOf(SceneActor* monster, const std::string& task) {
    // Each key has a pair of signs of its own: key 10 gives 20 and 21, key 11 gives 22 and 23. So
    // a sign left over from an earlier task can't pass for the answer to this one, as long as
    // `lastKey` has changed in between.
    const int succeeded = lastKey * 2, failed = succeeded + 1;
    const auto sign = [](int number) { return concat("{AddSign: {addSign: ", number, ", stayTime: -1}}"); };
    // If the task succeeds, the inner sequence goes on to the first sign. If it fails, the
    // selector falls through to the second. `task` is pasted into a list of children, so it may
    // also be several tasks parted by commas, which must then all succeed for the first sign.
    give(monster, concat("{Sequence: {children: [SearchTarget, {Selector: {children: [{Sequence: {children: [", task,
                         ", ", sign(succeeded), "]}}, ", sign(failed), "]}}, Idle]}}"));
    BrBehaviorTree& agent = *agentOf(monster);
    const auto has = [&](int number) { return agent.BehaviorSignFunc().CurrentAISign().contains(number); };
    runUntil([&] { return has(succeeded) || has(failed); }, 5);
    // With neither sign after 5 seconds the answer is Running. That also happens when SearchTarget
    // finds nobody, because the task is then never reached.
    return has(succeeded) ? TreeStatus::Success : has(failed) ? TreeStatus::Failure : TreeStatus::Running;
  }
};

constexpr TreeStatus no = TreeStatus::Failure;

// One row of the table below. `parameters` is the inside of the task's braces, so an empty text
// gives `{HasTarget: {}}`. The order of the rows matters: HasSign 7 must fail before the AddSign
// row and succeed after it, and CheckHasBuff changes its answer in the same way once the buff has
// been removed. Put a new row where the soldier is in the state it needs.
struct Step {
  std::string name, parameters;
  TreeStatus answer = TreeStatus::Success;
};

// One after the other on one soldier, who stands three metres before the hero at first.
const Step kSteps[] = {
    // Targets and signs
    {"SearchTarget", "m_targetType: Player"},
    {"HasTarget", ""},
    {"SearchHasTargetObject", "targetType: Player, Radius: 5000"},
    {"SearchHasTargetObject", "targetType: Elite, Radius: 5000", no},
    {"CheckTargetIsDead", "monsterID: 201", no},
    {"CheckTargetActorState", "stateType: Idle"},
    {"CheckDisToTarget", "distance: 4"},
    {"CheckDisToTarget", "distance: 1", no},
    {"CheckHPRatio", "percent: 0.5", no},
    {"CheckHPRatio", "percent: 0.5, operation: GreaterThan"},
    {"CheckHasScopeAndHpActor", "Radius: 5, HpLimit: 100, operation: EqualTo"},
    {"CheckCampActorNum", "campType: RedCamp, number: 1, operation: EqualTo"},
    {"CheckHeroJoinAttack", "checkTime: 0.1", no},
    {"CheckScoreValue", "", no},
    {"CheckBeHitTimes", "beHitTimes: 1, limitTime: 5", no},
    {"HasTriggerEnter", "triggerType: Player", no},
    {"HasSign", "sign: 7", no},
    {"AddSign", "addSign: 7, stayTime: 5"},
    {"HasSign", "sign: 7"},
    {"BroadcastSign", "scopeType: Circle, targetType: BTT_Self, sign: 8, existTime: 5000, paramX: 2000"},
    {"HasSign", "sign: 8"},
    {"Shout", ""},
    {"AddOrRemoveBuff", "IsAdd: true, buffID: 9001"},
    {"CheckHasBuff", "buffID: 9001"},
    {"AddOrRemoveBuff", "buffID: 9001"},
    {"CheckHasBuff", "buffID: 9001", no},
    // States, paths and patrols
    {"SetAIState", "state: AS_Patrol"},
    {"CompareAiState", "compareTo: AS_Patrol"},
    {"BasicSetAIState", "targetValue: AS_StandBy"},
    {"CompareAiState", "compareTo: AS_Patrol", no},
    {"IsNeedPatrol", "", no},
    {"HandlePatrol", ""},
    {"IsPatrolEnd", ""},
    {"IsNeedPath", "", no},
    {"HandlePath", ""},
    {"IsPathBreak", "", no},
    {"IsPathEnd", "", no},
    {"CanActive", ""},
    {"Active", ""},
    {"CompareAiState", "compareTo: AS_Chasing"},
    {"ReSetActivePos", ""},
    {"CheckWillOutOfFight", "", no},
    // Fighting
    {"LookAtTarget", ""},
    {"CanChaseTarget", "compareDistance: 1"},
    {"CanAttack", "key: '1', attackType: Distance"},
    {"ChaseTarget", ""},
    {"SetIdleState", "m_stayTime: 1"},
    {"CheckDisToTarget", "distance: 1.5"},
    {"Attack", "singleKey: '1'"},
    {"Hitjudgment", "comboBegin: 99", no},
    {"CanBlock", "distance: 5", no},
    {"Block", "minStayTime: 0.5, maxStayTime: 1, vigilant: true"},
    {"CanRollUp", "", no},
    {"RollUp", ""},
    {"Duck", ""},
    {"Vigilant", "LRTime: 0.5"},
    {"Scatter", ""},
    {"RunAway", "keepDistance: 5"},
    {"MoveToTarget", "offsetX: -1.5"},
    {"CheckDisToTarget", "distance: 2.5"},
    {"CanScatter", "", no},
    {"OutOfFight", ""},
    {"Wait", "waitTime: 1"},
    {"HasReturnActivePos", ""},
    {"RecoverState", ""},
    {"CompareAiState", "compareTo: AS_StandBy"},
    // Company and show
    {"CanFollowPlayer", "", no},
    {"FollowPlayer", ""},
    {"FollowCardEnter", ""},
    {"IsTalking", "checkValue: true", no},
    {"Talk", "talkType: 1"},
    {"PlayAudio", ""},
    {"PlayAnimator", "ActionName: idle"},
    {"RandomTimePlayStandbyAnim", "", TreeStatus::Running},
    {"PerformSoldiers", "leaderAnim: idle, soldierIDs: [201], soldierAnim: [idle]"},
    {"PetAction", "actionType: RunAwawPet"},
    // Scripts and chance
    {"LuaBehaviorAction", "actionName: CountToTwo"},
    {"LuaBehaviorConditional", "conditionalName: IsSomebodyElse", no},
    {"ReturnRandomSelect", "weightList: [0, 1], children: [Idle, {HasSign: {sign: 99}}]"},
};

TEST_F(Tasks, EveryTaskRunsOnARealActor) {
  // The first update counts to 1 and returns 3, which keeps the task going. The second counts to 2
  // and returns 2, which the row expects as success.
  addScript("LuaSys.BehaviorTask.Actions.CountToTwo", R"(
    CountToTwo = {}
    function CountToTwo.OnStart() CountToTwo.count = 0 end
    function CountToTwo.OnUpdate()
      CountToTwo.count = CountToTwo.count + 1
      return CountToTwo.count < 2 and 3 or 2
    end
    return CountToTwo)");
  // Returns 1, a failure, if `csobj` is set and 2, a success, if it is nil. The row expects
  // failure, so this proves that the script has been handed its object.
  addScript("LuaSys.BehaviorTask.Conditionals.IsSomebodyElse", R"(
    IsSomebodyElse = {}
    function IsSomebodyElse.OnUpdate() return IsSomebodyElse.csobj and 1 or 2 end
    return IsSomebodyElse)");
  enter();
  makeTough(hero());
  SceneActor* soldier = spawnReady(kSoldier, {0, 0, 3});
  for (const Step& step : kSteps) {
    const std::string task = concat("{", step.name, ": {", step.parameters, "}}");
    EXPECT_EQ(answerOf(soldier, task), step.answer) << task;
  }
  // Exactly 2 means that the script was updated again after its first answer, and no more once it
  // had succeeded.
  EXPECT_EQ(script("return CountToTwo.count").integer(), 2);

  // Guards the table against gaps: a registered task type under `tasks.` fails here until a row
  // bears its exact name. Types whose names go on with `Brelm` are exempt.
  for (const TypeInfo* type : TypeRegistry::all()) {
    if (!type->name().starts_with("tasks.") || !type->isA(*TypeRegistry::find<TreeTask>()) ||
        type->name().starts_with("tasks.Brelm"))
      continue;
    EXPECT_TRUE(std::ranges::any_of(kSteps, [&](const Step& step) { return type->name() == "tasks." + step.name; }))
        << type->name();
  }
}

TEST_F(Tasks, AGuidedMonsterStopsAtTheDistanceOfItsRow) {
  enter();
  SceneActor *soldier = spawnReady(kSoldier, {-4, 0, 2}), *guide = spawn(kArcher, {2, 0, 7});
  soldier->GetMonsterData()->m_pathType = 1;
  soldier->GetMonsterData()->m_pathParam = {0, kArcher, 0};
  EXPECT_EQ(answerOf(soldier, "CanScatter"), TreeStatus::Success);
  // The three tasks stand in one sequence, so HandlePath runs only if a path is needed and the way
  // is judged broken.
  EXPECT_EQ(answerOf(soldier, "IsNeedPath, IsPathBreak, HandlePath"), TreeStatus::Success);
  EXPECT_NEAR(VInt3::Distance(agentOf(soldier)->m_pathPos, guide->GetLogicPosition()).scalar(), 3, 0.01);
  EXPECT_EQ(answerOf(soldier, "IsPathEnd"), no);
  // Guide and soldier start about 7.8 metres apart (6 across, 5 along), and the goal lies 3 from
  // the guide, so at least 4.8 metres have to be walked. That is why the end is denied just before
  // and granted after these seconds.
  run(5);
  EXPECT_EQ(answerOf(soldier, "IsPathEnd"), TreeStatus::Success);
}

TEST_F(Tasks, APasserByVanishesAtTheEndOfItsWayAndComesAgain) {
  addRows("ResCopyRouteList", "- {ID: 1, listMumber: [1]}");
  enter();
  const Vector3 end = hero()->GetPosition() + Vector3(3, 0, 6);
  // This row can only be added after `enter`, because the end of the way is measured from the
  // hero's position on the map.
  addRows("ResCopyRouteNodeList",
          concat("- {ID: 1, posX: ", end.x, ", posY: ", end.y, ", posZ: ", end.z, ", loopType: 3}"));
  SceneActor* walker = spawnReady(kSoldier, {-3, 0, 6});
  walker->GetMonsterData()->m_patrolType = 2;
  walker->GetMonsterData()->m_patrolParam = {1};
  give(walker, "{Sequence: {children: [IsPatrolEnd, HandlePatrol]}}");
  ASSERT_TRUE(runUntil([&] { return walker->IsForceHide(); }, 8));
  ASSERT_TRUE(runUntil([&] { return !walker->IsForceHide(); }, 16));
  // The end of the way is 6 metres from the start, so being within one metre of the birthplace
  // shows that the walker came back at its beginning.
  EXPECT_LT(VInt3::Distance(walker->GetLogicPosition(), walker->m_bornPosition), VInt::One);
  ASSERT_TRUE(runUntil([&] { return walker->IsForceHide(); }, 10));

  // Who has its object by then is left alone.
  GameActorMgrHelper::Instance()->Destroy(walker->m_SerialID, true);
  SceneActor* other = spawn(kSoldier, {0, 0, 10});
  // As long as the limit in the wait for the walker's return above, so a return still pending from
  // the destroyed walker would fall into this time and move the newcomer.
  run(16);
  EXPECT_LT(VInt3::Distance(other->GetLogicPosition(), other->m_bornPosition), VInt::PointFive);
}

TEST_F(Tasks, APigeonFliesUpAndAwayForGood) {
  enter();
  // The pointer becomes empty when the pigeon is destroyed, and that is how the test knows it has
  // gone. There is no position to ask for afterwards, so the loop keeps the last one it saw.
  const LifePtr<SceneActor> pigeon = spawnReady(kSoldier, {0, 0, 3});
  pigeon->GetMonsterData()->m_reactParam = {3, 60, 20, 40};
  const Vector3 start = pigeon->GetViewPosition();
  Vector3 last = start;
  give(pigeon.get(), "{PetAction: {actionType: Pigeon}}");
  EXPECT_TRUE(runUntil(
      [&] {
        if (pigeon) last = pigeon->GetViewPosition();
        return !pigeon;
      },
      5));
  EXPECT_NEAR(last.y, start.y + 3, 0.3);
  EXPECT_GT(last.z, start.z + 1);
}

TEST_F(Tasks, ATrapGoesOffAsOftenAsItMay) {
  enter();
  SceneActor* trap = spawnReady(kSoldier, {0, 0, 5});
  give(trap,
       "{Sequence: {children: [{HasTriggerEnter: {triggerType: Player, activeTimes: 2}}, "
       "{AddSign: {addSign: 1, stayTime: 0.1}}]}}");
  const Vector3 away = hero()->GetPosition();
  const auto hasGoneOff = [&] { return agentOf(trap)->BehaviorSignFunc().CurrentAISign().contains(1); };
  // The hero has to step away before each round, so that it enters anew. The first two entries use
  // up `activeTimes: 2`, and the third must wait its 2 seconds in vain.
  for (const bool goesOff : {true, true, false}) {
    put(hero(), away);
    run(2);
    // The sign stays for 0.1 seconds and must have run out by now. If it were still there, the
    // wait below would succeed without a new activation.
    EXPECT_FALSE(hasGoneOff());
    put(hero(), trap->GetPosition() + Vector3(0, 0, -0.3f));
    EXPECT_EQ(runUntil(hasGoneOff, 2), goesOff);
  }
}

TEST_F(Tasks, AMonsterThatWasThrownUpRollsOutOfIt) {
  enter();
  SceneActor* soldier = spawnReady(kSoldier, {0, 0, 1.5f});
  makeTough(soldier);
  // The sequence holds RollUp back until CanRollUp succeeds, so the soldier can only reach the
  // roll state after that check has let it through.
  give(soldier, "{Sequence: {children: [CanRollUp, RollUp]}}");
  BehaviorUpdateManager::Instance()->ChangeUpdateType(static_cast<int>(soldier->m_SerialID), BehaviorUpdateType::High);
  hero()->CastSkill("B");
  EXPECT_TRUE(runUntil([&] { return soldier->StateType == ActorStateType::RollUp; }, 5));
}

TEST_F(Tasks, AGuardThatSomethingElseCutsOffComesDown) {
  enter();
  SceneActor* soldier = spawnReady(kSoldier, {0, 0, 3});
  // Nine seconds is longer than the whole test, at most 3.2 seconds from here. So only the change
  // of tree can end the guard, not its own time.
  give(soldier, "{Block: {minStayTime: 9, maxStayTime: 9}}");
  const auto isOnGuard = [&] { return soldier->StateType == ActorStateType::Block; };
  ASSERT_TRUE(runUntil(isOnGuard, 3));
  give(soldier, "Idle");
  run(0.2);
  EXPECT_FALSE(isOnGuard());
}

TEST_F(Tasks, AnNpcPlaysTheIdleAnimationsOfItsRow) {
  enter();
  auto* npc = dynamic_cast<NPCActor*>(spawnReady(kSoldier, {0, 0, 3}));
  const auto standby = make<ResStandbyInfo>();
  standby->anim = "victory";
  npc->resNpc = make<ResNPC>();
  npc->resNpc->standby = {standby};
  // The animation is due between 3 and 4 seconds. Nothing may show in the first 2.9, and the
  // second wait reaches to 4.9, past the latest moment.
  npc->resNpc->standbymintime = 3, npc->resNpc->standbymaxtime = 4;
  const auto isCheering = [&] {
    return npc->viewComponent->m_animationComponent->m_AnimationContext()->m_currentStateName == "victory";
  };
  give(npc, "{RandomTimePlayStandbyAnim: {}}");
  EXPECT_FALSE(runUntil(isCheering, 2.9));
  EXPECT_TRUE(runUntil(isCheering, 2));
}

TEST_F(Tasks, AMonsterWithAFaultyTreeStandsStillAndTheFightGoesOn) {
  const std::string trees = writable + "/trees";
  FileStore::makeFolder(trees);
  std::filesystem::copy(HOUSE_ROOT "/content/AssetBundle/trees", trees, std::filesystem::copy_options::recursive);
  const auto spoil = [&](const char* name, const char* task) {
    FileStore::write(concat(trees, "/", BehaviorTreeAsset::PathOf(name)),
                     concat("asset: BehaviorTree\ntree: faulty\nroot:\n  ", task, "\n"));
  };
  spoil("202", "Juggle: {}");
  spoil("203", "Wait: {waitTime: $pause}");
  // The bundle has to be in place before `enter` starts the client, or the fight would run without
  // the spoilt trees.
  BundleBuilder::build(trees, package + "/AssetBundle/trees.brelmab");
  enter();
  makeTough(hero());
  SceneActor *archer = spawn(kArcher, {3, 0, 3}, Mind::Thinking), *boss = spawn(kBoss, {-4, 0, 4}, Mind::Thinking);
  spawn(kSoldier, {0, 0, 4}, Mind::Thinking);

  // The archer and the boss must stand still, so the damage has to come from the soldier, whose
  // tree was left alone.
  EXPECT_TRUE(runUntil([] { return hero()->HPRatio() < VInt::One; }));
  for (SceneActor* still : {archer, boss})
    EXPECT_LT(VInt3::Distance(still->GetLogicPosition(), still->m_bornPosition), VInt::PointFive);
  // Taken once and kept, because taking the errors removes them and both expectations look at the
  // same list.
  const auto errors = TestStage::takeErrors();
  EXPECT_THAT(errors, testing::Contains(ContainsRegex("202.asset:4.*Juggle")));
  EXPECT_THAT(errors, testing::Contains(ContainsRegex("203.asset:4.*pause")));
}

TEST_F(Tasks, TheSampleTreesCanBeRead) {
  // Loading needs the started client but no map, so the stage is not entered.
  ASSERT_TRUE(start());
  for (const char* name : {"100", "201", "202", "203", "204", "205"})
    EXPECT_TRUE(BehaviorTreeAsset::Load(name)) << name;
}

}  // namespace
}  // namespace brelm
