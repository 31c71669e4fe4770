/*
 * Turns the driver's input into motion and shots for three vehicles: a cart that drives, a
 * crossbow cart that turns on the spot, and a catapult that aims at a point on the ground. The
 * input handlers change the pose or note what is wanted, and UpdateLogic does the work that runs
 * on between inputs: easing the cart round, refilling power, keeping the catapult's view on its
 * aim. Each Init calls the base first, because FindNode searches the model of the actor stored
 * there.
 */
#include "actors/equipment/Vehicles.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/components/ActorController.h"
#include "actors/components/collision/ActorCollider.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/plays/SkillState.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/settings/LayerConstants.h"
#include "core/time/TimerSys.h"
#include "engine/physics/PhysicsQuery.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {
namespace {

// Keys into ConstantsData, not amounts. The constructors read them once into const members, so a
// changed value reaches only vehicles made afterwards.
constexpr int kCartTurnRate = 2003314, kCartSnapAngle = 2003315, kCartTipReach = 2003316;
constexpr int kCrossbowPower = 2003306, kCrossbowRecovery = 2003307, kCrossbowShotCost = 2003308;
constexpr int kCrossbowTurnSpeed = 2003310, kCrossbowInterval = 2003312;
constexpr int kCatapultMinAim = 2000172, kCatapultMaxAim = 2000173, kCatapultAngle = 2000174;

}  // namespace

// ---- The cart

VehicleHuZhanChe::VehicleHuZhanChe(const MonsterData& data)
    : VehicleBase(data),
      m_rotateSpeed(ConstantsData::GetValue(kCartTurnRate)),
      m_rotateAngle(ConstantsData::GetValue(kCartSnapAngle)),
      m_showGroundFxDis(ConstantsData::GetThousandths(kCartTipReach)) {}

void VehicleHuZhanChe::Init(SceneActor* vehicleActor) {
  VehicleBase::Init(vehicleActor);
  m_canMoveTrans = FindNode("Root_node");
  CreateGroundTip("fx_pati_tishi");
}

void VehicleHuZhanChe::HandleMove(const Vector2& axisDir, VInt3& moveDir) {
  if (!m_vehicleActor) return;
  // A running skill that forbids turning drops the input whole, and moveDir goes back as it came.
  if (const auto* skill = dynamic_cast<SkillState*>(m_vehicleActor->ActiveState()); skill && !skill->CheckCanRotate())
    return;
  const Rotation heading = m_vehicleActor->GetRotation();
  m_angle = heading.eulerAngles();
  // A stick that is let go points nowhere, and not north.
  const Rotation target = moveDir == VInt3::zero ? heading : Rotation::look(moveDir.vec3());
  // With a snap angle of 30, a target 20 degrees off is taken at once and the cart drives on. One
  // 90 degrees off is only noted for UpdateLogic, and moveDir is zeroed, for the caller too, so
  // that the cart does not slide sideways while it turns.
  if (Rotation::angle(heading, target) < m_rotateAngle) {
    m_targetRotate.reset();
    m_vehicleActor->SetViewRotation(target);
  } else {
    m_targetRotate = target;
    moveDir = VInt3::zero;
  }
  if (const Ptr<ActorController> controller = m_vehicleActor->m_ActorController) {
    controller->m_MoveDir = moveDir;
    if (axisDir != Vector2::zero) controller->Move(moveDir, true);
  }
}

void VehicleHuZhanChe::UpdateLogic(VInt dt) {
  if (!m_vehicleActor || !m_vehicleActor->moveComponent || m_driverType != DriverType::Player) return;
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  const bool isDriven = m_vehicleActor->driveComponent && m_vehicleActor->driveComponent->m_isDriving;
  ShowGroundTip(hero && !hero->IsDead() && !isDriven && m_canMoveTrans &&
                Vector3::distance(hero->GetPosition(), m_canMoveTrans->position()) <= m_showGroundFxDis);
  // The target is used up here, so the turn goes on only while HandleMove keeps setting it, and
  // stops when the stick is let go. Each step covers a share of the angle that is left: at speed 5
  // and a dt of 0.02 that is a tenth, so 90 degrees shrink by 9, then by 8.1, until HandleMove
  // finds the rest small enough to snap.
  if (const auto target = std::exchange(m_targetRotate, std::nullopt))
    m_vehicleActor->SetViewRotation(
        Rotation::slerp(m_vehicleActor->GetRotation(), *target, dt.scalar() * m_rotateSpeed));
}

// ---- The crossbow cart

