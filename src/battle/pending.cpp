/*
 * Defines methods of five scene and map managers that pass their own qualified name to pending()
 * and use neither their arguments nor any member. Those with a result then return a fixed value.
 * They share no state, so the order in which they are called makes no difference here. The names
 * are plain string literals, so renaming a method means changing its text by hand as well.
 */
#include "battle/CreateHexgonMeshSys.h"
#include "battle/IdleBattleSceneManager.h"
#include "battle/MainCityBuildingManager.h"
#include "battle/ScenarioManager.h"
#include "battle/SixStateSceneManager.h"

namespace brelm {

void IdleBattleSceneManager::Init() { pending("IdleBattleSceneManager::Init"); }
void IdleBattleSceneManager::OnSceneRelease() { pending("IdleBattleSceneManager::OnSceneRelease"); }

void ScenarioManager::Init() { pending("ScenarioManager::Init"); }
void ScenarioManager::HideSceneMainRootChildren() { pending("ScenarioManager::HideSceneMainRootChildren"); }

void MainCityBuildingManager::Init() { pending("MainCityBuildingManager::Init"); }
void MainCityBuildingManager::InitBuildings() { pending("MainCityBuildingManager::InitBuildings"); }
// With true, a caller that waits for the buildings goes on at its first question.
bool MainCityBuildingManager::BuildingLoadDone() const {
  pending("MainCityBuildingManager::BuildingLoadDone");
  return true;
}
void MainCityBuildingManager::ReleaseBuilding() { pending("MainCityBuildingManager::ReleaseBuilding"); }

// Each cell gets the same value, so the result cannot tell two cells apart.
Vector3 CreateHexgonMeshSys::GridToWorldPosition(int, int) const {
  pending("CreateHexgonMeshSys::GridToWorldPosition");
  return {};
}
// This does not undo GridToWorldPosition: whatever the position, the answer is one and the same
// grid value.
Vector2 CreateHexgonMeshSys::PositionToGrid(const Vector2&) const {
  pending("CreateHexgonMeshSys::PositionToGrid");
  return {};
}
// The empty braces make a bool false, so no position counts as one that can be clicked.
bool CreateHexgonMeshSys::CheckCanClick(const Vector2&) const {
  pending("CreateHexgonMeshSys::CheckCanClick");
  return {};
}
void CreateHexgonMeshSys::ClickHexagon(const Vector2&, bool) { pending("CreateHexgonMeshSys::ClickHexagon"); }
void CreateHexgonMeshSys::Init() { pending("CreateHexgonMeshSys::Init"); }

void ScenarioManager::OnEnter(int) { pending("ScenarioManager::OnEnter"); }
void ScenarioManager::OnExit() { pending("ScenarioManager::OnExit"); }
void ScenarioManager::ChangeState(EScenarioStateType, bool) { pending("ScenarioManager::ChangeState"); }

void SixStateSceneManager::OnEnterScene(const Ptr<SixStateCamera>&, const std::string&) {
  pending("SixStateSceneManager::OnEnterScene");
}
void SixStateSceneManager::OnExitScene() { pending("SixStateSceneManager::OnExitScene"); }
// As with the two position methods below, the result does not depend on the input.
Vector3 SixStateSceneManager::GridPosToScenePosition(int, int) const {
  pending("SixStateSceneManager::GridPosToScenePosition");
  return {};
}
Vector3 SixStateSceneManager::GetCameraPositionBounds(const Vector3&) const {
  pending("SixStateSceneManager::GetCameraPositionBounds");
  return {};
}
Vector3 SixStateSceneManager::GetPosPercent(const Vector3&) const {
  pending("SixStateSceneManager::GetPosPercent");
  return {};
}
void SixStateSceneManager::DragScene(const Vector3&) { pending("SixStateSceneManager::DragScene"); }
void SixStateSceneManager::DragEndScene(const Vector3&, bool) { pending("SixStateSceneManager::DragEndScene"); }
void SixStateSceneManager::ClickScene(const Vector3&, bool) { pending("SixStateSceneManager::ClickScene"); }
void SixStateSceneManager::Init() { pending("SixStateSceneManager::Init"); }

}  // namespace brelm
