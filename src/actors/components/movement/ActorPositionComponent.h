#pragma once
#include <optional>

#include "actors/components/SceneActorComponent.h"
#include "engine/base/SharedLogic.h"
#include "math/VInt3.h"

namespace brelm {

/// Where an actor is, twice: the view position, which its model shows, and the logic position, on which all clients of
/// a lockstep battle agree and which the view chases there. On other maps logic reads the view position.
///
/// A step is held up by the map's collision grid in lockstep battles, by the scene's walls elsewhere. One that cannot
/// be made is dropped.
class ActorPositionComponent : public SceneActorComponent {
 public:
  void Initialize() override;
  void UnInitialize() override;
  /// Puts the actor, which the move component has placed, on the ground.
  void InitData(const Ptr<CreateActorParam>& data) override;
  void OnActorOutSight() override;

  // ---- The view position

  const Vector3& GetPosition() const { return _position; }
  const Vector3& GetViewPosition() const { return _position; }
  const VInt3& GetPositionVInt() const {
    SharedLogic::check("where an actor is shown");
    return m_positionVInt;
  }
  void SetPostion(float x, float y, float z, bool syncLogicPosition) { SetPostion({x, y, z}, syncLogicPosition); }
  void SetPostion(const Vector3& position, bool syncLogicPosition);
  /// A height of 0 or less is none, and ignored.
  void SetPosY(float y);
  /// Takes over where the model is.
  void SyncViewPosition();
  void ResetIsPosChanged() { m_isPosChanged = false; }
  /// It has moved in a state in which the other clients must hear of it.
  bool NeedSyncPos() const;

  // ---- The logic position

  const VInt3& GetLogicPosition() const;
  const VInt3& GetLockStepPosition() const { return m_VectorLockStepPosition; }
  /// A height of exactly 0 keeps the old one.
  void SetLogicPosition(const VInt3& pos, bool needSyncViewPosition);
  /// Raw values.
  void SetLockStepPositon(int32_t x, int32_t y, int32_t z);
  /// It has not been set in this frame.
  bool IsStopMoveLogic() const;
  void UpdateMapActorByLogicPosition();

  // ---- Steps

  void ApplyMove(const VInt3& moveVec);
  void ApplyMoveOnLogic(const VInt3& moveDelta);
  /// The step of one tick, over the ground.
  void UpdateMoveMentLogic(VInt deltaTime, const VInt3& deltaPos);
  /// Every rendered frame the view comes nearer to the logic position.
  void LockStepUpdateMove(float deltaTime);

  // ---- The ground

  bool CanCheckFall() const;
  VInt GetGroundHeight() const;
  bool UpdateHeight(bool isMonsterJump);
  void ActorEnableCorretHeight(bool enable, bool isMonsterJump);
  bool CheckIsFallSlow() const { return false; }
  /// Lets an invisible wall show itself to the hero who runs into it.
  void CheckShowAirWallFX(const VInt3& nowPos, const VInt3& newPos);

  bool m_isPosChanged = false;
  /// The move component's.
  VInt m_radius;

 private:
  void ReloginTeamHandle(const Ptr<Object>&, const Ptr<Object>&);
  void ReportCutStep(const VInt3& step) const;
  void _ApplyMove(VInt3 moveDelta, VInt3 nowPos, bool isLogic);
  bool SlideOnGrid(const VInt3& dir, VInt length, const VInt3& nowPos, VInt3& newPos);
  bool SlideOnWalls(VInt3 dir, VInt length, const VInt3& nowPos, VInt3& newPos);
  float ChaseFactor(float deltaTime);
  float CardChaseFactor(float deltaTime);
  std::optional<VInt> GroundUnderView(bool isMonsterJump) const;

  Vector3 _position;
  /// The same point.
  VInt3 m_positionVInt;
  VInt3 m_VectorLockStepPosition;
  int m_lastMoveFrame = -1;
  /// Real times: until when the view chases, whatever the state, and when air walls were last looked for.
  double m_lerpPosDelayStopTime = -1, m_flastCheckSinceStartup = 0;
  bool m_isEnableCheckFall = true;
};

}  // namespace brelm
