#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

struct ScenarioHexagonInfo;
struct ScenarioLastPlayLevelInfo;

/// The story map, whose countries are made of hexagonal cells, the dungeons behind its cells, and the strategy map with
/// its grid of lands. Values that are passed to be filled stay as they are when the scripts give none.
namespace CSCallLua {

// ---- The dungeon that the player is in
/// The scenario of the current map, -1 without an answer.
int ScenarioSys_GetCurrentMapTableID();
/// 1 without an answer.
int ScenarioSys_GetCurrentMapDiff();
int ScenarioSys_GetScenarioEventMonsterLevelById(int scenarioId);
/// Seconds since it began, -1 without an answer.
int ScenarioSys_GetFubenTime();
bool IsLimitDungeon();
bool IsFubenTrial();
bool GetTargetIsFinished(int challengeId);
bool CheckCardIsPick(int cardId);
/// The items that may drop, each once.
List<int> ScenarioSys_GetDropList();
std::string ScenarioSys_GetDamageCheckID();
void ScenarioSys_ExitScenario();
/// -1 without an answer.
int WorldEventSys_GetSeasonID();

// ---- Cells of the story map
/// Adds the cells of the country to the list.
void GetScenarioListByCountry(int country, List<Ptr<ScenarioHexagonInfo>>& cells);
/// The same for those of another player.
void GetScenarioListByCountryAndPlayerID(int country, int64_t playerId, List<Ptr<ScenarioHexagonInfo>>& cells);
bool Scenario_CheckClickCell(int country, int x, int y);
bool Scenario_CheckClickPlayerCell(int x, int y, int64_t playerId);
void Scenario_ClickHexagonCell(int country, int x, int y);
void Scenario_GetNewOpen(int country, int& x, int& y);
Ptr<ScenarioLastPlayLevelInfo> Scenario_GetLastPlayInfo();

// ---- Countries
int Scenario_GetEnterMapType(int country);
bool Scenario_CheckCountryUnlock(int country);
bool Scenario_CheckHaveCountryUnlock(bool showUI);
/// Tells whether there was something to show.
bool Scenario_ShowUnlockCountryTip(int country);
void Scenario_EnterScenario();
/// How far the camera has come between its two views.
void Scenario_CameraUpdate(float alpha);

// ---- The strategy map
/// 3000 without an answer.
int GetSLGMaxGridSize();
int GetSLGMapType(int x, int y);
/// 1 without an answer.
int GetSLGMaxLandLevel();
int ClickSLGScene(int x, int y, bool show);
void DragEndSLGScene(int x, int y, bool showGridInfo);
void GetSLGViewCenterPoint(int& x, int& y);
void GetSLGViewRange(int level, int& upX, int& upY, int& downX, int& downY);

}  // namespace CSCallLua
}  // namespace brelm
