#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/trees/TreeTask.h"
#include "engine/trees/TreeTemplate.h"

namespace engine {

/// One agent's own copy of a tree: its tasks, its variables and how far they are.
///
/// A tick looks at the watched questions first, in tree order, and then runs depth first until a task answers Running.
/// No task begins twice in one tick. An error that leaves a task is logged and counts as Failure.
class TreeInstance : public Object {
 public:
  const TreeTemplate& original() const { return *template_; }
  int key() const noexcept { return key_; }
  TreeAgent* agent() const noexcept { return agent_; }

  /// The tree's own value of a variable, or nullptr when there is none of that name and type.
  template <class T>
  T* value(const std::string& variable) const {
    const Ptr<TreeVariable>* found = variables_.get(variable);
    auto* typed = found ? dynamic_cast<TreeVariableOf<T>*>(found->get()) : nullptr;
    return typed ? &typed->value : nullptr;
  }
  /// The first task of that name, or nullptr.
  TreeTask* find(std::string_view name) const;
  TreeTask& task(int id) const { return *nodes_[id].task.raw(); }

  /// Takes the tree from its agent, but keeps the tasks for the next one.
  void rest();

 private:
  friend class TreeRuntime;
  friend class TreeAgent;
  friend class TreeParent;

  struct Node {
    Ptr<TreeTask> task;
    /// The task itself, if it has children.
    TreeParent* group = nullptr;
    bool active = false;
    /// The child that runs, by its index; several may run below a parallel task.
    int running = -1;
    uint64_t startedIn = 0;
    /// The answer that a task which is not instant gives in the next tick.
    TreeStatus held = TreeStatus::Inactive;
  };
  /// A question that is asked again while the composite `scope` runs something later.
  struct Watch {
    int task;
    int scope;
    TreeStatus answer;
  };
  enum class Setup { New, Bound, Stored };
  /// What somebody asked for while the tree was busy; done when it is free again.
  enum class Wish { None, Restart, Stop, Store };

  TreeInstance(Ptr<const TreeTemplate> original, int key, std::vector<Ptr<TreeTask>> tasks);
  ~TreeInstance() override;
  std::vector<Ptr<TreeTask>> takeTasks();

  void attach(TreeAgent& agent);
  void copyParameters();
  Value ownValue(const Value& value) const;
  void pause(bool paused);
  /// Calls tasks, which may ask anything of the tree meanwhile.
  template <class Calls>
  void beBusy(Calls calls);
  /// Ends all that runs. While the tree is busy it notes the wish instead and gives false.
  bool stop(Wish wish);
  void tick(std::string* trace);

  TreeStatus run(int id);
  TreeStatus update(int id);
  TreeStatus runInOrder(int id);
  TreeStatus runParallel(int id);
  bool beginChild(int id, int index);
  void end(int id);
  void abort(int id);
  void abortChildren(int id);

  void checkWatches();
  void watch(int id, TreeStatus answer);
  void moveWatches(int composite, AbortType abort);

  const TreeTemplate::Node& original(int id) const { return template_.raw()->nodes()[id]; }
  const List<int>& children(int id) const { return original(id).children; }
  void note(int id, TreeStatus status);

  Ptr<const TreeTemplate> template_;
  int key_;
  Setup setup_ = Setup::New;
  TreeAgent* agent_ = nullptr;
  List<Node> nodes_;
  OrderedMap<std::string, Ptr<TreeVariable>> variables_;
  /// In tree order.
  std::vector<Watch> watches_;
  uint64_t tick_ = 0;
  /// Its tasks are being called: they must stay where they are.
  bool isBusy_ = false;
  bool isPaused_ = false;
  Wish wish_ = Wish::None;
  std::string* trace_ = nullptr;
};

}  // namespace engine
