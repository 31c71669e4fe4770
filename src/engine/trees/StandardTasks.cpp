#include "engine/trees/StandardTasks.h"

#include <numeric>

#include "engine/base/ProcessState.h"
#include "engine/base/Random.h"
#include "engine/trees/TreeInstance.h"

namespace engine::tree_tasks {
namespace {

struct ChanceState {
  Chance draw = nullptr;
};

// --- Children one after the other ---

/// Runs its children until one gives the answer that ends it.
class InOrder : public TreeComposite {
 public:
  bool onceEveryFrame = false;

  bool canExecute() const override { return index_ < childCount() && status_ != endsAt(); }
  int currentChildIndex() const override { return order_.empty() ? index_ : order_[index_]; }
  void onChildExecuted(int, TreeStatus status) override {
    ++index_;
    status_ = status;
  }
  void onConditionalAbort(int index) override {
    index_ = order_.empty() ? index : order_.indexOf(index);
    status_ = TreeStatus::Inactive;
  }
  void onEnd() override {
    index_ = 0;
    status_ = TreeStatus::Inactive;
  }
  TreeStatus executionStatus() const override { return status_; }
  TreeStatus continueTransition(TreeStatus status) const override {
    return onceEveryFrame && canExecute() ? TreeStatus::Running : status;
  }

 protected:
  virtual TreeStatus endsAt() const = 0;
  /// Another order than that of the file.
  List<int> order_;

 private:
  int index_ = 0;
  TreeStatus status_ = TreeStatus::Inactive;
};

class Sequence : public InOrder {
 public:
  int poolHint() const override { return 3000; }

 protected:
  TreeStatus endsAt() const override { return TreeStatus::Failure; }
};

class Selector : public InOrder {
 public:
  int poolHint() const override { return 600; }

 protected:
  TreeStatus endsAt() const override { return TreeStatus::Success; }
};

/// A new order at every start.
template <class Base>
class Shuffled : public Base {
 public:
  int seed = 0;
  bool useSeed = false;

  int poolHint() const override { return TreeTask::poolHint(); }
  void onAwake() override {
    if (useSeed) Random::seed(static_cast<uint64_t>(seed));
  }
  void onStart() override {
    List<int>& order = this->order_;
    order.resize(static_cast<size_t>(this->childCount()));
    std::iota(order.begin(), order.end(), 0);
    const Chance draw = processState<ChanceState>().draw;
    for (int left = order.count(); left > 0; --left) std::swap(order[draw(this->agent(), 0, left)], order[left - 1]);
  }
};
class RandomSequence : public Shuffled<Sequence> {};
class RandomSelector : public Shuffled<Selector> {};

class PrioritySelector : public Selector {
 public:
  void onStart() override {
    order_.resize(static_cast<size_t>(childCount()));
    std::iota(order_.begin(), order_.end(), 0);
    order_.sort([&](int a, int b) { return child(a).priority() > child(b).priority(); });
  }
};

/// Looks at every tick whether an earlier child wants to run after all.
class SelectorEvaluator : public Selector {
 public:
  bool startsOver() const override { return true; }
};

// --- Children side by side ---

/// Ends with the first child that gives a deciding answer, or when all have ended.
class SideBySide : public TreeComposite {
 public:
  bool canRunParallelChildren() const override { return true; }
  bool canExecute() const override { return answers_.count() < childCount(); }
  int currentChildIndex() const override { return answers_.count(); }
  void onChildStarted(int) override { answers_.add(TreeStatus::Running); }
  void onChildExecuted(int index, TreeStatus status) override { answers_[index] = status; }
  void onConditionalAbort(int) override { answers_.clear(); }
  void onRebind(TreeAgent&) override { answers_.clear(); }
  void onEnd() override { answers_.clear(); }
  TreeStatus overrideStatus(TreeStatus status) const override {
    for (const TreeStatus answer : answers_) {
      if (answer != TreeStatus::Running && decides(answer)) return answer;
    }
    const bool isOver = !canExecute() && !answers_.contains(TreeStatus::Running);
    return isOver ? answers_.back() : status;
  }

 protected:
  virtual bool decides(TreeStatus answer) const = 0;

 private:
  List<TreeStatus> answers_;
};
class Parallel : public SideBySide {
  bool decides(TreeStatus answer) const override { return answer == TreeStatus::Failure; }
};
class ParallelSelector : public SideBySide {
  bool decides(TreeStatus answer) const override { return answer == TreeStatus::Success; }
};
class ParallelComplete : public SideBySide {
  bool decides(TreeStatus) const override { return true; }
};

// --- Around one child ---

class Inverter : public TreeDecorator {
 public:
  TreeStatus decorate(TreeStatus status) const override {
    if (status == TreeStatus::Success) return TreeStatus::Failure;
    return status == TreeStatus::Failure ? TreeStatus::Success : status;
  }
};
class ReturnSuccess : public TreeDecorator {
 public:
  TreeStatus decorate(TreeStatus) const override { return TreeStatus::Success; }
};
class ReturnFailure : public TreeDecorator {
 public:
  TreeStatus decorate(TreeStatus) const override { return TreeStatus::Failure; }
};
class UntilSuccess : public TreeDecorator {
 public:
  bool canExecute() const override { return status_ != TreeStatus::Success; }
};
class UntilFailure : public TreeDecorator {
 public:
  bool canExecute() const override { return status_ != TreeStatus::Failure; }
};

/// One repetition in each tick.
class Repeater : public TreeDecorator {
 public:
  Shared<int> count = 1;
  Shared<bool> repeatForever, endOnFailure;

