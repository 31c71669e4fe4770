/*
 * Ties the parts of the strategy map to its visit: entering finds the root object and builds
 * cells, ground and borders on it, and leaving takes them down again. A change of type does both
 * within one visit. The active flag marks the visit and guards the camera calls, since root and
 * camera stay set after leaving. The rest turns cells into positions and keeps the camera on the
 * slanted map.
 */
#include "battle/strategy/SixStateSceneManager.h"

#include "core/events/EventSys.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/calls/ScenarioCalls.h"
#include "view/camera/maps/SixStateCamera.h"

namespace brelm {

void SixStateSceneManager::Init() {
  using Arg = const Ptr<Object>&;
  // The place in the array is the level, from 0 up.
  for (int level = 0; SixStateGridRange & range : m_GridRangeArray) range.Init(level++);
  EventSys::AddHandler(EEventType::SLG_ChangeType, weakly(this, [this](Arg type, Arg) { OnChangeType(toText(type)); }));
  EventSys::AddHandler(EEventType::SLG_DragSceneEnd, weakly(this, [this](Arg first, Arg second) {
                         // Both arguments must be numbers; otherwise the event is ignored.
                         if (int x = 0, y = 0; parseNumber(toText(first), x) && parseNumber(toText(second), y))
                           ClickSceneByGridPoint(x, y);
                       }));
}

void SixStateSceneManager::Update() {
  // The map has gone with its scene, and nobody has left it.
  if (m_bActive && !m_Root) OnExitScene();
  if (m_bActive) m_GridManager.Update();
}

void SixStateSceneManager::Release() {
  m_GridManager.Release();
  TakeDown();
  EventSys::RemoveHander(this);
}

// ---- A visit

void SixStateSceneManager::OnEnterScene(const Ptr<SixStateCamera>& camera, const std::string& enterType) {
  const Ptr<SceneObject> root = SceneObject::find("SLGMapRoot");
  // Leaves before any state is touched, so a failed entry starts no visit.
  if (!root) return Log::error("SixStateSceneManager::OnEnterScene not find SLGMapRoot obj at cur scene");
  mEnterType = enterType;
  m_Root = root->transform();
  m_CameraManager = camera;
  m_bActive = true;
  Build();
  EventSys::AddEventNow(EEventType::RefreshCameraEffects);
}

void SixStateSceneManager::OnExitScene() {
  m_bActive = false;
  TakeDown();
  EventSys::AddEventNow(EEventType::RefreshCameraEffects);
}

void SixStateSceneManager::OnChangeType(const std::string& enterType) {
  if (!m_bActive) return;
  // Set before Build, which hands it to the ground.
  mEnterType = enterType;
  TakeDown();
  Build();
  if (m_CameraManager) m_CameraManager->ReSetPosition();
}

void SixStateSceneManager::Build() {
  m_MaxGridSize = CSCallLua::GetSLGMaxGridSize();
  for (SixStateGridRange& range : m_GridRangeArray) range.OnEnterScene(m_Root, m_MaxGridSize);
  m_GridManager.OnEnterScene(m_Root, m_MaxGridSize);
  m_MapManager.OnEnterScene(m_Root, m_MaxGridSize, mEnterType);
  // Comes last, as it reads isLoadResDone of ranges that must have entered first.
  GridRangeResLoad();
}

void SixStateSceneManager::TakeDown() {
  m_GridManager.OnExitScene();
  m_MapManager.OnExitScene();
  for (SixStateGridRange& range : m_GridRangeArray) range.OnExitScene();
}

void SixStateSceneManager::GridRangeResLoad() {
  // Loads one level at a time: the callback comes back here and finds the next range that is not
  // done, until none is left.
  const auto next = std::ranges::find(m_GridRangeArray, false, &SixStateGridRange::isLoadResDone);
  if (next != m_GridRangeArray.end()) next->StartLoadRes([this] { GridRangeResLoad(); });
}

// ---- Geometry

Vector3 SixStateSceneManager::GetCameraPositionBounds(const Vector3& position) const {
  const float side = kSixStateCells.side * static_cast<float>(std::max(m_MaxGridSize, 0));
  const float z = std::clamp(position.z, 0.f, side * SixStateLattice::m_SinAngle);
  // The map leans to the left as z grows, so z must be clamped before x. With 100 cells a side is
  // about 273.9; at z = 133.03 the left edge is -100 and x may run to about 173.9.
  const float left = -z / SixStateLattice::m_TanAngle;
  return {std::clamp(position.x, left, left + side), position.y, z};
}

Vector3 SixStateSceneManager::GetPosPercent(const Vector3& position) const {
  // At least 1, so that a map without a size does not divide by zero. Cell 50 of 100 gives 0.5.
  const Vector2 part = kSixStateCells.FromScene(position) / static_cast<float>(std::max(m_MaxGridSize, 1));
  return {part.x, position.y, part.y};
}

Vector3 SixStateSceneManager::GetGridPointAtWorldPosition(int x, int y) const {
  const Vector3 center = GridPosToScenePosition(x, y) + m_OffsetPosition;
  if (m_Root) return m_Root->position() + center;
  Log::error("c# exception:m_Root为空");
  // Still in the space of the map, as there is no root to add.
  return center;
}

// ---- The camera

void SixStateSceneManager::JumpToGrid(int x, int y) {
  // The shift of (1, 0, 1) from the corner lands inside the cell, at about 0.64 along x and 0.46
  // along y.
  if (m_bActive && m_CameraManager) m_CameraManager->JumpToPosition(GridPosToScenePosition(x, y) + Vector3(1, 0, 1));
}

Vector3 SixStateSceneManager::GetSLGCameraPosition() const {
  return m_bActive && m_CameraManager ? m_CameraManager->GetGridPos() : Vector3::zero;
}

}  // namespace brelm
