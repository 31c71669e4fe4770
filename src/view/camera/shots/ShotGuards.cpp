/*
 * Guards the camera against walls between it and its target in two ways. One component casts rays
 * from above the target each frame and raises an event when the view becomes blocked or free. The
 * other moves the camera past the wall late in the frame. Both test against CameraWalls::Mask(),
 * but they share no state.
 */
#include "view/camera/shots/ShotGuards.h"

#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "view/camera/CameraWalls.h"
#include "view/camera/shots/MoveCameraEvent.h"

namespace brelm {

Ptr<SceneObject> PeerlessMoveCameraTrigger::CameraRayHitWall() const {
  // The camera and m_targetTrans must exist here; onFrame checks both before it calls.
  const Ptr<Camera> camera = object()->component<Camera>();
  const Vector3 head = m_targetTrans->position() + Vector3::up * 2;
  for (const float x : {0.0f, 1.0f}) {
    const Vector3 corner = camera->viewportToWorld({x, 1, camera->near});
    const PhysicsHit hit = PhysicsQuery::ray({head, (corner - head).normalized()},
                                             Vector3::distance(head, transform()->position()), {CameraWalls::Mask()});
    if (CameraWalls::IsTagged(hit)) return hit.collider->object();
  }
  return nullptr;
}

void PeerlessMoveCameraTrigger::onFrame() {
  const Ptr<Camera> camera = object()->component<Camera>();
  if (!camera || !camera->enabled() || !m_targetTrans) return;
  const Ptr<SceneObject> wall = CameraRayHitWall();
  // The event goes out only when blocked turns to free or back, so passing straight from one wall
  // to another raises none.
  if (std::exchange(m_triggerHit, bool(wall)) != bool(wall)) EventSys::AddEventNow(EEventType::MoveCameraHitWall, wall);
}

void CameraPositionFixer::onStart() { m_cameraOutSize = ConstantsData::GetValue(EnumConstants::Camera_CameraOutSize); }

void CameraPositionFixer::onEnable() {
  m_targetTrans = nullptr;
  for (Ptr<Transform> above = transform()->parent(); above; above = above->parent()) {
    const bool isRig = above->object()->name() == MoveCameraEvent::RigName;
    // If no ancestor is the rig, the loop ends with the topmost one as the target.
    m_targetTrans = isRig ? above->parent() : above;
    if (isRig) break;
  }
}

void CameraPositionFixer::onLateFrame() {
  if (!transform()->parent()) return;
  const Vector3 pivot = transform()->parent()->position(), forward = transform()->forward();
  const float length = m_targetTrans ? Vector3::distance(pivot, m_targetTrans->position()) : 5;
  const PhysicsHit hit = PhysicsQuery::line(pivot + forward * length, pivot, {CameraWalls::Mask()});
  if (CameraWalls::IsGround(hit)) {
    transform()->setPosition(hit.point);
  } else if (hit.collider) {
    // The line starts at the target's end. With a length of 6, a hit at 4 and an out size of 0.5,
    // the camera stands 2.5 ahead of its parent.
    transform()->setPosition(pivot + forward * std::max(0.0f, length - hit.distance + m_cameraOutSize));
  } else if (m_needResetToZero) {
    transform()->setLocalPosition(Vector3::zero);
  }
}

}  // namespace brelm
