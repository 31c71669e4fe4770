#include "map/MapTools.h"

#include "engine/base/TypeRegistry.h"
#include "lua/calls/MapCalls.h"

namespace brelm {

int MapTools::GetCurrentMapId() { return CSCallLua::GetCurrentMapId(); }
int MapTools::GetCurrentMapType() { return CSCallLua::GetCurrentMapType(); }
int MapTools::GetCurrentGamePlayID() { return CSCallLua::GetCurrentGamePlayID(); }
int MapTools::GetPassType() { return CSCallLua::GetPassType(); }

bool MapTools::IsInCity() { return CSCallLua::GetIsCurrentMapType("GetIsCityOrInSafty"); }
bool MapTools::GetIsInSaftyArea() { return CSCallLua::GetIsInSaftyArea(); }
bool MapTools::isStateSync() { return CSCallLua::GetIsStateSyncArea(); }
bool MapTools::isWordBossBattleArea() { return CSCallLua::GetIsCurrentMapType("IsInWorldBossBattleArea"); }
bool MapTools::GetBoolenMapPropValueByFucName(const std::string& function) {
  return CSCallLua::GetBoolenMapPropValueByFucName(function);
}

Ptr<BaseSceneComponent> MapTools::GetSceneComponent(std::type_index type) {
  return CSCallLua::GetSceneComponent(toValue(TypeRegistry::find(type)).object());
}

}  // namespace brelm