VehicleNuPao::VehicleNuPao(const MonsterData& data)
    : VehicleBase(data),
      m_maxPower(ConstantsData::GetValue(kCrossbowPower)),
      m_revoerPerSecond(ConstantsData::GetValue(kCrossbowRecovery)),
      m_attackCostPower(ConstantsData::GetValue(kCrossbowShotCost)),
      m_fireInterval(ConstantsData::GetValue(kCrossbowInterval)),
      m_currPower(m_maxPower),
      m_chibiSpeed(ConstantsData::GetValue(kCrossbowTurnSpeed) * 100) {}

void VehicleNuPao::Init(SceneActor* vehicleActor) {
  VehicleBase::Init(vehicleActor);
  vehicleActor->RegisterComponentEvent<ActorEnterComboEvent>(bind(this, &VehicleNuPao::HandleEnterCombo));
  m_canMoveTrans = FindNode("Root_node/dipan");
  m_cameraNodeTrans = FindNode("Root_node/dipan/bone_00/camera_node");
  FindFireCamera(m_cameraNodeTrans);
}

void VehicleNuPao::Release() {
  VehicleBase::Release();
  m_cameraNodeTrans = nullptr;
  if (m_vehicleActor)
    m_vehicleActor->UnRegisterComponentEvent<ActorEnterComboEvent>(bind(this, &VehicleNuPao::HandleEnterCombo));
}

void VehicleNuPao::HandleEnterCombo(const ActorEnterComboEvent& event) {
  // Power is charged when the combo really starts and not in HandleFire, so a key press that leads
  // to no combo costs nothing and leaves the interval running.
  if (!event.m_combo || event.m_combo->m_triggerKey != "A") return;
  m_fireTimeCount = 0;
  m_currPower -= m_attackCostPower;
}

void VehicleNuPao::HandleMove(const Vector2& axisDir, VInt3&) {
  // Only a stick that points more to a side than up or down.
  if (!m_canMoveTrans || !m_vehicleActor || std::abs(axisDir.x) <= std::abs(axisDir.y)) return;
  // The stick gives only the side: at 30 degrees per second and a delta of 0.02 the step is 0.6
  // degrees, whether x is 0.3 or 1. The check above rules out x being zero.
  m_canMoveTrans->rotate(Vector3::up, std::copysign(Clock::delta() * m_chibiSpeed, axisDir.x));
  m_angle = m_canMoveTrans->eulerAngles();
  if (m_vehicleActor->moveComponent)
    m_vehicleActor->moveComponent->RotationComponent->SetLogicRotation(m_canMoveTrans->rotation());
}

void VehicleNuPao::HandleFire(const std::string& skillKey) {
  const bool isFree = skillKey == "B";
  // Key "B" skips both checks. For other keys the interval counts from creation as well, so even
  // the first shot has to wait for it.
  if (isFree || (m_fireTimeCount >= m_fireInterval && m_currPower >= m_attackCostPower)) Fire(skillKey);
}

void VehicleNuPao::UpdateLogic(VInt dt) {
  if (m_driverType != DriverType::Player) return;
  m_currPower = std::min(m_maxPower, m_currPower + m_revoerPerSecond * dt.scalar());
  m_fireTimeCount += dt.scalar();
}

// ---- The catapult

VehicleTouShiChe::VehicleTouShiChe(const MonsterData& data)
    : VehicleBase(data),
      m_minAimZ(ConstantsData::GetValue(kCatapultMinAim)),
      m_maxAimZ(ConstantsData::GetValue(kCatapultMaxAim)),
      m_angleLimit(ConstantsData::GetValue(kCatapultAngle)) {}

void VehicleTouShiChe::Init(SceneActor* vehicleActor) {
  VehicleBase::Init(vehicleActor);
  m_canMoveTrans = FindNode("Bone_toushiqi_zongdipan");
  m_mainNodeTrans = FindNode("Root_node/Bone_toushiqi_zongdipan/camera_node/main_node");
  m_animNodeTrans = FindNode("Root_node/Bone_toushiqi_zongdipan/camera_node/anim_node");
  // Release clears the camera, so the search runs again for the next model, but not when Init is
  // merely repeated.
  if (!m_driveCameraTrans) FindFireCamera(m_mainNodeTrans);
  CreateGroundTip("fx_toushiji_tishi");
}

void VehicleTouShiChe::Release() {
  // In the middle of a throw too: the model's next user looks for the camera at its place of rest.
  HangCamera(m_mainNodeTrans);
  ReleaseEffect(m_aimGameObj);
  m_mainNodeTrans = m_animNodeTrans = nullptr;
  // Comes last because it clears m_driveCameraTrans, which HangCamera above needs.
  VehicleBase::Release();
}

void VehicleTouShiChe::HangCamera(const Ptr<Transform>& holder) {
  if (!m_driveCameraTrans || !holder) return;
  m_driveCameraTrans->setParent(holder, false);
  m_driveCameraTrans->setLocalPosition(Vector3::zero);
  m_driveCameraTrans->setLocalRotation(Rotation::identity);
}

