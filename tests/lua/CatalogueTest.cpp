/*
 * Checks the functions of CSCallLua against scripts that pretend to have whatever system is asked
 * for. Two tables hold most cases: kCatalogue pairs a call with the script function it must reach
 * and with its result when that function is missing, and kAnswers pairs a script value with what
 * is read from it. The show overloads turn results into text, so one loop can compare calls of
 * unlike types. The Lua globals isSilent, answer and asked carry the state between a case and the
 * scripts, and takeAsked empties the record before the next call is judged.
 */
#include <gmock/gmock.h>

#include "actors/data/CCard.h"
#include "actors/equipment/WeaponCreateParam.h"
#include "actors/kinds/NPCActor.h"
#include "battle/BaseSceneComponent.h"
#include "battle/sandtable/ScenarioHexagonInfo.h"
#include "engine/math/Vector3.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CSCallLua.h"
#include "lua/LuaStage.h"
#include "math/VInt.h"
#include "schema/wire/shared_cards.h"
#include "sdk/account/CAccMgr.h"
#include "ui/BrelmUIManager.h"
#include "ui/events/UIEventData.h"

using namespace brelm;
using namespace brelm::CSCallLua;

namespace {

// ---- What an operation gave, as text

std::string show(const Ptr<ScenarioHexagonInfo>& cell);

// A bool is an integral type too, but this plain function is preferred to the template below.
// Without it truth values would come out as 1 and 0, and ofSeven, which goes by the first letter,
// would take them for numbers. A bare string literal would also land here, because a pointer turns
// into bool more readily than into std::string; pass a std::string to show text.
std::string show(bool value) { return value ? "true" : "false"; }
// The quotes keep an empty text, shown as '', apart from a call that returns nothing, shown as no
// characters at all. They also let ofSeven recognise text results, which it expects as '7' and not
// as the number 7.
std::string show(const std::string& value) { return concat("'", value, "'"); }
// Covers the integers and the enumerations, which appear as their numbers: a camp or a team type
// in the tables is written as a plain figure. The cast goes to 64 bits because role ids such as
// 5000000000 do not fit into 32.
template <class T>
  requires std::is_integral_v<T> || std::is_enum_v<T>
std::string show(T value) {
  return std::to_string(static_cast<int64_t>(value));
}
// A whole value has to print without a decimal point, as the tables write the empty AsyncPvpData
// as {0 0 0} and the one with a score of 0.5 as {3 0.5 0}.
std::string show(float value) { return concat(value); }
std::string show(VInt value) { return concat(value.i); }
// For most objects the text tells no more than whether there is one. Cells and the last played
// level have plain overloads of their own, which are preferred to this template and show their
// fields. Where it matters which object came back, the case at the end of the file compares
// pointers instead.
template <class T>
std::string show(const Ptr<T>& value) {
  return value ? "object" : "none";
}
template <class Signature>
std::string show(const Delegate<Signature>& value) {
  return value ? "callback" : "none";
}
// The inner show sees the overloads declared above this point, because the types of the items live
// in other namespaces and argument lookup does not reach this one. That is why the overload for
// cells is declared ahead of everything else: without it a list of cells would use the pointer
// template and read [object] instead of giving the fields. Declare an overload for a new item type
// above this line as well.
template <class T>
std::string show(const List<T>& list) {
  std::string text;
  for (const T& item : list) text += concat(text.empty() ? "" : " ", show(item));
  return concat("[", text, "]");
}
// Keys go through show too, so names appear in quotes, as in ['A'=1 'B'=2], and numbers without
// them. The expected texts depend on the order in which the map yields its entries.
template <class K, class V>
std::string show(const OrderedMap<K, V>& map) {
  std::string text;
  for (const auto& [key, value] : map) text += concat(text.empty() ? "" : " ", show(key), "=", show(value));
  return concat("[", text, "]");
}
// A missing value reads none, the same word as a null pointer or an empty callback, so the text
// does not tell these apart.
template <class T>
std::string show(const std::optional<T>& value) {
  return value ? show(*value) : "none";
}
// The fold over the comma operator runs from left to right, so the fields appear in the order of
// the arguments. An expected text such as {1 2 3 4} is tied to that order: rearranging the fields
// in one of the overloads below means rewriting the rows that use it.
template <class... T>
std::string record(const T&... fields) {
  std::string text;
  ((text += concat(text.empty() ? "" : " ", show(fields))), ...);
  return concat("{", text, "}");
}
// The skin comes third. A script that gives weaponBasicId 3, weaponLevel 4 and superWeapon 5 but
// no skin is therefore expected as {3 4 0 5}.
std::string show(const WeaponCreateParam& w) {
  return record(w.m_weaponBasicId, w.m_level, w.m_weaponSkinId, w.m_superWeaponId);
}
std::string show(const LuaMonuntData& m) { return record(m.mountID, m.excelID, m.speciesID, m.suitGene, m.geneList); }
std::string show(const AsyncPvpData& p) { return record(p.rank, p.score, p.grade); }
std::string show(const TeamMysteryDifficultData& d) { return record(d.level, d.difficult); }
// The member chatper is filled from the script key chapter. The row for it gives chapter = 3 and
// chatper = 9 and expects the 3, so the two spellings must not be brought into line on one side
// alone.
std::string show(const GuildBossDifficultData& d) { return record(d.level, d.difficult, d.chatper, d.line); }
// The script keys differ from the members: monsterLevel goes to level and difficulty to difficult,
// so monsterId = 1, monsterLevel = 2, difficulty = 3 reads {1 2 3}.
std::string show(const WorldBossDifficultData& d) { return record(d.monsterId, d.level, d.difficult); }
// Two levels are kept apart here: monsterLevel is the first figure and level the last. The answer
// gives the keys 1, 2, 3 and 4 in this order, so mixing up the two would show.
std::string show(const StormMonsterDifficultData& d) {
  return record(d.monsterLevel, d.difficult, d.weekDifficult, d.level);
}
std::string show(const LuaLoadMonsterParams& p) { return record(p.monsterId, p.uid, p.difficult, p.level); }
// The pointer is used without a check, so a list passed to show must not contain an empty cell.
// The functions that fill these lists skip entries that are not tables, which the 6 in one of the
// answers tries out.
std::string show(const Ptr<ScenarioHexagonInfo>& c) {
  return record(c->scenarioID, c->x, c->y, c->state, c->stageOpen, c->stageID, c->isMainLevel);
}
// Unlike a cell this may be null, which is the result when the scripts have no such function or do
// not answer with a table. The list of unlocked ids can be missing on its own as well: {1 2 none}.
std::string show(const Ptr<ScenarioLastPlayLevelInfo>& i) {
  return i ? record(i->scenarioID, i->unlockNextScenarioID, i->unlockScenarioIDs) : "none";
}

template <class Call>
std::string resultOf(Call call) {
  // The branch must be chosen at compile time, since show(call()) does not compile for a call that
  // returns void. Such calls still fit into the tables: they run for their effect and give an
  // empty text.
  if constexpr (std::is_void_v<decltype(call())>) {
    call();
    return "";
  } else {
    return show(call());
  }
}
// Expands to two initialisers, the source text of the call for messages and a lambda without
// captures that turns into a plain function pointer, so it fills the call and run members
// together. The arguments are evaluated when run is called and not when the table is built, which
// matters because the tables exist before a script system does and table() needs a running one.
// Commas in the call must stand inside its parentheses, or the preprocessor would see several
// arguments.
#define CALL(call) #call, [] { return resultOf([] { return call; }); }

// ---- What they take

constexpr int64_t kRole = 5000000000;
// Each use makes a new table in the running environment, so this may only be called after the
// start. The scripts show it by its kind, table, and not by its identity.
Ptr<ScriptTable> table() { return CLuaSys::Instance()->NewLuaTable(); }
Ptr<Transform> transform() { return SceneObject::create("door")->transform(); }

// Carries text that is finished already. A helper returning std::string would get quotes around
// its result, giving '{8 9}' where the rows say {8 9}.
struct Shown {
  std::string text;
};
std::string show(const Shown& shown) { return shown.text; }
// The function fills a list that the caller passes in, which a row cannot express. Starting from
// an empty list and returning it makes the outcome visible, with [] for no answer.
List<Ptr<ScenarioHexagonInfo>> cells(int country) {
  List<Ptr<ScenarioHexagonInfo>> cells;
  GetScenarioListByCountry(country, cells);
  return cells;
}
List<Ptr<ScenarioHexagonInfo>> cellsOf(int country, int playerId) {
  List<Ptr<ScenarioHexagonInfo>> cells;
  GetScenarioListByCountryAndPlayerID(country, playerId, cells);
  return cells;
}
Shown newOpen(int country) {
  // The start values are there to be recognised: without an answer, or with a 7 instead of a
  // table, the expected text is still {8 9}, so the function must leave both variables alone. With
  // {x = 1, y = 2} both are replaced.
  int x = 8, y = 9;
  Scenario_GetNewOpen(country, x, y);
  return {record(x, y)};
}
Shown viewCenter() {
  int x = 8, y = 9;
  GetSLGViewCenterPoint(x, y);
  return {record(x, y)};
}
Shown viewRange(int level) {
  // Four different start values make a swap of two corners or axes visible, as {6 7 8 9} must
  // survive a missing answer and {1 2 3 4} must come back in the order upX, upY, downX, downY.
  int upX = 6, upY = 7, downX = 8, downY = 9;
  GetSLGViewRange(level, upX, upY, downX, downY);
  return {record(upX, upY, downX, downY)};
}

// ---- Scripts that have every system. While silent, none of these has a function; then each has all, notes what it is
// asked and gives `answer`.
constexpr char kScripts[] = R"(
  isSilent, asked = true, ''
  local function show(self, value)
    if value == self then return 'self' end
    if value == '' then return "''" end
    local kind = type(value)
    return (kind == 'userdata' or kind == 'function') and 'object' or kind == 'table' and kind or tostring(value)
  end
  local function newSystem(name)
    return setmetatable({}, {__index = function(self, key)
      if isSilent or key == '__InvokeInit' then return nil end
      return function(...)
        local arguments = {...}
        for i = 1, select('#', ...) do arguments[i] = show(self, (select(i, ...))) end
        asked = asked .. name .. '.' .. key .. '(' .. table.concat(arguments, ' ') .. ')'
        return answer
      end
    end})
  end
  setmetatable(_G, {__index = function(_, name)
    if not name:find('^%u') then return nil end
    rawset(_G, name, newSystem(name))
    return rawget(_G, name)
  end}))";

