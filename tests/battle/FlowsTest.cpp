/*
 * Plays battles from entry to result and checks who wins, when, and that the result is told once.
 * FortTest walks a single player through the passes of a dungeon, and adds trigger rows that
 * ring() or an event sets off. SharedBattleTest plays a lockstep battle in which the test hands
 * out the players and the numbered frames itself, so time has to pass through tick and tickUntil
 * once it has begun. Both judge mostly by the events that were heard, which are forgotten where an
 * older one could be mistaken for a new one.
 */
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "battle/BattleStage.h"
#include "battle/compete/CardCompeteTeamMgr.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "battle/flow/SceneBattlePvPComponent.h"
#include "battle/flow/SceneGuildBossBattleComponent.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/statistics/FightInfoReportHelper.h"
#include "battle/teams/BattleContextMgr.h"
#include "core/time/LockStep.h"
#include "core/time/TimeScaleSys.h"
#include "engine/render/Camera.h"
#include "map/props/kinds/SceneDoor.h"
#include "math/random/RandomMgr.h"
#include "net/lockstep/LockStepBattleField.h"
#include "net/lockstep/LockStepEnterBattle.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "schema/wire/battle.h"
#include "schema/wire/shared_cards.h"
#include "schema/wire/shared_items.h"
#include "sdk/account/CAccMgr.h"
#include "view/camera/follow/FollowCamera.h"

namespace brelm {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// States are written as pass and batch, so "3,2" is the second wave of pass 3. Odd passes are
// fights and even ones are doors, which is what reach relies on to know how to go on.
struct FortTest : testing::Test, BattleStage {
  /// Whoever fights falls, and every open door is passed.
  bool reach(const std::string& goal) {
    // The goal is compared for equality before anything is done, so play stops as soon as it is
    // reached. A goal that has already been passed is not met again, and the wait ends in false.
    return runUntil([&] {
      if (dungeonState() == goal) return true;
      if (const int pass = Fight::State()->pass; pass % 2 == 0) {
        for (const auto& door : Fight::Props<SceneDoor>(PointType::PT_Door)) {
          if (door->reqItem()->m_pass == pass && !door->isPassed()) door->LevelDoor(Fight::LocalRid());
        }
        return false;
      }
      slayWhoeverFights();
      return false;
    });
  }
  static void slayWhoeverFights() {
    // Works on a copy of the list, since slaying changes who counts as an enemy. Whoever has no
    // model yet is skipped and caught at a later look.
    for (SceneActor* enemy : List(Fight::Actors().GetEnemys(hero()))) {
      if (enemy->pointType() != PointType::PT_Monster || !enemy->gameObject()) continue;
      EventSys::AddEventNow(EEventType::SceneMonsterDeath, enemy);
      slay(enemy);
    }
  }

  void goTo(const std::string& goal) { ASSERT_TRUE(reach(goal)) << "stuck at " << dungeonState(); }

  void loseTheReserves() {
    // One card is kept: with three cards two fall, and after each fall the next must be alive
    // before hero() is struck again. Whoever calls this decides what happens to the last.
    for (int reserves = teams().GetFightCardIDList().count() - 1; reserves > 0; --reserves) {
      slay(hero());
      ASSERT_TRUE(runUntil([] { return Fight::IsAlive(hero()); }));
    }
  }

  void loseByARow() {
    // The row listens to a collider number of its own, kBell + 1, and the event below names that
    // number, so this defeat can be set off separately from other rows. The parameter 1 makes it a
    // defeat, 0 a victory.
    const auto defeat = row(Kind::SceneFinishTrigger, {1});
    defeat->condition = {when(Cue::CheckCollider, {kBell + 1})};
    add(defeat);
    EventSys::AddEventNow(EEventType::SceneTrigger_Collider, box(kBell + 1), box(hero()->m_SerialID));
  }

