/*
 * Carries a camera over the map on two nested roots: the outer one slides over the ground and
 * holds the turn, the inner one holds height and pitch. OnEnter must come first, since it builds
 * the roots and loads the tuning; OnExit gives back the light state and the field of view. In
 * between, onFrame turns touches into drags, zooms and clicks, while onLateFrame carries out a
 * jump. SetPosition lets SixStateSceneManager bound the place and tells it the result, and the
 * event SLG_CameraUpdate reports it further.
 */
#include "view/camera/maps/SixStateCamera.h"

#include "battle/strategy/SixStateSceneManager.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/lights/Environment.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"
#include "lua/calls/ScenarioCalls.h"
#include "lua/interface/WrapSys.h"
#include "ui/BrelmUITools.h"
#include "view/lighting/CWeatherSys.h"

namespace brelm {

void SixStateCamera::OnEnter(const Ptr<Transform>& cameraTrans, const std::string& enterType) {
  // A second enter without an exit changes nothing, so m_EnterFOV keeps the value from outside and
  // the light state is pushed once for each pop.
  if (std::exchange(m_bEnter, true)) return;
  cameraAngleX = 90;
  cameraAngleY = 26.533285f;
  // These constants stand in a row.
  int id = 2050074;
  // sandboxMinY takes 2050074 and FingerDragSpeed 2050080, so the order of the list must be that
  // of the ids.
  for (float* value :
       {&sandboxMinY, &sandboxMaxY, &FOV, &MouseScrollPower, &FingerScrollPower, &MouseDragSpeed, &FingerDragSpeed})
    *value = ConstantsData::GetValue(id++);

  transform()->setPosition(centerPos);
  transform()->setLocalRotation({});
  if (!m_HorizontalRoot || !m_VerticalRoot) {
    m_HorizontalRoot = SceneObject::create("HorizontalRoot", transform())->transform();
    m_VerticalRoot = SceneObject::create("VerticalRoot", m_HorizontalRoot)->transform();
  }
  m_HorizontalRoot->setLocalPosition({});
  m_HorizontalRoot->setLocalEulerAngles({0, cameraAngleY, 0});
  m_VerticalRoot->setLocalEulerAngles({cameraAngleX, 0, 0});
  SetHeight(sandboxMaxY);
  BrelmTools::SetParent(cameraTrans, m_VerticalRoot);

  m_Camera = cameraTrans->object()->component<Camera>();
  m_EnterFOV = std::exchange(m_Camera->fieldOfView, FOV);
  m_MoveToTargetPosition.reset();
  m_touchType = ETouchType::None;
  setEnabled(true);

  // The map is entered before ReSetPosition asks it to turn a grid place into one in the scene.
  SixStateSceneManager::Instance()->OnEnterScene(this, enterType);
  ReSetPosition();
  CWeatherSys::Instance()->PushRealTimeLightState(true);
  WrapSys::CloseWeatherLight(true);
  Environment::current().fog = false;
}

void SixStateCamera::OnExit() {
  if (!std::exchange(m_bEnter, false)) return;
  CWeatherSys::Instance()->PopRealTimeLightState();
  WrapSys::CloseWeatherLight(false);
  Environment::current().fog = true;
  if (m_Camera) m_Camera->fieldOfView = m_EnterFOV;
  setEnabled(false);
  SixStateSceneManager::Instance()->OnExitScene();
}

void SixStateCamera::ReSetPosition() {
  int x = 0, y = 0;
  CSCallLua::GetSLGViewCenterPoint(x, y);
  const Ptr<SixStateSceneManager>& map = SixStateSceneManager::Instance();
  m_HorizontalRoot->setLocalPosition(map->GridPosToScenePosition(x, y));
  map->DragScene(m_HorizontalRoot->localPosition());
  SLGCameraUpdate();
}

// Only notes the goal; onLateFrame does the moving, and until the goal is reached onFrame reads no
// touches.
void SixStateCamera::JumpToPosition(const Vector3& position) {
  const Vector3 away = m_HorizontalRoot->localPosition() - position;
  m_MoveVelocity = Vector3(away.x, 0, away.z).normalized();
  // A goal outside of the map would never be reached, and the fingers be locked out for good.
  m_MoveToTargetPosition = SixStateSceneManager::Instance()->GetCameraPositionBounds(position);
}

void SixStateCamera::SetPosition(const Vector3& position) {
  const Ptr<SixStateSceneManager>& map = SixStateSceneManager::Instance();
  m_HorizontalRoot->setLocalPosition(map->GetCameraPositionBounds(position));
  map->DragScene(m_HorizontalRoot->localPosition());
}

void SixStateCamera::SetHeight(float height) {
  // Pulls the camera back so that it looks at the outer root: 10 high at a pitch of 45 means 10
  // back, at 90 practically nothing.
  m_VerticalRoot->setLocalPosition({0, height, -height / std::tan(cameraAngleX * kDegreesToRadians)});
}

Vector3 SixStateCamera::GetGridPos() const {
  return SixStateSceneManager::Instance()->GetPosPercent(m_HorizontalRoot->localPosition());
}

void SixStateCamera::SLGCameraUpdate() const {
  const Vector3 place = GetGridPos();
  EventSys::AddEventNow(EEventType::SLG_CameraUpdate, box(place.x), box(place.z));
}

void SixStateCamera::DragCamera(const Vector2& delta, float speed, float) {
  m_touchType = ETouchType::Drag;
  const float distance = Vector3::distance(m_Camera->transform()->position(), m_HorizontalRoot->position());
  const Vector3 pitched = RotateRound(Vector3(delta), 90 - cameraAngleX, Vector3::up);
  // The screen's axes are turned by the yaw of the outer root, so a drag goes along the camera's
  // own sides and not along the map's axes.
  const Vector3 way = RotateRound(pitched, -cameraAngleY, Vector3::forward) * (PixelWidth(*m_Camera, distance) * speed);
  SetPosition(m_HorizontalRoot->localPosition() - Vector3(way.x, 0, way.y));
  SLGCameraUpdate();
}

void SixStateCamera::CancelDrag() {
  // FingerDrag cancels in each frame without a touch; the check of m_touchType reports the end of
  // a gesture just once.
  if (m_touchType != ETouchType::None && !m_isClick)
    SixStateSceneManager::Instance()->DragEndScene(m_HorizontalRoot->localPosition(), false);
  m_touchType = ETouchType::None;
}

void SixStateCamera::ZoomCamera(float zoom) {
  m_touchType = ETouchType::Zoom;
  SetHeight(std::max(std::min(m_VerticalRoot->localPosition().y - zoom, sandboxMaxY), sandboxMinY));
  SLGCameraUpdate();
}

void SixStateCamera::OnClick(const Vector3& screenPosition, bool isClick) {
  if (!isClick) return SixStateSceneManager::Instance()->ClickScene({}, false);
  Vector3 point;
  // The place is passed on as measured from centerPos, where OnEnter puts this object. A click
  // that meets no ground is dropped.
  if (PickGround(*m_Camera, screenPosition, point))
    SixStateSceneManager::Instance()->ClickScene(point - centerPos, true);
}

void SixStateCamera::onFrame() {
  // It goes with its scene, of which the map may outlast it.
  if (m_bEnter && m_Camera && !m_MoveToTargetPosition && !BrelmUITools::CheckClickUI()) FingerDrag();
}

void SixStateCamera::onLateFrame() {
  if (!m_bEnter || !m_Camera) return;
  m_Camera->fieldOfView = FOV;
  if (!m_MoveToTargetPosition) return;
  const Vector3 goal = *m_MoveToTargetPosition;
  SetPosition(smoothDamp(m_HorizontalRoot->localPosition(), goal, m_MoveVelocity, 0.1f, Clock::delta()));
  // Damping only creeps up to its goal, so the last 0.1 is jumped. DragEndScene gets true here and
  // false after a drag.
  if (Vector3::distance(m_HorizontalRoot->localPosition(), goal) < 0.1f) {
    m_MoveToTargetPosition.reset();
    SetPosition(goal);
    SixStateSceneManager::Instance()->DragEndScene(goal, true);
  }
  SLGCameraUpdate();
}

}  // namespace brelm
