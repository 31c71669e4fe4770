#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"
#include "net/lockstep/CFrameData.h"
#include "view/camera/follow/FightCameraPara.h"

namespace engine {
class Transform;
}  // namespace engine

namespace brelm {

class SceneActor;

/// Whom the follow camera follows, and whom it keeps in view. Points and directions are in the space in which the
/// camera works: the world, or the moving platform that the actor stands on.
class CameraTarget {
 public:
  CameraTarget();
  CameraTarget(const CameraTarget&) = delete;
  ~CameraTarget();

  /// None too while it has no body to follow.
  SceneActor* actor() const;
  void Follow(SceneActor* actor);
  void Forget() { _target = nullptr; }
  /// Falls back on the hero. False for a fixed camera.
  bool CheckTarget();
  bool IsInState(int stateType) const;
  bool IsRiding() const;
  /// The platform, or none.
  Ptr<Transform> Space() const;
  Vector3 ToWorld(const Vector3& point) const;
  void UpdatePendant();
  bool HasChangedSpace() const { return m_isPendant != m_lastIsPendant; }

  /// Its feet or its saddle, and where it looks; a fixed camera has these from the map.
  Vector3 FocusPoint() const;
  Vector3 Forward() const;
  void ForgetFocusPoint() { _focusPoint.Dirty(); }

  /// Asks the scripts which enemy is locked.
  void CheckLockTarget();
  /// An enemy is locked, and the hero has not seized him: whom he holds moves with him.
  bool HasFreeLockTarget() const;
  Vector3 LockTargetPosition() const { return _m_lockTargetPosition.ReturnValue(); }

  /// Follows the next boss, then the next elite. After the last it is the usual one again, and the answer false.
  bool ChooseNextOfNote();
  void ForgetChosen();

  /// What the map asks for, for the kind of camera that it is now; or none.
  const Ptr<FightCameraPara>& fightCameraPara() const {
    return m_isFixPos ? framings.m_fixCamera : framings.m_moveCamera;
  }
  FightCameraParaMgr framings;
  bool m_isFixPos = false;

  /// The usual one, and a boss or elite that the player has chosen in its place.
  LifePtr<SceneActor> sceneActor, m_recordCameraTarget;
  LifePtr<SceneActor> m_lockTarget;
  bool m_isPendant = false, m_lastIsPendant = false;
  /// Half the height of its model.
  float m_targetHeightOffset = 0;
  float m_rideFocusOffset = 0, m_rideFocusAngleOffset = 0;

 private:
  Vector3 FindFocusPoint() const;

  LifePtr<SceneActor> _target;
  OrderedSet<int64_t> m_cameraControlTargetSet;
  CFrameData<Vector3> _focusPoint, _m_targetForward, _m_lockTargetPosition;
};

}  // namespace brelm