// The scripts above invent systems on demand. Reading a missing global that begins with a capital
// puts a new system there with rawset, so later reads find the same table, and show can recognise
// it as self. A missing key of a system gives a function that notes system, key and arguments in
// asked and returns answer. __InvokeInit stays nil, so the system table itself serves as self. The
// loop runs to select('#', ...), which counts nils at the end too; that is how PopShareWindow is
// noted as (a nil).
struct CatalogueTest : testing::Test, LuaStage {
  // GameManager is written before the start, and the UIManager script before BrelmUIManager is
  // first asked for. Being empty, that script defines no UIManager, so the global is left to the
  // inventing systems and its calls are noted like those of the others.
  CatalogueTest() {
    write("GameManager", kScripts);
    start();
    make<CAccMgr>();
    write("UIFramework/UIManager", "");
    BrelmUIManager::Instance();
  }
  // Reads and empties the record in one chunk, so what it returns is the work of the calls made
  // since it was last taken. A case that skips it would find earlier calls in front of its own.
  static std::string takeAsked() { return run("local all = asked asked = '' return all").text(); }
};

// Rows are filled by position and CALL supplies the first two members, so these must stay first
// and in this order. The last member has a default and is given just where ofSeven would guess
// wrong.
struct Row {
  const char* call;
  std::string (*run)();
  /// The function that it calls, with the arguments.
  std::string asked;
  /// What it gives when there is no such function.
  std::string otherwise;
  /// What it makes of a 7, where it wants neither number, truth nor text.
  std::string ofSeven = "";
};