void VehicleTouShiChe::HandleShowFireCamera(bool show) {
  HangCamera(m_mainNodeTrans);
  // Taken once and then kept. A fresh start angle at each mounting would move the limits along,
  // and the driver could work the catapult round bit by bit.
  if (!m_startAngleY && m_vehicleActor) m_startAngleY = m_vehicleActor->GetViewEulerAngelY();
  SwitchToFireCamera(show);
  ReleaseEffect(m_aimGameObj);
  if (show) m_aimGameObj = CreateEffect("fx_toushiji_miaozhun");
  if (m_aimGameObj) m_aimGameObj->transform()->setLocalPosition({0, 0, m_minAimZ});
}

VInt3 VehicleTouShiChe::m_aimPoint() const {
  return m_aimGameObj ? VInt3(m_aimGameObj->transform()->position()) : VInt3::zero;
}

void VehicleTouShiChe::HandleMove(const Vector2& axisDir, VInt3&) {
  constexpr float kDegreesPerSecond = 50, kAimUnitsPerSecond = 20;
  if (m_isInAnim || !m_vehicleActor || !m_vehicleActor->moveComponent) return;
  // Only the direction of the stick counts. For (3, 4) and a delta of 0.02 the step is (0.012,
  // 0.016), which turns the catapult by 0.6 degrees and moves the aim by 0.32 units.
  const Vector2 step = axisDir.normalized() * Clock::delta();
  if (step.x != 0) Turn(step.x * kDegreesPerSecond);
  if (step.y != 0 && m_aimGameObj) {
    Vector3 aim = m_aimGameObj->transform()->localPosition();
    aim.z = std::max(m_minAimZ, std::min(aim.z + step.y * kAimUnitsPerSecond, m_maxAimZ));
    m_aimGameObj->transform()->setLocalPosition(aim);
  }
  ActorMoveComponent& move = *m_vehicleActor->moveComponent;
  if (move.collider()) move.collider()->UpdateData(move.GetLogicPosition(), VInt3(m_vehicleActor->GetViewForward()));
  move.UpdateMapActor();
}

void VehicleTouShiChe::Turn(float step) {
  Vector3 angles = m_vehicleActor->GetViewEulerAngel();
  const float start = m_startAngleY.value_or(angles.y);
  // The remainder brings the difference into -180 to 180 degrees. With a start of 350 and a
  // current angle of 10, the plain difference of -340 would be clamped to the wrong side; the
  // remainder gives 20, and the limit is applied to that plus the step.
  const float turned = std::remainder(angles.y - start, 360.f) + step;
  angles.y = start + std::max(-m_angleLimit, std::min(turned, m_angleLimit));
  m_vehicleActor->SetViewRotation(Rotation::euler(angles));
  m_angle = m_vehicleActor->GetViewEulerAngel();
}

void VehicleTouShiChe::UpdateLogic(VInt) {
  constexpr float kHighestGround = 100;
  if (!m_showFireCamera || m_isInAnim || !m_mainNodeTrans || !m_aimGameObj) return;
  Transform& aim = *m_aimGameObj->transform();
  // The ray starts 100 above the aim and is 200 long, so it finds ground up to 100 higher or
  // lower. Without a hit the aim keeps its height, and the view still turns to it.
  const PhysicsHit ground =
      PhysicsQuery::ray(Ray(aim.position() + Vector3::up * kHighestGround, -Vector3::up), 2 * kHighestGround,
                        {static_cast<uint32_t>(LayerConstants::GroundLayerMask())});
  if (ground.collider) aim.setPosition(ground.point);
  m_mainNodeTrans->lookAt(aim.position());
}

void VehicleTouShiChe::HandleFire(const std::string& skillKey) {
  constexpr float m_animTime = 1.5f, m_fireTime = 5;
  if (!m_driveCameraTrans || m_isInFire) return;
  // Two spans start here: m_isInAnim blocks aiming until 1.5, when the camera returns to rest, and
  // m_isInFire blocks the next throw until 5. Both are set before the event goes out, so a handler
  // that fires again is turned away.
  m_isInFire = m_isInAnim = true;
  HangCamera(m_animNodeTrans);
  const auto endThrow = [this](int) {
    HangCamera(m_mainNodeTrans);
    m_isInAnim = false;
  };
  TimerSys::Instance()->AddTimerEventByLeftTime(weakly(this, endThrow), m_animTime, true);
  TimerSys::Instance()->AddTimerEventByLeftTime(weakly(this, [this](int) { m_isInFire = false; }), m_fireTime, true);
  Fire(skillKey);
}

}  // namespace brelm
