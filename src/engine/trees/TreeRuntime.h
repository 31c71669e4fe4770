#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/trees/TreeAgent.h"
#include "engine/trees/TreeInstance.h"

namespace engine {

/// Who keeps trees ready for agents, if the game wants to decide that itself.
struct TreePool {
  /// A template of that key is about to be known.
  Delegate<void(int key, bool elite)> prepare;
  /// A tree for the agent, or none: then the runtime builds one.
  Delegate<Ptr<TreeInstance>(TreeAgent& agent)> take;
  /// Takes a tree that nobody needs: `rest` it and keep it, or give it to `TreeRuntime::dissolve`.
  Delegate<void(const Ptr<TreeInstance>& tree)> giveBack;
};

/// Runs the trees of all agents, each only when it is told to tick. There is one for the process.
class TreeRuntime {
 public:
  static TreeRuntime& get();

  void setPool(TreePool pool) { pool_ = std::move(pool); }

  /// Makes the tree known under the key, after the pool was told. Without a tree nothing happens.
  void preload(const Ptr<TreeTemplate>& tree, int key, bool elite);
  Ptr<TreeTemplate> findTemplate(int key) const { return templates_.valueOr(key, nullptr); }

  /// Keeps as many tasks ready as each class that a known template uses hints at.
  void fillTaskPools();
  /// Keeps at least that many tasks of the class ready.
  void fillTaskPool(const TypeInfo& type, int count);

  /// A new tree from the template of that key; none when there is no such template.
  Ptr<TreeInstance> build(int key);
  /// Nobody needs the tree any more: it goes to the pool, or is dissolved when the game has none.
  void store(Ptr<TreeInstance> tree);
  /// Gives the tasks back. The tree is of no use afterwards.
  void dissolve(const Ptr<TreeInstance>& tree);

  /// From now on the agent's ticks run its tree: the kept one, or one from the pool, or a new one. An agent that is
  /// enabled stays as it is. Tells whether the agent has a tree.
  bool enable(TreeAgent& agent, const Ptr<TreeInstance>& kept = nullptr);
  /// Ends the tree's tasks and tells the agent.
  void disable(TreeAgent& agent);
  bool isEnabled(const TreeAgent& agent) const { return agent.tree_.raw(); }
  /// A paused tree ignores ticks and goes on where it was.
  void pause(TreeAgent& agent, bool paused);
  /// Ends the tree's tasks; the next tick begins at the root.
  void restart(TreeAgent& agent);
  /// One tick of the agent's tree. A tree that has come to its end begins anew with the next one.
  void tick(TreeAgent& agent);

  /// While switched on, each tick leaves a text of what ran and what it answered.
  void setTracing(bool on) { isTracing_ = on; }
  const std::string& trace() const { return trace_; }

  /// Variables that all trees share, by name.
  OrderedMap<std::string, Ptr<TreeVariable>>& globals() { return globals_; }

 private:
  Ptr<TreeTask> takeTask(const TypeInfo& type);
  /// Does what a task has asked of its own tree, as soon as the tree is free.
  void settle(const Ptr<TreeInstance>& tree);

  TreePool pool_;
  OrderedMap<int, Ptr<TreeTemplate>> templates_;
  std::unordered_map<const TypeInfo*, std::vector<Ptr<TreeTask>>> idleTasks_;
  OrderedMap<std::string, Ptr<TreeVariable>> globals_;
  bool isTracing_ = false;
  std::string trace_;
};

}  // namespace engine