// A row also fixes how arguments change on their way. GoToMap with a type of 0 still passes it to
// EnterMapByIdAndType, while -1 goes to EnterMap with the id alone.
// UpdatePackageSys_SetNewestVersion(2, table()) arrives as (table 2), and
// UIManager_CheckSceneCameraForUI(true, "a", 2) as (a 2 1), with the flag last and as a number.
// The word self at the front marks a function called with its system, and its absence is checked
// just as strictly.
const Row kCatalogue[] = {
    // ---- Maps
    {CALL(GetCurrentMapId()), "MapManager.GetCurrentMapId()", "-1"},
    {CALL(GetCurrentGamePlayID()), "MapManager.GetCurGamePlayID()", "-1"},
    {CALL(GetCurrentMapType()), "MapManager.GetCurrentMapType()", "-1"},
    {CALL(GetPassType()), "MapManager.GetPassType()", "0"},
    {CALL(GetIsStateSyncArea()), "MapManager.GetIsStateSyncArea()", "false"},
    {CALL(GetIsInSaftyArea()), "MapManager.GetIsInSaftyArea()", "false"},
    {CALL(SetIsInSaftyArea(true)), "MapManager.SetIsInSaftyArea(true)", ""},
    {CALL(GetIsCurrentMapType("IsCity")), "MapManager.IsCity()", "false"},
    {CALL(GetMapValueByFuncName("GetLevel")), "MapManager.GetLevel()", "-1"},
    {CALL(GetIntMapPropValueByFucName("GetNext")), "MapManager.GetNext()", "-1"},
    {CALL(SetIntMapPropValueByFucName("SetNext", 2)), "MapManager.SetNext(2)", ""},
    {CALL(GetBoolenMapPropValueByFucName("IsOnline")), "MapManager.IsOnline()", "false"},
    {CALL(SetBoolenMapPropValueByFucName("SetOnline", true)), "MapManager.SetOnline(true)", ""},
    {CALL(GetAllEnPworldMapTypes()), "MapManager.GetAllMapTypeEnums()", "[]"},
    {CALL(GetAllMapTypesFromLua()), "MapManager.GetAllMapTypeList()", "[]"},
    {CALL(MapManager_GetIsMultiActorGame()), "MapManager.GetIsMultiActorGame()", "false"},
    {CALL(MapManager_GetMaxLinkNum()), "MapManager.GetMaxLinkNum()", "0"},
    {CALL(CheckShowTacticSkill1()), "MapManager.CheckNeedShowTacticSkill()", "false"},
    {CALL(GetSceneComponent(box(9))), "MapManager.GetSceneComponent(9)", "none"},
    {CALL(GoToMap(2, 3)), "MapManager.EnterMapByIdAndType(2 3)", ""},
    {CALL(GoToMap(2, 0)), "MapManager.EnterMapByIdAndType(2 0)", ""},
    {CALL(GoToMap(2, -1)), "MapManager.EnterMap(2)", ""},
    {CALL(GoToCurrMainCity()), "MapManager.GoToCurrMainCity()", ""},
    {CALL(EnterMainCityMap()), "MapManager.EnterMainCityMap()", ""},
    {CALL(LeaveScene()), "MapManager.LeaveScene()", ""},
    {CALL(BeforeUnLoadScene()), "MapManager.BeforeUnLoadScene()", ""},
    {CALL(IsWheelWarLockStepArea()), "WheelWarSystem.IsWheelWarLockStepArea(self)", "false"},
    // ---- Cards
    {CALL(CardSys_GetCardByID(2)), "CardSys.GetCardByID(self 2)", "none"},
    {CALL(CardSys_GetCardC1SkillID(2)), "CardSys.GetCardByID(self 2)", "0", "0"},
    {CALL(CardSys_GetCardIdByMonsterId(2)), "CardSys.GetCardIdByMonsterId(2)", "0"},
    {CALL(CardSys_GetCurHeroLevelByID(2)), "CardSys.GetCurHeroLevelByID(2)", "0"},
    {CALL(CardSys_GetCardTeam(CardTeamType::ArenaAttackTeam)), "TacticalSystem.GetTacticalByTeamType(self 3)", "[]"},
    {CALL(TacticalSystem_GetAssistCardsForCombine(CardTeamType::ArenaAttackTeam)),
     "TacticalSystem.GetCardIdListForCombine(self 3)", "[]"},
    {CALL(TacticalSystem_GetCurTeamType()), "TacticalSystem.GetCurTeamType()", "1"},
    {CALL(CheckNeedShowCombineIcon(2)), "TacticalSystem.IfCombineSkillNeedShow(self 2)", "false"},
    {CALL(GetCombineSkillIDByCardID(2)), "TacticalSystem.GetCombineSkillIDByCardID(self 2)", "0"},
    {CALL(PlayTeamMgr_GetTeamCardIDList(CardTeamType::ArenaAttackTeam)), "PlayTeamMgr.GetCurTeam(self 3)", "[]"},
    {CALL(PlayTeamMgr_GetCurTeamCardIDList()), "PlayTeamMgr.GetCurTeam(self -1)", "[]"},
    {CALL(PlayTeamMgr_GetCurPlayId()), "PlayTeamMgr.GetCurPlayId(self -1)", "1"},
    {CALL(WeaponSys_GetWeaponDataBySeq(2)), "WeaponSys.GetWeaponbasicIDBySeq(self 2)", "0"},
    {CALL(WeaponSys_GetWeaponInfoBySeq(2)), "WeaponSys.GetWeaponInfoBySeq(self 2)", "{0 0 0 0}"},
    {CALL(WeaponSys_GetLimitCardWeaponID(2)), "WeaponSys.GetLimitCardWeaponID(self 2)", "0"},
    {CALL(WeaponSys_GetWeaponBySeq(2)), "WeaponSys.GetBagWeaponSpecialSkillBySeq(self 2)", "none"},
    {CALL(CardSkillSys_GetSkillLevel(2, 3)), "CardSkillSys.GetSkillLevel(2 3)", "0"},
    {CALL(CardSkillSys_GetSkillLevelBySite(2, 3)), "CardSkillSys.GetSkillLevelBySite(2 3)", "0"},
    {CALL(CardSkillSys_CheckIsEXSkill(2, 3)), "CardSkillSys.CheckIsEXSkillBySite(2 3)", "false"},
    {CALL(CardSkillSys_GetSkillAdjust(2)), "CardSkillSys.GetSkillAdjust(2)", "none"},
    {CALL(CardSkillSys_GetExSkillBuffList(2)), "CardSkillSys.GetExSkillBuffList(2)", "none"},
    {CALL(CS2LUA_GetPlayerProerpties()), "PlayerPropertySystem.GetPlayerProerpties(self)", "[]"},
    {CALL(GetMountSpeed(2)), "MountsSystem.GetMountSpeedByID(2)", "0"},
    {CALL(GetMountAttrValue(2)), "MountsSystem.GetFightMountAttrValue(2)", "0"},
    {CALL(GetFightMountData(2)), "MountsSystem.GetFightMountDataForCS(self 2)", "{0 0 0 0 none}", "{0 0 0 0 []}"},
    {CALL(MountRideAttributeChange({VInt(1)})), "MountsSystem.RideAtributeChange(self object)", ""},
    {CALL(FreePractice_GetSelfTeamCardByID(2)), "FreePracticeSys.GetSelfCardInfoByID(self 2)", "none"},
    {CALL(FreePractice_GetEnemyTeamCardByID(2)), "FreePracticeSys.GetEnemyCardInfoByID(self 2)", "none"},
    {CALL(FreePractice_GetEnemyRid()), "FreePracticeSys.GetEnemyRid()", "0"},
    {CALL(DropSys_GetDropNumByID(2)), "DropSys.GetDropNumByID(2)", "-1"},
    {CALL(RakaiMettleSys_GetBattleParam("a")), "RakaiMettleSys.CS_GetBattleParam(a)", "-1"},
    // ---- Fights between players
    {CALL(ArenaSys_GetEnemyCardTeam()), "AsyncPVPSys.GetEnemyCards()", "none"},
    {CALL(ArenSys_GetSelfInfo()), "AsyncPVPSys.GetPVPMyData()", "{0 0 0}"},
    {CALL(ArenSys_GetEnemyInfo()), "AsyncPVPSys.GetPVPEnemyData()", "{0 0 0}"},
    {CALL(ArenSys_GetEnemyRid()), "AsyncPVPSys.GetEnemyRid()", "0"},
    {CALL(GetAsyncPvpSecKill_Open()), "AsyncPVPSys.GetSecKill_Open()", "false"},
    {CALL(BattleFieldSys_GetAllCardListNew()), "BattleFieldSys.GetBattleFileSysGetAllCardList(self)", "none"},
    {CALL(GetBattleFieldPrepareTime()), "BattleFieldSys.GetBattleFilePrepareTime()", "-1"},
    {CALL(CheckBattleTimeRemovePrepareTime()), "BattleFieldSys.CheckIsRemovePrepareTime()", "false"},
    {CALL(GetPvpCampByRid(kRole)), "BattleFieldSys.GetPvpCampByRid(self 5000000000)", "1"},
    {CALL(BattleFieldSys_CheckIsTeam(kRole)), "BattleFieldSys.CheckIsTeamByRid(self 5000000000)", "false"},
    {CALL(Check3V3IsTeam(kRole)), "BattlePVPSys.GetPvpMyMembers(self)", "false", "false"},
    {CALL(BattleFieldSys_CheckInMatch()), "CSCallLuaHelper.IsInMatching()", "false"},
    {CALL(CheckIsTestPvp1v1()), "TestPVP1V1Example.CheckIsTestPvp()", "false"},
    {CALL(GetBattleUICurTime()), "BattleFieldSys.GetCurTime()", "0"},
    {CALL(BattleFieldSys_GetLockTarget()), "BattleFieldSys.GetLockTarget(self)", "none"},
    {CALL(BattleFieldSys_HasChangeHero()), "BattleFieldSys.CheckHasChangedHero()", "false"},
    {CALL(BattleFieldSys_SetBattleCountTimeStart(true)), "BattleFieldSys.SetBattleCountTimeStart(self true)", ""},
    {CALL(GetCurMonsterLevel()), "BattleSwitchHeroUIWindow.GetCurMonsterLevel()", "0"},
    {CALL(GetCurHeroLevel()), "BattleSwitchHeroUIWindow.GetCurHeroLevel()", "0"},
    {CALL(GetCurEnemyNameColor()), "BattleSwitchHeroUIWindow.GetCurEnemyNameColor('')", "''"},
    {CALL(BattlePK1V1Sys_GetColorByRid(kRole)), "BattlePK1V1Sys.GetColorByRid(5000000000)", "1"},
    {CALL(BattlePVPSys_SetUFightTitle(transform(), 2, CardUFightTitleItem())),
     "BattlePVPSys.SetUFightTitle(object 2 table)", ""},
    {CALL(GetGBKGameSelfBornPos()), "GBKGameReadyArea.GetSelfBornPos(self)", "''"},
    {CALL(GetTeamInfo(2, 3, 4)), "ExternalTeamSys.GetTeamInfo(2 3 4)", ""},
    {CALL(Auto3V3Test_AddRobot()), "ExternalTeamSys.Auto3V3Test_AddRobot()", ""},
    {CALL(Auto3V3Test_CheckStartMatch()), "ExternalTeamSys.Auto3V3Test_CheckStartMatch()", ""},
    {CALL(ShowBattleUI()), "BattleUISys.ShowBattleMainUI(self)", ""},
    {CALL(CloseBattleUI()), "BattleUISys.CloseBattleMainUI(self)", ""},
    {CALL(IsInSkillGuide()), "FightGuideMgr.IsInSkillGuide(self)", "false"},
    // ---- Team modes
    {CALL(TeamPVEFightView_UpdateScoreGet(2)), "TeamPVEFightView.UpdateScoreGet(2)", ""},
    {CALL(TeamPVEFightView_GetCurScore()), "TeamPVESys.GetCurTotalScore()", "0"},
    {CALL(TeamPVEFightView_GetCurOwnScore()), "TeamPVESys.GetCurOwnScore()", "0"},
    {CALL(TeamPVEFightView_SetCanTriggerNextState(true)), "TeamPVESys.SetCanTriggerNextState(true)", ""},
    {CALL(TeamPVEFightView_GetCanTriggerNextState()), "TeamPVESys.GetCanTriggerNextState()", "false"},
    {CALL(TeamPVEFightView_SetCanBeginNextPass(true)), "TeamPVESys.SetCanBeginNextPass(true)", ""},
    {CALL(TeamPVEFightView_GetCanBeginNextPass()), "TeamPVESys.GetCanBeginNextPass()", "false"},
    {CALL(TeamPVEFightView_SetCurBoxID(2)), "TeamPVESys.SetCurBoxID(2)", ""},
    {CALL(TeamPVEFightView_GetCurBoxID()), "TeamPVESys.GetCurBoxID()", "0"},
    {CALL(TeamPVESys_SetCurBoxScoreRecord(2, kRole)), "TeamPVESys.SetCurBoxScoreRecord(2 5000000000)", ""},
    {CALL(TeamPVESys_GetBoxPos()), "TeamPVESys.GetBoxPos()", "''", "''"},
    {CALL(TeamPVESys_GetBoxRot()), "TeamPVESys.GetBoxRot()", "''", "''"},
    {CALL(TeamPVEFightView_CheckCardCanGetTodayBuff(2)), "TeamPVESys.CheckCardCanGetTodayBuff(2)", "0"},
    {CALL(TeamPVEFightView_GetCurLayerCount()), "TeamPVESys.GetCurLayerCount()", "0"},
    {CALL(TeamPVEFightView_GetCurMonsterLv()), "TeamPVESys.GetCurMonsterLv()", "0"},
    {CALL(TeamPVEFightView_GetCurBatch()), "TeamPVESys.GetCurBatch()", "1"},
    {CALL(TeamPVEFightView_SetCurBatch(2)), "TeamPVESys.SetCurBatch(2)", ""},
    {CALL(TeamPVEFightView_CanCreateMonster()), "TeamPVESys.CanCreateMonster()", "false"},
    {CALL(TeamPVEFightView_UpdateCardHP(2, 3)), "TeamPVESys.UpdateCardHP(2 3)", ""},
    {CALL(TeamMysterySys_GetCurMonsterlevel()), "TeamMysterySys.GetCurMonsterlevel(self)", "{0 0}"},
    {CALL(TeamMysterySys_GetCurChapterStar()), "TeamMysterySys.GetCurChapterStar(self)", "1"},
    {CALL(TeamMysterySys_GetCurChapterID()), "TeamMysterySys.GetCurChapterID(self)", "0"},
    {CALL(TeamMysterySys_GetLeftReviveTime(kRole)), "TeamMysterySys.GetLockstepPlayerLeftReviveTime(5000000000)", "0"},
    {CALL(TeamMysterySys_StartReplay("a")), "TeamMysterySys.StartPlayBack(self a)", ""},
    // ---- Bosses and dungeons
    {CALL(GuildBossSystem_GetCurBossInfo()), "GuildBossSystem.GetCurBossInfo(self)", "{0 0 0 0}"},
    {CALL(GetGuildBossBuff()), "GuildBossSystem.GetCurBossBuff(self)", "none"},
    {CALL(GetWorldBossDifficultData()), "WorldBossSystem.GetWorldBossDifficultData(self)", "{0 0 0}"},
    {CALL(StormSys_GetStormMonsterDifficultData()), "StormSys.GetStormMonsterDifficultData(self)", "{0 0 0 0}"},
    {CALL(StormSys_GetTriggerIndex()), "StormSys.GetTriggerIndex()", "1"},
    {CALL(StormSys_SetTriggerIndex(2)), "StormSys.SetTriggerIndex(2)", ""},
    {CALL(GetCurGreatsecretData()), "GreatsecretSys.GetCurGreatsecretData(self)", "{0 0 0 0}"},
    {CALL(GetGreatsecretCountryId()), "GreatsecretSys.GetGreatsecretCountryId(self)", "0"},
    {CALL(GetCurrentBossRoomLevel()), "CardCompeteSystem.GetCurrentBossLevel(self)", "1"},
    {CALL(GetCurrentBossRoomBossId()), "CardCompeteSystem.GetCurrentBossId(self)", "1"},
    {CALL(BossRoomGetCurrentRoomId()), "CardCompeteSystem.GetCurrentBossRoomId(self)", "0"},
    {CALL(BossRoomGetKillTimes()), "CardCompeteSystem.GetCurrentBossKillTimes(self)", "0"},
    {CALL(RogueLikeSys_GetCurrentRogueLikeMapDiff()), "RogueLikeSys.GetCurrentPlayMapDiff(self)", "1"},
    {CALL(GetCurrentRogueLikeMonsterLevel()), "RogueLikeSys.GetCurrentMapMonsterLevel(self)", "1"},
    {CALL(GetCurrentRogueLikeChapter()), "RogueLikeSys.GetCurChapter(self)", "1"},
    {CALL(GetCurrentRogueLikeFloor()), "RogueLikeSys.GetCurFloor(self)", "1"},
    {CALL(GetBaiHuaMonsterData()), "BaiHuaSys.GetBaiHuaMonsterData(self)", "none"},
    {CALL(GetCurBaiHuaChallengeData()), "BaiHuaSys.GetBaiHuaChallengeID(self)", "none"},
    {CALL(GetLoadMonsterDataFromLua(2, {3, 4})), "LuaLoadMonsterSystem.HandleCSLoadMonsterMsg(self 2 object)",
     "{0 0 0 0}"},
    {CALL(CardRoleBattle_GetCurSelectGateInfo1()), "CardRoleBattleSys.GetCurSelectGateInfo(self)", "none"},
    {CALL(ChallengeHallSys_GetServerEditorMapList()), "ChallengeHallSys.GetServerEditorMapList(self)", "[]"},
    {CALL(FuBenTeachSys_CheckIsLockFuben()), "FubenTeachSys.CheckIsLockTeachFuben()", "false"},
    {CALL(DungeonTasksys_CheckGetTask(2)), "DungeonTaskSys.CheckIsCurAcceptByTaskID(2)", "false"},
    // ---- Story map and strategy map
    {CALL(IsLimitDungeon()), "ScenarioSys.IsLimitDungeon(self)", "false"},
    {CALL(GetTargetIsFinished(2)), "ScenarioSys.checkIsFinish(self 2)", "false"},
    {CALL(ScenarioSys_GetCurrentMapTableID()), "ScenarioSys.GetCurrentPlayMapID(self)", "-1"},
    {CALL(ScenarioSys_GetCurrentMapDiff()), "ScenarioSys.GetCurrentPlayMapDiff(self)", "1"},
    {CALL(ScenarioSys_GetScenarioEventMonsterLevelById(2)), "ScenarioSys.GetScenarioEventMonsterLevelById(self 2)",
     "0"},
    {CALL(ScenarioSys_GetFubenTime()), "ScenarioSys.GetFubenTime(self)", "-1"},
    {CALL(ScenarioSys_GetDropList()), "ScenarioSys.GetDropList(self)", "[]"},
    {CALL(ScenarioSys_ExitScenario()), "ScenarioSys.ExitScenario(self)", ""},
    {CALL(ScenarioSys_GetDamageCheckID()), "ScenarioSys.GetDamageCheckID(self)", "''"},
    {CALL(WorldEventSys_GetSeasonID()), "WorldEventSys.GetSeasonID(self)", "-1"},
    {CALL(IsFubenTrial()), "ScenarioSys.IsTrailFuben()", "false"},
    {CALL(CheckCardIsPick(2)), "ScenarioSys.CheckCardIsPick(self 2)", "false"},
    {CALL(cells(2)), "ScenarioSys.GetScenarioListByCountry(2)", "[]"},
    {CALL(cellsOf(2, 3)), "ScenarioSys.GetScenarioListByCountryAndPlayerID(2 3)", "[]"},
    {CALL(Scenario_ClickHexagonCell(2, 3, 4)), "ScenarioSys.ClickHexagonCell(2 3 4)", ""},
    {CALL(Scenario_CameraUpdate(0.5f)), "ScenarioSys.Scenario_CameraUpdate(0.5)", ""},
    {CALL(Scenario_EnterScenario()), "CSCallLuaHelper.Scenario_EnterScenario()", ""},
    {CALL(newOpen(2)), "ScenarioSys.Scenario_GetNewOpen(2)", "{8 9}"},
    {CALL(Scenario_GetEnterMapType(2)), "ScenarioSys.Scenario_GetEnterMapType(2)", "0"},
    {CALL(Scenario_CheckClickCell(2, 3, 4)), "ScenarioSys.Scenario_CheckClickCell(2 3 4)", "false"},
    {CALL(Scenario_CheckClickPlayerCell(2, 3, 4)), "ScenarioResSys.CS_CheckClickCell(2 3 4)", "false"},
    {CALL(Scenario_GetLastPlayInfo()), "ScenarioSys.Scenario_GetLastPlayInfo()", "none"},
    {CALL(Scenario_CheckCountryUnlock(2)), "ScenarioSys.Scenario_CheckCountryUnlock(2)", "false"},
    {CALL(Scenario_CheckHaveCountryUnlock(true)), "ScenarioSys.Scenario_CheckHaveCountryUnlock(1)", "false"},
    {CALL(Scenario_ShowUnlockCountryTip(2)), "ScenarioSys.Scenario_ShowUnlockCountryTip(2)", "false"},
    {CALL(ClickSLGScene(2, 3, true)), "SLGSys.ClickSLGScene(2 3 true)", "0"},
    {CALL(DragEndSLGScene(2, 3, true)), "SLGSys.DragEndSLGScene(2 3 true)", ""},
    {CALL(GetSLGMaxGridSize()), "SLGSys.CS_MaxGridSize()", "3000"},
    {CALL(viewCenter()), "SLGSys.GetEnterViewCenterPoint()", "{8 9}"},
    {CALL(viewRange(2)), "SLGSys.GetSLGViewRange(2)", "{6 7 8 9}"},
    {CALL(GetSLGMapType(2, 3)), "SLGSys.GetSLGMapType(2 3)", "0"},
    {CALL(GetSLGMaxLandLevel()), "SLGSys.CS_GetMaxLandLevel()", "1"},
    // ---- Main city
    {CALL(GetMainCityBuildingLevel(2)), "MainBuildingMgr.GetMainCityBuildingLevel(2)", "0"},
    {CALL(CheckMainCityBuildingInUpOrCreate(2)), "MainBuildingMgr.CheckMainCityBuildingInUpOrCreate(2)", "false"},
    {CALL(CheckBuildingAreaIsUnlockByID(2)), "MainBuildingMgr.CheckAreaIsUnlock(2)", "false"},
    {CALL(CheckShowActorByAreaType(2)), "MainBuildingMgr.CheckShowActorByAreaType(2)", "true"},
    {CALL(SetMainCityTransfertID(2)), "MainBuildingSys.SetMainCityTransfertPosID(2)", ""},
    {CALL(GetMainCityTransfertID()), "MainBuildingSys.GetMainCityTransfertPosID()", "0"},
    {CALL(CheckNPCHaveBuild(2)), "MainBuildingSys.CheckNPCHaveBuild(2)", "false"},
    {CALL(InitManorBuildingInfo()), "BuildingSys.InitHomeBuild()", ""},
    {CALL(ManorSys_CheckIsHaveBuild(2)), "BuildingSys.CheckIsHaveBuild(2)", "false"},
    {CALL(NavNpcSuccess(2, 3, 4)), "TaskSys.HandleNPCNavSuc(2 3 4)", ""},
    {CALL(CheckNoNeedCamera(2)), "TaskSys.CheckNoNeedCamera(2)", "false"},
    {CALL(CheckNpcCanShow(2, 3)), "TaskSys.CheckNpcCanShow(2 3)", "false"},
    {CALL(PlayNPCStory(box(9))), "NPCStorySys.PlayNPCStory(9)", ""},
    {CALL(NpcTalkSys_GetCurrentInActionNPC()), "NpcTalkSys.GetCurrentInActorNPCID(self)", "-1"},
    {CALL(NpcTalkSys_Reset()), "NpcTalkSys.Reset(self)", ""},
    {CALL(NPC_Reset()), "NpcMgr.Reset()", ""},
    {CALL(NPC_InitNpcByID(2)), "NpcMgr.InitNpcByID(2)", ""},
    // ---- Bridges
    {CALL(CSCallLuaBridge(table(), "a")), "GameManager.CSCallLuaBridge(table a)", ""},
    {CALL(CSCallLuaBridgeHandleWidgetClick(table(), SceneObject::create("door"), make<UIEventData>())),
     "GameManager.CSCallLuaBridgeHandleWidgetClick(table object object)", ""},
    {CALL(CSCallLuaBridgeHandleWidgetPressed(table(), SceneObject::create("door"), make<UIEventData>())),
     "GameManager.CSCallLuaBridgeHandleWidgetPressed(table object object)", ""},
    {CALL(CSCallLuaBridgeHandleWidgetReleased(table(), SceneObject::create("door"), make<UIEventData>())),
     "GameManager.CSCallLuaBridgeHandleWidgetReleased(table object object)", ""},
    {CALL(CSCallLuaBridgeInitView(table(), 2, box(9))), "GameManager.CSCallLuaBridgeInitView(table 2 9)", ""},
    {CALL(CSCallLuaBridgeOnClickItemCall(box(9))), "GameManager.CSCallLuaBridgeOnClickItemCall(9)", "none"},
    {CALL(CSCallLuaBridgeInitItemCall(box(9))), "GameManager.CSCallLuaBridgeInitItemCall(9)", "none"},
    {CALL(CSCallLuaBridgeOnSelectItemCall(box(9))), "GameManager.CSCallLuaBridgeOnSelectItemCall(9)", "none"},
    {CALL(CSCallLuaBridgeBrelmBtnTabClick(box(9))), "GameManager.CSCallLuaBridgeBrelmBtnTabClick(9)", "none"},
    {CALL(CSCallLuaBridgeBrelmBtnCheckClick(box(9))), "GameManager.CSCallLuaBridgeBrelmBtnCheckClick(9)", "none"},
    {CALL(CSCallLuaBridgeAction(box(9))), "GameManager.CSCallLuaBridgeAction(9)", "none"},
    {CALL(CsCallLuaBridgeWWWTexture(box(9))), "GameManager.CsCallLuaBridgeWWWTexture(9)", "none"},
    {CALL(LuaDecodePackage("a")), "GameManager.LuaDecodePackage(a)", "none"},
    {CALL(AddUpdateFun(table())), "GameManager.AddLuaEntityUpdateFunc(table)", ""},
    {CALL(RemoveUpdateFun(table())), "GameManager.RemoveLuaEntityUpdateFunc(table)", ""},
    {CALL(EnableUpdateFun(table())), "GameManager.EnableLuaEntityUpdateFunc(table)", ""},
    {CALL(DisableUpdateFun(table())), "GameManager.DisableLuaEntityUpdateFunc(table)", ""},
    {CALL(AddUpdatePerSecondFun(table())), "GameManager.AddLuaEntityUpdatePerSecondFunc(table)", ""},
    {CALL(RemoveUpdatePerSecondFun(table())), "GameManager.RemoveLuaEntityUpdatePerSecondFunc(table)", ""},
    {CALL(EnableUpdatePerSecondFun(table())), "GameManager.EnableLuaEntityUpdatePerSecondFunc(table)", ""},
    {CALL(DisableUpdatePerSecondFun(table())), "GameManager.DisableLuaEntityUpdatePerSecondFunc(table)", ""},
    {CALL(RemoveLuaEntityTimer(table())), "GameManager.RemoveLuaEntityTimer(table)", ""},
    {CALL(GetUIWindowPath("a")), "GameManager.GetUIWindowPath(a)", "'a'"},
    // ---- Windows
    {CALL(UIManager_CheckCanOpenUIByPrio("a", 2, box(9))), "UIManager.CS_CheckCanOpenUIByPrio(a 2 9)", "1"},
    {CALL(UIManager_GetUIDepth(2)), "UIManager.CS_GetMaxDepth(2)", "1"},
    {CALL(UIManager_AddOpenedOldUI("a", 2, 3, true, box(9))), "UIManager.CS_AddOpenedOldUI(a 2 3 true 9)", ""},
    {CALL(UIManager_RemoveOpenedOldUI(2, "a")), "UIManager.CS_RemoveOpenedOldUI(2 a)", ""},
    {CALL(UIManager_CloseAllUI()), "UIManager.CS_CloseAllUI()", ""},
    {CALL(UIManager_GetUILayerType("a")), "UIManager.CS_GetUILayerType(a)", "-1"},
    {CALL(UIManager_CheckTopWindowIsMain()), "UIManager.CS_CheckTopWindowIsMain()", "true"},
    {CALL(UIManager_GetGuideTopWindowName()), "UIManager.CS_GetGuideTopWindowName(0)", "''"},
    {CALL(UIManager_GetUIIsOpen("a")), "UIManager.CS_GetUIIsOpen(a)", "-1"},
    {CALL(UIManager_GetTopWindowName()), "UIManager.CS_GetTopWindowName('')", "''"},
    {CALL(UIManager_CloseUIByPrefabName("a")), "UIManager.CS_CloseUIByPrefabName(a)", ""},
    {CALL(UIManager_CheckFullScreenUIOpen()), "UIManager.CS_CheckFullScreenUIOpen()", "false"},
    {CALL(UIManager_CheckSceneCameraForUI(true, "a", 2)), "UIManager.CS_CheckSceneCameraForUI(a 2 1)", ""},
    {CALL(OnBackPressed()), "UIManager.CS_OnBackPressed()", ""},
    {CALL(AddHintTips("a")), "HintSys.AddHints(a)", ""},
    {CALL(Backpack_GetItemNum(2)), "BackpackSys.GetNumByID(2)", "0"},
    {CALL(UITools_RefreshItemByItemIDNew(transform(), 2, 3)), "UITools.RefreshItemByItemIDNew(object 2 3)", ""},
    {CALL(UITools_HandelRewardClick(2, true)), "UITools.HandleItemClick(2 true)", ""},
    {CALL(CheckFunctionOpenById(2)), "NewFunctionSystem.CheckFunctionOpenById(self 2)", "false"},
    {CALL(FunctionPanelOpen(2)), "BrelmCommonTool.FunctionPanelOpen(2)", ""},
    {CALL(MoveJoystick(0.5f, Vector3(1, 2, 3))), "JoystickView.Move(self 0.5 object)", ""},
    // ---- Services
    {CALL(AuthSys_LoginDirCB(true)), "AuthSys.LoginDirCB(self true)", ""},
    {CALL(AuthSys_LogoutCB()), "AuthSys.LogoutCB(self)", ""},
    {CALL(AuthSys_LoginToSvrSuc()), "AuthSys.LoginToSvrSuc(self)", ""},
    {CALL(RestartMgr_Restart(true)), "RestartMgr.ReStart(self true)", ""},
    {CALL(UpdatePackageSys_SetNewestVersion(2, table())), "UpdatePackageSys.SetNewesetVersion(table 2)", ""},
    {CALL(SDKSystem_RefreshVeyraReddot(table())), "SDKSystem.RefreshVeyraReddot(table)", ""},
    {CALL(SDKSystem_ShowVeyraEntrance(table())), "SDKSystem.EnableVeyraEntrance(table)", ""},
    {CALL(SDKSystem_AddVeyraOpenfunction()), "SDKSystem.AddVeyraOpenfunction()", ""},
    {CALL(PopShareWindow("a", nullptr)), "SDKSystem.PopShareWindow(a nil)", ""},
    {CALL(SDKSystem_ReqPlayerSopenid()), "SDKSystem.ReqPlayerSopenid()", ""},
    {CALL(GetSelfGuildID()), "GuildSys.GetGuildId()", "0"},
    {CALL(GetSelfGuildZoneID()), "GuildSys.GetGuildZoneID()", "0"},
    {CALL(SetGuildID(2)), "GuildSys.CS_SetGuildID(2)", ""},
    {CALL(SystemSetSys_GetKeyValue("a")), "SystemSetSys.GetKeyValue(a)", "-1"},
    {CALL(SystemSetSys_SetBanData(table(), 2)), "SystemSetSys.SetBanData(table 2)", ""},
    {CALL(InitRankTypeMap()), "RankSys.InitRankTypeMap()", ""},
    {CALL(InitFightRankTypeMap(2, 3, 4, 5, 6, 7)), "RankSys.InitFightRankTypeMap(2 3 4 5 6 7)", ""},
    {CALL(RequestGuideInfos()), "GameConditionalEventManager.RequestGuideData()", ""},
    {CALL(OpenGMGuideContent()), "GameConditionalEventManager.OpenGMGuideContent()", ""},
    {CALL(InitClientDataToSer()), "ClientSaveDataMgr.InitClientSaveData(self)", ""},
    {CALL(FriendShipSys_ResetFightData()), "FriendShipSys.ResetFightData(self)", ""},
    {CALL(BioAchFightInfoSys_Reset()), "BioAchFightInfoSys.Reset(self)", ""},
};

