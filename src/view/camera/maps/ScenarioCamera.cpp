/*
 * Moves the camera over the table by fingers or by timed glides, not by both in one frame. OnEnter
 * loads the tuning and the state; then onFrame either advances a glide or hands the touches to the
 * base class, which calls back DragCamera, ZoomCamera and OnClick. Drags and zooms end in
 * SetPosition, which clamps and reports the alpha. The bounds rest on tangents stored for the
 * present pitch, so SetPitch must come before SetPosition when both change. Crossing a height, or
 * arriving at a cell, can change the table's state.
 */
#include "view/camera/maps/ScenarioCamera.h"

#include "battle/sandtable/CreateHexgonMeshSys.h"
#include "battle/sandtable/ScenarioManager.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "engine/device/DeviceFacts.h"
#include "engine/render/Camera.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/calls/ScenarioCalls.h"
#include "ui/BrelmUITools.h"

namespace brelm {

namespace {

constexpr float kTablePitch = 45, kHighestPitch = 60;

float tanOfDegrees(float degrees) { return std::tan(degrees * kDegreesToRadians); }

// Glides work on local positions, so a goal in the world has to be brought into the parent's space
// first.
Vector3 inParentOf(const Transform& transform, const Vector3& point) {
  return transform.parent() ? transform.parent()->toLocalPoint(point) : point;
}

}  // namespace

bool ScenarioCamera::CanDrag() const {
  using enum EScenarioStateType;
  return m_scenarioStateType == MapView || m_scenarioStateType == MapDetail || m_scenarioStateType == StateView;
}

// In MoveToState a glide may run, though fingers have no say.
bool ScenarioCamera::CanGlide() const { return CanDrag() || m_scenarioStateType == EScenarioStateType::MoveToState; }

void ScenarioCamera::OnEnter(const Ptr<Transform>& cameraTrans, EScenarioStateType state) {
  const std::pair<float*, int> constants[] = {
      {&MouseScrollPower, 2003850}, {&MouseDragSpeed, 2003851}, {&FingerScrollPower, 2003852},
      {&FingerDragSpeed, 2003853},  {&MoveSpeed, 2003854},      {&m_minZ, 2003855},
      {&m_maxZ, 2003856},           {&m_minX, 2003857},         {&m_maxX, 2003858},
      {&m_zoomStateY, 2003865},     {&m_zoomMinY, 2003866},     {&m_zoomMaxY, 2003867},
  };
  for (const auto& [value, id] : constants) *value = ConstantsData::GetValue(id);
  m_scenarioStateType = state;
  m_camera = cameraTrans->object()->component<Camera>();
  m_touchType = ETouchType::None;
  m_exitCallback = nullptr;
  m_bMoveToCenter = m_bNeedExit = m_bUIClick = false;
  m_curTime = 0;
  m_totalTime = 1;
  setEnabled(true);
  const Ptr<Transform>& root = ScenarioManager::Instance()->mCameraAnimatorRoot;
  m_cameraInfoTs = root ? root->find("CameraInfo") : Ptr<Transform>();
  UpdateAngleInfo();
}

void ScenarioCamera::OnExit(const Delegate<void()>& callback) {
  setEnabled(true);
  m_exitCallback = callback;
  if (!CanDrag() || !m_cameraInfoTs) return ExitDone();
  m_bNeedExit = true;
  m_exitEulerAngles = transform()->rotation();
  StartGlide(inParentOf(*transform(), m_cameraInfoTs->position()));
}

void ScenarioCamera::Stop() {
  m_scenarioStateType = EScenarioStateType::Empty;
  m_exitCallback = nullptr;
  m_bMoveToCenter = m_bUIClick = m_isClick = false;
  ExitDone();
}

void ScenarioCamera::ExitDone() {
  setEnabled(false);
  m_bNeedExit = false;
  // Taken out before the call, so a callback that starts another exit keeps the one it sets.
  if (const auto callback = std::exchange(m_exitCallback, nullptr)) callback();
}

void ScenarioCamera::onFrame() {
  if (BrelmUITools::CheckClickUI() || PreUpdate()) return;
  if (CanDrag() && !m_bMoveToCenter) FingerDrag();
}

void ScenarioCamera::MoveToCenter(int x, int y, bool atOnce, bool fromUIClick) {
  if (!CanGlide()) return;
  m_bUIClick = fromUIClick;
  m_forwardPoint = {static_cast<float>(x), static_cast<float>(y)};
  // The cell ends up left of the middle, beside the window that tells about it.
  const Vector3 aside(4 * CreateHexgonMeshSys::Shared().m_hexagon_side, 0, 0);
  const Vector3 cell = inParentOf(*transform(), CreateHexgonMeshSys::Instance()->GridToWorldPosition(x, y) + aside);
  const bool keepsHeight = m_scenarioStateType == EScenarioStateType::MapDetail && (!atOnce || fromUIClick);
  const float height = keepsHeight ? transform()->localPosition().y : MiddleHeight();
  // At 45 degrees the camera looks as far ahead as it stands high: for a cell at z 0.3 and a
  // height of 0.6 it goes to z -0.3.
  const Vector3 goal(cell.x, height, cell.z - height);
  if (atOnce) {
    SetPitch(kTablePitch);
    return SetPosition(goal);
  }
  m_bMoveToCenter = true;
  m_fromAngle = transform()->localEulerAngles().x;
  StartGlide(goal);
}

void ScenarioCamera::StartGlide(const Vector3& to) {
  m_fromPosition = transform()->localPosition();
  m_toPosition = to;
  m_curTime = 0;
  // A way of 1.5 at speed 3 takes 0.5 seconds, a way of 0.3 the least of 0.2. The floor also keeps
  // the division in PreUpdate away from 0.
  m_totalTime = std::max(MoveSpeed > 0 ? Vector3::distance(m_fromPosition, to) / MoveSpeed : 0, 0.2f);
}

// True means that a glide has used up the frame, and onFrame then reads no touches. A glide to
// rest goes before one to a cell.
bool ScenarioCamera::PreUpdate() {
  if (!CanGlide() || (!m_bNeedExit && !m_bMoveToCenter)) return false;
  m_curTime += Clock::delta();
  const float t = m_curTime / m_totalTime;
  transform()->setLocalPosition(Vector3::lerp(m_fromPosition, m_toPosition, t));
  m_bNeedExit ? GlideToRest(t) : GlideToCenter(t);
  ReportAlpha();
  return true;
}

void ScenarioCamera::GlideToRest(float t) {
  transform()->setRotation(Rotation::lerp(m_exitEulerAngles, m_cameraInfoTs->rotation(), t));
  if (t >= 1 || Vector3::distance(transform()->localPosition(), m_toPosition) < 0.01f) ExitDone();
}

void ScenarioCamera::GlideToCenter(float t) {
  SetPitch(lerp(m_fromAngle, kTablePitch, t));
  if (t < 1) return;
  m_bMoveToCenter = false;
  // The new state enters this camera anew.
  const bool selects = std::exchange(m_bUIClick, false);
  if (m_scenarioStateType != EScenarioStateType::MapDetail) {
    ScenarioManager::Instance()->ChangeState(EScenarioStateType::MapDetail, false);
    EventSys::AddEventNow(EEventType::OnDisplayDungeonSelectMapUI);
  }
  if (selects) CreateHexgonMeshSys::Instance()->ClickHexagon(m_forwardPoint, true);
}

void ScenarioCamera::SetPitch(float degrees) {
  const Vector3 angles = transform()->localEulerAngles();
  transform()->setLocalEulerAngles({degrees, angles.y, angles.z});
  UpdateAngleInfo();
}

void ScenarioCamera::UpdateAngleInfo() {
  const DeviceFacts& device = DeviceFacts::current();
  const float half = m_camera->fieldOfView / 2;
  m_cameraAngleX = transform()->localEulerAngles().x;
  m_cameraAngleTan = tanOfDegrees(m_cameraAngleX);
  m_cameraAngleCos = std::cos(m_cameraAngleX * kDegreesToRadians);
  m_minAngleTan = tanOfDegrees(90 - m_cameraAngleX - half);
  m_maxAngleTan = tanOfDegrees(90 - m_cameraAngleX + half);
  m_horizontalAngleTan =
      tanOfDegrees(half * static_cast<float>(device.screenWidth) / static_cast<float>(device.screenHeight));
}

Vector3 ScenarioCamera::GetCameraPositionBounds(Vector3 position) const {
  if (!CanDrag()) return position;
  const float nearest = m_minZ - m_minAngleTan * position.y, farthest = m_maxZ - m_maxAngleTan * position.y;
  // std::clamp needs ordered limits, and a high camera can see more than the table's depth; then
  // the near limit wins. With m_minZ -0.9, m_maxZ 1, a height of 0.6 and the tangents 0.47 and
  // 2.14, z stays between about -1.18 and -0.28.
  position.z = nearest < farthest ? std::clamp(position.z, nearest, farthest) : nearest;
  const float half = m_horizontalAngleTan * std::abs(position.y / m_cameraAngleCos);
  const float left = m_minX + half, right = m_maxX - half;
  // A view wider than the table is centred: -0.93 and 1.07 give 0.07.
  position.x = left < right ? std::clamp(position.x, left, right) : (m_minX + m_maxX) / 2;
  return position;
}

void ScenarioCamera::SetPosition(const Vector3& position) {
  transform()->setLocalPosition(GetCameraPositionBounds(position));
  ReportAlpha();
}

void ScenarioCamera::ReportAlpha() const {
  ScenarioManager::Instance()->UpdateFlagAlpha(GetAlpha());
  ScenarioManager::Instance()->UpdateGridAlpha(GetAlpha());
  CSCallLua::Scenario_CameraUpdate(GetAlpha());
}

// Fades over 0.2 of height: 0.1 above the middle gives 0.5, and 0.2 above gives 0.
float ScenarioCamera::GetAlpha() const { return 1 - clamp01(5 * (transform()->localPosition().y - MiddleHeight())); }

void ScenarioCamera::DragCamera(const Vector2& delta, float speed, float) {
  if (m_bMoveToCenter) return;
  m_touchType = ETouchType::Drag;
  const Vector3 position = transform()->localPosition();
  const float scale = CanDrag() ? PixelWidth(*m_camera, position.y / m_cameraAngleCos) * speed : 0;
  // Turning about the upright axis shortens the sideways part, at pitch 45 from 10 to about 7.07,
  // and leaves the part along y as it is.
  const Vector3 way = RotateRound(Vector3(delta), 90 - m_cameraAngleX, Vector3::up) * scale;
  // The camera goes against the finger, so the table seems to go with it.
  SetPosition(position - Vector3(way.x, 0, way.y));
}

void ScenarioCamera::ZoomCamera(float zoom) {
  using enum EScenarioStateType;
  if (m_bMoveToCenter) return;
  m_touchType = ETouchType::Zoom;
  const Vector3 position = transform()->localPosition();
  const float height = std::max(std::min(position.y - zoom, m_zoomStateY), m_zoomMinY);

  EScenarioStateType next = m_scenarioStateType;
  if (m_scenarioStateType == StateView) {
    // Goes from 60 degrees at m_zoomStateY down to 45 at m_zoomMaxY; with 1.655 and 0.8, a height
    // of 1.2275 gives 52.5.
    SetPitch(lerp(kHighestPitch, kTablePitch, std::abs((m_zoomStateY - height) / (m_zoomStateY - m_zoomMaxY))));
    if (height < m_zoomMaxY) next = MapView;
  } else if (m_scenarioStateType == MapDetail) {
    if (height > MiddleHeight()) next = MapView;
  } else if (m_scenarioStateType == MapView) {
    next = height > m_zoomMaxY ? StateView : height < MiddleHeight() ? MapDetail : MapView;
  }
  // Goes along the line of sight: at 45 degrees, 0.1 lower is also 0.1 further ahead, which keeps
  // the same spot in the middle.
  SetPosition({position.x, height, position.z + (position.y - height) / m_cameraAngleTan});
  if (next != m_scenarioStateType) ScenarioManager::Instance()->ChangeState(next, false);
}

void ScenarioCamera::OnClick(const Vector3& screenPosition, bool isClick) {
  if (!isClick || m_bMoveToCenter || !CanDrag()) return;
  Vector3 point;
  const Ptr<Transform> ground = PickGround(*m_camera, screenPosition, point);
  if (!ground) return;
  const Ptr<CreateHexgonMeshSys>& grid = CreateHexgonMeshSys::Instance();
  point -= ground->position();
  const Vector2 cell = grid->PositionToGrid({point.x, point.z});
  if (!grid->CheckCanClick(cell)) return;
  // In the close view the cell is clicked at once; from the other states the camera first glides
  // there, and the arrival brings MapDetail.
  if (m_scenarioStateType == EScenarioStateType::MapDetail) return grid->ClickHexagon(cell, true);
  MoveToCenter(RoundHalfEven<int>(cell.x), RoundHalfEven<int>(cell.y), false, false);
}

}  // namespace brelm
