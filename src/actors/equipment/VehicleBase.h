#pragma once
#include "Ground.h"
#include "actors/data/MonsterTypeEnum.h"
#include "engine/math/Vector2.h"
#include "math/VInt3.h"

namespace engine {
class Camera;
class SceneObject;
class Transform;
}  // namespace engine

namespace brelm {

class MonsterData;
class SceneActor;

/// What a monster that can be driven does with its driver's input. The drive component owns it and calls it. Input that
/// is not allowed just now, or needs a node that the model lacks, is dropped.
class VehicleBase : public Object {
 public:
  /// The one of the monster's `m_vehicle`, or none.
  static Ptr<VehicleBase> Create(const MonsterData& data);

  /// With each model of the actor, and when that goes.
  virtual void Init(SceneActor* vehicleActor);
  virtual void Release();
  virtual void HandleMove(const Vector2& axisDir, VInt3& moveDir) = 0;
  virtual void HandleFire(const std::string& skillKey) = 0;
  virtual void HandleShowFireCamera(bool show) = 0;
  virtual void UpdateLogic(VInt dt) = 0;
  /// The hero comes within `m_showControlTipDis`, stays, leaves.
  virtual void OnEnterRange() {}
  virtual void OnStayRange() {}
  virtual void OnExitRange() {}

  DriverType m_driverType;
  int m_controllerAI = 0;
  float m_showControlTipDis = 0;
  bool m_isInvincible = false;
  List<int> m_birthBuffInts;
  bool m_showFireCamera = false;
  /// Its Euler angles after the last turn.
  Vector3 m_angle;
  /// None for a vehicle without a view of its own.
  Ptr<Camera> m_FireCamera;
  Ptr<Transform> m_driveCameraTrans;

 protected:
  explicit VehicleBase(const MonsterData& data);

  /// Anywhere below the model, or below the given node.
  Ptr<Transform> FindNode(const std::string& path) const;
  void FindFireCamera(const Ptr<Transform>& holder);
  void SwitchToFireCamera(bool show);
  /// Below the turning node; none without that.
  Ptr<SceneObject> CreateEffect(const std::string& name) const;
  static void ReleaseEffect(Ptr<SceneObject>& effect);
  void CreateGroundTip(const std::string& name);
  void ShowGroundTip(bool show) const;
  /// As if the player had pressed the key.
  static void Fire(const std::string& skillKey);

  LifePtr<SceneActor> m_vehicleActor;
  /// The node that turns.
  Ptr<Transform> m_canMoveTrans;

 private:
  Ptr<SceneObject> m_groundFxGameObj;
};

}  // namespace brelm