/// A 7 as the type of another result.
std::string ofSeven(const std::string& result) {
  // The kind of a result is judged by the first character of its default, so -1, 0 and 3000 all
  // count as numbers and become 7. An empty default stands for a call without a result and gets a
  // blank here, which matches none of the kinds and comes back unchanged.
  const char kind = result.empty() ? ' ' : result.front();
  if (kind == '-' || isdigit(kind)) return "7";
  // Both defaults lead to true, since a 7 from the scripts counts as truth. A function whose
  // default is false thus shows that it really read the answer; for one whose default is true, the
  // record of the call has to show it.
  if (kind == 't' || kind == 'f') return "true";
  // Texts take the number as '7'. What remains, such as none, [] and {8 9}, wants an object or a
  // table; a 7 is neither, so the default is expected again.
  return kind == '\'' ? "'7'" : result;
}

// Goes through the catalogue twice in the same environment, first with no functions and then with
// all of them. The order is part of the test: the first pass looks for each function in vain, and
// the second succeeds only if such a failure was not remembered.
TEST_F(CatalogueTest, AsksTheRightFunctionAndKnowsWhatToSayWithoutIt) {
  for (const Row& row : kCatalogue) {
    // The scripts start out silent, so this is the default a caller sees while a system is not
    // loaded. Defaults are not always zero: the largest grid is 3000, a window may be opened (1),
    // and GetUIWindowPath gives back the name it was asked for.
    EXPECT_EQ(row.run(), row.otherwise) << row.call;
    EXPECT_EQ(takeAsked(), "") << row.call;
  }
  // From here on each lookup in an invented system yields a function, and all of them return the
  // same 7, whatever type the caller wants.
  run("isSilent = false answer = 7");
  for (const Row& row : kCatalogue) {
    // Rows with a text of their own are those where the rule fails. The C1 skill stays 0, because
    // it is read from a field of a card and 7 has no fields; the box position stays '', because a
    // number is not accepted as text there; and the mount's gene list changes from none to []
    // although nothing could be read.
    EXPECT_EQ(row.run(), row.ofSeven.empty() ? ofSeven(row.otherwise) : row.ofSeven) << row.call;
    // The whole record is compared, so a second call to the scripts would fail the row just as a
    // wrong name or a wrong order of arguments would.
    EXPECT_EQ(takeAsked(), row.asked) << row.call;
  }
}

