/*
 * Registers the functions through which scripts reach the sand table, the strategy map, the idle
 * battle and the main city. Most names are forwarded straight to a method of a manager; small
 * adapters stand where arguments must be converted, a camera has to be supplied or null has to be
 * handled. registerWrapSideModes is the way in: it runs the two local register functions and then
 * adds the remaining names itself. The adapters keep no state of their own, so a change made
 * through them lives in the managers and scene objects they call.
 */
#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/containers/ActorViewSightContainer.h"
#include "actors/equipment/MountSystem.h"
#include "actors/presentation/ActorMountComponent.h"
#include "battle/city/CRideNetSys.h"
#include "battle/city/MainCityBuildingManager.h"
#include "battle/idle/IdleBattleSceneManager.h"
#include "battle/sandtable/CreateHexgonMeshSys.h"
#include "battle/sandtable/ScenarioManager.h"
#include "battle/strategy/SixStateSceneManager.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/device/Input.h"
#include "engine/render/Camera.h"
#include "engine/script/ScriptTable.h"
#include "lua/interface/Families.h"
#include "lua/interface/WrapSys.h"
#include "ui/BaseUITools.h"
#include "ui/BrelmUIManager.h"
#include "ui/BrelmUITools.h"
#include "view/lighting/CWeatherSys.h"