  /// All that the next seconds bring while the hero stands at the start.
  std::string firstSeconds() {
    // The whole picture becomes one string, so that two visits can be compared with a single check
    // and a difference can be read from the failure. Forgetting first limits the counts to these
    // three seconds. To watch more state for leftovers, append it here; both sides of the
    // comparison then contain it.
    ear->forget();
    run(3);
    std::string seen = concat(
        dungeonState(), " level ", static_cast<int>(Fight::Level()), " ai ", Fight::Actors().EnableAI, " scale ",
        TimeScaleSys::PublcTimeScale(), " entrance ", SceneActorShowCtrlSys::Instance()->GetIsBossComingState(),
        " npcs ", Fight::Actors().GetActorByType(ActorType::NPC).count(), " input ",
        !hero()->m_ActorController->m_disableInput, " clock ", heard(EEventType::FightTimeTrigger_UI).count(), " sees ",
        FollowCamera::Shared().m_Camera->cullingMask, " names ", FollowCamera::Shared().m_Camera3D->isActive());
    for (const EEventType event :
         {EEventType::SceneTriggerExecute, EEventType::BossComing, EEventType::SceneFinish, EEventType::Dungeon_End,
          EEventType::ChangeStateFinish, EEventType::UI_Msg_NextWaveCountDown, EEventType::SceneMoveToNextState})
      seen += concat(" ", heard(event).count());
    return seen;
  }
};

TEST_F(FortTest, ItsStagesLeadToTheVictory) {
  enter(kDungeon);
  // The assertion inside goTo leaves only goTo; this wrapper is what stops the test when the stage
  // is not reached.
  ASSERT_NO_FATAL_FAILURE(goTo("5,1"));
  ASSERT_TRUE(runUntil([&] { return ear->has(EEventType::BossComing, "true"); }));
  EXPECT_FALSE(Fight::Actors().EnableAI);
  // The entrance switches the AI off, and it must come back on once the chief stands there; until
  // then he could not fight.
  ASSERT_TRUE(runUntil([] { return Fight::Monsters(kBoss).count() == 1 && Fight::Actors().EnableAI; }));
  // Only pass 3 has a second batch, hence "3 2" between "3 1" and "4 1".
  EXPECT_THAT(heard(EEventType::Log_ToNextState), ElementsAre("2 1", "3 1", "3 2", "4 1", "5 1"));
  EXPECT_THAT(heard(EEventType::UI_Msg_NoticeText), ElementsAre(testing::HasSubstr("Warlord")));
  SceneActor* chief = Fight::Monsters(kBoss)[0];
  CreatureData& life = *chief->GetCreatureData();
  // Read before anyone has hurt him, so his current health is still what he started with.
  EXPECT_EQ(FightInfoReportHelper::Instance()->GetReportDataDoubleValue(FightInfoKey::BOSSInitHPTotal),
            life.m_currentHP());

  // The guide speaks when he is down to half: twice at most, and not twice within three seconds.
  Fight::EnableAI(false);
  List<int> prompts;
  // Traced: 0.6 is above half, so nothing. 0.5 brings the first prompt. 0.4 comes 0.1 seconds
  // later and is too soon, and waiting does not make up for it. 0.3 comes 3.1 seconds after the
  // first and brings the second. At 0.2 there has been time enough, but two is the most.
  for (const auto& [share, pause] : {std::pair(0.6f, 0.1), {0.5f, 0.1}, {0.4f, 3.0}, {0.3f, 3.1}, {0.2f, 0.1}}) {
    life.SetCurrentHPVint(life.m_maxHP() * VInt(share));
    // Health is set directly here, so the message that it has changed is sent by hand.
    EventSys::AddEventNow(EEventType::UI_Msg_UpdateCreatureHP, chief);
    run(pause);
    prompts.add(heard(EEventType::SceneTrigger_FinishTalk).count());
  }
  EXPECT_THAT(prompts, ElementsAre(0, 1, 1, 2, 2));
  EventSys::AddEventNow(EEventType::SceneMonsterDeath, Fight::Monsters(kBoss)[0]);
  EXPECT_TRUE(runUntil([&] { return ear->has(EEventType::Dungeon_End, "0"); }));
}

TEST_F(FortTest, AWaveThatFallsInACombinedSkillIsFollowedByTheNextAfterIt) {
  enter(kDungeon);
  ASSERT_NO_FATAL_FAILURE(goTo("3,1"));
  constexpr char kCover[] = "231";  // who comes beside the wave
  EventSys::AddEventNow(EEventType::DisableSceneTrigger, box(std::string(kCover)), box(true));
  // The row moves on when nobody is left. It is set off by a count of enemies, and that count is
  // also zero in the moment when a new wave has been called but has not appeared.
  const auto nobodyIsLeft = row(Kind::NextStateTrigger);
  nobodyIsLeft->condition = {when(Cue::SceneTrigger_Kill_Monster, {0})};
  const auto nextWave = point();
  nextWave->m_pass = 3, nextWave->m_batch = 2;
  add(nobodyIsLeft, nextWave);
  ASSERT_TRUE(runUntil([] { return !Fight::Actors().GetEnemys(hero()).empty(); }));
  // The wave falls while the skill runs, and the timer is asked to look for the next monsters in
  // the middle of it. Both must wait until the flag is cleared, and then lead one step on, to
  // "3,2", not past it.
  hero()->attributeComponent->IsInCombineSkill = true;
  slayWhoeverFights();
  run(0.5);
  EventSys::AddEventNow(EEventType::CheckTimerNextMoster);
  run(0.5);
  hero()->attributeComponent->IsInCombineSkill = false;
  run(3);
  EXPECT_EQ(dungeonState(), "3,2") << "nobody was there yet, so nobody was beaten";
  EXPECT_FALSE(Fight::Actors().GetEnemys(hero()).empty());
}

TEST_F(FortTest, WhatIsWonStaysWon) {
  enter(kDungeon);
  EXPECT_GT(FightInfoReportHelper::Instance()->GetReportDataDoubleValue(FightInfoKey::BOSSInitHPTotal), 0)
      << "the chief, who waits for his entrance";
  // Each of the five visits in this test sets a victory against something that would otherwise
  // lose the fight, in different orders. ElementsAre("0") demands a single end, so a defeat told
  // after the victory fails as well.
  slay(hero());
  EventSys::AddEventNow(EEventType::SceneFinish, box(0));
  EXPECT_TRUE(runUntil([&] { return ear->has(EEventType::Dungeon_End, "0"); })) << "the next card poses";

  enter(kDungeon);
  ear->forget();
  loseTheReserves();
  slay(hero());
  EventSys::AddEventNow(EEventType::SceneFinish, box(0));
  run(5);
  EXPECT_THAT(heard(EEventType::Dungeon_End), ElementsAre("0")) << "nobody is left to pose";

  enter(kDungeon);
  loseTheReserves();
  ear->forget();
  // The victory is announced but not yet carried out when the last card falls; eight seconds are
  // enough for the countdown and for any second result to show.
  add(row(Kind::SceneFinishTrigger, {0, 4}));
  ring();
  slay(hero());
  run(8);
  EXPECT_THAT(heard(EEventType::Dungeon_End), ElementsAre("0")) << "he falls while it is counted down";

  enter(kDungeon);
  ear->forget();
  // A shot holds the level, and lets go of it a second later.
  for (const char* step : {"1", "2,1"}) add(row(Kind::DungeonMoveMainCameraTrigger, {5, 0, 0}, {"", "", step}));
  ring();
  EventSys::AddEventNow(EEventType::SceneFinish, box(0));
  run(2);
  EXPECT_EQ(Fight::Level(), ELevelStateType::Level_Complete) << "it is won while a shot holds it";
  // A defeat that arrives after the level is complete must be dropped, also when the shot has let
  // go in the meantime.
  EventSys::AddEventNow(EEventType::SceneFinish, box(1));
  run(1);
  EXPECT_THAT(heard(EEventType::Dungeon_End), ElementsAre("0")) << "the time runs out after that";

  enter(kDungeon);
  ear->forget();
  const auto lateVictory = row(Kind::SceneFinishTrigger, {0});
  // In milliseconds: the victory is due after 12 seconds, and 13 are run. The defeat comes at once
  // but does not count, because the same ring has stopped the fight.
  lateVictory->delayTriggerTime = 12000;
  for (const auto& deed : {lateVictory, row(Kind::StopMonsterDamageTrigger)}) add(deed);
  ring();
  loseByARow();
  run(13);
  EXPECT_THAT(heard(EEventType::Dungeon_End), ElementsAre("0")) << "the fight has been stopped for a deed";
}

TEST_F(FortTest, WhoMustHoldOutForAMinuteCanLose) {
  // This victory is announced a minute ahead, and until then defeat must stay possible. The row is
  // made once and added again on each visit.
  const auto holdOut = row(Kind::SceneFinishTrigger, {0});
  holdOut->delayTriggerTime = 60000;
  const std::pair<const char*, std::function<void()>> defeats[] = {
      {"all fall", [&] { loseTheReserves(), slay(hero()); }},
      {"whom he protects falls", [&] { loseByARow(); }},
      {"the fight is stopped for it", [&] { run(1), add(row(Kind::StopMonsterDamageTrigger)), ring(), loseByARow(); }},
  };
  for (const auto& [defeat, happen] : defeats) {
    enter(kDungeon);
    ear->forget();
    add(holdOut);
    ring();
    happen();
    run(5);
    EXPECT_THAT(heard(EEventType::Dungeon_End), ElementsAre("1")) << defeat;
  }
}

TEST_F(FortTest, ADeathZoneTellsOneDefeatWhenTheLastHasFallen) {
  enter();
  ear->forget();
  add(row(Kind::SceneMonsterCollideDeath));
  // The skill is cast again at each look until he is really in it, since the combined-skill flag
  // is meant to be set on someone who is using a skill.
  ASSERT_TRUE(runUntil([] { return hero()->CastSkill("A"), hero()->StateType == ActorStateType::Skill; }));
  hero()->attributeComponent->IsInCombineSkill = true;
  ring();
  run(0.1);
  EXPECT_THAT(heard(EEventType::Dungeon_End), IsEmpty()) << "in a combined skill he fights on";
  hero()->attributeComponent->IsInCombineSkill = false;
  // With three cards the loop rings twice, each time for a card that is alive, and no end may have
  // been told before any of these rings. Only after the last is the defeat expected, and just
  // once.
  for (int cards = teams().GetFightCardIDList().count(); cards > 1; --cards) {
    ASSERT_TRUE(runUntil([] { return Fight::IsAlive(hero()); }));
    EXPECT_THAT(heard(EEventType::Dungeon_End), IsEmpty());
    ring();
  }
  run(5);
  EXPECT_THAT(heard(EEventType::Dungeon_End), ElementsAre("1"));
}

TEST_F(FortTest, NothingOfOneVisitActsInTheNext) {
  enter(kDungeon);
  // The first visit is the yardstick; every later one is left at an awkward moment and the next
  // must begin in exactly the same way.
  const std::string clean = firstSeconds();
  const std::pair<const char*, std::function<void()>> moments[] = {
      {"before a door", [&] { goTo("2,1"); }},
      {"while a wave is counted down", [&] { goTo("3,1"), run(0.5); }},
      {"while monsters come", [&] { goTo("3,2"); }},
      {"in the entrance", [&] { goTo("5,1"), run(0.3); }},
      {"after one that was left in the entrance", [&] { goTo("5,1"), run(0.3), enter(kDungeon); }},
      {"in slow motion",
       [&] { goTo("5,1"), run(3), EventSys::AddEventNow(EEventType::SceneMonsterDeath, Fight::Monsters(kBoss)[0]); }},
      {"while it loads",
       [&] {
         // Leaves in the middle of loading: the new map's component exists already, but its
         // progress is below 1. Waiting any longer would test an ordinary departure instead.
         script("MapManager.EnterMap(2)"), runUntil([] {
           return Fight::Map().m_monsterComponent && Fight::Map().m_monsterComponent->loadingProgress() < 1;
         });
       }},
  };
  for (const auto& [moment, play] : moments) {
    play();
    enter(kDungeon);
    EXPECT_EQ(firstSeconds(), clean) << "left " << moment;
  }
}

/// A battle of several players. The test is the server: it names the players and gives the ticks.
struct SharedBattleTest : testing::Test, BattleStage {
  // Map ids, as MapManager.EnterMap takes them.
  static constexpr int kRealm = 4, kGuildHunt = 5, kBossRoom = 6;
  // Both are larger than 32 bits can hold, so an id that is narrowed on its way comes out as a
  // different player.
  static constexpr int64_t kSecond = 5'000'000'002, kThird = 5'000'000'003;

