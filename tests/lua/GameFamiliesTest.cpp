/*
 * Checks the functions that tell scripts about time, scenes and battles, and the requests that go
 * through LuaCallCS. C++ code prepares the state, such as the server clock, card data or monsters,
 * and expressions in Lua then read it back. Where an answer depends on a script system, a small
 * global table takes that system's place and notes or decides what the test needs. The steps of a
 * test build on one another, so a later expectation may rest on monsters or combos set earlier.
 */
#include "actors/data/CreatureData.h"
#include "battle/teams/BattleContextMgr.h"
#include "core/time/TimerSys.h"
#include "engine/render/shapes/ParticleRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "lua/Families.h"
#include "map/MapDatas.h"
#include "schema/wire/battle.h"
#include "schema/wire/cards.h"
#include "schema/wire/shared_cards.h"
#include "sdk/account/CAccMgr.h"

namespace brelm {
namespace {

TEST_F(Families, TellTheTimeAndTakeWhatDoesNotFitForNothing) {
  enter();
  begin();
  // Friday, the 29th of November 2024, a second before five in the server's zone.
  TimerSys::Instance()->SetUTCZone(8);
  // Given in milliseconds; the 250 tells the functions that keep fractions from those that return
  // whole seconds.
  TimerSys::Instance()->UpdateCurrentDataTime(1'732'827'599'250);
  // Three days and five seconds before now, which must count as 3 opened days.
  TimerSys::Instance()->SetOpenServerTime(1'732'827'599 - 3 * 86'400 - 5);
  // In zone 8 the time is 04:59:59, so 4 * 3600 + 59 * 60 + 59 gives 17999 and one second is left
  // until five. Minutes are not carried into hours: 6005 seconds are 100 minutes and 5 seconds.
  // The 360000 seconds are 100 hours, of which the short form tells the 4 full days.
  expectAll(
      {"W.TimerSys_GetCurrentDateTime() == 1732827599 and W.GetCurrentTimeStamp() == 1732827599",
       "W.GetCurrentMillTimeStamp() == 1732827599250 and W.TimerSys_GetCurrentDoubleTime() == 1732827599.25",
       "W.TimerSys_GetCurDateTimeLocalLong() == 1732827599 + 8 * 3600 and W.TimerSys_GetCurrentHMSTime() == 17999",
       "W.TimerSys_GetCurrentDay() == 29 and W.TimerSys_GetCurrentWeekOfDay() == 5",
       "W.GetLeftSecondsByFive() == 1 and W.Timer_GetOpenSrvDays() == 3",
       "W.Timer_GetCurrentTimeStrHM() == '04:59' and W.TimeSys_ChangeSecondToMS(6005) == '100:05'",
       "W.TimerSys_GetMaxDayOfMonth(2024, 2) == 29 and not pcall(W.TimerSys_GetMaxDayOfMonth, 2024, 13)",
       "W.BrelmTools_GetTimeFormatStr(3725) == '1h2m5s' and W.BrelmTools_GetTimeFormatStr(360000, true) == '4 days'",
       "W.TimerSys_GetChineseStr(10) == '' and W.TimerSys_GetChineseStr(10, true) == 'ten '",
       "W.TimerSys_GetCurrentChineseStrYear() == 'two zero two four y '",
       "W.TimerSys_GetCurrentChineseStrMonth() == 'ten one m '",
       "W.TimerSys_ToCHYearMonthDay(1732827599250) == '2024y 11m 29d'",
       "W.GameStateMgr_GetCurStateType() == classes.EGameStateType.GameState and not W.GameIsPause()",
       "W.GameState_GetLevelStateType() == classes.ELevelStateType.Level_Normal"});

  // Both counters start at 10 under a base time scale of 2. The collection at the end must not
  // take them away, since the scripts still hold them.
  script(R"(
    scaled, real = W.GetNewTimeCount(classes.TimeCountType.ScaledReal), W.GetNewTimeCount(2)
    W.SetTimeScaleSysBaseTimeScale(classes.VInt(2))
    W.SetTimeCountValue(scaled, 10); W.SetTimeCountValue(real, 10); W.SysGCCollect())");
  run(1);
  // In one second the real counter loses 1 and the scaled one 2, to 9 and 8. The scaled one is
  // given a wider tolerance.
  expectAll({"near(W.GetTimeCountValue(real), 9) and math.abs(W.GetTimeCountValue(scaled) - 8) < 0.1",
             "W.GetTimeCountValue(nil) == -1"});

  // A table where seconds are expected counts as 0, and 65.9 is cut to 65, which is 01:05. Other
  // functions raise an error for a wrong type, so both kinds are listed to keep them apart.
  expectAll({"W.TimeSys_ChangeSecondToMS({}) == '00:00' and W.TimeSys_ChangeSecondToMS(65.9) == '01:05'",
             "W.GetSceneActorHPRatio('hero') == 0 and not pcall(W.GetActorMaxHp, 'hero')",
             "W.SetOutPressBlockSuc('yes') == nil and not W.isSuccessBlock()",
             "not pcall(W.BrelmTools_GetTimeFormatStr, {})"});
}

TEST_F(Families, SwitchScenesAndWhatIsInThem) {
  logIn();
  enter();
  begin();
  script(
      "group = thing('group', thing 'stage'); W.SwitchObjGroup('stage', 'group'); W.SwitchObjGroup('stage', 'none')");
  // A name that no child bears switches the group off and leaves the stage on.
  expectAll({"not group.object.activeSelf and group.parent.object.activeSelf", "W.GetProgressFromGameState() == 1"});
  script("W.SwitchObjGroup('stage', 'group'); W.SwitchObjGroup('stage', ''); W.SetLoadSceneComplete(false)");
  // An empty name switches off the stage itself, while the group keeps its own flag from the call
  // before.
  expectAll({"group.object.activeSelf and not group.parent.object.activeSelf", "not W.IsLoadSceneComplete()"});

  // The server hears of the cards, and its answer leaves those in the fight alone.
  constexpr CS_CMD kAttributes = CS_CMD::CS_LOGIC_CMD_GET_CARD_ATTR;
  // The answer carries a single card, so taking it over into the area's list would be noticed
  // against the three cards expected below.
  const auto body = make<SCPackageBody>();
  body->cardAttrInfoMsg = make<CardAttrInfoMsg>();
  body->cardAttrInfoMsg->cards = {BattleContextMgr::CreateNewCardItem(CardTeamType::MainTeam, kSpearman)};
  Game().On(kAttributes, [body](const standin::GameServer::Request& request) { request.Answer(body); });
  // The table stands in for the script system that is told of the answer; isAnswered marks the
  // moment after which the cards can be compared. before keeps the area object itself, so the
  // comparison also shows that it has not been replaced.
  script(R"(
    CardRakaiSys = {CacheCardRakaiInfo = function() isAnswered = true end}
    before = W.GetAreaDetailInfoByRID(rid)
    W.RefreshDamageCheckID(classes.CardTeamType.MainTeam))");
  ASSERT_TRUE(await([] { return holds("isAnswered"); }));
  expectAll({"W.GetAreaDetailInfoByRID(rid) == before and before.cards.Count == 3"});

  script("W.EnterAdditiveScene('Village', function() isIn = true end)");
  expectSoon("isIn");
  EXPECT_EQ(SceneSet::active()->name(), "Village");
  script("W.LoadScene('Arena')");
  // No callback is passed to LoadScene here, so the test watches the active scene instead.
  EXPECT_TRUE(runUntil([] { return SceneSet::active()->name() == "Arena"; }, 5));
  script("W.ExitAdditiveScene(true, function() isOut = true end)");
  expectSoon("isOut");
  // The truths run in the order of the list: the fight type has to be seen as set before the reset
  // in the second one clears it.
  expectAll({"W.GetFightType() ~= 0", "W.ResetWhenChangeMap() == nil and W.GetFightType() == 0"});
}

TEST_F(Families, AnswerRequestsInTheirTable) {
  enter();
  begin();
  CAccMgr::Instance()->m_momentum = 1ll << 40;
  // Type names are matched with their case, and a request of an unknown type comes back without a
  // result. The momentum needs more than 32 bits. An rid that differs by 1 << 32 has the same
  // lower half and must still be taken for somebody else's.
  expectAll({"ask('Test').result == 'test' and ask('test').result == nil and not pcall(W.LuaCallCS)",
             "ask('GetMomentumByRid', {rid = 5}).momentum == 1 << 40 and ask('GetAllCardFightByRid').allCardFight == 0",
             "not pcall(ask, 'GetCardHealingValueForPlayer', {cardID = 101})",
             "ask('GetCardHealingValueFromPlayer', {cardID = 101, rid = rid}).result == 0",
             "ask('GetTacticSkillCastTimes').result == '' and ask('GetSilenceSkill').result.Count == 0",
             "ask('GetTacticInfoByCardID').comboID ~= nil",
             "ask('GetTacticInfoByCardID', {cardID = 101, rid = rid + (1 << 32)}).comboID == nil",
             "ask('GetEquipementSkillByCardID', {cardID = 101, rid = -1}).cd ~= nil",
             "ask('BreakBattleAccount').breakBattleAliveMonsterHPStr == nil"});
  // The list for Clear3DUIBgRender mixes a thing, a number and an entry under a text key, and none
  // of them may raise an error. The weapon request is also sent without a table of its own.
  script(R"(
    ask('UpdateTacticCombo', {cardID = 101, rid = -1, comboID = {10105}})
    ask('MainCityChangeSuperWeapon', {state = 1}); ask 'MainCityChangeSuperWeapon'
    ask('Clear3DUIBgRender', {UIRendererTrans = {thing 'unknown', 5, key = thing 'other'}}))");
  // The combo went in as a list of one and comes out as the bare number, even though this request
  // names neither card nor rid.
  expectAll({"ask('GetTacticInfoByCardID').comboID == 10105"});

  spawn(kSoldier, {2, 0, 2});
  spawn(kBoss, {0, 0, 4})->GetCreatureData()->SetCurrentHP(77);
  // Each entry is the monster's id, its health and a comma. The soldier spawned beside the boss
  // adds none.
  expectAll({"ask('BreakBattleAccount').breakBattleAliveMonsterHPStr == '203=77,'"});

  const auto sparks = object<SceneObject>("thing 'fx'.object")->addComponent<ParticleRenderer>();
  sparks->setMaterial(make<Material>());
  name("fx", sparks->transform());
  script("ask('SetFxGray', {fx = fx, gray = true})");
  EXPECT_TRUE(sparks->material()->isKeywordEnabled("_USEGRAY_ON"));
  // Without the gray field the request means false, so the same effect loses the keyword again.
  script("ask('SetFxGray', {fx = fx})");
  EXPECT_FALSE(sparks->material()->isKeywordEnabled("_USEGRAY_ON"));

  enter(kDungeon);
  // The patterns take any amount of health, because it comes from the map here and is not set by
  // the test.
  expectAll({"ask('BreakBattleCache').breakBattleMonsterListStr:match('^203=%d+,$') ~= nil",
             "W.MapMgrGetMonsterNum() == 1 and W.GetCurrentPassState():match('^%d,1$') ~= nil"});
  // Where scripts decide who stands at a point, asking places nobody there.
  const auto& points = MapDatas::Instance()->GetCurrentReqMap()->m_mapItemList;
  // The dungeon's list must contain a point for kBoss, as the search result is used directly.
  const Ptr<ReqMapItem> boss = *std::ranges::find(points, kBoss, [](const auto& point) { return point->m_id; });
  boss->LoadFromLua = true;
  // The handler answers with monster 201 in place of the boss, and the list that follows must name
  // 201.
  script("LuaLoadMonsterSystem = {HandleCSLoadMonsterMsg = function() return {monsterId = 201, uid = 7} end}");
  expectAll({"ask('BreakBattleCache').breakBattleMonsterListStr:match('^201=%d+,$') ~= nil"});
  // The id from the script serves for the answer and must not be written into the map's own point.
  EXPECT_EQ(boss->m_id, kBoss);
}

}  // namespace

}  // namespace brelm