/// The sand table, the strategy map, the idle battle, and what the main city shows.
namespace brelm {

namespace {

// ---- The sand table

void Scenario_ClickCell(int x, int y) {
  CreateHexgonMeshSys::Instance()->ClickHexagon({static_cast<float>(x), static_cast<float>(y)}, /*bMove=*/false);
}

void Scenario_JumpToCell(int x, int y) { ScenarioManager::Instance()->MoveToCenter(x, y, /*isUIClick=*/true); }

// Projects with the sand table's own camera, so the result fits what that camera shows and not the
// UI camera used by SLG_GetClickUIPoint.
Vector3 Scenario_WorldToScreenPos(const Vector3& pos) {
  return BaseUITools::WordldToScreenPos(ScenarioManager::Instance()->mCamera, pos);
}

void registerSandTable(WrapBuilder& wrapSys) {
  using Table = ScenarioManager;
  // Though the names share one prefix, clicks on cells and grid positions are served by
  // CreateHexgonMeshSys and the rest by ScenarioManager.
  wrapSys.function("Scenario_IsInScenario", forwarded<&Table::IsInScenario>)
      .function("Scenario_GetCurState", forwarded<&Table::GetCurStateID>)
      .function(
          "Scenario_GetCurCountryID", +[] { return Table::Instance()->nSelectCountry; })
      .function("Scenario_EnterViewMap", forwarded<&Table::EnterViewMap>)
      .function("Scenario_ReturnWindow", forwarded<&Table::ReturnWindow>)
      .function("Scenario_UnlockCountryResult", forwarded<&Table::UnlockCountryResult>)
      .function("Scenario_JumpToCell", &Scenario_JumpToCell)
      .function("Scenario_ClickCell", &Scenario_ClickCell)
      .function("Scenario_UnClickHexagon", forwarded<&CreateHexgonMeshSys::UnClickHexagon>)
      .function("Scenario_GetGridWorldPosition", forwarded<&CreateHexgonMeshSys::GridToWorldPosition>)
      .function("Scenario_ShowFlag", forwarded<&Table::ShowFlag>)
      .function("Scenario_ShowShield", forwarded<&Table::ShowShield>)
      .function("Scenario_HideShield", forwarded<&Table::HideShield>)
      .function("Scenario_WorldToScreenPos", &Scenario_WorldToScreenPos);
}

// ---- The strategy map

Vector3 SLG_GetClickUIPoint(const std::string& /*windowName*/, const Ptr<Transform>& trans) {
  // Only the first touch counts. With no finger down the screen's origin is used, so the caller
  // still gets a point and can't tell this case from the result.
  const Vector3 touch = Input::touches().empty() ? Vector3::zero : Vector3(Input::touches()[0].position);
  // Two changes of space: from screen to world by the UI camera, then from world into the local
  // space of trans, which has to be given.
  return required(trans.get()).toLocalPoint(BrelmUIManager::Instance()->GetUICamera()->screenToWorld(touch));
}

void registerStrategyMap(WrapBuilder& wrapSys) {
  using Map = SixStateSceneManager;
  wrapSys.function("GetGridPointAtScenePosition", forwarded<&Map::GetGridPointAtWorldPosition>)
      .function("SLG_ShowOrHideGrid", forwarded<&Map::ShowOrHideGrid>)
      .function("SLG_JumpToGrid", forwarded<&Map::JumpToGrid>)
      .function("SLG_GetSLGCameraPosition", forwarded<&Map::GetSLGCameraPosition>)
      .function("SLG_GetClickUIPoint", &SLG_GetClickUIPoint);
}

// ---- The idle battle

void SetIdleCardsAndRT(int card0, int card1, int card2, const Ptr<Transform>& widget) {
  // The order is kept and nothing is filtered: 11, 0, 12 goes on as {11, 0, 12}.
  IdleBattleSceneManager::Instance()->SetCardsAndRT({card0, card1, card2}, widget);
}

// ---- The main city, and switches of scenes

void activateBelow(const Ptr<SceneObject>& parent, std::string_view name, bool active) {
  // A null parent makes the whole call a no-op, which callers use for objects that may be absent
  // from the scene.
  if (parent) BrelmTools::SetActive(BrelmUITools::GetTrans(parent->transform(), name), active);
}

constexpr char kHerosShip[] = "zhujuechuan";

// The ship has to be in the scene here: its pointer passes through required() before activateBelow
// could skip a null.
void SetShipNuPaoActive(bool active) {
  activateBelow(&required(SceneObject::find(kHerosShip).get()), "monster_nupao", active);
}

// Here a missing ship is tolerated, since the result of find goes to activateBelow unchecked and
// is skipped there.
void SetShipNuPaoActive1(bool active) { activateBelow(SceneObject::find(kHerosShip), "monster_nupao1", active); }

// True comes back only when showing is asked for and the actor is a hero on a mount.
bool ShowCantRideIcon(SceneActor* actor, bool isShow, const Ptr<Transform>& icon) {
  // The comma hides the icon first and then yields false. This stands before the test of the
  // actor, so the icon can be hidden even when the actor is gone.
  if (!isShow) return BrelmTools::SetActive(icon, false), false;
  // The icon is left just as it was in this case, neither shown nor hidden.
  if (!actor || !actor->m_isHero() || !actor->mountComponent) return false;
  const bool isMounted = actor->mountComponent->IsMounting();
  if (icon) BaseUITools::SetPosition(icon, actor, -1, -1, HeadIconType::Tip);
  BrelmTools::SetActive(icon, isMounted);
  return isMounted;
}

void SetFightMountData(int id, int excelID, int speciesID, const List<int>& geneList, int suitGene) {
  CRideNetSys::Instance()->SendGetRideInfoReq();
  // The mount system gets the script's own arguments, not an answer to the request sent just
  // before.
  MountSystem::Instance()->SetFightMountData(id, excelID, speciesID, geneList, suitGene);
}

/// None for no list; one of another form is an error.
std::optional<List<int>> givenNumbers(const Ptr<ScriptTable>& list) {
  // No list and an empty list differ: a missing one lets the caller put in a default, while one
  // with a count of 0 stays an empty list.
  if (!list) return std::nullopt;
  // The default of -1 makes a missing count fail the same test as a negative one.
  if (!list->findTable("data") || list->get<int>("count", -1) < 0)
    throw InvalidArgument("a list of numbers needs its \"count\" and its \"data\"");
  return BrelmUITools::ConvertLuaTableToList<int>(list);
}

BaseSceneActor* FirstMonsterAround(float distance, const Ptr<ScriptTable>& idTabel, const Ptr<ScriptTable>& typeTable) {
  using enum EnumActorViewType;
  const List<int> allMonsters{static_cast<int>(Monster), static_cast<int>(Elite), static_cast<int>(Boss)};
  const auto ids = givenNumbers(idTabel);
  // Missing ids go on as a null pointer, missing types as the three kinds above. The pointer leads
  // into the local ids, so it holds only for the length of this call.
  return GameActorMgr::Instance()->GetMonsterAround(distance, ids ? &*ids : nullptr,
                                                    givenNumbers(typeTable).value_or(allMonsters));
}

}  // namespace

void WrapSys::CloseWeatherLight(bool close) {
  // The flag is turned round: close = true makes the node inactive. Without a weather object
  // nothing happens.
  activateBelow(CWeatherSys::Instance()->GetMainCityWeatherObject(), "DayNightCycle", !close);
}

void registerWrapSideModes(WrapBuilder& wrapSys) {
  registerSandTable(wrapSys);
  registerStrategyMap(wrapSys);
  wrapSys.function("IdleBattleSceneManager_OpenScene", forwarded<&IdleBattleSceneManager::OpenScene>)
      .function("IdleBattleSceneManager_SetCardsAndRT", &SetIdleCardsAndRT)
      .function("IdleBattleSceneManager_Close", forwarded<&IdleBattleSceneManager::Close>);
  wrapSys.function("ChangeMainCityBuildingModel", forwarded<&MainCityBuildingManager::SetBuildingLevel>)
      .function("ShowOrHideMainCityBuildingUpgradeFX", forwarded<&MainCityBuildingManager::ShowOrHideUpgradeFX>)
      .function("CloseWeatherLight", &WrapSys::CloseWeatherLight)
      .function("SetShipNuPaoActive", &SetShipNuPaoActive)
      .function("SetShipNuPaoActive1", &SetShipNuPaoActive1)
      .function("ShowCantRideIcon", &ShowCantRideIcon)
      .function("SetFightMountData", &SetFightMountData)
      // After the forms of the monsters' family, which take a call with two arguments.
      .function("GetMonsterAround", &FirstMonsterAround, nullptr, nullptr);
}

}  // namespace brelm