  void enter(int mapId, const List<int64_t>& others, int seconds = 120) {
    // The order matters. The single-player stage comes first, then the map is loaded, and only
    // then are players added, their cards created and the battle started. Events are forgotten
    // after loading, so that what tests hear belongs to the battle. Tests that must prepare
    // accounts or scripts call BattleStage::enter themselves beforehand.
    BattleStage::enter();
    List<Ptr<AreaDetailInfo>> players{player(Fight::LocalRid())};
    for (const int64_t rid : others) players.add(player(rid));
    script(concat("MapManager.EnterMap(", mapId, ")"));
    frame();
    ASSERT_TRUE(runUntil([] { return LoadingSys::GetLoadingProgress() == 0 && BaseGameState::ProgressValue() == 1; }));
    ear->forget();
    LockStep::Current().stage = ENLockStepStage::Run;
    for (const auto& one : players) LockStepManager::Instance()->m_EnterMap->AddPlayer(one);
    BattleContextMgr::Instance()->CreatePlayers();
    LockStepManager::Instance()->m_battleField->OnBattleStart(seconds);
    ASSERT_TRUE(tickUntil(said(EEventType::SceneTrigger_InitSceneOver)));
  }
  Ptr<AreaDetailInfo> player(int64_t rid) {
    const auto info = make<AreaDetailInfo>();
    info->rid = rid;
    // Numbers follow the order of joining, with the local player first; the first of the others is
    // therefore "player 2", the name that the tips of the boss room are checked against.
    info->role_idx = ++joined;
    info->name = concat("player ", joined);
    info->cards = {BattleContextMgr::CreateNewCardItem(CardTeamType::MainTeam, kSpearman)};
    if (hasReserve) info->cards.add(BattleContextMgr::CreateNewCardItem(CardTeamType::MainTeam, kSwordsman));
    return info;
  }

