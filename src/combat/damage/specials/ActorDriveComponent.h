#pragma once
#include <string>

#include "actors/data/MonsterTypeEnum.h"
#include "actors/presentation/IActorInstComponent.h"
#include "combat/damage/state/ActorCreatureComponent.h"
#include "engine/math/Vector3.h"
#include "math/VInt.h"
#include "math/VInt3.h"

namespace engine {
class Vector2;
}  // namespace engine

namespace brelm {

class SceneActor;
class VehicleBase;
struct CreateActorParam;

/// Makes a monster a vehicle: offers the hero to get on, carries the driver along, passes the driver's input to the
/// vehicle object, and sets the driver down when the vehicle dies or loses its model.
class ActorDriveComponent : public ActorCreatureComponent, public IActorInstComponent {
 public:
  /// Getting on or off as a whole: with the reins, the camera and the driver's buff.
  static void SetActorDrive(SceneActor& driver, SceneActor& vehicle, bool isDriving);
  /// Nothing for a dead driver.
  void HandleDrive(SceneActor* driver, bool isDriving);
  /// Only while somebody drives.
  void HandleMove(const Vector2& axisDir, VInt3 moveDir);
  void HandleFire(const std::string& skillKey);
  void HandleDeath() override;

  void OnActorInst() override;
  void OnActorAfterInst() override;
  void OnActorUnInst() override;

  void InitData(const Ptr<CreateActorParam>& data) override;
  void UnInitialize() override;
  void UpdateLogic(VInt deltaTime) override;

  /// The present one, or the last.
  LifePtr<SceneActor> m_driverActor;
  bool m_isDriving = false;
  VehicleType m_vehicleType = VehicleType::None;
  Ptr<VehicleBase> m_vehicle;

 private:
  void SetDriverDown();
  void CheckTipRange();
  void ShowTips(bool getOn, bool getOff);
  void OnHidePlayUI(const Ptr<Object>& hidden, const Ptr<Object>&);
  void OnBossComing(const Ptr<Object>& coming, const Ptr<Object>&);

  /// Where the driver stood, seen from the vehicle.
  Vector3 m_heroPosOffset;
  bool m_isStayRange = false;
};

}  // namespace brelm
