/*
 * Plays small behaviour trees written as YAML against a fake agent and compares the letters their
 * tasks log with the expected run. The text becomes a template, the runtime keeps it under a key,
 * and an agent whose treeKey matches gets an instance when it is enabled; tick then drives the
 * tasks. The clock, the random draw and the hooks called from inside tasks sit in the process
 * state, where tasks reach them without knowing the test. The fixture resets that state and
 * registers the task types before a test body runs.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/base/ProcessState.h"
#include "engine/base/TextNode.h"
#include "engine/data/Yaml.h"
#include "engine/trees/StandardTasks.h"
#include "engine/trees/TreeRuntime.h"

using namespace engine;

namespace {

// Tasks append to the log of their own agent, so one string shows the order across tasks, and two
// monsters on one template can be told apart.
struct Monster : TreeAgent {
  std::string log;
  int stopped = 0;
  void onTreeStopped() override { ++stopped; }
};

struct World {
  double now = 0, draw = 0;
  // Both hooks are empty unless a test sets them. onAct runs in the middle of an update and
  // onLeave in the middle of a task's end, which lets a test meddle with a tree while it is at
  // work.
  Delegate<void(Monster&)> onAct;
  Delegate<void()> onLeave;
};

// Gives the standard tasks a clock and a random source that the tests control, so a run yields the
// same log each time.
struct Numbers {
  using Number = double;
  static double now(TreeAgent&) { return processState<World>().now; }
  static double random(TreeAgent&, double low, double high) { return low + (high - low) * processState<World>().draw; }
  // From low 0 this is the last index below high, such as 2 for 0 and 3. The RandomSequence case
  // counts on this fixed choice.
  static int random(TreeAgent&, int low, int high) { return high - 1 - low; }
  static float toFloat(double value) { return static_cast<float>(value); }
  static double fromFloat(float value) { return value; }
};

/// Logs its hooks ("+a" start, "a" update, "-a" end) and answers by the letters of `answers`, the last one for ever.
template <class Base>
struct Say : Base {
  std::string word, answers = "S";
  // Shared, so that a tree can bind it to a variable with "$name" instead of giving a number.
  Shared<double> level;
  // Set back by onAwake and not by onStart, so the answers go on when a task is started again in
  // the same tree: "FS" fails in its first run and succeeds in its second.
  size_t updates = 0;
  int awakes = 0, rebinds = 0, resets = 0;

  // The cast is unchecked, so these tasks may only run for a Monster.
  Monster& monster() const { return static_cast<Monster&>(this->agent()); }
  void onAwake() override { updates = 0, ++awakes; }
  void onRebind(TreeAgent&) override { ++rebinds; }
  void onReset() override { ++resets; }
  void onStart() override { monster().log += "+" + word; }
  void onEnd() override {
    // A tree can end its tasks after it has lost its agent; then there is no log to write to, but
    // onLeave is still called.
    if (this->tree().agent()) monster().log += "-" + word;
    if (processState<World>().onLeave) processState<World>().onLeave();
  }
  TreeStatus onUpdate() override {
    // Logged before onAct, because the hook may restart or give away the tree and the letter has
    // to stand before what follows from that.
    monster().log += word;
    if (processState<World>().onAct) processState<World>().onAct(monster());
    // The index stops at the last letter: "RS" gives R, then S for every later update. answers
    // must not be empty, since size() - 1 would wrap around.
    const char answer = answers[std::min(updates++, answers.size() - 1)];
    // The exception must stay inside the tree and count as a failure: a Selector goes on to its
    // next child.
    if (answer == 'X') throw InvalidOperation("broken task");
    return answer == 'S' ? TreeStatus::Success : answer == 'F' ? TreeStatus::Failure : TreeStatus::Running;
  }
  double priority() const override { return *level; }
};
using Act = Say<TreeTask>;
using Ask = Say<TreeConditional>;

class Trees : public testing::Test {
 protected:
  Trees() {
    // The reset comes first, so that what is set up below it holds for the test.
    resetProcessState();
    Log::setQuiet(true);
    registerStandardTasks<Numbers>();
    // Trees name these types without the part before the dot, as in "{Act: {word: a}}".
    describe<Act, TreeTask>("test.Act");
    describe<Ask, TreeConditional>("test.Ask");
  }
  template <class T, class Base>
  static void describe(const char* name) {
    // The word template is needed before base because the builder's type depends on T.
    TypeBuilder<T>(name)
        .template base<Base>()
        .field("word", &T::word)
        .field("answers", &T::answers)
        .field("level", &T::level);
  }

  TreeRuntime& runtime() { return TreeRuntime::get(); }
  // Loading a second text under the same key replaces the first, which lets one test play many
  // trees. The returned template allows a look at its variables without an agent.
  Ptr<TreeTemplate> load(const std::string& text, int key = 1) {
    const auto tree = TreeTemplate::read(parseYaml(text, "test.tree"));
    runtime().preload(tree, key, false);
    return tree;
  }
  /// What a new monster logs in each tick.
  std::string play(const std::string& root, int ticks) {
    load("tree: test\nroot: " + root + "\n");
    Monster monster;
    monster.treeKey = 1;
    EXPECT_TRUE(runtime().enable(monster));
    for (int i = 0; i < ticks; ++i) {
      if (i > 0) monster.log += "|";
      runtime().tick(monster);
    }
    // Taken before disable, which ends running tasks and would add their "-a" to the last tick.
    std::string log = std::move(monster.log);
    runtime().disable(monster);
    return log;
  }
};

TEST_F(Trees, RunTheirTasksInTheOrderThatEachKindPromises) {
  // a needs two updates to succeed, b fails once and succeeds from then on, c succeeds at once.
  const std::string a = "{Act: {word: a, answers: RS}}", b = "{Act: {word: b, answers: FS}}", c = "{Act: {word: c}}";
  // The closing brace is left out here; the cases add it together with the one of the task around
  // it.
  const std::string abc = "{children: [" + a + ", " + b + ", " + c + "]";
  // A bar separates two ticks. In the first Sequence, a is still running after tick 1 ("+aa"); in
  // tick 2 it succeeds, b fails and the Sequence with it ("a-a+bb-b"); tick 3 begins anew with
  // both on their last letter, so c gets its turn. In the Parallel, the failure of b stops the
  // running a, hence "-a" at the end, and c is not started. A Repeater makes one round per tick,
  // and a task with instant false ends only in the tick after its success.
  const struct {
    std::string root;
    int ticks;
    const char* log;
  } cases[] = {
      {"{Sequence: " + abc + "}}", 3, "+aa|a-a+bb-b|+aa-a+bb-b+cc-c"},
      {"{Selector: " + abc + "}}", 3, "+aa|a-a|+aa-a"},
      {"{Selector: {OnceEveryFrame: true, children: [" + b + ", " + c + "]}}", 3, "+bb-b|+cc-c|+bb-b"},
      {"{RandomSequence: " + abc + "}}", 2, "+aa|a-a+bb-b"},
      {"{PrioritySelector: {children: [{Act: {word: a}}, {Act: {word: b, level: 2}}]}}", 1, "+bb-b"},
      {"{Parallel: " + abc + "}}", 2, "+aa+bb-b-a|+aa-a+bb-b+cc-c"},
      {"{ParallelSelector: {children: [" + a + ", " + c + "]}}", 1, "+aa+cc-c-a"},
      {"{ParallelComplete: {children: [" + a + ", " + b + "]}}", 1, "+aa+bb-b-a"},
      {"{Sequence: {children: [{Inverter: {children: [" + b + "]}}, " + c + "]}}", 2, "+bb-b+cc-c|+bb-b"},
      {"{Sequence: {children: [{Repeater: {count: 3, children: [" + c + "]}}, {Act: {word: d}}]}}", 3,
       "+cc-c|+cc-c|+cc-c+dd-d"},
      {"{Sequence: {children: [{UntilSuccess: {children: [" + b + "]}}, " + c + "]}}", 2, "+bb-b|+bb-b+cc-c"},
      {"{Sequence: {children: [{Act: {word: a, instant: false}}, " + c + "]}}", 2, "+aa|-a+cc-c"},
      {"{Sequence: {children: [{Act: {word: a, disabled: true}}, " + c + "]}}", 1, "+cc-c"},
      {"{Selector: {children: [{Act: {word: x, answers: X}}, " + c + "]}}", 1, "+xx-x+cc-c"},
  };
  for (const auto& one : cases) EXPECT_EQ(play(one.root, one.ticks), one.log) << one.root;
}

TEST_F(Trees, GoBackWhenAWatchedQuestionChangesItsAnswer) {
  const std::string run = "{Act: {word: r, answers: R}}";
  // The answers mean yes at the start, yes when asked again in tick 2, and no in tick 3.
  const std::string guarded =
      "{children: [{Act: {word: a}}, {Ask: {word: q, answers: SSF}}, {Act: {word: r, answers: R}}]";
  // substr(1) drops the opening brace so that abort joins the same map. A bare "q" is the watch
  // asking again, without start or end. In tick 3 the answer turns, r is stopped, and the Sequence
  // goes back to q, not to a; q says no once more and the Sequence fails, so tick 4 starts from a.
  EXPECT_EQ(play("{Sequence: {abort: Self, " + guarded.substr(1) + "}}", 4), "+aa-a+qq-q+rr|qr|q-r+qq-q|+aa-a+qq-q");
  const std::string later = "{children: [{Ask: {word: q, answers: FFS}}, {Act: {word: a}}]";
  // Here the question belongs to a branch that has already failed while r runs beside it. Its
  // change from F to S in tick 3 stops r and starts that branch again, which both settings must
  // allow.
  for (const char* abort : {"LowerPriority", "Both"}) {
    EXPECT_EQ(play("{Selector: {children: [{Sequence: {abort: " + std::string(abort) + ", " + later.substr(1) + "}}, " +
                       run + "]}}",
                   3),
              "+qq-q+rr|qr|q-r+qq-q+aa-a");
  }
  // Without abort, q is asked once and r runs on undisturbed.
  EXPECT_EQ(play("{Selector: {children: [{Sequence: " + later + "}}, " + run + "]}}", 3), "+qq-q+rr|r|r");
  // This kind starts its earlier children anew in each tick, so a succeeds in tick 2 and r is
  // stopped after it.
  EXPECT_EQ(play("{SelectorEvaluator: {children: [{Act: {word: a, answers: FS}}, " + run + "]}}", 2),
            "+aa-a+rr|+aa-a-r");
}

TEST_F(Trees, InterruptAndKeepTimeOnTheGamesClock) {
  // The interruption is performed in tick 1, after r has already run, and takes effect in tick 2,
  // where r ends without another update.
  EXPECT_EQ(play("{Parallel: {children: [{Interrupt: {name: door, children: [{Act: {word: r, answers: R}}]}}, "
                 "{PerformInterruption: {tasks: [door]}}]}}",
                 2),
            "+rr|-r");

  World& world = processState<World>();
  load("tree: t\nroot: {Sequence: {children: [{Wait: {waitTime: 2}}, {Act: {word: a}}]}}");
  Monster monster;
  monster.treeKey = 1;
  runtime().enable(monster);
  // Returns the whole log so far, not only what this tick added.
  const auto tickAt = [&](double now) {
    world.now = now;
    runtime().tick(monster);
    return monster.log;
  };
  tickAt(0);
  tickAt(1);
  // The clock stands at 1 here and at 2 when the pause ends, so one second does not count. The
  // wait of 2 that began at 0 is therefore exactly full at 3, which is not yet enough, and over at
  // 3.1.
  runtime().pause(monster, true);
  EXPECT_EQ(tickAt(2), "") << "paused";
  runtime().pause(monster, false);
  EXPECT_EQ(tickAt(3), "") << "not later than two seconds of its own";
  EXPECT_EQ(tickAt(3.1), "+aa-a");
}

TEST_F(Trees, BindItemsOfAListToVariables) {
  struct CountUp : TreeTask {
    List<Shared<int>> counters;
    TreeStatus onUpdate() override {
      // The const reference protects the handle only; the value behind it is raised.
      for (const Shared<int>& counter : counters) ++*counter;
      return TreeStatus::Success;
    }
  };
  TypeBuilder<CountUp>("test.CountUp").base<TreeTask>().field("counters", &CountUp::counters);
  // Two items lead to the same variable, so a single update raises hits from 1 to 3.
  load("tree: t\nvariables: {SharedInt: {hits: 1}}\nroot: {CountUp: {counters: [$hits, 5, $hits]}}");
  Monster a, b;
  a.treeKey = b.treeKey = 1;
  runtime().enable(a);
  runtime().enable(b);
  runtime().tick(a);
  EXPECT_EQ(*a.tree()->value<int>("hits"), 3);
  EXPECT_EQ(*b.tree()->value<int>("hits"), 1);
  // The plain 5 is an item that each instance has for itself: it became 6 in the tree of a, and
  // must still be 5 in that of b.
  EXPECT_EQ(*static_cast<CountUp&>(*b.tree()->find("CountUp")).counters[1], 5);
}

TEST_F(Trees, GiveEachAgentItsOwnVariables) {
  // radius becomes 4.5 + 1 = 5.5 and hits 7 / 1 = 7. The comparison then lets the Sequence reach
  // Act, so the log alone proves that the division was written back.
  const auto tree = load(
      "tree: t\n"
      "variables: {SharedFloat: {radius: 4.5}, SharedInt: {hits: 1}}\n"
      "root: {Sequence: {children: [\n"
      "  {FloatOperator: {operation: Add, first: $radius, second: 1, result: $radius}},\n"
      "  {IntOperator: {operation: Divide, first: 7, second: $hits, result: $hits}},\n"
      "  {IntComparison: {operation: EqualTo, first: $hits, second: 7}}, {Act: {word: a, level: $radius}}]}}");
  EXPECT_EQ(*tree->value<double>("radius"), 4.5);
  // Asking with another type gives null, not a converted number.
  EXPECT_EQ(tree->value<int>("radius"), nullptr);
  Monster a, b;
  a.treeKey = b.treeKey = 1;
  runtime().enable(a);
  runtime().enable(b);
  runtime().tick(a);
  EXPECT_EQ(a.log, "+aa-a");
  EXPECT_EQ(*a.tree()->value<double>("radius"), 5.5);
  EXPECT_EQ(a.tree()->find("Act")->priority(), 5.5) << "a task reads the variable, not a copy";
  EXPECT_EQ(*b.tree()->value<double>("radius"), 4.5);
  EXPECT_EQ(*tree->value<double>("radius"), 4.5);
}

TEST_F(Trees, AreNotMadeAheadFromOneThatIsBeingReplaced) {
  Ptr<TreeInstance> ahead;
  // The hook asks for an instance at whatever moment the runtime calls it, and the last call
  // decides what stays in ahead. An instance made while "new" replaces "old" would still follow
  // the old template, so null is expected.
  runtime().setPool({.prepare = [&](int key, bool) { ahead = runtime().build(key); }});
  for (const char* word : {"old", "new"}) load(concat("tree: t\nroot: {Act: {word: ", word, ", answers: S}}"));
  EXPECT_EQ(ahead, nullptr);
}

TEST_F(Trees, ServeOneAgentAfterTheOther) {
  load("tree: t\nroot: {Act: {word: a, answers: R, level: 3}}");
  std::vector<Ptr<TreeInstance>> stored;
  TreePool pool;
  // rest comes before storing, so a tree lies in the pool without traces of its last agent.
  pool.giveBack = [&](const Ptr<TreeInstance>& tree) {
    tree->rest();
    stored.push_back(tree);
  };
  pool.take = [&](TreeAgent&) {
    // Null tells the runtime that the pool has nothing, and it makes a new tree.
    if (stored.empty()) return Ptr<TreeInstance>();
    const auto tree = stored.back();
    stored.pop_back();
    return tree;
  };
  runtime().setPool(pool);

  Monster first, second;
  first.treeKey = second.treeKey = 1;
  EXPECT_TRUE(runtime().enable(first));
  // Holds on to the instance after disable, so that it can be handed back to enable later.
  const Ptr<TreeInstance> kept = first.tree();
  auto& task = static_cast<Act&>(kept->task(0));
  runtime().tick(first);
  runtime().disable(first);
  EXPECT_EQ(first.log, "+aa-a");
  EXPECT_EQ(first.stopped, 1);

  runtime().enable(first, kept);
  EXPECT_EQ(first.tree(), kept);
  // Tens count awakes and units count rebinds: 11 is one of each.
  EXPECT_EQ(task.awakes * 10 + task.rebinds, 11) << "a kept tree is bound again, not set up again";
  runtime().enable(first);
  EXPECT_EQ(task.rebinds, 1) << "an enabled agent stays as it is";

  *task.level = 99;
  // The first call takes the tree from its agent and puts it into the pool. If the second did so
  // too, two agents could later get the same tree.
  runtime().store(kept);
  runtime().store(kept);
  ASSERT_EQ(stored.size(), 1u) << "a tree goes to the pool once";
  EXPECT_FALSE(runtime().isEnabled(first));
  runtime().enable(second);
  EXPECT_EQ(second.tree(), kept);
  EXPECT_EQ(*task.level, 3) << "nothing of the first one is left";
  // 21 means two awakes, for the first and the second agent, and one reset in between.
  EXPECT_EQ(task.awakes * 10 + task.resets, 21);
  runtime().enable(first, kept);
  EXPECT_NE(first.tree(), kept) << "a tree that serves another agent";
  // An agent has to be disabled before the new key matters, since enable leaves an enabled one as
  // it is.
  second.treeKey = 7;
  runtime().disable(second);
  EXPECT_FALSE(runtime().enable(second)) << "there is no such tree";
}

TEST_F(Trees, SurviveWhatTasksDoToTheirOwnTree) {
  load("tree: t\nroot: {Sequence: {children: [{Act: {word: a}}, {Act: {word: b}}]}}");
  // Each deed is done inside an update. A restart cuts the run short after a, so b is not reached;
  // after disable or store not even the "-a" appears and the second tick adds nothing; a nested
  // tick must be ignored, or letters would appear twice.
  const struct {
    std::function<void(Monster&)> deed;
    const char* log;
    bool enabled;
  } cases[] = {
      {[&](Monster& monster) { runtime().restart(monster); }, "+aa-a|+aa-a", true},
      {[&](Monster& monster) { runtime().disable(monster); }, "+aa|", false},
      {[&](Monster& monster) { runtime().store(monster.tree()); }, "+aa|", false},
      {[&](Monster& monster) { runtime().tick(monster); }, "+aa-a+bb-b|+aa-a+bb-b", true},
  };
  // Turns any logged line into a failure, since surviving quietly is part of the promise.
  Log::addListener([](const Log::Line& line) { ADD_FAILURE() << line.text; });
  for (const auto& one : cases) {
    Monster monster;
    monster.treeKey = 1;
    runtime().enable(monster);
    // Keeps the instance alive while one of its own tasks takes it from the monster.
    const Ptr<TreeInstance> tree = monster.tree();
    processState<World>().onAct = [&](Monster& who) { one.deed(who); };
    runtime().tick(monster);
    monster.log += "|";
    runtime().tick(monster);
    EXPECT_EQ(monster.log, one.log);
    EXPECT_EQ(runtime().isEnabled(monster), one.enabled);
  }
}

TEST_F(Trees, SurviveTasksThatGiveThemAwayWhenTheyAreStopped) {
  load("tree: t\nroot: {Parallel: {children: [{Act: {word: a, answers: R}}, {Act: {word: b, answers: R}}]}}");
  // The last entry has to stay last, because it leaves onAct set.
  const std::function<void(Monster&)> stops[] = {
      [&](Monster& monster) { runtime().restart(monster); }, [&](Monster& monster) { runtime().disable(monster); },
      [&](Monster& monster) { runtime().store(monster.tree()); },
      [&](Monster& monster) {
        processState<World>().onAct = [&](Monster& who) { runtime().restart(who); };
        runtime().tick(monster);
      }};
  int givenBack = 0;
  runtime().setPool({.giveBack = [&](const Ptr<TreeInstance>& tree) {
    ++givenBack;
    runtime().dissolve(tree);
  }});
  for (const auto& stop : stops) {
    Monster monster;
    monster.treeKey = 1;
    runtime().enable(monster);
    runtime().tick(monster);
    // Set only after the first tick, when both tasks are running. Stopping them calls this once
    // per task, yet the tree may be given back and the agent told only once.
    processState<World>().onLeave = [tree = monster.tree()] { TreeRuntime::get().store(tree); };
    stop(monster);
    processState<World>().onLeave = nullptr;
    // exchange also sets the counter back to 0 for the next round.
    EXPECT_EQ(std::exchange(givenBack, 0), 1);
    EXPECT_EQ(monster.stopped, 1);
    EXPECT_FALSE(runtime().isEnabled(monster));
  }
}

TEST_F(Trees, KeepTasksReadyAndTellWhatRan) {
  load("tree: t\nroot: {Sequence: {children: [{Ask: {word: q}}, {Act: {word: a, name: strike, answers: R}}]}}");
  runtime().fillTaskPool(*TypeRegistry::find<Act>(), 2);
  runtime().fillTaskPools();
  Monster monster;
  monster.treeKey = 1;
  runtime().enable(monster);
  runtime().setTracing(true);
  runtime().tick(monster);
  // The number is the place in the tree, counted from the root as 0. Children stand before their
  // parent because a line is written when an answer is known, and a given name replaces the type.
  EXPECT_EQ(runtime().trace(), "1 Ask Success; 2 strike Running; 0 Sequence Running; ");
}

TEST_F(Trees, NameFileLineAndCauseOfAnError) {
  // Puts the root on the second line, which is the line the errors must name.
  const auto tree = [](const std::string& root) { return "tree: t\nroot: " + root + "\n"; };
  // Only the beginning of a message is compared. A disabled child does not count, so the Sequence
  // that has no other one lacks a child.
  const std::pair<std::string, const char*> cases[] = {
      {tree("{Attack: {}}"), "test.tree:2: there is no task \"Attack\""},
      {tree("TreeTask"), "test.tree:2: there is no task \"TreeTask\""},
      {tree("{Act: {wrd: a}}"), "test.tree:2: Act has no parameter \"wrd\""},
      {tree("{Repeater: {count: many, children: [Idle]}}"), "test.tree:2: \"many\" does not fit \"count\""},
      {tree("{Repeater: {count: 1.5, children: [Idle]}}"), "test.tree:2: \"1.5\" does not fit \"count\""},
      {tree("{Wait: {waitTime: $pause}}"), "test.tree:2: there is no variable \"pause\""},
      {tree("{Sequence: {children: [{Idle: {disabled: true}}]}}"), "test.tree:2: this task needs a child"},
      {tree("{Inverter: {children: [Idle, Idle]}}"), "test.tree:2: this task has too many children"},
      {tree("{Idle: {children: [Idle]}}"), "test.tree:2: this task has no children"},
      {tree("{Sequence: {abort: Never, children: [Idle]}}"), "test.tree:2: \"Never\" does not fit \"abort\""},
      {"tree: t\nvariables: {SharedDoor: {a: 1}}\nroot: Idle\n", "test.tree:2: there are no variables of type"},
      {"tree: t\n", "test.tree:1: \"root\" is missing"},
  };
  for (const auto& [text, error] : cases) {
    try {
      load(text);
      ADD_FAILURE() << text;
    } catch (const FormatError& caught) {
      EXPECT_THAT(caught.what(), testing::StartsWith(error));
    }
  }
}

TEST_F(Trees, ContainOtherTrees) {
  // "ring" refers to itself and must end in an error instead of being read without end.
  std::map<std::string, std::string> files = {
      {"flee", "tree: flee\nvariables: {SharedString: {cry: f}}\nroot: {Act: {word: $cry}}\n"},
      {"ring", "tree: ring\nroot: {TreeReference: {tree: ring}}\n"}};
  const TreeTemplate::Loader loader = [&](const std::string& path) { return parseYaml(files.at(path), path); };
  const auto read = [&](const std::string& path) {
    return TreeTemplate::read(
        parseYaml("tree: t\nroot: {Sequence: {children: [Idle, {TreeReference: {tree: " + path + "}}]}}", "outer"),
        loader);
  };
  EXPECT_THROW(read("ring"), FormatError);
  files["flee"] = "tree: flee\nvariables: {SharedFloat: {far: 8}}\nroot: {Act: {level: $far}}\n";
  const auto tree = read("flee");
  // Sequence, Idle and Act: the reference is replaced by the root of the other tree, and the
  // variables of that tree come along.
  EXPECT_EQ(tree->nodes().count(), 3);
  EXPECT_EQ(*tree->value<double>("far"), 8);
}

}  // namespace
