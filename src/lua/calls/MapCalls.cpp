/*
 * Asks the scripts' MapManager about the current map and orders changes of map; one question goes
 * to WheelWarSystem instead. Some functions fix the name of the script function, others take it
 * from the caller. The two table readers turn script tables into ordered maps and filter out
 * entries of the wrong kind.
 */
#include "lua/calls/MapCalls.h"

#include "battle/BaseSceneComponent.h"
#include "lua/calls/Ask.h"

namespace brelm::CSCallLua {

int GetCurrentMapId() { return Ask<v_i>("MapManager", "GetCurrentMapId", -1); }
int GetCurrentGamePlayID() { return Ask<v_i>("MapManager", "GetCurGamePlayID", -1); }
int GetCurrentMapType() { return Ask<v_i>("MapManager", "GetCurrentMapType", -1); }
int GetPassType() { return Ask<v_i>("MapManager", "GetPassType", 0); }
bool GetIsStateSyncArea() { return Ask<v_b>("MapManager", "GetIsStateSyncArea", false); }
bool GetIsInSaftyArea() { return Ask<v_b>("MapManager", "GetIsInSaftyArea", false); }
void SetIsInSaftyArea(bool isIn) { Tell<b_v>("MapManager", "SetIsInSaftyArea", isIn); }
bool MapManager_GetIsMultiActorGame() { return Ask<v_b>("MapManager", "GetIsMultiActorGame", false); }
int MapManager_GetMaxLinkNum() { return Ask<v_i>("MapManager", "GetMaxLinkNum", 0); }
bool CheckShowTacticSkill1() { return Ask<v_b>("MapManager", "CheckNeedShowTacticSkill", false); }
bool IsWheelWarLockStepArea() { return Ask<ltb_b>("WheelWarSystem", "IsWheelWarLockStepArea", false); }

// The caller's text is the name of the script function itself, which must take no argument and
// return a bool. A name that yields no answer reads as false.
bool GetIsCurrentMapType(const std::string& predicate) { return Ask<v_b>("MapManager", predicate, false); }
int GetMapValueByFuncName(const std::string& function) { return Ask<v_i>("MapManager", function, -1); }
// Makes the same call as GetMapValueByFuncName. A real value of -1 looks the same as no answer.
int GetIntMapPropValueByFucName(const std::string& function) { return Ask<v_i>("MapManager", function, -1); }
// Needs the name of a script function that takes an int; the name used for reading belongs to a
// function without arguments.
void SetIntMapPropValueByFucName(const std::string& function, int value) { Tell<i_v>("MapManager", function, value); }
bool GetBoolenMapPropValueByFucName(const std::string& function) { return Ask<v_b>("MapManager", function, false); }
void SetBoolenMapPropValueByFucName(const std::string& function, bool value) {
  Tell<b_v>("MapManager", function, value);
}

OrderedMap<std::string, int> GetAllEnPworldMapTypes() {
  OrderedMap<std::string, int> types;
  const Ptr<ScriptTable> table = AskTable<v_ltb>("MapManager", "GetAllMapTypeEnums");
  if (!table) return types;
  table->each([&](const Value& name, const Value& number) {
    // Entries whose key is not text, such as those of a plain list, have no name and are skipped.
    if (name.kind() == Value::Kind::Text) types[name.text()] = Convert<int>::from(number);
  });
  return types;
}

OrderedMap<std::string, List<int>> GetAllMapTypesFromLua() {
  OrderedMap<std::string, List<int>> kinds;
  const Ptr<ScriptTable> table = AskTable<v_ltb>("MapManager", "GetAllMapTypeList");
  if (!table) return kinds;
  table->each([&](const Value& name, const Value& types) {
    if (name.kind() != Value::Kind::Text) return;
    List<int> numbers;
    // A value that is no table gives null here, so its list stays empty and the kind is dropped
    // below.
    if (const auto list = as<ScriptTable>(boxed(types))) {
      list->each([&](const Value& key, const Value& number) {
        // Takes only entries with integer keys, so named fields inside a kind do not end up among
        // its types.
        if (key.kind() == Value::Kind::Integer) numbers.add(Convert<int>::from(number));
      });
    }
    // From A = {1, 2} and B = {} only A is kept, with 1 and 2.
    if (!numbers.empty()) kinds[name.text()] = numbers;
  });
  return kinds;
}

Ptr<BaseSceneComponent> GetSceneComponent(const Ptr<Object>& type) {
  // The answer arrives as a plain object; as narrows it to the component class, and the result may
  // be null.
  return as<BaseSceneComponent>(Ask<o_o>("MapManager", "GetSceneComponent", nullptr, type));
}

void GoToMap(int mapId, int mapType) {
  // GoToMap(7, -1) calls EnterMap with 7, while GoToMap(7, 2) calls EnterMapByIdAndType with both.
  // Type 0 is passed on like other types. Both script functions return a bool, which Tell drops.
  if (mapType == -1) {
    Tell<i_b>("MapManager", "EnterMap", mapId);
  } else {
    Tell<i_i_b>("MapManager", "EnterMapByIdAndType", mapId, mapType);
  }
}
void GoToCurrMainCity() { Tell<v_v>("MapManager", "GoToCurrMainCity"); }
void EnterMainCityMap() { Tell<v_v>("MapManager", "EnterMainCityMap"); }
void LeaveScene() { Tell<v_v>("MapManager", "LeaveScene"); }
void BeforeUnLoadScene() { Tell<v_v>("MapManager", "BeforeUnLoadScene"); }

}  // namespace brelm::CSCallLua
