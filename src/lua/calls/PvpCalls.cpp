/*
 * Links fights between players to the scripts: arena teams and standings, sides, the battle clock,
 * the battle's windows and matchmaking. Most functions pass one question or order on. The question
 * of sides is partly settled here: GetPvpCampByRid relies on BattleFieldSys_CheckIsTeam, which
 * hands 3v3 maps to Check3V3IsTeam, and both compare with the account's own RID before asking the
 * scripts.
 */
#include "lua/calls/PvpCalls.h"

#include "actors/SceneActor.h"
#include "actors/data/CCard.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/Ask.h"
#include "schema/wire/shared_cards.h"
#include "sdk/account/CAccMgr.h"

namespace brelm::CSCallLua {
namespace {

constexpr int kTeamOfThree = 3;

// Shared by the player's own standing and the enemy's, so both script tables have to use the same
// field names.
AsyncPvpData readStanding(const Ptr<ScriptTable>& table) {
  const Fields fields(table);
  return {.rank = fields["m_rank"], .score = fields["m_score"], .grade = fields["m_grade"]};
}

}  // namespace

// ---- The arena

std::optional<List<Ptr<CCard>>> ArenaSys_GetEnemyCardTeam() {
  const Ptr<ScriptTable> team = AskTable<v_o>("AsyncPVPSys", "GetEnemyCards");
  if (!team) return std::nullopt;
  List<Ptr<CCard>> cards;
  // The number of enemies is a field of the system's table, not part of the answer with the cards.
  EachTable(team, Fields(SystemTable("AsyncPVPSys"))["m_fightEnemyCount"],
            [&](const Ptr<ScriptTable>& card) { cards.add(make<CCard>(card)); });
  return cards;
}
AsyncPvpData ArenSys_GetSelfInfo() { return readStanding(AskTable<v_o>("AsyncPVPSys", "GetPVPMyData")); }
AsyncPvpData ArenSys_GetEnemyInfo() { return readStanding(AskTable<v_o>("AsyncPVPSys", "GetPVPEnemyData")); }
int64_t ArenSys_GetEnemyRid() { return Ask<v_l>("AsyncPVPSys", "GetEnemyRid", 0); }
bool GetAsyncPvpSecKill_Open() { return Ask<v_b>("AsyncPVPSys", "GetSecKill_Open", false); }

// ---- Who fights on which side

PvpCamp GetPvpCampByRid(int64_t rid) {
  const CAccMgr& account = *CAccMgr::Instance();
  if (CacheLuaVariable::GetMapTypeState(MapKind::BATTLEPVP)) {
    if (BattleFieldSys_CheckIsTeam(rid)) return account.Camp;
    // There are two sides, so whoever is not on the team gets the opposite one: with Camp Blue a
    // stranger is Red, with Camp Red a stranger is Blue.
    return account.Camp == PvpCamp::Blue ? PvpCamp::Red : PvpCamp::Blue;
  }
  // The account knows its own camp, so the player's own rid needs no call.
  if (rid == account.RID) return account.Camp;
  return static_cast<PvpCamp>(Ask<ltb_l_i>("BattleFieldSys", "GetPvpCampByRid", static_cast<int>(PvpCamp::Red), rid));
}
bool BattleFieldSys_CheckIsTeam(int64_t rid) {
  // Comes first so that the player belongs to the own team even when the scripts give no answer.
  if (rid == CAccMgr::Instance()->RID) return true;
  // The 3v3 mode keeps its members in another script system, so the battlefield's is not asked
  // there.
  if (CacheLuaVariable::GetMapTypeState(MapKind::PVP3V3)) return Check3V3IsTeam(rid);
  return Ask<ltb_l_b>("BattleFieldSys", "CheckIsTeamByRid", false, rid);
}
bool Check3V3IsTeam(int64_t rid) {
  bool isTeam = false;
  EachTable(AskTable<ltb_o>("BattlePVPSys", "GetPvpMyMembers"), kTeamOfThree,
            [&](const Ptr<ScriptTable>& member) { isTeam = isTeam || member->get("m_rid", int64_t{0}) == rid; });
  return isTeam;
}
std::optional<List<int>> BattleFieldSys_GetAllCardListNew() {
  // Passes the optional on unchanged, unlike the card lists of teams, which turn none into an
  // empty list.
  return CountedList(AskTable<ltb_o>("BattleFieldSys", "GetBattleFileSysGetAllCardList"));
}
int BattlePK1V1Sys_GetColorByRid(int64_t rid) { return Ask<l_i>("BattlePK1V1Sys", "GetColorByRid", 1, rid); }
std::string GetGBKGameSelfBornPos() { return Ask<ltb_str>("GBKGameReadyArea", "GetSelfBornPos", ""); }

// ---- The clock of a battle

int GetBattleFieldPrepareTime() { return Ask<v_i>("BattleFieldSys", "GetBattleFilePrepareTime", -1); }
bool CheckBattleTimeRemovePrepareTime() { return Ask<v_b>("BattleFieldSys", "CheckIsRemovePrepareTime", false); }
int GetBattleUICurTime() { return Ask<v_i>("BattleFieldSys", "GetCurTime", 0); }
void BattleFieldSys_SetBattleCountTimeStart(bool isStarted) {
  Tell<ltb_b_v>("BattleFieldSys", "SetBattleCountTimeStart", isStarted);
}

// ---- During a battle

Ptr<SceneActor> BattleFieldSys_GetLockTarget() {
  // Null when nothing is locked on or no answer comes, so callers must check before use.
  return as<SceneActor>(Ask<ltb_o>("BattleFieldSys", "GetLockTarget", nullptr));
}
bool BattleFieldSys_HasChangeHero() { return Ask<v_b>("BattleFieldSys", "CheckHasChangedHero", false); }
int GetCurMonsterLevel() { return Ask<v_i>("BattleSwitchHeroUIWindow", "GetCurMonsterLevel", 0); }
int GetCurHeroLevel() { return Ask<v_i>("BattleSwitchHeroUIWindow", "GetCurHeroLevel", 0); }
std::string GetCurEnemyNameColor() {
  // The first empty text is the fallback; the second is the argument that the s_s signature
  // demands.
  return Ask<s_s>("BattleSwitchHeroUIWindow", "GetCurEnemyNameColor", "", std::string());
}
void BattlePVPSys_SetUFightTitle(const Ptr<Transform>& root, int cardId, const CardUFightTitleItem& title) {
  // A new table is made for each call, so the scripts may keep it without a later call changing
  // it. Without running scripts there is no table, and the title is not set.
  const Ptr<ScriptTable> table = CLuaSys::NewTableIfRunning();
  if (!table) return;
  table->set("title_rank", title.title_rank);
  table->set("title_type", title.title_type);
  table->set("title_zid", title.title_zid);
  // The card travels twice, as cid in the table and as an argument of its own.
  table->set("cid", cardId);
  Tell<trans_i_ltb>("BattlePVPSys", "SetUFightTitle", root, cardId, table);
}
void ShowBattleUI() { Tell<ltb_v>("BattleUISys", "ShowBattleMainUI"); }
void CloseBattleUI() { Tell<ltb_v>("BattleUISys", "CloseBattleMainUI"); }
bool IsInSkillGuide() { return Ask<ltb_b>("FightGuideMgr", "IsInSkillGuide", false); }

// ---- Finding others to fight

bool BattleFieldSys_CheckInMatch() { return Ask<v_b>("CSCallLuaHelper", "IsInMatching", false); }
void GetTeamInfo(int teamId, int teamType, int teamSubType) {
  // Returns nothing in spite of its name: it only hands the three numbers to the scripts.
  Tell<i_i_i_v>("ExternalTeamSys", "GetTeamInfo", teamId, teamType, teamSubType);
}
bool CheckIsTestPvp1v1() { return Ask<v_b>("TestPVP1V1Example", "CheckIsTestPvp", false); }
void Auto3V3Test_AddRobot() { Tell<v_v>("ExternalTeamSys", "Auto3V3Test_AddRobot"); }
void Auto3V3Test_CheckStartMatch() { Tell<v_v>("ExternalTeamSys", "Auto3V3Test_CheckStartMatch"); }

}  // namespace brelm::CSCallLua
