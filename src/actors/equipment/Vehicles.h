#pragma once
#include <optional>

#include "actors/equipment/VehicleBase.h"
#include "engine/math/Rotation.h"

namespace brelm {

struct ActorEnterComboEvent;

/// The cart. It turns on the spot until it looks where the driver wants to go.
class VehicleHuZhanChe final : public VehicleBase {
 public:
  explicit VehicleHuZhanChe(const MonsterData& data);

  void Init(SceneActor* vehicleActor) override;
  void HandleMove(const Vector2& axisDir, VInt3& moveDir) override;
  void HandleFire(const std::string& skillKey) override { Fire(skillKey); }
  void HandleShowFireCamera(bool) override {}
  void UpdateLogic(VInt dt) override;

 private:
  const float m_rotateSpeed, m_rotateAngle, m_showGroundFxDis;
  /// Where the last input wanted it to look, while that is too far to snap to.
  std::optional<Rotation> m_targetRotate;
};

/// The crossbow cart. It only turns, and each shot costs power that comes back with time.
class VehicleNuPao final : public VehicleBase {
 public:
  explicit VehicleNuPao(const MonsterData& data);

  void Init(SceneActor* vehicleActor) override;
  void Release() override;
  void HandleMove(const Vector2& axisDir, VInt3& moveDir) override;
  void HandleFire(const std::string& skillKey) override;
  void HandleShowFireCamera(bool show) override { SwitchToFireCamera(show); }
  void UpdateLogic(VInt dt) override;

  const float m_maxPower, m_revoerPerSecond, m_attackCostPower, m_fireInterval;
  float m_currPower;
  Ptr<Transform> m_cameraNodeTrans;

 private:
  void HandleEnterCombo(const ActorEnterComboEvent& event);

  /// Degrees per second.
  const float m_chibiSpeed;
  /// Seconds since the last shot.
  float m_fireTimeCount = 0;
};

/// The catapult. The driver turns it within limits and moves an aim point over the ground; the view follows the throw.
class VehicleTouShiChe final : public VehicleBase {
 public:
  explicit VehicleTouShiChe(const MonsterData& data);

  void Init(SceneActor* vehicleActor) override;
  void Release() override;
  void HandleMove(const Vector2& axisDir, VInt3& moveDir) override;
  void HandleFire(const std::string& skillKey) override;
  void HandleShowFireCamera(bool show) override;
  void UpdateLogic(VInt dt) override;
  void OnEnterRange() override { ShowGroundTip(true); }
  void OnExitRange() override { ShowGroundTip(false); }

  /// Zero while nobody aims.
  VInt3 m_aimPoint() const;

 private:
  void Turn(float step);
  void HangCamera(const Ptr<Transform>& holder);

  const float m_minAimZ, m_maxAimZ, m_angleLimit;
  std::optional<float> m_startAngleY;
  /// They hold the camera at rest and during a throw.
  Ptr<Transform> m_mainNodeTrans, m_animNodeTrans;
  Ptr<SceneObject> m_aimGameObj;
  bool m_isInAnim = false, m_isInFire = false;
};

}  // namespace brelm
