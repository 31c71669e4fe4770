/*
 * Runs a monster that can be driven. InitData creates the vehicle object only if the monster's
 * data allow it, and without that object nearly every other method returns at once. While the
 * model exists, UpdateLogic ticks the vehicle, offers the hero to get on when near and keeps the
 * driver at the vehicle's position. SetActorDrive hands over control, camera and buff between the
 * two actors, while HandleDrive keeps this component's own record of who drives. Death and the
 * loss of the model both end in SetDriverDown.
 */
#include "combat/damage/specials/ActorDriveComponent.h"

#include <string>
#include <utility>

#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/SceneActor.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/data/MonsterTypeEnum.h"
#include "actors/equipment/VehicleBase.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "ai/ActorBehaviorTools.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/state/ActorCreatureComponent.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/time/LockStep.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "math/VInt.h"
#include "math/VInt3.h"
#include "schema/enums/EEventType.h"

namespace brelm {

void ActorDriveComponent::InitData(const Ptr<CreateActorParam>& data) {
  // All state is cleared before the first check, so that each early return below leaves a
  // component without a vehicle, not one with the data of an earlier use.
  m_vehicle = nullptr;
  m_driverActor = nullptr;
  m_vehicleType = VehicleType::None;
  m_isDriving = m_isStayRange = false;
  if (!as<CreateMonsterParam>(data)) return Log::error("monsterParam == null");
  const MonsterData* monster = GetOwner()->GetMonsterData().get();
  if (!monster) return Log::error("monsterData == null");
  if (!monster->m_canDrive) return;
  m_vehicleType = monster->m_vehicle;
  m_vehicle = VehicleBase::Create(*monster);
}

void ActorDriveComponent::UnInitialize() {
  ActorCreatureComponent::UnInitialize();
  EventSys::RemoveHander(this);
}

void ActorDriveComponent::OnActorInst() {
  if (!m_vehicle) return;
  // Removing first keeps a second call from registering the same handlers twice.
  EventSys::RemoveHander(this);
  EventSys::AddHandler(EEventType::UI_Msg_HideOrShowPlayUI, bind(this, &ActorDriveComponent::OnHidePlayUI));
  EventSys::AddHandler(EEventType::BossComing, bind(this, &ActorDriveComponent::OnBossComing));
  m_vehicle->Init(GetOwner());
}

void ActorDriveComponent::OnActorAfterInst() {
  // Somebody may already be driving when the model arrives, and then the fire camera has to come
  // on now.
  if (m_vehicle) m_vehicle->HandleShowFireCamera(m_isDriving);
}

void ActorDriveComponent::OnActorUnInst() {
  if (!m_vehicle) return;
  EventSys::RemoveHander(this);
  m_vehicle->Release();
  if (!std::exchange(m_isDriving, false)) return;
  // Must come before SetDriverDown: with a zero offset, a HandleDrive that ends the drive puts the
  // driver exactly where the vehicle is.
  m_heroPosOffset = Vector3::zero;
  EventSys::AddEventNow(EEventType::Drive_GetOff);
  SetDriverDown();
  m_vehicle->HandleShowFireCamera(false);
  // Cleared last, because SetDriverDown still needs to know whom to set down.
  m_driverActor = nullptr;
}

void ActorDriveComponent::HandleDeath() {
  if (!m_vehicle) return;
  // After getting off, m_driverActor still names the last driver. Without this line the death of
  // an empty vehicle would set down somebody who left it long ago.
  if (!m_isDriving) m_driverActor = nullptr;
  SetDriverDown();
}

void ActorDriveComponent::SetDriverDown() {
  if (m_driverActor) SetActorDrive(*m_driverActor, *GetOwner(), false);
  // Sent with or without a driver, and so is the call that takes both tips away.
  EventSys::AddEventNow(EEventType::UI_Msg_VehicleDead, GetOwner());
  ShowTips(false, false);
}

void ActorDriveComponent::UpdateLogic(VInt deltaTime) {
  if (!m_vehicle || GetOwner()->IsDead()) return;
  m_vehicle->UpdateLogic(deltaTime);
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  // A missing hero still goes through the check, where it counts as not near, so that a tip left
  // on is taken away. A hero who is a vehicle gets no offer.
  if (!LockStep::IsOn() && (!hero || !hero->IsVehicle())) CheckTipRange();
  if (m_isDriving && m_driverActor) m_driverActor->SetPosition(GetOwner()->GetPosition());
}

void ActorDriveComponent::CheckTipRange() {
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  const bool isNear = hero && !hero->IsDead() &&
                      (hero->GetPosition() - GetOwner()->GetPosition()).length() <= m_vehicle->m_showControlTipDis;
  // Entering and leaving are told once, on the tick where the answer changes. OnStayRange starts
  // on the tick after OnEnterRange.
  if (std::exchange(m_isStayRange, isNear) != isNear) {
    ShowTips(isNear, false);
    isNear ? m_vehicle->OnEnterRange() : m_vehicle->OnExitRange();
  } else if (isNear) {
    m_vehicle->OnStayRange();
  }
}

void ActorDriveComponent::SetActorDrive(SceneActor& driver, SceneActor& vehicle, bool isDriving) {
  constexpr int kDriveBuffConstant = 2003317;
  // A shared battle has no order for it, so the others would not see it.
  if (LockStep::IsOn()) return;
  // The one that takes over control and the camera: the vehicle on getting on, the driver on
  // getting off.
  SceneActor& steered = isDriving ? vehicle : driver;
  driver.ChangeDisplayDriveState(isDriving);
  vehicle.HandleVehicleDrive(&driver, isDriving);
  GameActorMgrHelper::Instance()->ControllActorEnter(&steered, /*isPlay=*/false);
  ActorBehaviorTools::SetIdleState(&driver);
  EventSys::AddEventNow(EEventType::CardDriveVehicle, &driver, box(isDriving));
  EventSys::AddEventNow(EEventType::MSG_ChangeCameraFollowTarget, steered.viewComponent, box(false));
  EventSys::AddEventNow(EEventType::ChangeYunJingTarget);
  // Both directions look up the same constant, so that getting off removes the very buff that
  // getting on added.
  const int buffID = ConstantsData::GetIntValue(kDriveBuffConstant);
  isDriving ? Fighter::AddBuff(&driver, buffID) : driver.HanleRemoveBuff(buffID);
}

void ActorDriveComponent::HandleDrive(SceneActor* driver, bool isDriving) {
  if (!driver || driver->IsDead() || !m_vehicle) return;
  SceneActor* owner = GetOwner();
  m_driverActor = driver;
  m_isDriving = isDriving;
  // With the driver at x = 3 and the vehicle at x = 1 the offset is 2. If the vehicle then goes to
  // x = 10, the driver is set down at x = 12. The offset does not turn with the vehicle.
  if (isDriving) m_heroPosOffset = driver->GetPosition() - owner->GetPosition();
  driver->SetPosition(isDriving ? owner->GetPosition() : owner->GetPosition() + m_heroPosOffset);
  // Nobody steers the vehicle any more, so it is put into its idle state.
  if (!isDriving) ActorBehaviorTools::SetIdleState(owner);

  // HuZhanChe sends true either way, NuPao sends true only on getting off, and other types send
  // nothing.
  if (m_vehicleType == VehicleType::HuZhanChe || m_vehicleType == VehicleType::NuPao)
    EventSys::AddEvent(EEventType::ActorUpdateShowHeadBar, owner,
                       box(m_vehicleType == VehicleType::HuZhanChe || !isDriving));
  ShowTips(!isDriving, isDriving);
  m_vehicle->HandleShowFireCamera(isDriving);
  driver->HanleHideGhostByLayer(isDriving);
}

void ActorDriveComponent::HandleMove(const Vector2& axisDir, VInt3 moveDir) {
  // No check of m_vehicle is needed: m_isDriving is set only in HandleDrive, which requires one,
  // and InitData clears both together.
  if (m_isDriving) m_vehicle->HandleMove(axisDir, moveDir);
}

void ActorDriveComponent::HandleFire(const std::string& skillKey) {
  if (m_vehicle) m_vehicle->HandleFire(skillKey);
}

void ActorDriveComponent::ShowTips(bool getOn, bool getOff) {
  // Both events go out every time, so a caller always sets the whole state: two times false clears
  // both offers.
  EventSys::AddEventNow(EEventType::Drive_ShowGetOn, box(getOn), GetOwner());
  EventSys::AddEventNow(EEventType::Drive_ShowGetOff, box(getOff), GetOwner());
}

void ActorDriveComponent::OnHidePlayUI(const Ptr<Object>& hidden, const Ptr<Object>&) {
  // The fire camera goes and comes back with the play interface, but only during a drive, so that
  // showing the interface does not switch it on for an empty vehicle.
  if (m_isDriving) m_vehicle->HandleShowFireCamera(!unbox<bool>(hidden));
}

void ActorDriveComponent::OnBossComing(const Ptr<Object>& coming, const Ptr<Object>&) {
  // Holds for an empty vehicle as well as a driven one. The end of the boss's coming changes
  // nothing here.
  if (unbox<bool>(coming)) ActorBehaviorTools::SetIdleState(GetOwner());
}

}  // namespace brelm