// The answer is Lua source that is put behind "answer = ", so it can be any expression, a function
// included. CALL fills the second and third members, as it does in Row, and must keep its place
// between the answer and the expected text.
struct Answer {
  const char* answer;
  const char* call;
  std::string (*run)();
  std::string expected;
};

// Entries of the wrong kind are passed over: the map types drop the numeric key in {A = 1, B = 2,
// [3] = 4}, and the lists of map types keep [1 5] for CITY but lose both the empty table and the
// plain number. Counts given by the script win over the length of a list, so count = 2 with data =
// {7, 8, 9} gives [7 8]. Other results have a fixed size: two genes are filled up to six with
// 101101, and the properties always run from 1 to 16, where 1.5 reads 15000 and -2 reads -20000.
const Answer kAnswers[] = {
    {"{A = 1, B = 2, [3] = 4}", CALL(GetAllEnPworldMapTypes()), "['A'=1 'B'=2]"},
    {"{CITY = {1, 5, x = 9}, EMPTY = {}, NONE = 3}", CALL(GetAllMapTypesFromLua()), "['CITY'=[1 5]]"},
    {"{c1 = 30001}", CALL(CardSys_GetCardC1SkillID(2)), "30001"},
    {"{}", CALL(CardSys_GetCardByID(2)), "object"},
    {"{m_memList = {{}, 5, {}, {}}}", CALL(CardSys_GetCardTeam(CardTeamType::MainTeam)), "[object object]"},
    {"{count = 2, data = {7, 8, 9}}", CALL(PlayTeamMgr_GetCurTeamCardIDList()), "[7 8]"},
    {"{weaponBasicId = 3, weaponLevel = 4, superWeapon = 5}", CALL(WeaponSys_GetWeaponInfoBySeq(2)), "{3 4 0 5}"},
    {"{weaponBasicId = 3}", CALL(WeaponSys_GetWeaponInfoBySeq(2)), "{0 0 0 0}"},
    {"{mountID = 1, excelID = 2, speciesID = 3, suitGene = 4, geneList = {5, 6}}", CALL(GetFightMountData(2)),
     "{1 2 3 4 [5 6 101101 101101 101101 101101]}"},
    {"5", CALL(GetFightMountData(2)), "{0 0 0 0 []}"},
    {"{1.5, [16] = -2}", CALL(CS2LUA_GetPlayerProerpties()),
     "[1=15000 2=0 3=0 4=0 5=0 6=0 7=0 8=0 9=0 10=0 11=0 12=0 13=0 14=0 15=0 16=-20000]"},
    {"{{}, {}, {}}", CALL(ArenaSys_GetEnemyCardTeam()), "[object object]"},
    {"{m_rank = 3, m_grade = 4}", CALL(ArenSys_GetSelfInfo()), "{3 0 4}"},
    {"{m_rank = 3, m_score = 0.5}", CALL(ArenSys_GetEnemyInfo()), "{3 0.5 0}"},
    {"{{}, 4, {m_rid = 5000000000}}", CALL(Check3V3IsTeam(kRole)), "true"},
    {"{{}, {}, {}, {m_rid = 5000000000}}", CALL(Check3V3IsTeam(kRole)), "false"},
    {"'1,2,3'", CALL(TeamPVESys_GetBoxPos()), "'1,2,3'"},
    {"{level = 3}", CALL(TeamMysterySys_GetCurMonsterlevel()), "{3 0}"},
    {"{level = 1, difficult = 2, chapter = 3, chatper = 9, line = 4}", CALL(GuildBossSystem_GetCurBossInfo()),
     "{1 2 3 4}"},
    {"{monsterId = 1, monsterLevel = 2, difficulty = 3}", CALL(GetWorldBossDifficultData()), "{1 2 3}"},
    {"{monsterLevel = 1, difficult = 2, weekDifficult = 3, level = 4}", CALL(StormSys_GetStormMonsterDifficultData()),
     "{1 2 3 4}"},
    {"{monsterLevel = 1, difficulty = 2, level = 4}", CALL(GetCurGreatsecretData()), "{1 2 0 0}"},
    {"{monsterId = 5, uid = 6, difficulty = 7}", CALL(GetLoadMonsterDataFromLua(2, {})), "{5 6 7 0}"},
    {"{gateID = 5, mapID = 6}", CALL(CardRoleBattle_GetCurSelectGateInfo1()), "[5 6]"},
    {"{{map_uuid = 5000000000}, 3, {map_uuid = 4}}", CALL(ChallengeHallSys_GetServerEditorMapList()), "[5000000000 4]"},
    {"{{item = {id = 7}}, {item = {id = 7}}, {item = {id = 9}}, {item = {id = 5}}}", CALL(ScenarioSys_GetDropList()),
     "[7 9]"},
    {"{count = 2, list = {{scenarioID = 1, x = 2, y = 3, state = 4, stageOpen = true, stageID = 5}, 6, {}}}",
     CALL(cells(2)), "[{1 2 3 4 true 5 false}]"},
    {"{x = 1, y = 2}", CALL(newOpen(2)), "{1 2}"},
    {"{x = 1, y = 2}", CALL(viewCenter()), "{1 2}"},
    {"{upX = 1, upY = 2, downX = 3, downY = 4}", CALL(viewRange(2)), "{1 2 3 4}"},
    {"{scenarioID = 1, unlockNextScenarioID = 2}", CALL(Scenario_GetLastPlayInfo()), "{1 2 none}"},
    {"{unlockScenarioIDs = {4, 5}, unlockCount = 1}", CALL(Scenario_GetLastPlayInfo()), "{0 0 [4]}"},
    {"function() end", CALL(CSCallLuaBridgeBrelmBtnTabClick(nullptr)), "callback"},
};

