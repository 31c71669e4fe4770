/*
 * Gives scripts access to siege vehicles and mounts: who drives, how the gauges stand, getting on
 * and off, and a web query about goods. Questions about a vehicle mostly pass through vehicleOf,
 * which yields null for anything that isn't one, and the answer then becomes false or -1.
 * registerWrapVehicles adds all the names.
 */
#include "actors/equipment/MountSystem.h"
#include "actors/equipment/Vehicles.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/states/ActorStateType.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "combat/skills/plays/SpecialPlays.h"
#include "core/time/LockStep.h"
#include "lua/interface/Families.h"
#include "lua/interface/WrapSys.h"
#include "lua/interface/battle/Hero.h"
#include "net/WWWRequest.h"
#include "sdk/ServersListMgr.h"

/// Siege vehicles and mounts.
namespace brelm {
namespace {

// ---- Vehicles

VehicleBase* vehicleOf(const SceneActor* actor) {
  // An actor that calls itself a vehicle is taken to have a drive component.
  return actor && actor->IsVehicle() ? actor->driveComponent->m_vehicle.get() : nullptr;
}
// The gauge is a pointer to a member, fixed at compile time, so one body serves both the current
// and the maximum power.
template <auto gauge>
float CrossbowGauge(SceneActor* actor) {
  // The cast gives null for a missing vehicle and for one of another type alike. Both end in -1,
  // which can't be mistaken for an empty gauge of 0.
  const auto* crossbow = dynamic_cast<VehicleNuPao*>(vehicleOf(actor));
  return crossbow ? crossbow->*gauge : -1;
}

void SetActorDrive(const Ptr<SceneActor>& driver, const Ptr<SceneActor>& vehicle, bool isDriving) {
  ActorDriveComponent::SetActorDrive(*driver, *vehicle, isDriving);
}

bool CanDrive(const Ptr<SceneActor>& driver, SceneActor* vehicle) {
  // The state is tested as a set of bits: one of the three is enough to refuse.
  if (driver->StateType & (ActorStateType::Skill | ActorStateType::Damage | ActorStateType::Jump)) return false;
  // Only a vehicle that is already being driven refuses; null or an actor that isn't a vehicle
  // gives true.
  return !(vehicle && vehicle->IsVehicle() && vehicle->driveComponent->m_isDriving);
}

int GetVehicleDriverCardId(SceneActor* vehicle) {
  SceneActor* driver = vehicle && vehicle->IsVehicle() ? vehicle->driveComponent->m_driverActor.get() : nullptr;
  // No vehicle and no driver both give -1. A driver who is there has to be a card, since only
  // cards have the number asked for.
  return driver ? required(dynamic_cast<CardActor*>(driver)).m_cardID : -1;
}

// ---- Mounts

void RideOffMount() {
  constexpr int kNone = -1;
  if (hero()) RideSwitchPlay::RideSwitch(hero(), kNone, {}, kNone, /*suitId=*/0, /*bChange=*/true);
}

void CSMountGetGoodsesWWWReq(const std::string& query, const Delegate<void(const std::string&)>& callback) {
  constexpr int kTimeOut = 10;
  // The query is appended as it comes, so the script has to supply it ready encoded, in a form
  // such as a=1&b=2.
  const std::string url = concat(ServersListMgr::Instance()->GetServerDataWebAttr(), "/mount/getgoodses?", query);
  // The callback is captured by value, because the answer may arrive after this function has
  // returned.
  const auto answered = [callback](const std::string& answer) {
    // A failed request isn't reported: the callback simply isn't called, so a script must not
    // depend on hearing back.
    if (answer != WWWRequest::kFailed && callback) callback(answer);
  };
  WWWRequest::StartWWW(url, answered, nullptr, nullptr, kTimeOut);
}

}  // namespace

void WrapSys::RideOnMount() {
  // Getting on goes by way of the attack event with the key "G", not by RideSwitch as getting off
  // does. In lockstep nothing is sent.
  if (!LockStep::IsOn()) EventSys::AddEventNow(EEventType::UI_Msg_Attack, box(false), box("G"));
}

void registerWrapVehicles(WrapBuilder& wrapSys) {
  wrapSys.function("SetActorDrive", &SetActorDrive)
      .function("CanDrive", &CanDrive)
      .function(
          "GetVehicleIsInvincible",
          +[](SceneActor* actor) { return vehicleOf(actor) && vehicleOf(actor)->m_isInvincible; })
      .function("GetVehicleCurrPower", &CrossbowGauge<&VehicleNuPao::m_currPower>)
      .function("GetVehicleMaxPower", &CrossbowGauge<&VehicleNuPao::m_maxPower>)
      .function(
          "VehicleFire", +[](const Ptr<SceneActor>& actor, const std::string& key) { actor->HandleVehicleFire(key); })
      .function("GetVehicleDriverCardId", &GetVehicleDriverCardId)
      .function(
          "GetVehicleType", +[](SceneActor* actor) {
            // The type is read only after vehicleOf has found a vehicle, so the drive component is
            // there.
            return vehicleOf(actor) ? static_cast<int>(actor->driveComponent->m_vehicleType) : -1;
          });
  // m_heroOnMount is registered as a property with a getter alone; its value is worked out anew
  // when it is read.
  wrapSys.function("RideOnMount", &WrapSys::RideOnMount)
      .function("RideOffMount", &RideOffMount)
      .staticProperty(
          "m_heroOnMount", +[] { return hero() && hero()->viewComponent && hero()->viewComponent->m_isOnMount(); })
      .function("ResetUIModelShader", forwarded<&MountSystem::ResetUIModelShader>)
      .function("CSMountGetGoodsesWWWReq", &CSMountGetGoodsesWWWReq);
}

}  // namespace brelm
