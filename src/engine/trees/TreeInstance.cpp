/*
 * Runs one agent's tree over a flat list of nodes, where a node's index is its task's id and the
 * ids of a subtree have no gaps. attach gives the tasks their parameters, tick asks the watched
 * questions again and then runs from the root, and end closes a task after its children. Calls
 * into tasks go through beBusy, because a task may ask to stop its own tree: the wish is only
 * noted, makes run answer Running on the way out, and is carried out at the end.
 */
#include "engine/trees/TreeInstance.h"

#include <algorithm>

#include "engine/base/Log.h"

namespace engine {
namespace {

bool looksAgain(AbortType abort, AbortType at) { return abort == at || abort == AbortType::Both; }

}  // namespace

// The tasks must come in the order of the template's nodes, since the same id indexes both lists.
TreeInstance::TreeInstance(Ptr<const TreeTemplate> original, int key, std::vector<Ptr<TreeTask>> tasks)
    : template_(std::move(original)), key_(key) {
  for (const Ptr<TreeTask>& task : tasks) {
    task->tree_ = this;
    task->id_ = nodes_.count();
    Node node;
    node.task = task;
    node.group = dynamic_cast<TreeParent*>(task.raw());
    nodes_.add(std::move(node));
  }
}

TreeInstance::~TreeInstance() { takeTasks(); }

std::vector<Ptr<TreeTask>> TreeInstance::takeTasks() {
  std::vector<Ptr<TreeTask>> tasks;
  for (const Node& node : nodes_) {
    node.task->tree_ = nullptr;
    tasks.push_back(node.task);
  }
  nodes_.clear();
  return tasks;
}

TreeTask* TreeInstance::find(std::string_view name) const {
  for (int id = 0; id < nodes_.count(); ++id) {
    if (original(id).name == name) return nodes_[id].task.raw();
  }
  return nullptr;
}

// --- Between trees and agents ---

template <class Calls>
void TreeInstance::beBusy(Calls calls) {
  // Only the outermost call carries out a wish. isBusy_ is still set during that abort, so what an
  // onEnd asks for is merely noted too. The wish stays set for the caller to clear.
  const bool isInside = std::exchange(isBusy_, true);
  calls();
  if (isInside) return;
  if (wish_ != Wish::None) abort(0);
  isBusy_ = false;
}

void TreeInstance::attach(TreeAgent& agent) {
  agent_ = &agent;
  beBusy([&] {
    if (setup_ == Setup::Bound) {
      for (const Node& node : nodes_) guard([&] { node.task->onRebind(agent); }, node.task);
      return;
    }
    setup_ = Setup::Bound;
    copyParameters();
    for (const Node& node : nodes_) guard([&] { node.task->onAwake(); }, node.task);
  });
}

void TreeInstance::copyParameters() {
  variables_.clear();
  // Comes before the fields, because ownValue looks these copies up by name.
  for (const auto& [name, variable] : template_->variables()) variables_[name] = variable->copy();
  for (int id = 0; id < nodes_.count(); ++id) {
    TreeTask& task = *nodes_[id].task;
    TreeTask& from = *original(id).original;
    for (const FieldInfo* field : original(id).fields) field->set(task, ownValue(field->get(from)));
    guard([&] { task.onCopy(from); }, &task);
  }
}

/// What tasks share through a variable of the tree they share only within this instance.
Value TreeInstance::ownValue(const Value& value) const {
  if (value.kind() != Value::Kind::Object) return value;
  if (const auto list = as<ValueList>(value.object())) {
    const auto own = make<ValueList>();
    for (const Value& item : list->items) own->items.add(ownValue(item));
    return own;
  }
  const auto variable = as<TreeVariable>(value.object());
  if (!variable) return value;
  // A variable without a name is not shared: two fields that hold the same one get a copy each.
  if (variable->name.empty()) return variable->copy();
  // Only the template's own variable is swapped for this tree's copy. Another object of the same
  // name is passed on as it is.
  const Ptr<TreeVariable>* common = template_->variables().get(variable->name);
  return common && *common == variable ? Value(variables_.at(variable->name)) : value;
}

void TreeInstance::rest() {
  // Set before the tasks are called, so that a store asked for by one of them finds the tree
  // stored already and goes no further.
  setup_ = Setup::Stored;
  beBusy([&] {
    abort(0);
    for (const Node& node : nodes_) guard([&] { node.task->onReset(); }, node.task);
  });
  wish_ = Wish::None;
  agent_ = nullptr;
  isPaused_ = false;
  endLife();
}

void TreeInstance::pause(bool paused) {
  if (std::exchange(isPaused_, paused) == paused) return;
  beBusy([&] {
    for (const Node& node : nodes_) {
      if (node.active) guard([&] { node.task->onPause(paused); }, node.task);
    }
  });
}

bool TreeInstance::stop(Wish wish) {
  if (isBusy_) {
    // The stronger wish wins, by the order of the enum: a Restart after a Store leaves Store.
    wish_ = std::max(wish_, wish);
    return false;
  }
  beBusy([&] { abort(0); });
  return true;
}

// --- Running ---

void TreeInstance::tick(std::string* trace) {
  ++tick_;
  trace_ = trace;
  beBusy([&] {
    checkWatches();
    run(0);
  });
}

TreeStatus TreeInstance::run(int id) {
  if (wish_ != Wish::None) return TreeStatus::Running;
  Node& node = nodes_[id];
  // A task that is not instant answers one tick late: Success in tick 5 is held and reported as
  // Running, and tick 6 takes it from here and ends the task without another update.
  TreeStatus status = std::exchange(node.held, TreeStatus::Inactive);
  if (status == TreeStatus::Inactive) {
    status = update(id);
    if (trace_) note(id, status);
    // With a wish pending the task is left active, and the abort in beBusy ends it.
    if (status == TreeStatus::Running || wish_ != Wish::None) return TreeStatus::Running;
    if (!original(id).instant) {
      node.held = status;
      return TreeStatus::Running;
    }
  }
  end(id);
  if (original(id).isConditional) watch(id, status);
  return status;
}

TreeStatus TreeInstance::update(int id) {
  Node& node = nodes_[id];
  try {
    // Active is set before onStart, so a task whose onStart throws or stops the tree still gets
    // its onEnd.
    if (!std::exchange(node.active, true)) {
      node.startedIn = tick_;
      node.task->onStart();
      // It may have cost the tree its agent.
      if (wish_ != Wish::None) return TreeStatus::Running;
    }
    if (!node.group) return node.task->onUpdate();
    return node.group->canRunParallelChildren() ? runParallel(id) : runInOrder(id);
  } catch (...) {
    Log::exception(currentError(), node.task);
    return TreeStatus::Failure;
  }
}

TreeStatus TreeInstance::runInOrder(int id) {
  Node& node = nodes_[id];
  TreeParent& parent = *node.group;
  int before = -1;
  // A parent that starts over asks its children anew while the old one stays active. Say child 2
  // was running: if child 0 fails and child 1 answers Running, child 2 is aborted; if both fail,
  // child 2 goes on without a new onStart.
  if (parent.startsOver() && node.running >= 0) {
    before = std::exchange(node.running, -1);
    parent.onConditionalAbort(0);
  }
  TreeStatus last = TreeStatus::Inactive;
  for (;;) {
    const TreeStatus forced = parent.overrideStatus(TreeStatus::Running);
    if (forced != TreeStatus::Running) return parent.decorate(forced);
    if (node.running < 0 && !parent.canExecute()) break;
    if (node.running < 0 && !beginChild(id, parent.currentChildIndex())) return TreeStatus::Running;

    const int index = node.running;
    last = run(children(id)[index]);
    if (before >= 0 && last != TreeStatus::Failure) {
      if (before != index) abort(children(id)[before]);
      before = -1;
    }
    if (last == TreeStatus::Running) return last;
    node.running = -1;
    parent.onChildExecuted(index, last);
    last = parent.continueTransition(last);
    // No child is marked as running here, so the next tick chooses one through canExecute and
    // currentChildIndex.
    if (last == TreeStatus::Running) return last;
  }
  const TreeStatus own = parent.executionStatus();
  return parent.decorate(parent.overrideStatus(own == TreeStatus::Inactive ? last : own));
}

TreeStatus TreeInstance::runParallel(int id) {
  TreeParent& parent = *nodes_[id].group;
  TreeStatus answer = parent.overrideStatus(TreeStatus::Running);
  const auto step = [&](int index) {
    const TreeStatus status = run(children(id)[index]);
    if (status != TreeStatus::Running) parent.onChildExecuted(index, status);
    answer = parent.overrideStatus(TreeStatus::Running);
  };
  // Children under way get their turn before new ones begin. The first answer other than Running
  // stops the stepping, and end aborts those still active.
  for (int i = 0; i < children(id).count() && answer == TreeStatus::Running; ++i) {
    if (nodes_[children(id)[i]].active) step(i);
  }
  while (answer == TreeStatus::Running && parent.canExecute()) {
    const int index = parent.currentChildIndex();
    if (!beginChild(id, index)) break;
    step(index);
  }
  return answer == TreeStatus::Running ? answer : parent.decorate(answer);
}

/// Gives false for a child that had its turn in this tick: it waits for the next one, so no loop can hang the game.
bool TreeInstance::beginChild(int id, int index) {
  if (nodes_[children(id)[index]].startedIn == tick_) return false;
  nodes_[id].group->onChildStarted(index);
  nodes_[id].running = index;
  return true;
}

void TreeInstance::end(int id) {
  Node& node = nodes_[id];
  abortChildren(id);
  node.active = false;
  node.held = TreeStatus::Inactive;
  guard([&] { node.task->onEnd(); }, node.task);
  if (node.group) moveWatches(id, original(id).abort);
}

void TreeInstance::abort(int id) {
  if (id >= nodes_.count() || !nodes_[id].active) return;
  end(id);
  // Goes by task and not by scope, since end may just have moved questions of this subtree up to a
  // composite outside it.
  std::erase_if(watches_, [&](const Watch& one) { return one.task >= id && one.task <= original(id).last; });
}

void TreeInstance::abortChildren(int id) {
  nodes_[id].running = -1;
  for (const int child : children(id)) abort(child);
}

// --- Questions that are asked again ---

void TreeInstance::checkWatches() {
  // Walks by task id and not by iterator, and copies each entry, because the calls below can
  // change watches_.
  for (int last = -1; wish_ == Wish::None;) {
    const auto next = std::find_if(watches_.begin(), watches_.end(), [&](const Watch& one) { return one.task > last; });
    if (next == watches_.end()) return;
    const Watch one = *next;
    last = one.task;
    // Climbs to the child of the scope that holds the question: with scope 0, its children 1 and
    // 4, and question 2 below 1, branch becomes 1.
    int branch = one.task;
    while (original(branch).parent != one.scope) branch = original(branch).parent;
    const bool isInside = original(one.task).composite == one.scope;
    // Skipped while its own branch runs. A question that was moved up has passed the LowerPriority
    // test in moveWatches; one still in its own composite needs Self.
    if (nodes_[branch].active || (isInside && !looksAgain(original(one.scope).abort, AbortType::Self))) continue;

    TreeStatus answer = TreeStatus::Failure;
    // Called without onStart or onEnd around it, so a conditional's onUpdate must not depend on
    // them.
    guard([&] { answer = nodes_[one.task].task->onUpdate(); }, nodes_[one.task].task);
    if (answer == one.answer || answer == TreeStatus::Running) continue;
    if (trace_) note(one.task, answer);
    abortChildren(one.scope);
    // The scope is sent back to this branch, so its questions from there on are forgotten until
    // they run again, while those of earlier branches stay.
    std::erase_if(watches_, [&](const Watch& other) { return other.scope == one.scope && other.task >= branch; });
    guard([&] { nodes_[one.scope].group->onConditionalAbort(children(one.scope).indexOf(branch)); },
          nodes_[one.scope].task);
  }
}

void TreeInstance::watch(int id, TreeStatus answer) {
  const int composite = original(id).composite;
  if (composite < 0 || original(composite).abort == AbortType::None) return;
  std::erase_if(watches_, [&](const Watch& one) { return one.task == id; });
  // Keeps the list sorted by task, which the walk in checkWatches relies on.
  const auto place = std::find_if(watches_.begin(), watches_.end(), [&](const Watch& one) { return one.task > id; });
  watches_.insert(place, {id, composite, answer});
}

/// The composite has ended: its questions go up to the next one, if they are to interrupt what comes later there.
void TreeInstance::moveWatches(int composite, AbortType abort) {
  const int above = original(composite).composite;
  const bool stay = above >= 0 && looksAgain(abort, AbortType::LowerPriority);
  for (Watch& one : watches_) {
    // -1 marks the entry for removal below. A moved one is judged again when the composite above
    // ends, by that one's own abort type.
    if (one.scope == composite) one.scope = stay ? above : -1;
  }
  std::erase_if(watches_, [](const Watch& one) { return one.scope < 0; });
}

void TreeInstance::note(int id, TreeStatus status) {
  // In the order of TreeStatus, whose value is the index.
  static constexpr const char* kNames[] = {"Inactive", "Failure", "Success", "Running"};
  *trace_ += concat(id, ' ', original(id).name, ' ', kNames[static_cast<int>(status)], "; ");
}

}  // namespace engine
