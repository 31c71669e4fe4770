#pragma once
#include "actors/SceneActor.h"
#include "actors/components/movement/MoveTypes.h"
#include "actors/states/ActorStateType.h"
#include "ai/ActorBehaviorTools.h"
#include "ai/agent/BrBehaviorTree.h"
#include "engine/trees/TreeInstance.h"

/// The game's own tasks of behaviour trees. Only tree files name them, so their classes stay in the sources of this
/// folder, each beside its parameters. Their namespace keeps `Attack`, `Block` and the like out of everybody's way.
namespace brelm::tasks {

using SharedFloat = Shared<VInt>;
using SharedInt = Shared<int>;
using SharedBool = Shared<bool>;
using SharedString = Shared<std::string>;
using Tools = ActorBehaviorTools;

/// The actor and the agent that a task serves, and what tasks keep asking about them.
class TaskSubject {
 public:
  SceneActor* m_actor = nullptr;
  BrBehaviorTree* m_bTree = nullptr;

 protected:
  static TreeStatus Answer(bool isTrue) { return Tools::GetTaskResult(isTrue); }
  static TreeStatus DoneWhen(bool isDone) { return isDone ? TreeStatus::Success : TreeStatus::Running; }
  /// A parameter of 0 or less gets the default, in a variable of its own: others may read the one that it had.
  static void FillIn(SharedFloat& parameter, VInt byDefault) {
    if (*parameter <= VInt::zero) parameter = byDefault;
  }

  /// The same for a default that may change while the tree runs.
  static VInt OrElse(const SharedFloat& parameter, VInt byDefault) {
    return *parameter > VInt::zero ? *parameter : byDefault;
  }

  VInt Now() const { return m_bTree->m_curTime; }
  SceneActor* Target() const { return m_bTree->m_target(); }
  MonsterData& Data() const;
  VInt3 Position() const { return m_actor->GetLogicPosition(); }
  /// In one of these states of ActorStateType.
  bool IsIn(int states) const { return (m_actor->StateType & states) != 0; }
  bool IsNavigating() const;
  /// The tree plays for a player in a shared battle, on his client alone. It may press his keys; whatever else it did
  /// to the battle the others would not see.
  bool OnlyPressesKeys() const;
  /// The hero's enemies wait for a place in the ring around him, his friends do not. An actor may change sides.
  bool NeedsPlaceInRing() const;
  /// The distances between which the monster likes to keep its target.
  VInt MinVigilantDis() const;
  VInt MaxVigilantDis() const;

  /// Nothing of these layers is within the usual reach of a probe on that side.
  bool CanWalk(EMoveDirection side, int layerMask) const;
  /// A wall stands between it and its target. Only for maps without lockstep, whose clients share no colliders.
  bool IsWalledOff() const;
  /// Turns on the spot unless the cosine to the target is at least that.
  void FaceTarget(VInt cosine, VInt speed) const;

  VInt RandomFraction() const { return Tools::GetRandom(m_actor, VInt::zero, VInt::One); }
  int RandomIndex(int count) const { return Tools::GetRandom(m_actor, 0, count); }
};

/// Tasks are pooled. Parameters come anew from the tree's file; all else that a task keeps it sets in `OnAwake`.
template <class Base>
class BrelmTask : public Base, public TaskSubject {
 public:
  void onAwake() final {
    onRebind(this->agent());
    OnAwake();
  }
  void onRebind(TreeAgent& agent) final {
    m_bTree = &static_cast<BrBehaviorTree&>(agent);
    m_actor = m_bTree->m_actor;
    InitDelegate();
  }

  // For scripts.
  SceneActor* Actor() const { return HasAgent() ? m_actor : nullptr; }
  BrBehaviorTree* Agent() const { return HasAgent() ? m_bTree : nullptr; }

 protected:
  /// The tree has been given to an actor.
  virtual void OnAwake() {}
  /// It has an agent: at first, and a new one whenever its actor comes back into sight. The place to subscribe.
  virtual void InitDelegate() {}
  /// False in `onReset`, and in the `onEnd` of a task whose actor has left in the middle of the tick.
  bool HasAgent() const { return this->tree().agent(); }
};

using BrelmAction = BrelmTask<TreeTask>;
using BrelmConditional = BrelmTask<TreeConditional>;
using BrelmComposite = BrelmTask<TreeComposite>;

/// An actor's state as tree files name it; the values are those of ActorStateType.
enum class RealStateType { None = 0 };

/// Makes the task known to tree files; its parameters follow as fields.
template <class Task>
TypeBuilder<Task> Declare(const std::string& name) {
  using Base =
      std::conditional_t<std::is_base_of_v<BrelmComposite, Task>, BrelmComposite,
                         std::conditional_t<std::is_base_of_v<BrelmConditional, Task>, BrelmConditional, BrelmAction>>;
  return TypeBuilder<Task>("tasks." + name).template base<Base>();
}

void registerTasks();
// One for each source.
void registerChaseTasks();
void registerCheckTasks();
void registerCombatTasks();
void registerGuardTasks();
void registerPatrolTasks();
void registerPresentationTasks();
void registerScriptTasks();
void registerTargetTasks();

}  // namespace brelm::tasks