  bool tickUntil(const std::function<bool()>& test, double seconds = 20) {
    // At each look the next frame is delivered before the test is asked. The number goes on from
    // call to call, so the battle sees one unbroken sequence.
    return runUntil([&] { return LockStepNetMsgLogic::Instance()->_OnNextFrame(++ticks), test(); }, seconds);
  }
  void tick(double seconds) {
    tickUntil([] { return false; }, seconds);
  }
  std::function<bool()> said(EEventType event, std::string parameters = "") {
    // Captures by value, because the returned function outlives the parameters.
    return [=, this] { return ear->has(event, parameters); };
  }
  SceneActor* awaitBoss() {
    // Needs a map with a boss, whose entry is read without a further check. The AI is switched off
    // once he is in sight, so that monsters do not disturb the positions and health that a test
    // sets afterwards.
    tickUntil([] { return !Fight::Monsters(kBoss).empty() && Fight::Monsters(kBoss)[0]->IsInSight(); });
    tick(0.2);
    Fight::EnableAI(false);
    return Fight::Monsters(kBoss)[0];
  }

  // Has to be set before enter, which is when the cards are dealt.
  bool hasReserve = false;
  int joined = 0, ticks = 0;
};

TEST_F(SharedBattleTest, ADuelistIsRevivedAndTheStrongholdDecides) {
  BattleStage::enter();
  // The camp is chosen before the arena is entered, so that the sides are known when it is built.
  CAccMgr::Instance()->Camp = PvpCamp::Blue;
  enter(kArena, {kSecond});
  EXPECT_FALSE(Fight::Actors().EnableAI);
  ASSERT_TRUE(tickUntil([] { return Fight::Actors().EnableAI; }, 4));

  CardActor* rival = teams().GetMainCard(kSecond);
  slay(rival);
  // The revival is bracketed: not yet after 4.5 seconds, but within one more.
  tick(4.5);
  EXPECT_FALSE(Fight::HasHealth(rival));
  EXPECT_TRUE(tickUntil([&] { return Fight::IsAlive(rival); }, 1));

  // For three seconds both stand in the stronghold, and nobody may score from that. Once the rival
  // leaves, the hero holds it alone and the battle ends between 19.5 and 20.5 seconds later.
  EventSys::AddEventNow(EEventType::PlayerEnterStronghold, hero(), box(true));
  EventSys::AddEventNow(EEventType::PlayerEnterStronghold, rival, box(true));
  tick(3);
  EventSys::AddEventNow(EEventType::PlayerEnterStronghold, rival, box(false));
  EXPECT_FALSE(tickUntil(said(EEventType::BattlePVP_Dungeon_End), 19.5));
  EXPECT_TRUE(tickUntil(said(EEventType::BattlePVP_Dungeon_End), 1));
  const auto flow = as<SceneBattlePvPComponent>(Fight::Map().m_monsterComponent);
  EXPECT_GT(flow->GetPlayerScore(Fight::LocalRid())->m_strongholdScore, 0);
  EXPECT_EQ(flow->GetPlayerScore(kSecond)->m_strongholdScore, 0);
}

TEST_F(SharedBattleTest, WhoHasQuitHoldsNothingAndASuccessorFightsOnWhereHeIs) {
  BattleStage::enter();
  CAccMgr::Instance()->Camp = PvpCamp::Blue;
  hasReserve = true;
  enter(kArena, {kSecond});
  ASSERT_TRUE(tickUntil([] { return Fight::Actors().EnableAI; }, 4));

  slay(teams().GetMainCard(kSecond));
  ASSERT_TRUE(tickUntil([] { return Fight::IsAlive(teams().GetMainCard(kSecond)); }, 4));
  CardActor* successor = teams().GetMainCard(kSecond);
  // An odd, low health works as a marker. Six seconds are longer than a fallen duelist waits for
  // his revival, so a revival still pending for the first card would have changed the 7.
  successor->GetCreatureData()->SetCurrentHP(7);
  tick(6);
  EXPECT_EQ(successor->GetCreatureData()->m_currentHP(), 7);

  List<int> inside;
  // The handler is tied to this object, which therefore has to stay alive until the events have
  // been sent.
  const auto listener = make<Object>();
  EventSys::AddHandler(EEventType::UI_Msg_UpdatePVPStrongHold, weakly(listener, [&](EventArg data, EventArg) {
                         inside.add(argAs<StrongHoldUpdateData>(data)->m_redPlayerEnterCnt);
                       }));
  EventSys::AddEventNow(EEventType::PlayerEnterStronghold, successor, box(true));
  EventSys::AddEventNow(EEventType::OnPlayerQuit, box(kSecond));
  // One for entering, then zero for quitting: leaving the battle must also clear the place in the
  // stronghold, though no leaving event is sent for it.
  EXPECT_THAT(inside, ElementsAre(1, 0));
}

TEST_F(SharedBattleTest, ATeamWinsTheRealmAndTheAIStandsInForWhoIsAway) {
  BattleStage::enter();
  // The replaced function says 1, yet the comrade is expected back only after about 30 seconds, so
  // that 1 is not the wait in seconds.
  script("function TeamMysterySys.GetLockstepPlayerLeftReviveTime() return 1 end");
  enter(kRealm, {kSecond});
  SceneActor* boss = awaitBoss();
  EXPECT_TRUE(std::ranges::all_of(Fight::Monsters(kSoldier), &SceneActor::ActorIsInViewList));

  CardActor* comrade = teams().GetMainCard(kSecond);
  slay(comrade);
  // He is already down when he goes offline; he must still be revived, and be listed as a player
  // for whom the AI stands in.
  EventSys::AddEventNow(EEventType::OnPlayerOffLine, box(kSecond));
  EXPECT_FALSE(tickUntil([&] { return Fight::IsAlive(comrade); }, 29.5));
  EXPECT_TRUE(tickUntil([&] { return Fight::IsAlive(comrade); }, 1));
  EXPECT_THAT(BattleContextMgr::Instance()->GetCurOfflineHostingPlayers(), ElementsAre(kSecond));

  add(row(Kind::StopMonsterDamageTrigger));
  ring();
  EXPECT_TRUE(comrade->attributeComponent->IgnoreDamage) << "as on his own client, where he is the hero";
  // What a trigger does to the hero has to reach the comrade too: his input is locked by the first
  // row and released by the second. In lockstep, clients that treated him differently would drift
  // apart.
  add(row(Kind::ActorMeshTrigger, {1, 0, 0}));
  ring();
  EXPECT_TRUE(comrade->m_ActorController->m_disableInput);
  add(row(Kind::PlayerReturnRootTrigger, {0, 0, 0}));
  ring();
  EXPECT_FALSE(comrade->m_ActorController->m_disableInput);

  // How our own cards fare, the other client does not ask: it may be heard here, but must not change the fight.
  const std::pair<Ptr<TriggerCondition>, EEventType> ownMatters[] = {
      {when(Cue::CheckTeamCardHP, {-1, 101}), EEventType::UI_Msg_UpdatePlayerHP},
      {when(Cue::CheckPlayerBeHitTimes, {0}), EEventType::PlayerBeHit},
      {when(Cue::CheckDamageBlockSuccTimes, {0, 0}), EEventType::PassDamageBlockSuccTimes},
      {when(Cue::CheckPlayerKillQualityNumCondition, {0, 0}), EEventType::KillComboAdd},
      {when(Cue::CheckSceneMarkTriggerCondition, {0}), EEventType::SceneMarkButtonTrigger},
  };
  for (const auto& [condition, event] : ownMatters) {
    const auto sound = row(Kind::StopAudioEffectTrigger), rout = row(Kind::MonsterDispersedTrtigger, {0});
    // Both rows share one condition object, so a difference in firings can only come from what
    // they do: a sound concerns this client alone, while a rout moves monsters for everyone.
    for (const auto& one : {sound, rout}) one->condition = {condition}, add(one);
    const bool isKill = event == EEventType::KillComboAdd;
    // The kill event carries an object as its second argument, the others a number; both are
    // brought to one pointer type for the conditional.
    EventSys::AddEventNow(event, hero(), isKill ? Ptr<Object>(hero()) : box(1.f));
    tick(0.1);
    EXPECT_EQ(std::pair(firings(sound), firings(rout)), std::pair(1, 0)) << "condition " << condition->type;
  }

  EventSys::AddEventNow(EEventType::SceneMonsterDeath, boss);
  EXPECT_TRUE(tickUntil(said(EEventType::SceneFinish, "0"), 1));
}

TEST_F(SharedBattleTest, TheWholeTeamPosesForAVictory) {
  BattleStage::enter();
  RandomMgr::Instance()->SetRandomSeed(1);
  // Map 4 is kRealm. Its table entry is changed to the dungeon with the single-player flow before
  // it is entered, since loading reads it.
  script("local fort = require('Maps').byId[4]; fort.file, fort.flow = 'Dungeon', 'SceneSinglePlayerComponent'");
  enter(kRealm, {kSecond, kThird});
  EventSys::AddEventNow(EEventType::OnPlayerOffLine, box(kSecond));
  tick(1);
  EventSys::AddEventNow(EEventType::SceneFinish, box(0));
  EXPECT_TRUE(tickUntil(
      [&] {
        // All main cards are asked, including that of the player who has gone offline.
        return std::ranges::all_of(teams().GetAllPlayerMainCards(),
                                   [](const CardActor* card) { return card->StateType == ActorStateType::Victory; });
      },
      3));
}

TEST_F(SharedBattleTest, ReservesTakeNoViewersPlace) {
  hasReserve = true;
  enter(kRealm, {kSecond, kThird});
  EXPECT_THAT(TestStage::takeErrors(), IsEmpty()) << "three players and as many reserves are no more than five viewers";
  awaitBoss();
  // Only the last player comes near them, with the card that he has called.
  SceneActor* soldier = Fight::Monsters(kSoldier)[0];
  // Moved 200 ahead, the soldier is out of everybody's view, so that only the card placed beside
  // him later can bring him back.
  soldier->SetLogicPosition(soldier->GetLogicPosition() + VInt3::forward * VInt(200), true);
  ASSERT_TRUE(tickUntil([&] { return !soldier->ActorIsInViewList(); }));
  ASSERT_TRUE(teams().TrySwitchCardByIdx(kThird, 1, true));
  ASSERT_TRUE(tickUntil([] { return teams().GetMainCard(kThird)->m_cardID == kSwordsman; }));
  // The new card is the reserve that was just called. If the list of viewers still held the card
  // before it, the soldier would stay hidden.
  teams().GetMainCard(kThird)->SetLogicPosition(soldier->GetLogicPosition(), true);
  EXPECT_TRUE(tickUntil([&] { return soldier->ActorIsInViewList(); }, 5));
}

TEST_F(SharedBattleTest, RoutsAndCountsOfEnemiesDoNotAskWhoseClientThisIs) {
  constexpr int64_t kFirst = 3'000'000'000;  // before us in the players' order
  constexpr int kGroup = 7;
  enter(kRealm, {kFirst});
  awaitBoss();
  CardActor* comrade = teams().GetMainCard(kFirst);
  ASSERT_EQ(teams().GetAllPlayerMainCards()[0], comrade);
  const List<SceneActor*> soldiers = Fight::Monsters(kSoldier);
  ASSERT_GE(soldiers.count(), 2);

  // Who changes sides has no enemies left; the first player has.
  const auto allGone = row(Kind::StopAudioEffectTrigger);
  allGone->condition = {when(Cue::Scene_HuixingCount, {0})};
  add(allGone);
  // The hero goes over to the soldiers' camp first and has no enemies left, but the row stays
  // silent, as the count is taken for the first player. When the comrade does the same, it fires
  // once. The camp is restored after each turn, so the two cases do not mix.
  for (CardActor* turncoat : {static_cast<CardActor*>(hero()), comrade}) {
    const CampType camp = turncoat->attrCompCamp();
    turncoat->SetAttrCompCamp(soldiers[0]->attrCompCamp());
    EventSys::AddEventNow(EEventType::SceneHuixingCount);
    EXPECT_EQ(firings(allGone), turncoat == comrade);
    turncoat->SetAttrCompCamp(camp);
  }

  // The distances that this client has measured for its display say the opposite.
  SceneActor *besideHim = soldiers[0], *farFromAll = soldiers[1];
  const VInt3 here = hero()->GetLogicPosition();
  // Seen from the hero, the comrade stands 5 ahead, one soldier 6 ahead and the other 5 to the
  // right. The first is thus 1 from the comrade, the second about 7.1 from him and 5 from the
  // hero. Only the first may collapse, although the display distances set below claim that the
  // second is at the hero's feet.
  comrade->SetLogicPosition(here + VInt3::forward * VInt(5), true);
  besideHim->SetLogicPosition(here + VInt3::forward * VInt(6), true);
  farFromAll->SetLogicPosition(here + VInt3::right * VInt(5), true);
  besideHim->m_DistHeroSq = 36, farFromAll->m_DistHeroSq = 0;
  for (const SceneActor* soldier : {besideHim, farFromAll}) soldier->GetMonsterData()->m_miniMapGroup = kGroup;
  add(row(Kind::MonsterDispersedTrtigger, {kGroup, 2000}));
  ring();
  EXPECT_EQ(besideHim->StateType, ActorStateType::Collapse);
  EXPECT_NE(farFromAll->StateType, ActorStateType::Collapse);
}

TEST_F(SharedBattleTest, OurReserveComesInTheSameTickAsAnotherPlayers) {
  hasReserve = true;
  enter(kGuildHunt, {kSecond});
  awaitBoss();
  CFightInfoSys::Instance()->setFightType(FightType::TYPE_Fuben);  // as on a map whose scripts name none
  const auto hasSwitched = [](int64_t rid) { return teams().GetMainCard(rid)->m_cardID == kSwordsman; };
  for (const int64_t rid : {kSecond, Fight::LocalRid()}) {
    add(row(Kind::SceneMonsterCollideDeath));
    ring(teams().GetMainCard(rid));
  }
  // Stops in the first tick in which either has switched; no further tick follows, so the other
  // must have switched in that same one.
  ASSERT_TRUE(tickUntil([&] { return hasSwitched(kSecond) || hasSwitched(Fight::LocalRid()); }));
  EXPECT_TRUE(hasSwitched(kSecond) && hasSwitched(Fight::LocalRid()));
}

TEST_F(SharedBattleTest, TheGuildsBossHasTheServersHealthAndOutlastsTheCards) {
  enter(kGuildHunt, {});
  const auto flow = as<SceneGuildBossBattleComponent>(Fight::Map().m_monsterComponent);
  // The health arrives before the boss has appeared, and has to be kept until he does.
  flow->UpdateBossHp(kBoss, 77);
  SceneActor* boss = awaitBoss();
  EXPECT_EQ(boss->GetCreatureData()->m_currentHP(), 77);
  // A floor of 1 means that blows cannot finish him; only the zero reported below does, and at
  // once, without another tick.
  EXPECT_EQ(boss->attributeComponent->MinHP(), 1);
  slay(hero());
  EXPECT_TRUE(tickUntil(said(EEventType::GuildBoss_Dungeon_End, "3")));
  flow->UpdateBossHp(kBoss, 0);
  EXPECT_EQ(boss->StateType, ActorStateType::Dead);
}

TEST_F(SharedBattleTest, WhoSwitchesInABossRoomCanStillBeAttacked) {
  hasReserve = true;
  enter(kBossRoom, {kSecond}, 60);
  awaitBoss();
  // The hostility is declared against the player, not the card, so it must pass on to whichever
  // card he has next.
  CardCompeteTeamMgr::Instance()->OnAttackAction(Fight::LocalRid(), kSecond);
  ASSERT_TRUE(teams().TrySwitchCardByIdx(kSecond, 1, true));
  ASSERT_TRUE(tickUntil([] { return teams().GetMainCard(kSecond)->m_cardID == kSwordsman; }));
  tick(0.5);
  EXPECT_TRUE(Fight::Actors().CheckIsEnemy(hero(), teams().GetMainCard(kSecond)));
}

TEST_F(SharedBattleTest, NobodyJoinsOrAttacksWhoHasLeftTheBossRoom) {
  enter(kBossRoom, {kSecond}, 60);
  awaitBoss();
  CardCompeteTeamMgr& room = *CardCompeteTeamMgr::Instance();
  EventSys::AddEventNow(EEventType::OnPlayerOffLine, box(kSecond));
  room.OnCombineAction(Fight::LocalRid(), kSecond);
  // Zero stands for nobody, here and for the target below.
  EXPECT_EQ(room.GetCombineRid(Fight::LocalRid()), 0);
  room.OnAttackAction(Fight::LocalRid(), kSecond);
  EXPECT_EQ(room.GetCurTargetRid(Fight::LocalRid()), 0);
}

TEST_F(SharedBattleTest, ABossRoomGoesFromAlliancesThroughBoxesToItsEnd) {
  enter(kBossRoom, {kSecond, kThird}, 60);
  SceneActor* boss = awaitBoss();
  CardCompeteTeamMgr& room = *CardCompeteTeamMgr::Instance();
  const int64_t me = Fight::LocalRid();
  const auto targets = [&] {
    return List<int64_t>{room.GetCurTargetRid(me), room.GetCurTargetRid(kSecond), room.GetCurTargetRid(kThird)};
  };

  // Lua takes the result before anything has happened and reads it again after the boss has
  // fallen, so the same object must be filled in, not replaced by a new one.
  script("result = classes.BattleWrapSys.CardCompeteTeamMgr_GetResultData()");
  // We join player 2, so his target becomes ours as well; the attacked player 3 gets none.
  // Cancelling is left to the one who leads, and once he does it our target falls back to the
  // boss. The three tips show that the refused requests are not announced.
  room.OnCombineAction(me, kSecond);
  room.OnAttackAction(kSecond, kThird);
  room.OnCancelAttackAction(me, kThird);
  EXPECT_THAT(targets(), ElementsAre(kThird, kThird, 0)) << "a follower cannot call it off";
  room.OnCombineAction(kThird, kSecond);
  EXPECT_EQ(room.GetCombineRid(kThird), 0) << "nobody joins who attacks him";
  EXPECT_TRUE(Fight::Actors().CheckIsEnemy(hero(), teams().GetMainCard(kThird)));
  room.OnCancelAttackAction(kSecond, kThird);
  EXPECT_EQ(room.GetTargetByRid(me), boss);
  EXPECT_THAT(heard(EEventType::BossRoomTips),
              ElementsAre("CombineOther player 2", "CombineAttackOther player 2,player 3",
                          "CombineCancelAttack player 2,player 3"));

  EventSys::AddEventNow(EEventType::ActorAttacked, hero(), boss);
  // Our blow counts for the player whom we have joined, while the boss turns on the one who
  // struck. That attention has moved away from the hero after 5.1 seconds.
  EXPECT_EQ(room.GetBossOwnerRid(), kSecond);
  EXPECT_EQ(room.GetCurrentTarget(), hero());
  tick(5.1);
  EXPECT_NE(room.GetCurrentTarget(), hero());

  const auto chest = [](int idx) {
    const auto made = make<AreaBoxItem>();
    made->id = 1, made->idx = idx, made->items = {make<BagItem>()};
    return made;
  };
  room.ReFillBoxItemDic({chest(1)});
  EventSys::AddEventNow(EEventType::NPCActorHpZero, hero(), boss);
  EXPECT_THAT(room.GetResultData(), ElementsAre(1, kSecond, me));
  EXPECT_EQ(script(R"(local B = classes.BattleWrapSys
    return table.concat({result[0], result[1], B.CardCompeteTeamMgr_GetFightState(),
                         B.CardCompeteTeamMgr_GetBossOwnerRid(), B.CardCompeteTeamMgr_GetAllPlayerRid().Count}, ' '))")
                .text(),
            concat("1 ", kSecond, " 2 ", kSecond, " 3"));
  // Adds a second box: both can be taken below, so the first must not be dropped.
  room.ReFillBoxItemDic({chest(2)});
  // Player 3 takes 1002, and is refused 1001 because he already has one. We are refused 1002
  // because it is gone. Player 2 gets 1001, and we end with nothing.
  for (const auto& [rid, key] : {std::pair(kThird, 1002), {kThird, 1001}, {me, 1002}, {kSecond, 1001}})
    room.OnPlayerPickUpBoxAction(rid, key);
  EXPECT_FALSE(room.HasPickedBox(me));

  // Registered before the end comes, as the picks are read out of the event itself. They are kept
  // in a global, which the last line fetches; key 1002 appears there as 2 and 1001 as 1.
  script(
      "LuaEvent.Add(classes.EEventType.OnBossRoomEnd, function(phase, picks) if phase == 2 then Picks = picks[0].x .. "
      "':' .. picks[0].y .. ' ' .. picks[1].x .. ':' .. picks[1].y end end)");
  ASSERT_TRUE(tickUntil(said(EEventType::OnBossRoomEnd, "2 *"), 21));
  EXPECT_EQ(Convert<std::string>::from(script("return Picks")), concat(kThird, ":2 ", kSecond, ":1"));
}

}  // namespace

}  // namespace brelm