TEST_F(CatalogueTest, ReadsTables) {
  // These limits are fields that the C++ side reads from the systems, and assigning them keeps the
  // inventing __index from supplying functions in their place. With m_dropCount at 3 the drops 7,
  // 7, 9 and 5 are read up to the 9, and the repeated 7 is listed once: [7 9]. MaxTeamNum at 3
  // lets in the first three of four members, of which the 5 is no table, so two objects remain.
  // m_fightEnemyCount at 2 cuts three enemies to two.
  run("TacticalSystem.MaxTeamNum = 3 AsyncPVPSys.m_fightEnemyCount = 2 ScenarioSys.m_dropCount = 3 isSilent = false");
  for (const Answer& row : kAnswers) {
    // The answer is a global, so it is evaluated anew for each row and replaces the one before it.
    run(concat("answer = ", row.answer));
    // The answer belongs in the message because the same call occurs in several rows.
    // Check3V3IsTeam is true with the role in third place and false in fourth, so three members
    // are looked at; a weapon with nothing but its basic id gives {0 0 0 0} and not {3 0 0 0}.
    EXPECT_EQ(row.run(), row.expected) << row.call << " of " << row.answer;
  }
}

TEST_F(CatalogueTest, DoesNotAskWhatItKnows) {
  run("isSilent = false answer = 7");
  // Has to be set before the list below is built, as its last two calls ask about this very role.
  // The account answers for its own player: the role counts as a team member, and the camp is the
  // account's own, 0, where the scripts would have said 7.
  CAccMgr::Instance()->RID = kRole;
  // The calls run while this list is being built, from left to right. An id of 0 is answered on
  // the spot with the default. Since the scripts would return 7, most of the results would differ
  // if they were asked; for CheckShowActorByAreaType, true in either case, the empty record
  // further down decides.
  const std::pair<std::string, std::string> cases[] = {
      {show(CardSys_GetCardIdByMonsterId(0)), "0"},       {show(CardSys_GetCurHeroLevelByID(0)), "0"},
      {show(CardSkillSys_GetSkillLevel(0, 1)), "0"},      {show(CardSkillSys_GetSkillLevelBySite(0, 1)), "0"},
      {show(CardSkillSys_CheckIsEXSkill(0, 1)), "false"}, {show(CardSkillSys_GetSkillAdjust(0)), "none"},
      {show(CardSkillSys_GetExSkillBuffList(0)), "none"}, {show(CheckShowActorByAreaType(0)), "true"},
      {show(BattleFieldSys_CheckIsTeam(kRole)), "true"},  {show(GetPvpCampByRid(kRole)), "0"},
  };
  for (const auto& [result, expected] : cases) EXPECT_EQ(result, expected);
  // Once the manager is disposed of, the questions about windows fall back to their defaults, 1
  // and -1, and closing all windows does nothing. The scripts are still running and would note a
  // call.
  BrelmUIManager::Instance()->Dispose();
  EXPECT_EQ(UIManager_CheckCanOpenUIByPrio("Bag", 1, nullptr), 1);
  EXPECT_EQ(UIManager_GetUILayerType("Bag"), -1);
  UIManager_CloseAllUI();
  // Covers everything above, both the list of cases and the calls after the disposal.
  EXPECT_EQ(takeAsked(), "");
  // The back key is the exception: it does not depend on the manager and still reaches the
  // scripts.
  OnBackPressed();
  EXPECT_EQ(takeAsked(), "UIManager.CS_OnBackPressed()");
}

