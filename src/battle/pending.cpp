#include "battle/AutoBattleSys.h"
#include "battle/CFightInfoSys.h"
#include "battle/CompetePlay.h"
#include "battle/IdleBattleSceneManager.h"
#include "battle/MainCityBuildingManager.h"
#include "battle/ScenarioManager.h"
#include "battle/SceneActorShowCtrlSys.h"
#include "battle/SceneBaseMonsterComponent.h"

namespace brelm {

void AutoBattleSys::Init() { pending("AutoBattleSys::Init"); }
void AutoBattleSys::ResetState() { pending("AutoBattleSys::ResetState"); }

void CFightInfoSys::Init() { pending("CFightInfoSys::Init"); }
void CFightInfoSys::Clear() { pending("CFightInfoSys::Clear"); }

void CompetePlay::Init() { pending("CompetePlay::Init"); }
void CompetePlay::Clear() { pending("CompetePlay::Clear"); }

void SceneActorShowCtrlSys::Init() { pending("SceneActorShowCtrlSys::Init"); }
void SceneActorShowCtrlSys::Reset() { pending("SceneActorShowCtrlSys::Reset"); }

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

float SceneBaseMonsterComponent::loadingProgress() const {
  pending("SceneBaseMonsterComponent::loadingProgress");
  return 1;
}

}  // namespace brelm
