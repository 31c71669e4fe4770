#pragma once
#include <optional>

#include "Ground.h"

namespace engine {
class ScriptTable;
}

namespace brelm {

/// Boss fights and dungeon modes: which monsters appear there, how strong, and how far the player has come. Levels are
/// 1 and difficulties 0 where the scripts cannot say.
namespace CSCallLua {

// ---- Guild boss and world boss
struct GuildBossDifficultData {
  int level = 0, difficult = 0, chatper = 0, line = 0;
};
struct WorldBossDifficultData {
  int monsterId = 0, level = 0, difficult = 0;
};
GuildBossDifficultData GuildBossSystem_GetCurBossInfo();
Ptr<ScriptTable> GetGuildBossBuff();
WorldBossDifficultData GetWorldBossDifficultData();

// ---- Storm and great secret
struct StormMonsterDifficultData {
  int monsterLevel = 0, difficult = 0, weekDifficult = 0, level = 0;
};
StormMonsterDifficultData StormSys_GetStormMonsterDifficultData();
/// How far the trigger of monsters has come; it starts at 1.
int StormSys_GetTriggerIndex();
void StormSys_SetTriggerIndex(int index);
StormMonsterDifficultData GetCurGreatsecretData();
int GetGreatsecretCountryId();

// ---- Boss rooms
int GetCurrentBossRoomLevel();
/// 1 without an answer.
int GetCurrentBossRoomBossId();
int BossRoomGetCurrentRoomId();
int BossRoomGetKillTimes();

// ---- Rogue-like maps: all 1 without an answer
int RogueLikeSys_GetCurrentRogueLikeMapDiff();
int GetCurrentRogueLikeMonsterLevel();
int GetCurrentRogueLikeChapter();
int GetCurrentRogueLikeFloor();

// ---- Challenges. None, not an empty list, when there is no answer.
std::optional<List<int>> GetBaiHuaMonsterData();
std::optional<List<int>> GetCurBaiHuaChallengeData();
/// The gate, then the map.
std::optional<List<int>> CardRoleBattle_GetCurSelectGateInfo1();
/// Maps that players have made.
List<int64_t> ChallengeHallSys_GetServerEditorMapList();

// ---- Monsters that scripts choose
struct LuaLoadMonsterParams {
  int monsterId = 0, uid = 0, difficult = 0, level = 0;
};
LuaLoadMonsterParams GetLoadMonsterDataFromLua(int kind, const List<int>& parameters);

bool FuBenTeachSys_CheckIsLockFuben();
/// The player is on this task now.
bool DungeonTasksys_CheckGetTask(int taskId);

}  // namespace CSCallLua
}  // namespace brelm
