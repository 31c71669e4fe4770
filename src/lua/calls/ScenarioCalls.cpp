/*
 * Connects dungeons, the story map with its countries, and the strategy map to the scripts. Plain
 * answers come back through Ask with a fallback, while tables are copied field by field into
 * records, lists or the caller's variables. Functions that write into the caller's variables leave
 * them untouched when there is no answer, so callers should set them beforehand. Both lists of
 * cells are built by one shared helper.
 */
#include "lua/calls/ScenarioCalls.h"

#include "battle/sandtable/ScenarioHexagonInfo.h"
#include "lua/calls/Ask.h"

namespace brelm::CSCallLua {
namespace {

// Appends to the caller's list without clearing it: asking for two countries with the same list
// collects the cells of both. A caller who wants only one country starts with an empty list.
void addCells(const Ptr<ScriptTable>& table, List<Ptr<ScenarioHexagonInfo>>& cells) {
  const Fields result(table);
  // Here the count comes with the answer itself, next to the list, so the two belong together.
  EachTable(result.Table("list"), result["count"], [&](const Ptr<ScriptTable>& entry) {
    const Fields fields(entry);
    // Each entry gets its own object; a single shared one would leave the list full of pointers to
    // the last cell.
    const auto cell = make<ScenarioHexagonInfo>();
    cell->scenarioID = fields["scenarioID"];
    cell->x = fields["x"];
    cell->y = fields["y"];
    cell->state = fields["state"];
    cell->stageOpen = fields["stageOpen"];
    cell->stageID = fields["stageID"];
    cell->isMainLevel = fields["isMainLevel"];
    cells.add(cell);
  });
}

}  // namespace

// ---- The dungeon that the player is in

int ScenarioSys_GetCurrentMapTableID() { return Ask<ltb_i>("ScenarioSys", "GetCurrentPlayMapID", -1); }
// Without an answer this is 1, while the map's id is -1, so only the id shows that no map is
// known.
int ScenarioSys_GetCurrentMapDiff() { return Ask<ltb_i>("ScenarioSys", "GetCurrentPlayMapDiff", 1); }
int ScenarioSys_GetScenarioEventMonsterLevelById(int scenarioId) {
  return Ask<ltb_i_i>("ScenarioSys", "GetScenarioEventMonsterLevelById", 0, scenarioId);
}
int ScenarioSys_GetFubenTime() { return Ask<ltb_i>("ScenarioSys", "GetFubenTime", -1); }
bool IsLimitDungeon() { return Ask<ltb_b>("ScenarioSys", "IsLimitDungeon", false); }
// The text must match the script's own spelling, which differs from the name used here.
bool IsFubenTrial() { return Ask<v_b>("ScenarioSys", "IsTrailFuben", false); }
bool GetTargetIsFinished(int challengeId) { return Ask<ltb_i_b>("ScenarioSys", "checkIsFinish", false, challengeId); }
bool CheckCardIsPick(int cardId) { return Ask<ltb_i_b>("ScenarioSys", "CheckCardIsPick", false, cardId); }
List<int> ScenarioSys_GetDropList() {
  // The set removes duplicates: drops with the items 5, 7 and 5 give 5 and 7 once each.
  OrderedSet<int> items;
  if (const auto drops = AskTable<ltb_o>("ScenarioSys", "GetDropList")) {
    // The count is read from the system's table, and the id lies one level down, in the drop's
    // item.
    EachTable(drops, Fields(SystemTable("ScenarioSys"))["m_dropCount"],
              [&](const Ptr<ScriptTable>& drop) { items.add(Fields(Fields(drop).Table("item"))["id"]); });
  }
  return List<int>(items.begin(), items.end());
}
std::string ScenarioSys_GetDamageCheckID() { return Ask<ltb_str>("ScenarioSys", "GetDamageCheckID", ""); }
void ScenarioSys_ExitScenario() { Tell<ltb_v>("ScenarioSys", "ExitScenario"); }
int WorldEventSys_GetSeasonID() { return Ask<ltb_i>("WorldEventSys", "GetSeasonID", -1); }

// ---- Cells of the story map

void GetScenarioListByCountry(int country, List<Ptr<ScenarioHexagonInfo>>& cells) {
  addCells(AskTable<i_o>("ScenarioSys", "GetScenarioListByCountry", country), cells);
}
void GetScenarioListByCountryAndPlayerID(int country, int64_t playerId, List<Ptr<ScenarioHexagonInfo>>& cells) {
  addCells(AskTable<i_l_o>("ScenarioSys", "GetScenarioListByCountryAndPlayerID", country, playerId), cells);
}
bool Scenario_CheckClickCell(int country, int x, int y) {
  return Ask<i_i_i_b>("ScenarioSys", "Scenario_CheckClickCell", false, country, x, y);
}
bool Scenario_CheckClickPlayerCell(int x, int y, int64_t playerId) {
  // Cells of another player are checked by ScenarioResSys, not by ScenarioSys, and the player's id
  // comes last.
  return Ask<i_i_l_b>("ScenarioResSys", "CS_CheckClickCell", false, x, y, playerId);
}
void Scenario_ClickHexagonCell(int country, int x, int y) {
  Tell<i_i_i_v>("ScenarioSys", "ClickHexagonCell", country, x, y);
}
void Scenario_GetNewOpen(int country, int& x, int& y) {
  const Fields cell(AskTable<i_o>("ScenarioSys", "Scenario_GetNewOpen", country));
  // Leaves x and y as the caller set them, so a preset value can serve as the sign that nothing
  // was found.
  if (!cell) return;
  x = cell["x"];
  y = cell["y"];
}
Ptr<ScenarioLastPlayLevelInfo> Scenario_GetLastPlayInfo() {
  const Fields fields(AskTable<v_o>("ScenarioSys", "Scenario_GetLastPlayInfo"));
  // Null means that no last level is known; a record is made only for an answer.
  if (!fields) return nullptr;
  const auto info = make<ScenarioLastPlayLevelInfo>();
  info->scenarioID = fields["scenarioID"];
  info->unlockNextScenarioID = fields["unlockNextScenarioID"];
  // The ids are a list of their own, with their number in unlockCount beside it. Without the list
  // the new record keeps its default.
  if (const auto unlocked = fields.Table("unlockScenarioIDs"))
    info->unlockScenarioIDs = Numbers(unlocked, fields["unlockCount"]);
  return info;
}

// ---- Countries

int Scenario_GetEnterMapType(int country) { return Ask<i_i>("ScenarioSys", "Scenario_GetEnterMapType", 0, country); }
bool Scenario_CheckCountryUnlock(int country) {
  return Ask<i_b>("ScenarioSys", "Scenario_CheckCountryUnlock", false, country);
}
bool Scenario_CheckHaveCountryUnlock(bool showUI) {
  // The script function takes a number, so true crosses as 1 and false as 0.
  return Ask<i_b>("ScenarioSys", "Scenario_CheckHaveCountryUnlock", false, showUI ? 1 : 0);
}
bool Scenario_ShowUnlockCountryTip(int country) {
  return Ask<i_b>("ScenarioSys", "Scenario_ShowUnlockCountryTip", false, country);
}
// Goes through CSCallLuaHelper, unlike the other calls about countries, which go to ScenarioSys.
void Scenario_EnterScenario() { Tell<v_v>("CSCallLuaHelper", "Scenario_EnterScenario"); }
void Scenario_CameraUpdate(float alpha) { Tell<f_v>("ScenarioSys", "Scenario_CameraUpdate", alpha); }

// ---- The strategy map

int GetSLGMaxGridSize() { return Ask<v_i>("SLGSys", "CS_MaxGridSize", 3000); }
int GetSLGMapType(int x, int y) { return Ask<i_i_i>("SLGSys", "GetSLGMapType", 0, x, y); }
int GetSLGMaxLandLevel() { return Ask<v_i>("SLGSys", "CS_GetMaxLandLevel", 1); }
// Gives back the scripts' number for the click, or 0 without an answer; the end of a drag below
// reports nothing back.
int ClickSLGScene(int x, int y, bool show) { return Ask<i_i_b_i>("SLGSys", "ClickSLGScene", 0, x, y, show); }
void DragEndSLGScene(int x, int y, bool showGridInfo) {
  Tell<i_i_b_v>("SLGSys", "DragEndSLGScene", x, y, showGridInfo);
}
void GetSLGViewCenterPoint(int& x, int& y) {
  const Fields point(AskTable<v_o>("SLGSys", "GetEnterViewCenterPoint"));
  if (!point) return;
  x = point["x"];
  y = point["y"];
}
void GetSLGViewRange(int level, int& upX, int& upY, int& downX, int& downY) {
  const Fields range(AskTable<i_o>("SLGSys", "GetSLGViewRange", level));
  // Either all four bounds are written or none, so the caller never holds a mix of old and new
  // ones.
  if (!range) return;
  upX = range["upX"];
  upY = range["upY"];
  downX = range["downX"];
  downY = range["downY"];
}

}  // namespace brelm::CSCallLua