  bool canExecute() const override {
    return (*repeatForever || done_ < *count) && !(*endOnFailure && status_ == TreeStatus::Failure);
  }
  void onChildExecuted(int index, TreeStatus status) override {
    ++done_;
    TreeDecorator::onChildExecuted(index, status);
  }
  TreeStatus continueTransition(TreeStatus status) const override {
    return canExecute() ? TreeStatus::Running : status;
  }
  void onEnd() override {
    done_ = 0;
    TreeDecorator::onEnd();
  }

 private:
  int done_ = 0;
};

/// Can be told by a PerformInterruption elsewhere in the tree to give up its child.
class Interrupt : public TreeDecorator {
 public:
  void interrupt(TreeStatus answer) { answer_ = answer; }
  TreeStatus overrideStatus(TreeStatus status) const override {
    return answer_ == TreeStatus::Inactive ? status : answer_;
  }
  void onStart() override { answer_ = TreeStatus::Inactive; }

 private:
  TreeStatus answer_ = TreeStatus::Inactive;
};

// --- Actions and questions ---

class PerformInterruption : public TreeTask {
 public:
  /// The names of the Interrupt tasks.
  List<std::string> tasks;
  Shared<bool> success;

  TreeStatus onUpdate() override {
    for (const std::string& name : tasks) {
      auto* task = dynamic_cast<Interrupt*>(tree().find(name));
      if (!task) throw InvalidOperation(concat("the tree has no Interrupt \"", name, "\""));
      task->interrupt(*success ? TreeStatus::Success : TreeStatus::Failure);
    }
    return TreeStatus::Success;
  }
};

class Idle : public TreeTask {
 public:
  TreeStatus onUpdate() override { return TreeStatus::Running; }
};
/// These two draw nothing and store nothing; trees have been tuned to that.
class RandomBool : public TreeTask {
 public:
  Shared<bool> result;
};
class RandomInt : public TreeTask {
 public:
  Shared<int> min, max, result;
};

class BoolFlip : public TreeTask {
 public:
  Shared<bool> variable;
  TreeStatus onUpdate() override {
    *variable = !*variable;
    return TreeStatus::Success;
  }
};
class BoolOperator : public TreeTask {
 public:
  enum class Kind { And, Or, Nand, Xor };
  Kind operation = Kind::And;
  Shared<bool> first, second, result;
  TreeStatus onUpdate() override {
    const bool answers[] = {*first && *second, *first || *second, !(*first && *second), *first != *second};
    *result = answers[static_cast<int>(operation)];
    return TreeStatus::Success;
  }
};
class BoolComparison : public TreeConditional {
 public:
  Shared<bool> first, second;
  TreeStatus onUpdate() override { return *first == *second ? TreeStatus::Success : TreeStatus::Failure; }
};

/// The "enabled" of any registered class, for instance of a component.
const FieldInfo& enabledOf(const Ptr<Object>& target) {
  if (!target) throwNullReference(typeid(Object).name());
  const TypeInfo* type = TypeRegistry::of(*target);
  const FieldInfo* field = type ? type->field("enabled") : nullptr;
  if (!field) throw InvalidOperation("the object cannot be enabled");
  return *field;
}
class IsEnabled : public TreeConditional {
 public:
  Shared<Ptr<Object>> target;
  TreeStatus onUpdate() override {
    return enabledOf(*target).get(**target).boolean() ? TreeStatus::Success : TreeStatus::Failure;
  }
};
class SetEnabled : public TreeTask {
 public:
  Shared<Ptr<Object>> target;
  Shared<bool> enabled;
  TreeStatus onUpdate() override {
    enabledOf(*target).set(**target, *enabled);
    return TreeStatus::Success;
  }
};

void registerComposites() {
  TypeBuilder<InOrder>("trees.InOrder").base<TreeComposite>().field("OnceEveryFrame", &InOrder::onceEveryFrame);
  TypeBuilder<Sequence>("trees.Sequence").base<InOrder>();
  TypeBuilder<Selector>("trees.Selector").base<InOrder>();
  TypeBuilder<RandomSequence>("trees.RandomSequence")
      .base<Sequence>()
      .field("seed", &RandomSequence::seed)
      .field("useSeed", &RandomSequence::useSeed);
  TypeBuilder<RandomSelector>("trees.RandomSelector")
      .base<Selector>()
      .field("seed", &RandomSelector::seed)
      .field("useSeed", &RandomSelector::useSeed);
  TypeBuilder<PrioritySelector>("trees.PrioritySelector").base<Selector>();
  TypeBuilder<SelectorEvaluator>("trees.SelectorEvaluator").base<Selector>();
  TypeBuilder<Parallel>("trees.Parallel").base<TreeComposite>();
  TypeBuilder<ParallelSelector>("trees.ParallelSelector").base<TreeComposite>();
  TypeBuilder<ParallelComplete>("trees.ParallelComplete").base<TreeComposite>();
}

void registerDecorators() {
  TypeBuilder<Inverter>("trees.Inverter").base<TreeDecorator>();
  TypeBuilder<ReturnSuccess>("trees.ReturnSuccess").base<TreeDecorator>();
  TypeBuilder<ReturnFailure>("trees.ReturnFailure").base<TreeDecorator>();
  TypeBuilder<UntilSuccess>("trees.UntilSuccess").base<TreeDecorator>();
  TypeBuilder<UntilFailure>("trees.UntilFailure").base<TreeDecorator>();
  TypeBuilder<Repeater>("trees.Repeater")
      .base<TreeDecorator>()
      .field("count", &Repeater::count)
      .field("repeatForever", &Repeater::repeatForever)
      .field("endOnFailure", &Repeater::endOnFailure);
  TypeBuilder<Interrupt>("trees.Interrupt").base<TreeDecorator>();
}

void registerActions() {
  TypeBuilder<PerformInterruption>("trees.PerformInterruption")
      .base<TreeTask>()
      .field("tasks", &PerformInterruption::tasks)
      .field("success", &PerformInterruption::success);
  TypeBuilder<Idle>("trees.Idle").base<TreeTask>();
  TypeBuilder<RandomBool>("trees.RandomBool").base<TreeTask>().field("result", &RandomBool::result);
  TypeBuilder<RandomInt>("trees.RandomInt")
      .base<TreeTask>()
      .field("min", &RandomInt::min)
      .field("max", &RandomInt::max)
      .field("result", &RandomInt::result);
  TypeBuilder<SetNumber<bool>>("trees.SetBool")
      .base<TreeTask>()
      .field("value", &SetNumber<bool>::value)
      .field("result", &SetNumber<bool>::result);
  TypeBuilder<BoolFlip>("trees.BoolFlip").base<TreeTask>().field("variable", &BoolFlip::variable);
  TypeBuilder<BoolOperator>("trees.BoolOperator")
      .base<TreeTask>()
      .field("operation", &BoolOperator::operation)
      .field("first", &BoolOperator::first)
      .field("second", &BoolOperator::second)
      .field("result", &BoolOperator::result);
  TypeBuilder<BoolComparison>("trees.BoolComparison")
      .base<TreeConditional>()
      .field("first", &BoolComparison::first)
      .field("second", &BoolComparison::second);
  TypeBuilder<IsEnabled>("trees.IsEnabled").base<TreeConditional>().field("target", &IsEnabled::target);
  TypeBuilder<SetEnabled>("trees.SetEnabled")
      .base<TreeTask>()
      .field("target", &SetEnabled::target)
      .field("enabled", &SetEnabled::enabled);
}

}  // namespace

void registerPlainTasks(Chance chance) {
  processState<ChanceState>().draw = chance;
  registerEnum<AbortType>("trees.AbortType", {"None", "Self", "LowerPriority", "Both"});
  registerEnum<Operation>("trees.Operation", {"Add", "Subtract", "Multiply", "Divide", "Min", "Max", "Modulo"});
  registerEnum<Comparison>("trees.Comparison", {"LessThan", "LessThanOrEqualTo", "EqualTo", "NotEqualTo",
                                                "GreaterThanOrEqualTo", "GreaterThan"});
  registerEnum<BoolOperator::Kind>("trees.BoolOperation", {"And", "Or", "Nand", "Xor"});

  TypeBuilder<TreeVariable>("trees.Variable");
  TypeBuilder<TreeTask>("trees.Task");
  TypeBuilder<TreeConditional>("trees.Conditional").base<TreeTask>();
  TypeBuilder<TreeParent>("trees.Parent").base<TreeTask>();
  TypeBuilder<TreeComposite>("trees.Composite").base<TreeParent>().field("abort", &TreeComposite::abort);
  TypeBuilder<TreeDecorator>("trees.Decorator").base<TreeParent>();
  registerTreeVariable<bool>("trees.SharedBool");
  registerTreeVariable<std::string>("trees.SharedString");
  registerTreeVariable<Ptr<Object>>("trees.SharedObject");
  registerComposites();
  registerDecorators();
  registerActions();
  registerNumberTasks<Integers>("Int");
}

}  // namespace engine::tree_tasks
