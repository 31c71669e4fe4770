#pragma once
#include "actors/components/EActorControllState.h"
#include "actors/components/movement/MoveTypes.h"
#include "actors/states/ActorStateType.h"
#include "actors/states/machines/IStateEvent.h"
#include "core/settings/Constants.h"
#include "math/VInt3.h"

namespace brelm {

class SceneActor;
class SceneClimbPoint;

/// An event that asks for the state with this bit.
template <class T, int stateType>
struct ActorStateEvent : TStateEvent<T> {
  int GetStateType() const override { return stateType; }
};

struct IdleEvent : ActorStateEvent<IdleEvent, ActorStateType::Idle>, StateEventInterface {
  void ResetValue() override { IsForce = false; }

  bool IsForce = false;
};

struct AppearEvent : ActorStateEvent<AppearEvent, ActorStateType::Appear> {};
struct VictoryEvent : ActorStateEvent<VictoryEvent, ActorStateType::Victory> {};
struct FailEvent : ActorStateEvent<FailEvent, ActorStateType::Fail> {};
struct CollapseEvent : ActorStateEvent<CollapseEvent, ActorStateType::Collapse> {};

/// A move in a direction.
struct MoveEvent : ActorStateEvent<MoveEvent, ActorStateType::Move>, StateEventInterface {
  void ResetValue() override {
    m_moveType = EMoveType::Run;
    m_MovePos = VInt3::zero;
    m_keepMoving = false;
  }

  VInt3 m_MoveDir;
  VInt m_MoveSpeed = VInt::MaxValue;
  /// Without it the move lasts one tick.
  bool m_keepMoving = false;
  EMoveType m_moveType = EMoveType::Run;
  /// Where it stops; zero for nowhere.
  VInt3 m_MovePos;
};

/// A move to a place, or along a path of places.
struct NavEvent : ActorStateEvent<NavEvent, ActorStateType::Move>, StateEventInterface {
  void ResetValue() override;
  /// The point of the path to head for first, or the one destination.
  VInt3 GetCurDesPos() const;

  EMoveType m_moveType = EMoveType::Run;
  VInt m_MoveSpeed = VInt::MaxValue;
  bool m_isAStarNav = false;
  VInt3 m_desPos;
  VInt m_stopDis = Constants::DEFAULT_NAV_STOPPING_DISTANCE_VINT;
  SceneNavType m_navType = SceneNavType::None;
  /// 0.2 is a fifth faster.
  VInt m_speedAdd;
  bool m_IsMutiPos = false;
  List<VInt3> m_desPosList;
  int m_curdesPosIndex = 0;
};

struct DeadEvent : ActorStateEvent<DeadEvent, ActorStateType::Dead>, StateEventInterface {
  static DeadEvent& Forced(SceneActor* killer);
  void ResetValue() override { *this = {}; }

  LifePtr<SceneActor> killer;
  /// Passes most conditions, and does not wait for the animation.
  bool m_isForce = false;
};

struct BlockEvent : ActorStateEvent<BlockEvent, ActorStateType::Block> {
  /// The input is held.
  bool m_castBlock = true;
  /// Above 0 a hit has landed on the guard and staggers for so long.
  VInt m_hardTime = VInt::negativeOne;
  VInt3 m_moveDir;
};

struct JumpEvent : ActorStateEvent<JumpEvent, ActorStateType::Jump> {
  static void SendJumpEvent(SceneActor* actor, const Vector3& endPos, int jumpID, float speed);

  Vector3 m_jumpEndPos;
  int m_jumpID = 0;
  /// Over the ground; 0 takes it from the actor's own speed.
  float m_speed = 0;
};

struct RollUpEvent : ActorStateEvent<RollUpEvent, ActorStateType::RollUp> {
  /// Zero rolls backwards.
  VInt3 m_moveDir;
};

struct ClimbEvent : ActorStateEvent<ClimbEvent, ActorStateType::Climb> {
  static void SendClimbEvent(SceneActor* actor, const Ptr<SceneClimbPoint>& climbPoint);

  Ptr<SceneClimbPoint> m_curClimb;
};

/// Sent to both sides of a clash when it starts, and again with the result.
struct CompeteEvent : ActorStateEvent<CompeteEvent, ActorStateType::Compete>, StateEventInterface {
  void ResetValue() override { *this = {}; }

  bool m_start = true;
  bool m_winner = false;
};

struct UnControlEvent : ActorStateEvent<UnControlEvent, ActorStateType::UnControl>, StateEventInterface {
  void ResetValue() override { *this = {}; }

  /// The control has just been applied.
  bool m_isfirstEnter = false;
  LifePtr<SceneActor> m_sourceActor;
  EActorControllState m_uncontrolType = EActorControllState::C_None;
  /// Its strength against super armour.
  VInt m_effectValue = VInt::MaxValue;
  /// The level under which the control is booked.
  int m_effectID = 0;
};

}  // namespace brelm
