#include "map/SceneDataCenter.h"

#include "actors/data/MonsterCreatureTemplateMgr.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/MapCalls.h"
#include "lua/calls/ScenarioCalls.h"
#include "schema/tables/maps.h"
#include "tables/TableLoader.h"

namespace brelm {

namespace {

Ptr<ResScenarioID> currentScenario() {
  const CacheLuaVariable& level = CacheLuaVariable::Shared();
  return make<ResScenarioID>(level.m_currentMapTableId, level.m_currentMapDiff);
}

}  // namespace

Ptr<ResScenario> SceneDataCenter::GetCurrentMapResScenario() {
  if (m_currResScenario) return m_currResScenario;
  const std::string table = concat("ResScenarioList_", CSCallLua::WorldEventSys_GetSeasonID());
  return m_currResScenario = as<ResScenario>(TableLoader::Instance()->GetEntry(*currentScenario(), table));
}

Ptr<ResScenarioBasic> SceneDataCenter::GetCurrentMapResScenarioBasic() {
  if (m_currResScenarioBasic) return m_currResScenarioBasic;
  return m_currResScenarioBasic = TableLoader::Instance()->GetEntry<ResScenarioBasicList>(*currentScenario());
}

Ptr<ResMapType> SceneDataCenter::GetCurrentMapResMapType() {
  if (m_resMapType || !GetCurrentMapResScenarioBasic()) return m_resMapType;
  return m_resMapType = TableLoader::Instance()->GetEntry<ResMapTypeList>(m_currResScenarioBasic->maptypeID);
}

Ptr<brelm_resource::map> SceneDataCenter::GetCurrentMap() {
  if (m_currentMap) return m_currentMap;
  return m_currentMap =
             TableLoader::Instance()->GetEntry<ResMapList>(CSCallLua::GetMapValueByFuncName("GetCurrentLevelId"));
}

void SceneDataCenter::Clear() {
  m_currResScenario = nullptr;
  m_currResScenarioBasic = nullptr;
  m_resMapType = nullptr;
  m_currentMap = nullptr;
  MonsterCreatureTemplateMgr::Instance()->Clear();
}

}  // namespace brelm
