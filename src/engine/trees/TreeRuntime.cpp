/*
 * Gives agents their trees, ticks them and takes them back, and keeps templates by key and used
 * tasks by class. enable finds a tree and attaches it, disable ends its tasks, and store passes it
 * to the pool or dissolves it into idle tasks. While tasks are called, a local Ptr holds the tree,
 * since a task may disable the agent; settle then does a store that had to wait.
 */
#include "engine/trees/TreeRuntime.h"

#include "engine/base/ProcessState.h"

namespace engine {

TreeAgent::TreeAgent() = default;

// Only cuts the link: the game's part of the agent is gone by now, so the tasks are not called.
TreeAgent::~TreeAgent() {
  if (tree_.raw()) tree_.raw()->agent_ = nullptr;
}

TreeRuntime& TreeRuntime::get() { return processState<TreeRuntime>(); }

void TreeRuntime::preload(const Ptr<TreeTemplate>& tree, int key, bool elite) {
  if (!tree) return;
  // What the pool makes ahead must not come from an earlier tree of that key.
  templates_.remove(key);
  if (pool_.prepare) pool_.prepare(key, elite);
  templates_[key] = tree;
}

void TreeRuntime::fillTaskPools() {
  for (const auto& [key, tree] : templates_) {
    // Hints are not added up: two nodes of one class with hints 3 and 5 leave at least 5 ready,
    // not 8.
    for (const TreeTemplate::Node& node : tree->nodes()) fillTaskPool(*node.type, node.original->poolHint());
  }
}

void TreeRuntime::fillTaskPool(const TypeInfo& type, int count) {
  auto& idle = idleTasks_[&type];
  while (static_cast<int>(idle.size()) < count) idle.push_back(as<TreeTask>(type.create()));
}

Ptr<TreeTask> TreeRuntime::takeTask(const TypeInfo& type) {
  auto& idle = idleTasks_[&type];
  if (idle.empty()) return as<TreeTask>(type.create());
  Ptr<TreeTask> task = std::move(idle.back());
  idle.pop_back();
  return task;
}

Ptr<TreeInstance> TreeRuntime::build(int key) {
  const Ptr<TreeTemplate> tree = findTemplate(key);
  if (!tree) return nullptr;
  std::vector<Ptr<TreeTask>> tasks;
  for (const TreeTemplate::Node& node : tree->nodes()) tasks.push_back(takeTask(*node.type));
  return Ptr<TreeInstance>(new TreeInstance(tree, key, std::move(tasks)));
}

void TreeRuntime::store(Ptr<TreeInstance> tree) {
  if (!tree) return;
  if (tree->agent_) disable(*tree->agent_);
  // A stored tree is not given back twice. A busy one only notes the wish, and settle comes back
  // here when it is free.
  if (tree->setup_ == TreeInstance::Setup::Stored || !tree->stop(TreeInstance::Wish::Store)) return;
  if (pool_.giveBack) {
    pool_.giveBack(tree);
  } else {
    dissolve(tree);
  }
}

void TreeRuntime::dissolve(const Ptr<TreeInstance>& tree) {
  tree->rest();
  for (Ptr<TreeTask>& task : tree->takeTasks()) {
    task->endLife();
    idleTasks_[TypeRegistry::of(*task)].push_back(std::move(task));
  }
}

bool TreeRuntime::enable(TreeAgent& agent, const Ptr<TreeInstance>& kept) {
  if (agent.tree_) return true;
  // A tree that went to the pool, serves another agent or is in the middle of its last tick is not to go on with.
  const bool isUsable = kept && kept->setup_ == TreeInstance::Setup::Bound && !kept->agent_ && !kept->isBusy_;
  Ptr<TreeInstance> tree = isUsable ? kept : nullptr;
  if (!tree && pool_.take) tree = pool_.take(agent);
  if (!tree) tree = build(agent.treeKey);
  if (!tree) return false;
  agent.tree_ = tree;
  tree->attach(agent);
  settle(tree);
  // Asked anew, because an onAwake or onRebind may have disabled the agent.
  return agent.tree_.raw();
}

void TreeRuntime::disable(TreeAgent& agent) {
  const Ptr<TreeInstance> tree = std::exchange(agent.tree_, nullptr);
  if (!tree) return;
  // In a busy tree this only notes the wish, so its tasks end later, when agent_ is already null.
  tree->stop(TreeInstance::Wish::Stop);
  tree->isPaused_ = false;
  tree->agent_ = nullptr;
  settle(tree);
  agent.onTreeStopped();
}

void TreeRuntime::pause(TreeAgent& agent, bool paused) {
  const Ptr<TreeInstance> tree = agent.tree_;
  if (!tree) return;
  tree->pause(paused);
  settle(tree);
}

void TreeRuntime::restart(TreeAgent& agent) {
  const Ptr<TreeInstance> tree = agent.tree_;
  if (!tree) return;
  tree->stop(TreeInstance::Wish::Restart);
  settle(tree);
}

void TreeRuntime::tick(TreeAgent& agent) {
  const Ptr<TreeInstance> tree = agent.tree_;
  if (!tree || tree->isPaused_ || tree->isBusy_) return;
  trace_.clear();
  tree->tick(isTracing_ ? &trace_ : nullptr);
  settle(tree);
}

void TreeRuntime::settle(const Ptr<TreeInstance>& tree) {
  // beBusy has already ended the tasks, so only Store has work left. Any other wish must be
  // cleared all the same, or run would go on answering Running without doing anything.
  if (!tree->isBusy_ && std::exchange(tree->wish_, TreeInstance::Wish::None) == TreeInstance::Wish::Store) store(tree);
}

}  // namespace engine
