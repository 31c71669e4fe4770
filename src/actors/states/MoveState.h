#pragma once
#include "actors/components/movement/MoveTypes.h"
#include "actors/states/machines/ActorState.h"
#include "core/settings/Constants.h"
#include "math/VInt3.h"

namespace brelm {

class ActorMoveComponent;
struct MoveEvent;
struct NavEvent;

/// The actor walks or runs: in a direction (MoveEvent), or to a place along a path (NavEvent).
///
/// The steps are those of logic ticks. Only a player's card in a lockstep battle steps by rendered frames, and only
/// with its view: its logic position comes with the server's frames.
class MoveState : public ActorState {
 public:
  int GetStateType() const override { return ActorStateType::Move; }
  void Create() override;
  void Init() override;
  void OnAccepted(BaseState* preState, const IStateEvent& evt) override;
  void OnRefused(BaseState* preState, const IStateEvent& evt) override;
  void EnterState(BaseState* preState, const IStateEvent& evt) override;
  void LeaveState(BaseState* nextState) override;
  bool IsStateEnded(VInt deltaTime) override;
  bool isStateEndedLogic(VInt) override { return !m_IsMoving; }
  void Update(float deltaTime) override;
  void UpdateLogic(VInt deltaTime) override;

  /// The actor's move state, if that is the active one.
  static MoveState* Of(const SceneActor* actor);

  bool IsInNavigation() const { return m_InNavigation; }
  EMoveType MoveType() const { return m_moveType; }
  /// Where the whole path ends.
  VInt3 EndPos() const;
  /// Who gets off his horse on the way walks on.
  void GoOnOnFoot();
  /// Heads for the next point of the path.
  void OnNavReachCorners();
  /// Whether the way is free for that step; if not, the move ends.
  bool _HuiXingPreMove(const VInt3& delta);

  bool m_IsMoving = false;

 private:
  enum class Refusal { None, Silent, Controlled, AlreadyThere, BehindGuard };
  Refusal RefusalOf(const BaseState& preState, const IStateEvent& evt) const;
  /// For whom navigates; the way that is left too.
  bool IsThere(const NavEvent& nav, VInt& remaining) const;
  void TakeNavigation(const NavEvent& nav);
  void TakeMove(const MoveEvent& move);
  /// The speed of this move, for one who rides or walks as he does now.
  void TakePace();
  void Reset();

  bool IsLockStepDriven() const;
  VInt3 CheckLogicDirAndMoveSpeed();
  void CheckViewDirAndMoveSpeed();
  bool CheckNeedStop() const;
  bool UpdateMove(VInt deltaTime);
  void UpdateNavgation(VInt deltaTime);
  void UpdateMoveDir(const VInt3& dir);
  void AddViewAndLogicDeltaPosition(const VInt3& dir, VInt distance);
  void MarkNavigating();
  void StopNav(bool isSuccess);

  bool IsInRunAni(EMoveType moveType) const;
  void PlayMoveAnim();
  void PlayStepAudio();

  ActorMoveComponent* m_moveComponent = nullptr;
  VInt3 m_MoveDir;
  bool m_KeepMoving = false;
  EMoveType m_moveType = EMoveType::None;
  VInt3 m_desPos;
  VInt m_stopDis = Constants::DEFAULT_NAV_STOPPING_DISTANCE_VINT;
  VInt m_speedAdd;

  bool m_InNavigation = false;
  SceneNavType m_navType = SceneNavType::None;
  bool m_isMultiNav = false;
  List<VInt3> m_multiPosList;
  int m_curMultiPosIndex = 0;
};

}  // namespace brelm
