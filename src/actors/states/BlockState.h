#pragma once
#include "actors/states/machines/ActorState.h"
#include "math/VInt3.h"

namespace brelm {

struct BlockEvent;

enum class EBlockState { None, Stand, Hard, WalkForward, WalkBackward, WalkLeft, WalkRight };

/// The actor holds up its guard. It can walk behind it; a hit on it staggers the actor and pushes it back. Logic and
/// view each keep their own count of that.
class BlockState : public ActorState {
 public:
  int GetStateType() const override { return ActorStateType::Block; }
  void Create() override;
  void Init() override;
  void EnterState(BaseState* preState, const IStateEvent& evt) override;
  void LeaveState(BaseState* nextState) override;
  /// Let go during a stagger, it ends after it.
  bool IsStateEnded(VInt deltaTime) override;
  void Update(float deltaTime) override;
  void UpdateLogic(VInt deltaTime) override;

  /// The guard is not broken.
  bool CanBlock() const;

  EBlockState m_blockState = EBlockState::None;

 private:
  bool CanEnterBlockStateFromBlock(const IStateEvent& evt) const;
  bool CanEnterBlockStateFromIdleOrMove(const IStateEvent& evt) const;
  bool CanLeaveBlockState() const;
  bool CanCastSkill(const IStateEvent& evt) const;
  void Reset();
  void Stagger(VInt hardTime);
  EBlockState GetMoveStateByDir(const VInt3& dir) const;
  void AddLogicDeltaPosition(const VInt3& dir, VInt speedFactor, VInt time);
  void AddViewDeltaPosition(const Vector3& dir, VInt speedFactor, float time);
  void PlayStateAnimation();

  bool m_castBlock = false;
  VInt3 m_moveDir;
  VInt m_leftHardStateTime, m_leftHardBackTime;
  float m_leftViewHardBackTime = 0;
  EBlockState m_viewBlockState = EBlockState::None;
  bool m_firstTimeEnterBlock = false, m_fromSkillState = false;
};

}  // namespace brelm
