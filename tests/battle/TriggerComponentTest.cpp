#include "battle/BattleStage.h"
#include "battle/triggers/BaseSceneTrigger.h"
#include "battle/triggers/ConditionTriggerSys.h"
#include "core/time/TimerSys.h"
#include "schema/tables/maps.h"

namespace brelm {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct TriggerComponentTest : testing::Test, BattleStage {
  /// It only announces its number.
  Ptr<ResSceneTrigger> plain(int limit = 1) {
    const auto made = row(Kind::CallBallistaTrigger);
    made->m_RemoveType = limit;
    return made;
  }
  List<std::string> order() const { return heard(EEventType::SceneTriggerExecute); }
};

TEST_F(TriggerComponentTest, LimitsIntervalsDelaysAndTheSwitch) {
  enter();
  const auto once = plain(0), twice = plain(2), ever = plain(-1), paced = plain(-1), off = plain(-1);
  const auto late = row(Kind::ClearMapGlitterTrigger, {5});
  paced->excuteInterval = 1000;
  late->delayTriggerTime = 1500;
  for (const auto& one : {once, twice, ever, paced, off, late}) add(one);
  EventSys::AddEventNow(EEventType::DisableSceneTrigger, box(concat("x,", off->ID)), box(true));

  for (int i = 0; i < 4; ++i) ring(), run(0.35);
  EXPECT_THAT((List<int>{firings(once), firings(twice), firings(ever), firings(paced), firings(off), firings(late)}),
              ElementsAre(1, 2, 4, 2, 0, 1));
  EXPECT_THAT(heard(EEventType::MiniMapGlitter), IsEmpty());
  run(0.3);
  EXPECT_THAT(heard(EEventType::MiniMapGlitter), ElementsAre("5 false"));

  EventSys::AddEventNow(EEventType::DisableSceneTrigger, box(concat(off->ID)), box(false));
  ring();
  EXPECT_EQ(firings(off), 1);
}

TEST_F(TriggerComponentTest, AllConditionsAreAskedAndOnlyTheFirstOfAKindSeesTheEvent) {
  enter();
  const auto both = plain(), twoColliders = plain();
  both->condition = {when(Cue::CheckAIEnable, {0}), when(static_cast<Cue>(-1)),
                     when(Cue::KillMonsterNum, {kSoldier, 1})};
  twoColliders->condition = {when(Cue::CheckCollider, {kBell}), when(Cue::CheckCollider, {5})};
  add(both), add(twoColliders);

  EventSys::AddEventNow(EEventType::SceneMonsterDeath, spawn(kSoldier, {0, 0, 3}));
  EXPECT_EQ(firings(both), 0);
  Fight::EnableAI(false);
  EventSys::AddEventNow(EEventType::AIEnable);
  EXPECT_EQ(firings(both), 1) << "the kill was counted although the first condition failed";

  EventSys::AddEventNow(EEventType::SceneTrigger_Collider, box(5), box(int64_t{1}));
  EXPECT_EQ(firings(twoColliders), 0);
  ring(), ring();
  EXPECT_EQ(firings(twoColliders), 1) << "the other collider is remembered";
  EXPECT_EQ(triggers().GetTriggerParams(static_cast<int>(Cue::CheckCollider)).count(), 2);
}

TEST_F(TriggerComponentTest, EachStageRemembersItsOwnCollidersAndEachPointItsOwnKills) {
  enter();
  const auto arrival = plain(), kills = plain();
  arrival->condition = {when(Cue::CheckCollider, {kBell}), when(Cue::CheckAIEnable, {0})};
  kills->condition = {when(Cue::KillMonsterNum, {kSoldier, 2})};
  ring();
  Fight::State()->batch = 2;
  for (const auto& one : {arrival, kills, kills}) add(one, point());
  ring();
  Fight::EnableAI(false);
  EventSys::AddEventNow(EEventType::AIEnable);
  EXPECT_EQ(firings(arrival), 1) << "he has been there again";

  for (const int fired : {0, 2}) {
    EventSys::AddEventNow(EEventType::SceneMonsterDeath, spawn(kSoldier, {0, 0, 3}));
    EXPECT_EQ(firings(kills), fired);
  }
}

TEST_F(TriggerComponentTest, ATriggerMayEndTheVisitOrSetItselfOffWhileOthersWait) {
  enter();
  const auto echo = row(Kind::ClearMapGlitterTrigger);
  echo->m_RemoveType = -1;
  add(echo);
  const auto listener = make<Object>();
  EventSys::AddHandler(EEventType::Log_SceneTriggerExcute, weakly(listener, [](EventArg, EventArg) { ring(); }));
  ring();
  EXPECT_EQ(firings(echo), 1);
  EventSys::RemoveHander(listener.raw());

  sweep();
  add(plain()), add(plain()), add(plain());
  EventSys::AddHandler(EEventType::SceneTriggerExecute,
                       weakly(listener, [](EventArg, EventArg) { triggers().Leave(); }));
  ring();
  EXPECT_EQ(order().count(), 1);
}

/// From the end of its loading on.
struct SharedBattle {
  SharedBattle() { state.isOn = true, state.stage = ENLockStepStage::LoadScene; }
  ~SharedBattle() { state.isOn = false, state.stage = ENLockStepStage::None; }
  void begin() { state.stage = ENLockStepStage::Run, state.frame = 2; }
  LockStep::Battle& state = LockStep::Current();
};

TEST_F(TriggerComponentTest, WhatTheLoadingOfASharedBattleSetsOffWaitsForItsFirstFrame) {
  enter();
  const auto atOnce = plain();
  atOnce->condition = {when(Cue::Default)};
  add(atOnce);
  SharedBattle battle;
  EventSys::AddEventNow(EEventType::ChangeStateFinish);
  EXPECT_EQ(firings(atOnce), 0);

  battle.begin();
  for (int i = 0; i < 2; ++i) triggers().UpdateLogic(LockStep::FRAME_TIME);
  EXPECT_EQ(firings(atOnce), 1);
}

TEST_F(TriggerComponentTest, InASharedBattleOnlySoundsWaitForThePlayersOwnMovie) {
  enter();
  const auto ofAll = plain(), music = row(Kind::PlayBgMusicTrigger, {}, {"x"});
  for (const auto& one : {ofAll, music}) {
    one->condition = {when(Cue::SceneTrigger_MoviePlay_Finish, {}, {"intro"})};
    add(one);
  }
  SharedBattle battle;
  battle.begin();
  triggers().EndForAll(EEventType::SceneTrigger_MoviePlay_Finish, box("intro"));
  ++battle.state.frame;
  TimerSys::Instance()->UpdateLogic(LockStep::FRAME_TIME);
  EXPECT_THAT((List<int>{firings(ofAll), firings(music)}), ElementsAre(1, 0));
  EventSys::AddEventNow(EEventType::SceneTrigger_MoviePlay_Finish, box("intro"));
  EXPECT_THAT((List<int>{firings(ofAll), firings(music)}), ElementsAre(1, 1));
}

TEST_F(TriggerComponentTest, UnsoundRowsAreNamedAndLeftOut) {
  addRows("ResSceneTriggerList", R"(
- {ID: 71, name: unknown, type: 4, condition: [{type: 2, NumParam: [777]}], m_RemoveType: 1, Difficulty: "", isComplete: 1}
- {ID: 72, name: short, type: 96, numParam: [1], condition: [{type: 2, NumParam: [777]}], m_RemoveType: 1, Difficulty: "", isComplete: 1}
- {ID: 73, name: odd, type: 83, condition: [{type: 5}], m_RemoveType: 1, Difficulty: "", isComplete: 1}
- {ID: 74, name: vague, type: 83, condition: [{type: 10001, NumParam: [201]}], m_RemoveType: 1, Difficulty: "", isComplete: 1}
- {ID: 75, name: unlisted, type: 10999, condition: [{type: 2, NumParam: [777]}], m_RemoveType: 1, Difficulty: "", isComplete: 1}
- {ID: 76, name: pointless, type: 60, condition: [{type: 2, NumParam: [777]}], m_RemoveType: 1, Difficulty: "", isComplete: 1}
- {ID: 77, name: sound, type: 83, condition: [{type: 2, NumParam: [777]}], m_RemoveType: 1, Difficulty: "", isComplete: 1})");
  enter();
  ear->forget();
  for (int id = 71; id <= 78; ++id) EventSys::AddEventNow(EEventType::AddSceneTrigger, box(id));
  ring();
  EXPECT_THAT(order(), ElementsAre("77"));
  EXPECT_THAT(TestStage::takeErrors(),
              ElementsAre(HasSubstr("71 \"unknown\" of kind 4 is left out: there is no such kind"),
                          HasSubstr("72 \"short\" of kind 96 is left out: it needs 2 numbers"),
                          HasSubstr("no condition of kind 5"), HasSubstr("condition of kind 10001 it needs 2 numbers"),
                          HasSubstr("75 \"unlisted\""), HasSubstr("76 \"pointless\"")));
}

TEST_F(TriggerComponentTest, RowsCountByStateDifficultyAndTrial) {
  enter();
  const auto isActive = [](int pass, int batch) {
    return SceneTriggerComponent::ActiveInCurState(make<GamePassState>(pass, batch), make<GamePassState>(2, 3), false);
  };
  const auto activity = [&] {
    return List<int>{isActive(2, 3),  isActive(2, -1), isActive(-1, -1),
                     isActive(1, -1), isActive(2, 2),  isActive(3, 1)};
  };
  EXPECT_THAT(activity(), ElementsAre(1, 1, 1, 0, 0, 0));
  Fight::Map().m_currentMapIsOnline = true;
  EXPECT_THAT(activity(), ElementsAre(1, 1, 1, 1, 1, 0));

  const auto some = plain();
  some->Difficulty = "1,x,3";
  List<int> admitted;
  for (int difficulty = 1; difficulty <= 6; ++difficulty) admitted.add(triggers().CanTriggerAdd(some, difficulty));
  EXPECT_THAT(admitted, ElementsAre(1, 1, 0, 0, 1, 0));
  EXPECT_TRUE(triggers().CanTriggerAdd(some));
  Fight::Map().m_isFuBenTrial = true;
  EXPECT_FALSE(triggers().CanTriggerAdd(some));
}

TEST_F(TriggerComponentTest, AScriptThatFailsHoldsUpNoOtherTrigger) {
  addScript("LuaSys.SceneTrigger.Conditions.FirstNumber", "return {CheckCondition = function() error('no idea') end}");
  addScript("LuaSys.SceneTrigger.Triggers.Nothing",
            "return {Execute = function() return true end, Update = function() error('no way on') end}");
  enter();
  const auto sound = plain(), slow = row(Kind::ClearMapGlitterTrigger, {5}), unsure = plain(),
             stuck = row(static_cast<Kind>(10006));
  sound->condition = {when(Cue::CheckAIEnable, {1})};
  unsure->condition = {when(Cue::CheckAIEnable, {1}), when(static_cast<Cue>(10005))};
  slow->delayTriggerTime = 500;
  // The one that was added last comes first.
  for (const auto& one : {sound, unsure, slow, stuck}) add(one);
  ring();
  EventSys::AddEventNow(EEventType::AIEnable);
  run(1);
  EXPECT_THAT((List<int>{firings(sound), firings(unsure), firings(slow)}), ElementsAre(1, 0, 1));
  EXPECT_THAT(heard(EEventType::MiniMapGlitter), ElementsAre("5 false"));
  EXPECT_THAT(TestStage::takeErrors(), testing::Contains(HasSubstr("no idea")));
}

TEST_F(TriggerComponentTest, KindsOfTheScriptsRunUntilTheyEndThemselves) {
  addScript("LuaSys.SceneTrigger.Triggers.Nothing", R"(
    local Slow = {}
    function Slow:Execute() Steps = self.config.numParam[0]; return true end
    function Slow:Update()
      Steps = Steps + 1
      if Steps == 43 then MapManager.GetSceneComponent(classes.SceneTriggerComponent):RemoveTrigger(self.csobj) end
    end
    return Slow)");
  enter();
  const auto slow = row(static_cast<Kind>(10006), {40});
  slow->condition = {when(static_cast<Cue>(10005), {8})};
  add(slow);
  EventSys::AddEventNow(EEventType::SceneTrigger_FinishTalk, box(7));
  EXPECT_EQ(firings(slow), 0);
  EventSys::AddEventNow(EEventType::SceneTrigger_FinishTalk, box(8));
  run(0.5);
  EXPECT_EQ(Convert<int>::from(script("return Steps")), 43);
}

TEST_F(TriggerComponentTest, ADungeonsTypeSaysHowItIsWonAndLost) {
  enter();
  const auto arrive = [](int collider) {
    EventSys::AddEventNow(EEventType::ScenePlayerCollider, box(collider), box(hero()->m_SerialID));
  };
  const auto beginReachingPoint7 = [&](int delay = 0) {
    sweep();
    script("function ScenarioSys:GetFubenTime() return 0 end");
    const auto type = make<ResMapType>();
    type->Totaltype = 1, type->passtype = 4, type->numParam = {1000, 7};
    type->delay = delay;
    triggers().HandleAddSucTrigger(type), triggers().HandleAddFailTrigger(type), triggers().HandleAddStopTrigger(type);
    EventSys::AddEventNow(EEventType::ChangeStateFinish);
  };

  beginReachingPoint7();
  arrive(6), arrive(6);
  run(0.5);
  EXPECT_THAT(heard(EEventType::SceneFinish), IsEmpty()) << "another collider wins nothing";
  EXPECT_EQ(Fight::Level(), ELevelStateType::Level_Normal);
  run(0.7);
  EXPECT_THAT(heard(EEventType::SceneFinish), ElementsAre("1"));

  beginReachingPoint7();
  arrive(7);
  run(2);
  EXPECT_THAT(heard(EEventType::SceneFinish), ElementsAre("0")) << "the time limit does not undo the victory";

  beginReachingPoint7(2000);
  arrive(7);
  run(3);
  EXPECT_THAT(heard(EEventType::SceneFinish), ElementsAre("0")) << "nor while it waits to be announced";
}

TEST_F(TriggerComponentTest, WhatMayRunAgainBeginsAnew) {
  addScript("LuaSys.SceneTrigger.Triggers.Nothing", R"(
    return {Execute = function(self)
      Runs = (Runs or 0) + 1
      MapManager.GetSceneComponent(classes.SceneTriggerComponent):RemoveTrigger(self.csobj)
      return true
    end})");
  enter();
  const auto scripted = row(static_cast<Kind>(10006)), countdown = row(Kind::NextStateTimerTrigger, {2, 1}),
             lateTalk = row(static_cast<Kind>(10002), {8}),
             ofBoss = row(Kind::BossAddBuffTimerTrigger, {9, 1}, {"203"});
  lateTalk->delayTriggerTime = 500;
  for (const auto& one : {scripted, countdown, lateTalk, ofBoss}) one->m_RemoveType = -1, add(one);
  for (int i = 0; i < 2; ++i) {
    ring(), run(1.5);
    EventSys::AddEventNow(EEventType::UI_Msg_ClearBossAddBuffCountDown, box(std::string("203")));
    run(1);
  }
  EXPECT_EQ(Convert<int>::from(script("return Runs")), 2);
  EXPECT_THAT(heard(EEventType::UI_Msg_NextWaveCountDown), ElementsAre("2", "1", "0", "0", "2", "1", "0", "0"));
  EXPECT_THAT(heard(EEventType::SceneTrigger_FinishTalk), ElementsAre("8", "8"));
  EXPECT_THAT(heard(EEventType::UI_Msg_BossAddBuffCountDown), ElementsAre("9 9", "8 9", "9 9", "8 9"));
}

TEST_F(TriggerComponentTest, AResultThatWasHeldBackOnceIsCountedDownTheNextTime) {
  enter();
  const auto defeat = row(Kind::SceneFinishTrigger, {1, 1});
  defeat->m_RemoveType = -1;
  add(defeat);
  for (const bool isHeldBack : {true, false}) {
    Fight::SetLevel(ELevelStateType::Level_Normal);
    ear->forget();
    ring();
    for (const EEventType event :
         {EEventType::Pause_SceneFinishTimerCutdown, EEventType::Stop_SceneFinishTimerCutdown}) {
      if (isHeldBack) EventSys::AddEventNow(event);
    }
    run(1.5);
    EXPECT_THAT(heard(EEventType::SceneFinish), ElementsAre("1"));
  }
}

TEST_F(TriggerComponentTest, ConditionTriggersShowBubblesOnceAndNotAfterTheEnd) {
  addRows("ResConditionTriggerList", R"(
- {ID: 1, eventType: 1, eventTypeParam: 11, effectRate: 100, conditionType: 3, conditionParam: [9, -1, -1, 201, 30]}
- {ID: 2, eventType: 2, eventTypeParam: 12, effectRate: 100, delayTime: 500, conditionType: 2, conditionParam: [9, 1, -1, 201]}
- {ID: 3, eventType: 2, eventTypeParam: 13, effectRate: 0, conditionType: 2, conditionParam: [9, 1, 1, 201]}
- {ID: 4, eventType: 2, eventTypeParam: 14, effectRate: 100, conditionType: 2, conditionParam: [2, 1, 1, 201]}
- {ID: 5, eventType: 1, eventTypeParam: 15, effectRate: 100, conditionType: 1, conditionParam: [9, 1, 1, 201]})");
  enter();
  SceneActor* soldier = spawn(kSoldier, {0, 0, 3});
  for (const float share : {0.5f, 0.2f, 0.1f}) {
    soldier->GetCreatureData()->SetCurrentHPVint(soldier->GetCreatureData()->m_maxHP() * VInt(share));
    EventSys::AddEventNow(EEventType::UI_Msg_UpdateCreatureHP, soldier);
  }
  EventSys::AddEventNow(EEventType::SceneMonsterDeath, soldier);
  run(0.6);
  EventSys::AddEventNow(EEventType::SceneMonsterDeath, soldier);
  EventSys::AddEventNow(EEventType::Dungeon_End, box(2));
  run(0.6);
  EXPECT_THAT(heard(EEventType::PlotBubble), ElementsAre("15 #201", "11 #201", "12 #101"));
}

}  // namespace

}  // namespace brelm
