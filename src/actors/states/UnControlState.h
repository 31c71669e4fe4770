#pragma once
#include "actors/components/ActorStateSnapshot.h"
#include "actors/states/machines/ActorState.h"
#include "math/VInt3.h"

namespace brelm {

struct UnControlEvent;

/// What an actor does under one kind of control. It books the control; whoever has caused it takes it back.
class BaseUnControlStatePlay {
 public:
  virtual ~BaseUnControlStatePlay() = default;
  virtual void Init(SceneActor* actor, const UnControlEvent& evt);
  virtual void Enter() {}
  virtual void Leave() {}
  virtual bool IsEnd() const;
  virtual void Update(VInt /*deltaTime*/) {}
  EActorControllState GetUnControlType() const { return m_uncontrolType; }

 protected:
  SceneActor* m_actor = nullptr;

 private:
  EActorControllState m_uncontrolType = EActorControllState::C_None;
};

/// The actor stops in mid-motion.
class FrozenStatePlay : public BaseUnControlStatePlay {
 public:
  void Enter() override;
  void Leave() override;
};

/// The actor is knocked a little away from whoever has stunned it, and reels.
class DizzinessStatePlay : public BaseUnControlStatePlay {
 public:
  void Init(SceneActor* actor, const UnControlEvent& evt) override;
  void Enter() override;
  void Update(VInt deltaTime) override;

 private:
  VInt m_leftMoveTime;
  VInt3 m_moveDir;
};

/// The actor is stunned or frozen, or both, until the last of it is over. A stunned one can be hit out of it.
class UnControlState : public ActorState {
 public:
  int GetStateType() const override { return ActorStateType::UnControl; }
  void Create() override;
  void EnterState(BaseState* preState, const IStateEvent& evt) override;
  void LeaveState(BaseState* nextState) override;
  bool IsStateEnded(VInt deltaTime) override;
  void UpdateLogic(VInt deltaTime) override;

 private:
  /// As the battle's log numbers them.
  enum class Refusal { None, Dying = 2, NeverStunned, Carried, SuperArmor, Juggled };

  bool CanEnterUnControl(const UnControlEvent& evt) const;
  Refusal RefusalOf(const UnControlEvent& evt) const;

  DizzinessStatePlay m_dizziness;
  FrozenStatePlay m_frozen;
  /// Those that have begun since the state was entered, ended or not.
  List<BaseUnControlStatePlay*> m_curStatePlayList;
};

}  // namespace brelm
