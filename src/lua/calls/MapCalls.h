#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

class BaseSceneComponent;

/// Which map the player is on, what kind of map it is, and the ways to others. -1 where the scripts cannot say.
namespace CSCallLua {

int GetCurrentMapId();
int GetCurrentGamePlayID();
int GetCurrentMapType();
/// A BranchPassType; 0 without an answer.
int GetPassType();
/// The player stands where the server decides what happens.
bool GetIsStateSyncArea();
bool GetIsInSaftyArea();
void SetIsInSaftyArea(bool isIn);
bool MapManager_GetIsMultiActorGame();
/// How many actors may be linked; 0 without an answer.
int MapManager_GetMaxLinkNum();
bool CheckShowTacticSkill1();
bool IsWheelWarLockStepArea();

// ---- By the name of the function that knows
bool GetIsCurrentMapType(const std::string& predicate);
int GetMapValueByFuncName(const std::string& function);
int GetIntMapPropValueByFucName(const std::string& function);
void SetIntMapPropValueByFucName(const std::string& function, int value);
bool GetBoolenMapPropValueByFucName(const std::string& function);
void SetBoolenMapPropValueByFucName(const std::string& function, bool value);

// ---- All types of maps
/// Their numbers by their names.
OrderedMap<std::string, int> GetAllEnPworldMapTypes();
/// The kinds of maps, each with the numbers of its types. Kinds without any are left out.
OrderedMap<std::string, List<int>> GetAllMapTypesFromLua();

/// The part of the map's battle that is of the class, if it has one.
Ptr<BaseSceneComponent> GetSceneComponent(const Ptr<Object>& type);

// ---- Going somewhere else
/// Type -1 leaves the type to the scripts.
void GoToMap(int mapId, int mapType);
void GoToCurrMainCity();
void EnterMainCityMap();
void LeaveScene();
void BeforeUnLoadScene();

}  // namespace CSCallLua
}  // namespace brelm
