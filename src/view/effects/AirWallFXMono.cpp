/*
 * Shows two effects where a box wall is touched, and takes them away some time later.
 * ShowAirWallFX measures the wall, works out the spot from its centre line and the touch, and asks
 * for both effects, which load asynchronously and are then only moved by further touches.
 * m_needUpdate says whether they are wanted: it lets the clock in onFrame run and decides whether
 * a late load is kept.
 */
#include "view/effects/AirWallFXMono.h"

#include <utility>

#include "core/text/TextData.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/calls/WindowCalls.h"
#include "math/geometry/MathUtil.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "schema/tables/buildings.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

constexpr float kAirWallSeconds = 3;
constexpr int kUnlockHintText = 1028211;

}  // namespace

void AirWallFXMono::ShowAirWallFX(const Vector3& position) {
  const Ptr<BoxCollider> box = object()->component<BoxCollider>();
  if (!box) return;
  MeasureWall(*box);
  m_hitPosition = MathUtil::Perpendicular(m_centerPos1, m_centerPos2, position);
  // The centre line runs along the foot of the box, so the height comes from the touch.
  m_hitPosition.y = position.y;
  m_duration = 0;
  // This must be set before Show: a load that arrives while it is false destroys its instance.
  m_needUpdate = true;
  Show(m_wallFX);
  // Switched on anew, it plays again.
  if (m_hitFX.object) m_hitFX.object->setActive(false);
  Show(m_hitFX);
  TellCondition();
}

void AirWallFXMono::MeasureWall(const BoxCollider& box) {
  const Vector3 half = Vector3::scale(box.size, transform()->localScale()) / 2;
  const auto corner = [&](float x, float z) {
    return transform()->toWorldPoint(box.center + Vector3(x * half.x, -half.y, z * half.z));
  };
  const Vector3 c0 = corner(1, 1), c1 = corner(-1, 1), c2 = corner(-1, -1), c3 = corner(1, -1);
  const bool runsAlongX = Vector3::distance(c0, c1) > Vector3::distance(c2, c1);
  m_rotation = Rotation::look((runsAlongX ? c0 : c2) - c1).eulerAngles().y + 90;
  // The two points are the middles of the short sides. An unturned, unscaled box of 10 by 1 around
  // the origin gives x 5 and -5, both with z 0.
  m_centerPos1 = (c0 + (runsAlongX ? c3 : c1)) / 2;
  m_centerPos2 = (c2 + (runsAlongX ? c1 : c3)) / 2;
}

void AirWallFXMono::Show(Effect& effect) {
  if (effect.object) return Place(effect);
  // A touch during a load starts no second one; on arrival the instance is placed at the latest
  // m_hitPosition.
  if (std::exchange(effect.isLoading, true)) return;
  // Both hold the component, and with it the effect's record.
  const InitializeInstanceCallback arrive = [this, held = Ptr<Component>(this), &effect](
                                                const Ptr<InstanceObject>& instance, const Ptr<Object>&) {
    effect.isLoading = false;
    if (!held || !m_needUpdate) return ResourceMgr::DestroyInstance(instance);
    effect.object = instance->m_GameObject;
    effect.object->transform()->setLocalScale(Vector3::one);
    // Scale and yaw are set only on arrival; later touches just move the effect.
    effect.object->transform()->setEulerAngles({0, m_rotation, 0});
    Place(effect);
  };
  const auto fail = [held = Ptr<Component>(this), &effect](const std::string&, const Ptr<Object>&) {
    // Lets the next touch try again.
    effect.isLoading = false;
  };
  ResourceMgr::CreateInstanceAsync(RessType::RT_SkillItem, effect.name, arrive, nullptr, fail);
}

void AirWallFXMono::Place(const Effect& effect) const {
  effect.object->setActive(true);
  effect.object->transform()->setPosition(m_hitPosition + Vector3::up * effect.lift);
}

void AirWallFXMono::onFrame() {
  if (!m_needUpdate) return;
  m_duration += Clock::delta();
  if (m_duration > kAirWallSeconds) Hide();
}

void AirWallFXMono::Hide() {
  // Loads still on their way are destroyed on arrival because of this. Shown objects are taken out
  // of their records below, so a second Hide finds nothing to destroy.
  m_needUpdate = false;
  for (Effect* effect : {&m_hitFX, &m_wallFX}) {
    if (const Ptr<SceneObject> shown = std::exchange(effect->object, nullptr)) ResourceMgr::DestroyInstance(shown);
  }
}

void AirWallFXMono::TellCondition() const {
  if (!m_buildingData) return;
  ResBuildingID unbuilt;
  // Only the type is filled in; the rest of the key keeps its defaults.
  unbuilt.type = m_buildingData->ID;
  const auto upgrade = TableLoader::Instance()->GetEntry<ResBuildingUpList>(unbuilt);
  if (!upgrade || upgrade->conditionID.empty()) return;
  if (const auto condition = TableLoader::Instance()->GetEntry<ResBuildingConditionList>(upgrade->conditionID[0]))
    CSCallLua::AddHintTips(TextData::GetText(kUnlockHintText, {condition->conditionText.str()}));
}

}  // namespace brelm
