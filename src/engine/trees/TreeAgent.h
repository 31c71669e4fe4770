#pragma once
#include "engine/base/Ptr.h"

namespace engine {

class TreeInstance;

/// Whoever acts by a tree: mixed into the class of the game that its tasks know. The runtime does the rest.
class TreeAgent {
 public:
  TreeAgent();
  TreeAgent(const TreeAgent&) = delete;
  TreeAgent& operator=(const TreeAgent&) = delete;
  virtual ~TreeAgent();

  /// Which template the agent's tree is built from.
  int treeKey = 0;

  /// The tree that the agent runs on, or none while it is not enabled.
  const Ptr<TreeInstance>& tree() const noexcept { return tree_; }

  /// The agent was disabled; its tree runs no more.
  virtual void onTreeStopped() {}

 private:
  friend class TreeRuntime;
  Ptr<TreeInstance> tree_;
};

}  // namespace engine