TEST_F(CatalogueTest, OpensWindowsWithQuestions) {
  // The scripts refuse them all.
  run("isSilent = false answer = 0");
  // Builds the record of one question, so that two questions in a row can be expected as two such
  // texts joined. All the windows tested with it ask with the same 60 and hand over a table.
  const auto asks = [](const char* window) {
    return concat("UIManager.CS_CheckCanOpenUIByPrio(", window, " 60 table)");
  };
  // Both forms, with and without the extra callback, must ask about the same window. As the answer
  // is 0, nothing beyond the question may appear in the record.
  ShowPopupsWindow("Title", "Tips", nullptr);
  ShowPopupsWindow("Title", "Tips", nullptr, [] {});
  EXPECT_EQ(takeAsked(), asks("Popupswindow") + asks("Popupswindow"));
  ShowUpdateTips(false, "1.2");
  ShowUpdateTips(true, "1.2");
  EXPECT_EQ(takeAsked(), asks("HotUpdatePopupswindow") + asks("HotUpdatePopupswindow"));
  // This window is not put to the question: it goes straight to OpenUI, called with self, and so
  // it is not held back by the 0.
  ShowNetPopupsWindow("Title", "Tips", nullptr, nullptr, nullptr, nullptr);
  EXPECT_EQ(takeAsked(), "UIManager.OpenUI(self NetPopupsCtrl table)");
  CLuaSys::Instance()->Release();
  // The system has been released, so neither the question nor the opening can reach a script. The
  // call must still come back quietly.
  EXPECT_NO_THROW(ShowUpdateTips(true, "1.2"));
}

