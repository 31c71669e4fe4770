#include "ai/AiStage.h"
#include "ai/BehaviorTreeAsset.h"
#include "engine/assets/BundleBuilder.h"
#include "engine/data/Yaml.h"
#include "engine/trees/TreeRuntime.h"
#include "engine/trees/TreeTemplate.h"

namespace brelm {
namespace {

using testing::ContainsRegex;

struct Tasks : testing::Test, AiStage {
  /// Runs the task, after a search for a target, until it has answered.
  TreeStatus answerOf(SceneActor* monster, const std::string& task) {
    const int key = ++lastKey, succeeded = key * 2, failed = succeeded + 1;
    const auto sign = [](int number) { return concat("{AddSign: {addSign: ", number, ", stayTime: -1}}"); };
    const std::string text =
        concat("tree: test\nroot: {Sequence: {children: [SearchTarget, {Selector: {children: [",
               "{Sequence: {children: [", task, ", ", sign(succeeded), "]}}, ", sign(failed), "]}}, Idle]}}");
    TreeRuntime& runtime = TreeRuntime::get();
    runtime.preload(TreeTemplate::read(parseYaml(text, "test")), key, false);
    BrBehaviorTree& agent = *agentOf(monster);
    runtime.disable(agent);
    agent.treeKey = monster->behaviorComponent->AINumber = key;
    monster->behaviorComponent->OnStartBehavior();
    monster->SetAIEnable(true);
    const auto has = [&](int number) { return agent.BehaviorSignFunc().CurrentAISign().contains(number); };
    runUntil([&] { return has(succeeded) || has(failed); }, 5);
    return has(succeeded) ? TreeStatus::Success : has(failed) ? TreeStatus::Failure : TreeStatus::Running;
  }

  int lastKey = 9000;
};

constexpr TreeStatus no = TreeStatus::Failure;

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
    {"PerformSoldiers", "leaderAnim: idle"},
    {"PetAction", "actionType: RunAwawPet"},
    // Scripts and chance
    {"LuaBehaviorAction", "actionName: CountToTwo"},
    {"LuaBehaviorConditional", "conditionalName: IsSomebodyElse", no},
    {"ReturnRandomSelect", "weightList: [0, 1], children: [Idle, {HasSign: {sign: 99}}]"},
};

TEST_F(Tasks, EveryTaskRunsOnARealActor) {
  addScript("LuaSys.BehaviorTask.Actions.CountToTwo", R"(
    CountToTwo = {}
    function CountToTwo.OnStart() CountToTwo.count = 0 end
    function CountToTwo.OnUpdate()
      CountToTwo.count = CountToTwo.count + 1
      return CountToTwo.count < 2 and 3 or 2
    end
    return CountToTwo)");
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
  EXPECT_EQ(script("return CountToTwo.count").integer(), 2);

  for (const TypeInfo* type : TypeRegistry::all()) {
    if (!type->name().starts_with("tasks.") || !type->isA(*TypeRegistry::find<TreeTask>()) ||
        type->name().starts_with("tasks.Brelm"))
      continue;
    EXPECT_TRUE(std::ranges::any_of(kSteps, [&](const Step& step) { return type->name() == "tasks." + step.name; }))
        << type->name();
  }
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
  BundleBuilder::build(trees, package + "/AssetBundle/trees.brelmab");
  enter();
  makeTough(hero());
  SceneActor *archer = spawn(kArcher, {3, 0, 3}, Mind::Thinking), *boss = spawn(kBoss, {-4, 0, 4}, Mind::Thinking);
  spawn(kSoldier, {0, 0, 4}, Mind::Thinking);

  EXPECT_TRUE(runUntil([] { return hero()->HPRatio() < VInt::One; }));
  for (SceneActor* still : {archer, boss})
    EXPECT_LT(VInt3::Distance(still->GetLogicPosition(), still->m_bornPosition), VInt::PointFive);
  const auto errors = TestStage::takeErrors();
  EXPECT_THAT(errors, testing::Contains(ContainsRegex("202.asset:4.*Juggle")));
  EXPECT_THAT(errors, testing::Contains(ContainsRegex("203.asset:4.*pause")));
}

TEST_F(Tasks, TheSampleTreesCanBeRead) {
  ASSERT_TRUE(start());
  for (const char* name : {"100", "201", "202", "203", "204", "205"})
    EXPECT_TRUE(BehaviorTreeAsset::Load(name)) << name;
}

}  // namespace
}  // namespace brelm
