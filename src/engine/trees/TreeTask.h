#pragma once
#include <string>

#include "engine/base/Containers.h"
#include "engine/base/Object.h"

namespace engine {

class TreeAgent;
class TreeInstance;

enum class TreeStatus { Inactive, Failure, Success, Running };

/// One task of a behaviour tree. Its parameters are its registered fields: the runtime copies them from the tree file's
/// task into every instance, so a task has only its own progress to care for.
class TreeTask : public Object {
 public:
  /// Once for each agent that the tree is set up for, parents before children.
  virtual void onAwake() {}
  /// Each time the task begins to run.
  virtual void onStart() {}
  virtual TreeStatus onUpdate() { return TreeStatus::Success; }
  /// Each time the task stops running, also when it is cut off.
  virtual void onEnd() {}
  virtual void onPause(bool paused) { (void)paused; }
  /// The tree is taken from its agent for good: back to the defaults, no ties left.
  virtual void onReset() {}
  /// In place of `onAwake` when an agent goes on with a tree that was set up before.
  virtual void onRebind(TreeAgent& agent) { (void)agent; }
  /// After the parameters were copied: for what a task derives from them or must forget.
  virtual void onCopy(const TreeTask& original) { (void)original; }
  /// How many of this class to keep ready when the pools are filled.
  virtual int poolHint() const { return 360; }
  /// What a PrioritySelector sorts by, the highest first.
  virtual double priority() const { return 0; }

  /// Throws NullReference while the tree has no agent.
  TreeAgent& agent() const;
  TreeInstance& tree() const;
  /// The place in the tree, counted depth first.
  int id() const noexcept { return id_; }

 private:
  friend class TreeInstance;
  TreeInstance* tree_ = nullptr;
  int id_ = 0;
};

/// A question. Composites can watch its answer; see AbortType.
class TreeConditional : public TreeTask {};

/// A task that runs others. What it answers:
///   its own status, if `executionStatus` gives one, else the last child's; then `overrideStatus` and `decorate`.
class TreeParent : public TreeTask {
 public:
  /// Whether another child is to run. Asked before each.
  virtual bool canExecute() const = 0;
  virtual int currentChildIndex() const { return 0; }
  virtual void onChildStarted(int index) { (void)index; }
  virtual void onChildExecuted(int index, TreeStatus status) = 0;
  /// A watched question under the child has a new answer: go on with that child.
  virtual void onConditionalAbort(int index) { (void)index; }
  virtual TreeStatus executionStatus() const { return TreeStatus::Inactive; }
  /// Anything but Running as the answer to Running cuts the children off and ends the task.
  virtual TreeStatus overrideStatus(TreeStatus status) const { return status; }
  virtual TreeStatus decorate(TreeStatus status) const { return status; }
  /// Asked after each child. Running ends the tick here; the next one goes on with the next child.
  virtual TreeStatus continueTransition(TreeStatus status) const { return status; }
  virtual bool canRunParallelChildren() const { return false; }
  /// Whether every tick begins again at the first child and cuts the running one off when an earlier one takes over.
  virtual bool startsOver() const { return false; }
  virtual int maxChildren() const { return INT32_MAX; }

 protected:
  int childCount() const;
  const TreeTask& child(int index) const;
};

/// Which questions of a composite are asked again while something else runs: with Self those before its running child,
/// with LowerPriority all, after the composite has ended, while a later neighbour runs. A new answer brings the tree
/// back to them.
enum class AbortType { None, Self, LowerPriority, Both };

class TreeComposite : public TreeParent {
 public:
  AbortType abort = AbortType::None;
};

class TreeDecorator : public TreeParent {
 public:
  /// Once, unless said otherwise.
  bool canExecute() const override { return status_ == TreeStatus::Inactive; }
  void onChildExecuted(int, TreeStatus status) override { status_ = status; }
  void onEnd() override { status_ = TreeStatus::Inactive; }
  int maxChildren() const override { return 1; }

 protected:
  TreeStatus status_ = TreeStatus::Inactive;
};

}  // namespace engine
