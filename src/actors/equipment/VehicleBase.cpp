/*
 * Holds what the drivable vehicles share: Create picks the kind from the monster's data, and the
 * protected methods are building blocks that the kinds call from their own Init and input
 * handlers. A kind has to set m_canMoveTrans before it makes effects, because CreateEffect hangs
 * them below that node and gives none without it. SwitchToFireCamera always treats the fire camera
 * and the follow camera as a pair, turning post effects on for one and off for the other.
 */
#include "actors/equipment/VehicleBase.h"

#include "actors/SceneActor.h"
#include "actors/data/MonsterData.h"
#include "actors/equipment/Vehicles.h"
#include "core/events/EventSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/interface/WrapQuality.h"
#include "resources/ResourceMgr.h"
#include "view/camera/follow/FollowCamera.h"

namespace brelm {
namespace {

/// Depth first, trying the path at each node.
Ptr<Transform> findPathBelow(const Ptr<Transform>& node, std::string_view path) {
  // Nothing to search counts as nothing found, so callers may pass a holder that the model lacks.
  if (!node) return nullptr;
  if (const Ptr<Transform> found = node->find(path)) return found;
  for (int i = 0; i < node->childCount(); ++i) {
    if (const Ptr<Transform> found = findPathBelow(node->child(i), path)) return found;
  }
  return nullptr;
}

}  // namespace

Ptr<VehicleBase> VehicleBase::Create(const MonsterData& data) {
  switch (data.m_vehicle) {
    case VehicleType::NuPao:
      return make<VehicleNuPao>(data);
    case VehicleType::HuZhanChe:
      return make<VehicleHuZhanChe>(data);
    case VehicleType::TouShiChe:
      return make<VehicleTouShiChe>(data);
    default:
      return nullptr;
  }
}

VehicleBase::VehicleBase(const MonsterData& data) : m_driverType(data.m_controller) {
  // Without a driver the defaults stay: no buffs, not invincible, a tip distance of 0.
  if (m_driverType == DriverType::None) return;
  if (m_driverType == DriverType::Player) m_showControlTipDis = data.m_showControlTipDis;
  if (m_driverType == DriverType::AI) m_controllerAI = data.m_controllerAI;
  m_birthBuffInts = data.m_birthBuffInts;
  m_isInvincible = data.m_isInvincible;
}

void VehicleBase::Init(SceneActor* vehicleActor) { m_vehicleActor = vehicleActor; }

void VehicleBase::Release() {
  // The model goes to the next vehicle, and the player must not be left looking through it.
  if (m_showFireCamera) SwitchToFireCamera(false);
  ShowGroundTip(false);
  ReleaseEffect(m_groundFxGameObj);
  // Cleared only now, since SwitchToFireCamera above still needs the camera and its node.
  // m_vehicleActor stays set; VehicleNuPao::Release relies on that to unregister its event after
  // this method.
  m_canMoveTrans = m_driveCameraTrans = nullptr;
  m_FireCamera = nullptr;
}

Ptr<Transform> VehicleBase::FindNode(const std::string& path) const {
  const Ptr<SceneObject> model = m_vehicleActor ? m_vehicleActor->gameObject() : nullptr;
  return model ? findPathBelow(model->transform(), path) : nullptr;
}

void VehicleBase::FindFireCamera(const Ptr<Transform>& holder) {
  m_driveCameraTrans = findPathBelow(holder, "FireCamera");
  m_FireCamera = m_driveCameraTrans ? BrelmTools::GetOrAddComponent<Camera>(m_driveCameraTrans->object()) : nullptr;
}

void VehicleBase::SwitchToFireCamera(bool show) {
  m_showFireCamera = show;
  WrapQuality::EnableCameraPostEffects(m_FireCamera, show);
  WrapQuality::EnableCameraPostEffects(FollowCamera::Shared().m_Camera, !show);
  BrelmTools::SetActive(m_driveCameraTrans, show);
}

Ptr<SceneObject> VehicleBase::CreateEffect(const std::string& name) const {
  if (!m_canMoveTrans) return nullptr;
  return ResourceMgr::GetInstantiateAsset(RessType::RT_SkillItem, name, RessStorgeType::RST_Always, m_canMoveTrans);
}

void VehicleBase::ReleaseEffect(Ptr<SceneObject>& effect) {
  // The field is emptied before the call, so a second release cannot give back the same instance
  // again.
  ResourceMgr::DestroyInstance(std::exchange(effect, nullptr));
}

void VehicleBase::CreateGroundTip(const std::string& name) {
  // Without this, a second call would overwrite the handle of the first tip, which could then no
  // longer be released.
  if (m_groundFxGameObj) return;
  m_groundFxGameObj = CreateEffect(name);
  ShowGroundTip(false);
}

void VehicleBase::ShowGroundTip(bool show) const { BrelmTools::SetActive(m_groundFxGameObj, show); }

void VehicleBase::Fire(const std::string& skillKey) {
  constexpr bool kIsRelease = false;
  EventSys::AddEventNow(EEventType::UI_Msg_Attack, box(kIsRelease), box(skillKey));
}

}  // namespace brelm
