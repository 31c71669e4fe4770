#include "battle/city/MainCityBuildingManager.h"

#include "battle/city/BuildingItem.h"
#include "core/events/EventArg.h"
#include "core/events/EventSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Scene.h"
#include "lua/calls/CityCalls.h"
#include "lua/interface/WrapSys.h"
#include "schema/tables/buildings.h"
#include "tables/TableLoader.h"
#include "view/lighting/SceneShaderController.h"

namespace brelm {

void MainCityBuildingManager::Init() {
  EventSys::AddHandler(EEventType::UI_Msg_EnterSmithy, weakly(this, &MainCityBuildingManager::OnEnterSmithy));
  EventSys::AddHandler(EEventType::UI_Msg_UnlockArea, weakly(this, &MainCityBuildingManager::OnUnlockArea));
  EventSys::AddHandler(EEventType::ChangeMainCityCollider, weakly(this, [this](EventArg, EventArg) {
                         for (const auto& [id, building] : m_BuildingDic) building->UpdateColliderAreaData();
                       }));
  EventSys::AddHandler(EEventType::SetMainCityObjects, weakly(this, [this](EventArg visible, EventArg) {
                         if (const auto flag = argFlag(visible)) BrelmTools::SetActive(m_MainScene, *flag);
                       }));
}

void MainCityBuildingManager::Update() {
  for (const auto& [id, building] : m_BuildingDic) building->Update(Clock::delta());
}

void MainCityBuildingManager::Release() { EventSys::RemoveHander(this); }

// ---- A visit

void MainCityBuildingManager::InitBuildings() {
  const List<Ptr<SceneObject>> roots = SceneSet::active()->roots();
  const auto found = std::ranges::find_if(roots, [](const auto& root) { return root->name() == "MainScene"; });
  if (found == roots.end()) return;
  m_MainScene = *found;
  ReleaseBuilding();
  for (const auto& row : TableLoader::Instance()->GetTable<ResBuildingList>()) {
    const auto building = m_BuildingDic[row->ID] = make<BuildingItem>(m_MainScene->transform(), row);
    building->SetBuildingLevel(CSCallLua::GetMainCityBuildingLevel(row->ID), /*showDissolve=*/false);
    building->ShowOrHideUpgradeFX(CSCallLua::CheckMainCityBuildingInUpOrCreate(row->ID), /*rightNow=*/true);
  }
}

bool MainCityBuildingManager::BuildingLoadDone() const {
  return std::all_of(m_BuildingDic.begin(), m_BuildingDic.end(),
                     [](const auto& entry) { return entry.second->LoadDone(); });
}

void MainCityBuildingManager::ReleaseBuilding() {
  for (const auto& [id, building] : m_BuildingDic) building->Release();
  m_BuildingDic.clear();
}

// ---- One building

void MainCityBuildingManager::SetBuildingLevel(int id, int level, bool showDissolve) {
  if (const auto building = m_BuildingDic.valueOr(id, nullptr)) building->SetBuildingLevel(level, showDissolve);
}

void MainCityBuildingManager::ShowOrHideUpgradeFX(int id, bool show) {
  if (const auto building = m_BuildingDic.valueOr(id, nullptr)) building->ShowOrHideUpgradeFX(show, /*rightNow=*/false);
}

void MainCityBuildingManager::ShowUnlockFx(int id, const Delegate<void()>& callback) {
  if (const auto building = m_BuildingDic.valueOr(id, nullptr)) building->ShowUnlockFx(callback);
}

// ---- The whole city

void MainCityBuildingManager::OnUnlockArea(const Ptr<Object>& buildingID, const Ptr<Object>&) {
  int areaID = 0;
  if (!parseNumber(toText(buildingID), areaID)) return;
  const auto row = TableLoader::Instance()->GetEntry<ResBuildingList>(areaID);
  if (!row) return;
  for (const auto& [id, building] : m_BuildingDic) building->AreaUnlock(row->area);
}

void MainCityBuildingManager::OnEnterSmithy(const Ptr<Object>& enters, const Ptr<Object>&) {
  const auto isInside = argFlag(enters);
  if (!isInside || !m_MainScene) return;
  m_MainScene->setActive(!*isInside);
  if (*isInside) return;
  WrapSys::CloseWeatherLight(false);
  ResetMainCitySceneFogColor();
}

void MainCityBuildingManager::ResetMainCitySceneFogColor() const {
  if (const auto light = m_MainScene ? m_MainScene->component<SceneShaderController>() : nullptr)
    light->ApplyModifyFog();
}

}  // namespace brelm
