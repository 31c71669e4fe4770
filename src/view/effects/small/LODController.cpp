/*
 * Hides objects that are far from the camera and switches nearer ones between two levels of
 * detail. Controllers register with a single manager, which hands them the camera's position at
 * intervals, and only when it has changed; ComputeLODLevel turns a position into visibility and
 * level. Lights are handled apart from this, each measuring its own distance every frame.
 */
#include "view/effects/small/LODController.h"

#include "core/tools/M2Util.h"
#include "engine/base/ProcessState.h"
#include "engine/render/Camera.h"
#include "engine/render/lights/Light.h"
#include "engine/render/shapes/LodGroup.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

namespace {

struct LodManagerSlot {
  Ptr<LODControllerMgr> manager;
};

}  // namespace

void LODController::onStart() {
  curLodIndex = 0;
  LODControllerMgr::Instance()->Register(this);
}

void LODController::onEnable() {
  // The group is unknown until ComputeLODLevel has looked it up, hence the test.
  if (lodGroup) lodGroup->force(curLodIndex);
}

void LODController::onDestroy() {
  // Instance would create a manager just to sign off from it.
  if (const auto& manager = LODControllerMgr::InstanceIfExists()) manager->UnRegister(this);
}

void LODController::SetActive(bool state) {
  if (object()->activeSelf() == state) return;
  object()->setActive(state);
  if (state && lodGroup) lodGroup->force(curLodIndex);
}

void LODController::ComputeLODLevel(const Vector3& cameraPos) {
  const LODControllerMgr& manager = *LODControllerMgr::Instance();
  CameraDistance = Vector3::distance(cameraPos, transform()->position());
  // Exactly at the limit the object is hidden. A distance of 50 with a scale of 2 shows it below
  // 100.
  const bool isVisible = CameraDistance < distance * manager.CullingDistanceScale;
  SetActive(isVisible);
  if (!isVisible) return;

  if (!lodGroup) lodGroup = object()->component<LodGroup>();
  if (!lodGroup || !lodGroup->enabled()) return;
  const int level = CameraDistance >= lod_distance * manager.LodDistanceScale ? 1 : 0;
  // A group with a single level stays at 0, since level 1 does not exist there. An unchanged level
  // is not forced again.
  if (level == curLodIndex || level >= lodGroup->levelCount()) return;
  lodGroup->force(level);
  curLodIndex = level;
}

// ---- The manager

const Ptr<LODControllerMgr>& LODControllerMgr::InstanceIfExists() { return processState<LodManagerSlot>().manager; }

const Ptr<LODControllerMgr>& LODControllerMgr::Instance() {
  // A reference into the process-wide slot, so the assignment below is what later calls find.
  Ptr<LODControllerMgr>& manager = processState<LodManagerSlot>().manager;
  if (!manager) {
    const Ptr<SceneObject> home = SceneObject::create("LODControllerMgr");
    SceneSet::keep(home);
    manager = home->addComponent<LODControllerMgr>();
  }
  return manager;
}

void LODControllerMgr::Register(const Ptr<LODController>& controller) {
  // The newcomer is evaluated although the camera stands still.
  lastCameraPos = {};
  m_item.add(controller);
}

void LODControllerMgr::onFrame() {
  if (Clock::time() - m_timer <= m_interval) return;
  m_timer = Clock::time();

  // Looked up again whenever the camera is gone. Without one the controllers still get the last
  // known position.
  if (!cameraTrans) cameraTrans = M2Util::GetFollowCamera();
  if (cameraTrans) {
    if (cameraTrans->position() == lastCameraPos) return;
    lastCameraPos = cameraTrans->position();
  }
  for (const Ptr<LODController>& controller : walk(m_item)) {
    if (!controller) break;
    controller->OnUpdate(lastCameraPos);
  }
}

// ---- Lights

void BrelmLightLodGroup::onStart() {
  m_light = object()->component<Light>();
  // Remembered because onFrame overwrites the mask and has to restore it when the camera comes
  // back.
  if (m_light) m_originalMask = m_light->cullingMask;
  if (const Ptr<Camera> camera = Camera::main()) m_cameraTrans = camera->transform();
}

void BrelmLightLodGroup::onFrame() {
  if (!m_light || !m_cameraTrans) return;
  const float away = Vector3::distance(transform()->position(), m_cameraTrans->position());
  // A mask of 0 selects no layer, so the light shines on nothing while the component stays
  // enabled. The limit itself still counts as near.
  m_light->cullingMask = away <= static_cast<float>(m_lodDistance) ? m_originalMask : 0;
}

}  // namespace brelm
