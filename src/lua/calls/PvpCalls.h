#pragma once
#include <optional>
#include <string>

#include "Ground.h"
#include "schema/enums/PvpCamp.h"

namespace engine {
class Transform;
}

namespace brelm {

class CCard;
class SceneActor;
struct CardUFightTitleItem;

/// Fights between players: the arena, the battlefield, 1v1, 3v3 and what belongs to them.
namespace CSCallLua {

// ---- The arena
/// Where a player stands in it.
struct AsyncPvpData {
  int rank = 0;
  float score = 0;
  int grade = 0;
};
/// None, not an empty team, when there is no answer.
std::optional<List<Ptr<CCard>>> ArenaSys_GetEnemyCardTeam();
AsyncPvpData ArenSys_GetSelfInfo();
AsyncPvpData ArenSys_GetEnemyInfo();
int64_t ArenSys_GetEnemyRid();
/// One hit kills.
bool GetAsyncPvpSecKill_Open();

// ---- Who fights on which side
PvpCamp GetPvpCampByRid(int64_t rid);
bool BattleFieldSys_CheckIsTeam(int64_t rid);
/// One of the player's 3v3 team, which has three members.
bool Check3V3IsTeam(int64_t rid);
/// None, not an empty list, when there is no answer.
std::optional<List<int>> BattleFieldSys_GetAllCardListNew();
/// 1 without an answer.
int BattlePK1V1Sys_GetColorByRid(int64_t rid);
/// Three numbers with commas between them.
std::string GetGBKGameSelfBornPos();

// ---- The clock of a battle
/// -1: none is set.
int GetBattleFieldPrepareTime();
/// The time of the battle does not count its preparation.
bool CheckBattleTimeRemovePrepareTime();
int GetBattleUICurTime();
void BattleFieldSys_SetBattleCountTimeStart(bool isStarted);

// ---- During a battle
/// The actor that the player has locked on. Asked every frame.
Ptr<SceneActor> BattleFieldSys_GetLockTarget();
bool BattleFieldSys_HasChangeHero();
int GetCurMonsterLevel();
int GetCurHeroLevel();
std::string GetCurEnemyNameColor();
void BattlePVPSys_SetUFightTitle(const Ptr<Transform>& root, int cardId, const CardUFightTitleItem& title);
void ShowBattleUI();
void CloseBattleUI();
bool IsInSkillGuide();

// ---- Finding others to fight
bool BattleFieldSys_CheckInMatch();
void GetTeamInfo(int teamId, int teamType, int teamSubType);
bool CheckIsTestPvp1v1();
void Auto3V3Test_AddRobot();
void Auto3V3Test_CheckStartMatch();

}  // namespace CSCallLua
}  // namespace brelm
