/*
 * Asks the scripts' systems about boss fights and dungeon modes and turns the answers into plain
 * records, numbers and lists. Functions that fill a record read it through Fields, where a missing
 * table or key gives 0, while those for a single value hand Ask the answer to fall back on. No
 * answer is kept here, so each call runs the script again.
 */
#include "lua/calls/BossCalls.h"

#include "lua/calls/Ask.h"

namespace brelm::CSCallLua {

// ---- Guild boss and world boss

GuildBossDifficultData GuildBossSystem_GetCurBossInfo() {
  // The keys must be spelled as the scripts spell them, since a wrong one quietly reads as 0. The
  // systems differ: "difficult" here is "difficulty" for the world boss.
  const Fields fields(AskTable<ltb_o>("GuildBossSystem", "GetCurBossInfo"));
  return {
      .level = fields["level"], .difficult = fields["difficult"], .chatper = fields["chapter"], .line = fields["line"]};
}
Ptr<ScriptTable> GetGuildBossBuff() { return AskTable<ltb_ltb>("GuildBossSystem", "GetCurBossBuff"); }
WorldBossDifficultData GetWorldBossDifficultData() {
  const Fields fields(AskTable<ltb_o>("WorldBossSystem", "GetWorldBossDifficultData"));
  return {.monsterId = fields["monsterId"], .level = fields["monsterLevel"], .difficult = fields["difficulty"]};
}

// ---- Storm and great secret

StormMonsterDifficultData StormSys_GetStormMonsterDifficultData() {
  const Fields fields(AskTable<ltb_o>("StormSys", "GetStormMonsterDifficultData"));
  return {.monsterLevel = fields["monsterLevel"],
          .difficult = fields["difficult"],
          .weekDifficult = fields["weekDifficult"],
          .level = fields["level"]};
}
int StormSys_GetTriggerIndex() { return Ask<v_i>("StormSys", "GetTriggerIndex", 1); }
void StormSys_SetTriggerIndex(int index) { Tell<i_v>("StormSys", "SetTriggerIndex", index); }
StormMonsterDifficultData GetCurGreatsecretData() {
  const Fields fields(AskTable<ltb_o>("GreatsecretSys", "GetCurGreatsecretData"));
  // `weekDifficult` and `level` are not filled here and stay 0.
  return {.monsterLevel = fields["monsterLevel"], .difficult = fields["difficulty"]};
}
int GetGreatsecretCountryId() { return Ask<ltb_i>("GreatsecretSys", "GetGreatsecretCountryId", 0); }

// ---- Boss rooms

int GetCurrentBossRoomLevel() { return Ask<ltb_i>("CardCompeteSystem", "GetCurrentBossLevel", 1); }
int GetCurrentBossRoomBossId() { return Ask<ltb_i>("CardCompeteSystem", "GetCurrentBossId", 1); }
int BossRoomGetCurrentRoomId() { return Ask<ltb_i>("CardCompeteSystem", "GetCurrentBossRoomId", 0); }
int BossRoomGetKillTimes() { return Ask<ltb_i>("CardCompeteSystem", "GetCurrentBossKillTimes", 0); }

// ---- Rogue-like maps

int RogueLikeSys_GetCurrentRogueLikeMapDiff() { return Ask<ltb_i>("RogueLikeSys", "GetCurrentPlayMapDiff", 1); }
int GetCurrentRogueLikeMonsterLevel() { return Ask<ltb_i>("RogueLikeSys", "GetCurrentMapMonsterLevel", 1); }
int GetCurrentRogueLikeChapter() { return Ask<ltb_i>("RogueLikeSys", "GetCurChapter", 1); }
int GetCurrentRogueLikeFloor() { return Ask<ltb_i>("RogueLikeSys", "GetCurFloor", 1); }

// ---- Challenges

std::optional<List<int>> GetBaiHuaMonsterData() {
  // A table without "data" still counts as an answer and gives an empty list.
  return CountedList(AskTable<ltb_o>("BaiHuaSys", "GetBaiHuaMonsterData"));
}
std::optional<List<int>> GetCurBaiHuaChallengeData() {
  return CountedList(AskTable<ltb_o>("BaiHuaSys", "GetBaiHuaChallengeID"));
}
std::optional<List<int>> CardRoleBattle_GetCurSelectGateInfo1() {
  const Fields fields(AskTable<ltb_o>("CardRoleBattleSys", "GetCurSelectGateInfo"));
  // Without this check a missing answer would look like gate 0 on map 0. A table that lacks one of
  // the keys still gives two entries, with 0 for that one.
  if (!fields) return std::nullopt;
  return List<int>{fields["gateID"], fields["mapID"]};
}
List<int64_t> ChallengeHallSys_GetServerEditorMapList() {
  List<int64_t> maps;
  if (const auto list = AskTable<ltb_o>("ChallengeHallSys", "GetServerEditorMapList")) {
    // Entries that are not tables are passed over, so the result can be shorter than the list. The
    // field refers into the temporary Fields and must become a number within this same expression.
    EachTable(list, list->length(), [&](const Ptr<ScriptTable>& map) { maps.add(Fields(map)["map_uuid"]); });
  }
  return maps;
}

// ---- The rest

LuaLoadMonsterParams GetLoadMonsterDataFromLua(int kind, const List<int>& parameters) {
  // Without an answer all four values are 0, so a caller can't tell that from a table of zeros.
  const Fields fields(AskTable<ltb_i_intArray>("LuaLoadMonsterSystem", "HandleCSLoadMonsterMsg", kind, parameters));
  return {.monsterId = fields["monsterId"],
          .uid = fields["uid"],
          .difficult = fields["difficulty"],
          .level = fields["level"]};
}
// Without an answer the dungeon counts as not locked.
bool FuBenTeachSys_CheckIsLockFuben() { return Ask<v_b>("FubenTeachSys", "CheckIsLockTeachFuben", false); }
bool DungeonTasksys_CheckGetTask(int taskId) {
  return Ask<i_b>("DungeonTaskSys", "CheckIsCurAcceptByTaskID", false, taskId);
}

}  // namespace brelm::CSCallLua