TEST_F(CatalogueTest, TakesOnlyObjectsOfTheRightKind) {
  run("isSilent = false");
  // Puts a C++ object into the global answer, which run could not do from source text. From then
  // on each invented function returns it.
  const auto answer = [](const Ptr<Object>& object) { CLuaSys::Instance()->Global()->set("answer", object); };
  const Ptr<Transform> bag = transform();
  answer(bag);
  // Compares the pointer itself, so the object must come back from Lua as the one that went in and
  // not as a copy or another wrapper.
  EXPECT_EQ(UIManager_GetUITransform("Bag"), bag);
  // A Transform is no actor, and for the lock target that means none. GetSceneComponent treats the
  // same object likewise.
  EXPECT_EQ(BattleFieldSys_GetLockTarget(), nullptr);
  EXPECT_EQ(GetSceneComponent(nullptr), nullptr);
  const auto actor = make<NPCActor>();
  answer(actor);
  EXPECT_EQ(BattleFieldSys_GetLockTarget(), actor);
  // The other way round the wrong kind is not forgiven: an actor where a Transform is wanted
  // throws InvalidCast. Callers of UIManager_GetUITransform therefore cannot count on a null for a
  // wrong object, as those of BattleFieldSys_GetLockTarget can.
  EXPECT_THROW(UIManager_GetUITransform("Bag"), InvalidCast);
}

}  // namespace
