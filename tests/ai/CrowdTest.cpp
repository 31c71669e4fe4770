/*
 * Replaces the tree of all soldiers with a small one and watches how a crowd shares the time for
 * thinking. The first test counts turns with an action that notes each of its updates. The second
 * lets two queues of soldiers chase the hero until they merge into one formation, and checks that
 * its last member waits only while the leader thinks.
 */
#include "ai/AiStage.h"
#include "ai/MonsterQueueManager.h"
#include "ai/tasks/BrelmTask.h"

namespace brelm {
namespace {

/// Notes whose turn it is, and what its variable holds.
struct Witness : tasks::BrelmAction {
  // One set of notes for all soldiers, kept outside the trees so that the test can read and clear
  // it.
  struct Notes {
    OrderedMap<SceneActor*, int> turns, values;
    int total = 0;
  };
  static Notes& notes() { return processState<Notes>(); }

  tasks::SharedInt counter;
  TreeStatus onUpdate() override {
    ++notes().total;
    ++notes().turns[m_actor];
    // The value goes up by one with each turn. It equals the soldier's turns as long as no other
    // soldier counts in the same variable.
    notes().values[m_actor] = ++*counter;
    return TreeStatus::Success;
  }
};

struct Crowd : testing::Test, AiStage {
  void enterWithSoldiersTree(const std::string& text) {
    // The action has to be declared before a tree that names it is read, and the tree has to be
    // loaded under the soldiers' id before they are spawned.
    tasks::Declare<Witness>("Witness").field("counter", &Witness::counter);
    enter();
    const auto tree = TreeTemplate::read(parseYaml("tree: test\n" + text, "test"));
    TreeRuntime::get().preload(tree, kSoldier, false);
    BrBehaviorTree::SetSharedVariable(*tree, kSoldier);
  }
};

TEST_F(Crowd, ThirtyThinkTwiceASecondAndTheRestMoreSeldom) {
  enterWithSoldiersTree("variables: {SharedInt: {count: 0}}\nroot: {Witness: {counter: $count}}");
  for (int i = 0; i < 36; ++i)
    spawn(kSoldier, {static_cast<float>(i % 9) * 1.4f - 6, 0, 7 + static_cast<float>(i / 9) * 1.4f}, Mind::Thinking);
  run(4);
  Witness::Notes& notes = Witness::notes();
  // Each tree counts in a variable of its own.
  for (const auto& [soldier, turns] : notes.turns) EXPECT_EQ(notes.values.at(soldier), turns);

  // The values are not cleared and run on from here, so they had to be compared with the turns
  // before this.
  notes.turns.clear();
  for (int i = 0; i < 90; ++i) {
    notes.total = 0;
    frame();
    // No frame may carry more than 4 turns. The expected total is 30 * 6 + 6 * 2 = 192 turns in 90
    // frames, a little over 2 a frame if spread evenly.
    EXPECT_LE(notes.total, 4);
  }
  std::map<int, int> soldiersByTurns;
  for (const auto& [soldier, turns] : notes.turns) ++soldiersByTurns[turns];
  // Turns to soldiers: 6 soldiers had 2 turns, and 30 had 6.
  EXPECT_EQ(soldiersByTurns, (std::map<int, int>{{2, 6}, {6, 30}}));
}

TEST_F(Crowd, TwoQueuesThatMeetMergeOnce) {
  enterWithSoldiersTree(R"(root: {Sequence: {children: [SearchTarget, Active, {CanChaseTarget: {needQueue: true}},
                                                        {ChaseTarget: {needQueue: true}}]}})");
  List<SceneActor*> soldiers;
  for (int i = 0; i < 6; ++i) {
    // Two columns 3 apart and three deep, one for each queue.
    soldiers.add(spawn(kSoldier, {static_cast<float>(i % 2) * 3, 0, 9 + static_cast<float>(i / 2)}));
    // The last queue has the sign bit of a merged formation's key.
    soldiers.back()->GetMonsterData()->m_queueID = i % 2 == 0 ? 30 : 31;
  }
  // All agents are there before the first is switched on, so the two queues set out together.
  ASSERT_TRUE(runUntil([&] { return std::ranges::all_of(soldiers, agentOf); }));
  for (SceneActor* soldier : soldiers) soldier->SetAIEnable(true);
  const MonsterQueueManager& queues = *MonsterQueueManager::Instance();
  ASSERT_TRUE(runUntil([&] { return queues.HasCombineQueue(31); }, 3));
  run(0.3);
  int place = 0;
  // Asked for a soldier of queue 31, the manager answers with all six, those of queue 30 included.
  const MonsterQueueManager::Agents formation = *queues.GetQueueActors(*agentOf(soldiers[1]), place);
  EXPECT_EQ(formation.count(), 6);
  EXPECT_TRUE(formation[5]->Pause());
  // Index 0 is the leader. Once it stops thinking, the last one must not go on waiting for it.
  formation[0]->m_actor->SetAIEnable(false);
  run(0.3);
  EXPECT_FALSE(formation[5]->Pause()) << "without a leader who thinks, everybody does";
}

}  // namespace
}  // namespace brelm
