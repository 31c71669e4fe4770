#include "battle/IdleBattleSceneManager.h"
#include "battle/MainCityBuildingManager.h"
#include "battle/ScenarioManager.h"

namespace brelm {

void IdleBattleSceneManager::Init() { pending("IdleBattleSceneManager::Init"); }
void IdleBattleSceneManager::OnSceneRelease() { pending("IdleBattleSceneManager::OnSceneRelease"); }

void ScenarioManager::Init() { pending("ScenarioManager::Init"); }
void ScenarioManager::HideSceneMainRootChildren() { pending("ScenarioManager::HideSceneMainRootChildren"); }

void MainCityBuildingManager::Init() { pending("MainCityBuildingManager::Init"); }
void MainCityBuildingManager::InitBuildings() { pending("MainCityBuildingManager::InitBuildings"); }
bool MainCityBuildingManager::BuildingLoadDone() const {
  pending("MainCityBuildingManager::BuildingLoadDone");
  return true;
}
void MainCityBuildingManager::ReleaseBuilding() { pending("MainCityBuildingManager::ReleaseBuilding"); }

}  // namespace brelm
