#include <random>

#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/components/movement/MoveTypes.h"
#include "actors/data/CreatureData.h"
#include "actors/states/ActorStateType.h"
#include "battle/compete/AutoBattleSys.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/FightStage.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/skills/combos/ActorAutoCastComboComponent.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/summons/SummonAI.h"
#include "combat/summons/SummonCollider.h"
#include "combat/summons/SummonItem.h"
#include "combat/summons/SummonItemManager.h"
#include "core/events/EventSys.h"
#include "core/files/FilePathTool.h"
#include "core/settings/Constants.h"
#include "core/states/GameState.h"
#include "core/text/TextData.h"
#include "core/time/LockStep.h"
#include "core/time/TimerSys.h"
#include "engine/script/ScriptTable.h"
#include "map/collision/ColliderExportInfo.h"
#include "math/random/RandomMgr.h"
#include "net/lockstep/LockStepBattleField.h"
#include "net/lockstep/LockStepObjRefreshManager.h"
#include "net/lockstep/LockStepStage.h"
#include "net/lockstep/actions/PlayerActions.h"
#include "records/Codec.h"
#include "schema/enums/CS_ERRNO.h"
#include "schema/wire/battle.h"
#include "sdk/account/CAccMgr.h"
#include "tools/LogUIMgr.h"

namespace brelm {
namespace {

using Action = LockStepActionType;
using namespace std::string_literals;

// ---- Leaving

void expectTheBattleIsOver(LockStepStage& duel) {
  EXPECT_FALSE(LockStepNetMgr::Instance()->CheckConnected());
  // In a battle, planned events and timers can wait for the server's frames. Here the link is
  // gone, so both come only if the client has gone back to its own clock. The event is first
  // because the timer still has 0.1 seconds to go.
  EventSys::AddHandler(EEventType::ZoomCamera, [](auto&&...) { TestStage::note("event"); });
  EventSys::AddEvent(EEventType::ZoomCamera);
  TimerSys::Instance()->AddTimerEventByLeftTime([](int) { TestStage::note("timer"); }, 0.1f);
  duel.run(0.5);
  EXPECT_EQ(TestStage::takeCalls(), "event timer");
}

TEST(LockStepBattle, ALogoutLeavesItFirstAndTimersAndEventsGoOn) {
  LockStepStage duel;
  duel.enterDuel();
  EventSys::AddEventNow(EEventType::UI_Msg_LoginOut);
  ASSERT_TRUE(duel.runUntil([] { return LockStepStage::state() == EGameStateType::LoginState; }));
  expectTheBattleIsOver(duel);
}

TEST(LockStepBattle, EndsWithItsMapAlsoWhenTheScriptsForgetToQuit) {
  LockStepStage duel;
  duel.enterDuel();
  // GetIsLockStepServer now answers false to the scripts, while other names still reach the real
  // class through __index. The scripts therefore see no lockstep battle to quit, and the change of
  // map alone has to end it.
  duel.script(R"(
    WrapSys = setmetatable({GetIsLockStepServer = function() return false end},
                           {__index = function(_, name) return classes.WrapSys[name] end}))");
  duel.enter(LockStepStage::kYard);
  expectTheBattleIsOver(duel);
}

// ---- The frame loop

TEST(LockStepFrames, ABacklogIsWorkedOffAFewFramesAtATime) {
  LockStepStage duel;
  duel.enterDuel();
  const auto ranInOneFrame = [&] {
    const int before = duel.ranFrame();
    duel.frame();
    return duel.ranFrame() - before;
  };
  // Only the server moves on here, so with the closeFrame() below the client falls 324 frames
  // behind without having rendered.
  for (int frame = 0; frame < 323; ++frame) duel.server.CloseFrame();
  duel.closeFrame();
  duel.frame();
  EXPECT_TRUE(LockStepNetMsgLogic::IsChasingFrame());
  const int backlog = duel.server.OpenFrame() - duel.ranFrame();
  // A large backlog is worked off by a sixteenth per rendered frame, so 320 would give 20; the
  // margin of one allows for rounding. Once the backlog is down to 100, the pace is
  // MAX_SPEED_UP_RATE.
  EXPECT_NEAR(ranInOneFrame(), backlog / 16, 1);
  while (duel.server.OpenFrame() - duel.ranFrame() > 100) duel.frame();
  EXPECT_EQ(ranInOneFrame(), LockStepNetMsgLogic::MAX_SPEED_UP_RATE);
  duel.run(0.5);
  EXPECT_EQ(duel.ranFrame(), duel.server.OpenFrame());
  EXPECT_FALSE(LockStepNetMsgLogic::IsChasingFrame());
}

TEST(LockStepFrames, ALateComerReplaysTheBattleUnseenUpToTheFirstLiveFrame) {
  LockStepStage duel;
  duel.logIn();
  duel.admitPlayers();
  // A hundred frames pass before this client enters the area, so that it receives them as history.
  for (int frame = 0; frame < 100; ++frame) duel.server.CloseFrame();
  duel.connect();
  duel.closeFrame();
  ASSERT_TRUE(duel.await([&] { return duel.ranFrame() > 0; }));
  EXPECT_LT(duel.ranFrame(), 100);
  EXPECT_TRUE(LockStepNetMsgLogic::IsInStartingPhase());
  duel.tick(20);
  EXPECT_EQ(duel.ranFrame(), duel.server.OpenFrame());
  EXPECT_FALSE(LockStepNetMsgLogic::IsInStartingPhase());
  // Every frame has run once: the battle began between frames 1 and 2.
  EXPECT_EQ(LockStepManager::Instance()->m_battleField->BattlePassTime().i, (duel.ranFrame() - 1) * 333);
}

TEST(LockStepFrames, MissedFramesThatCannotBeReadAreAskedForAgain) {
  LockStepStage duel;
  duel.enterDuel();
  std::vector<std::string> spoiled = {"\x21\1\0\1\xFF"s, "\xFF\x21\x09\0\1"s, "\xFF\x02\1\0\1\xFF"s, "\xFF\x21"s};
  std::mt19937 chance(2);
  for (int round = 0; round < 2; ++round) {
    // The filler bytes run from 0 to 254, so FF stands only at the front. The seed is fixed, so
    // the same two blobs come in each run.
    std::string& blob = spoiled.emplace_back("\xFF\x13");
    while (blob.size() < 40) blob += static_cast<char>(chance() % 255);
  }
  for (const std::string& blob : spoiled) {
    const int entries = duel.entries();
    duel.server.ForgeFrameState(blob);
    duel.loseLink();
    // The comma closes one more server frame at each check, so the battle goes on while the client
    // reconnects and catches up.
    EXPECT_TRUE(duel.runUntil([&] { return duel.closeFrame(), duel.ranFrame() == duel.server.OpenFrame(); }, 15));
    // Two entries for each blob: the one after the lost link is given the forged frames, and as
    // these cannot be read the client enters once more.
    EXPECT_EQ(duel.entries(), entries + 2);
  }
}

// ---- The channel

TEST(LockStepChannel, ThreeAttemptsThenOnlyByHandAndAnAreaThatIsClosedIsLeft) {
  LockStepStage duel;
  duel.enterDuel();
  duel.server.admits = false;
  duel.loseLink();
  duel.tick(25 * 30);
  // The 1 is the entry made by enterDuel(). Over 750 ticks in which the server admits nobody, the
  // count must stop at the limit.
  EXPECT_EQ(duel.entries(), 1 + LockStepNetMgr::MaxReconnectCount);
  EXPECT_FALSE(LockStepNetMsgLogic::SendClientAction(Action::eBattle_Surrender, LockStepData()));

  duel.server.admits = true;
  LockStepNetMgr::Instance()->ReconnectLockStepServer();
  ASSERT_TRUE(duel.await(&LockStepNetMsgLogic::CheckCanPreMove));
  duel.closeFrame();
  EXPECT_TRUE(duel.await([&] { return duel.ranFrame() == duel.server.OpenFrame(); }));

  const auto closed = make<SCPackageBody>();
  closed->areaDestroyPush = make<SCAreaDestroyPush>();
  closed->areaDestroyPush->area_id = duel.kArea;
  duel.Game().Links().back()->Send(CS_CMD::SC_AREA_CMD_DESTROY_PUSH, 0, closed);
  EXPECT_TRUE(duel.await([] { return CAccMgr::Instance()->AreaId == 0; }));
  EXPECT_EQ(LockStep::Current().stage, ENLockStepStage::None);
}

TEST(LockStepChannel, WhatTheBattleHasPlannedWaitsForTheLinkAndTheWindowsDoNot) {
  LockStepStage duel;
  duel.enterDuel();
  EventSys::AddHandler(EEventType::CheckTimerNextMoster, [](auto&, auto&) { TestStage::note("monsters"); });
  EventSys::AddHandler(EEventType::UpdatePlayUICardInfo, [](auto&, auto&) { TestStage::note("window"); });
  bool isDue = false;
  // This event and the wait below are planned while the link stands, but no frame is rendered
  // before it is lost, so both are still pending when the battle stops.
  EventSys::AddEvent(EEventType::CheckTimerNextMoster);
  TimerSys::Instance()->AddWaitUntilEvent([](int) { TestStage::note("wait"); }, [&] { return isDue; });
  isDue = true;
  duel.server.admits = false;
  duel.loseLink();
  duel.run(1);
  EventSys::AddEvent(EEventType::UpdatePlayUICardInfo);
  duel.run(1);
  // A second of rendering let the window's event through and held back the other two, though the
  // condition of the wait was long fulfilled.
  EXPECT_EQ(TestStage::takeCalls(), "window");
  duel.server.admits = true;
  EXPECT_TRUE(duel.runUntil([&] { return duel.closeFrame(), duel.ranFrame() == duel.server.OpenFrame(); }, 15));
  // takeCalls() begins anew after the check above, so this is what the return of the link
  // released: the wait first, then the queued event.
  EXPECT_EQ(TestStage::takeCalls(), "wait monsters");
}

// ---- Actions

TEST(LockStepActions, WhoHasStoppedMeanwhileDoesNotRunAtFullSpeed) {
  LockStepStage duel;
  duel.enterDuel();
  duel.addAsOther(Action::eMonster_Generate,
                  LockStepMonsterGenerateData::FullSpeedRun(duel.kOtherRid, duel.other()->m_cardID));
  duel.tick(2);
  EXPECT_NE(duel.other()->attributeComponent->m_moveData.m_moveType(), EMoveType::FullSpeedRun);
}

TEST(LockStepActions, AChainThatIsPlayedAtOnePressWaitsForEachOfItsKeys) {
  LockStepStage duel;
  duel.framesPerSecond = 60;
  duel.enterDuel();
  while (GameState::GetLevelStateType() != ELevelStateType::Level_Normal) duel.tick();
  List<int> skills;
  // Counts the hero's skills alone. One press must yield all three in order, though each waits for
  // its own key to come back from the server.
  EventSys::AddHandler(EEventType::SkillPlay, [&, hero = duel.hero()](const auto& actor, const auto& combo) {
    if (actor == hero) skills.add(as<CCombo>(combo)->m_skillID);
  });
  duel.hero()->HandleAutoCastCombo(true, 1);
  duel.frame();
  duel.tick(90);
  EXPECT_THAT(skills, testing::ElementsAre(10101, 10102, 10104));
}

TEST(LockStepActions, AChainWhoseKeyComesTooLateEndsInsteadOfBeginningAnew) {
  LockStepStage duel;
  duel.enterDuel();
  while (GameState::GetLevelStateType() != ELevelStateType::Level_Normal) duel.tick();
  duel.server.relays = false;
  // Waits until the client has sent exactly this many skill keys, then returns the newest one as
  // the server would. The list is cleared at every look, because Received() holds all that came so
  // far.
  const auto bringKey = [&](int number) {
    List<std::string> keys;
    const bool hasCome = duel.await([&] {
      keys.clear();
      for (const std::string& action : duel.server.Received()) {
        if (action[0] == static_cast<char>(Action::ePlayer_Skill)) keys.add(action);
      }
      return keys.count() == number;
    });
    if (hasCome) duel.server.Add(keys.back());
    return hasCome;
  };
  duel.hero()->HandleAutoCastCombo(true, 1);
  ASSERT_TRUE(bringKey(1));
  // The first key has come and the chain runs on for 20 ticks. The second key is only added after
  // that, which is too late for the chain to go on.
  duel.tick(20);
  ASSERT_TRUE(duel.hero()->autoCastComboComponent->m_isCastingCombo);
  ASSERT_TRUE(bringKey(2));
  duel.tick(3);
  // The late key still strikes a blow, yet the chain is over: the state is Skill while
  // m_isCastingCombo is false.
  EXPECT_EQ(duel.hero()->StateType, ActorStateType::Skill) << "a first blow again";
  EXPECT_FALSE(duel.hero()->autoCastComboComponent->m_isCastingCombo);
}

TEST(LockStepActions, ACardDiesWithTheServersFrameAndOnlyOnce) {
  LockStepStage duel;
  duel.enterDuel();
  CardActor* card = duel.other();
  int falls = 0;
  EventSys::AddHandler(EEventType::CardActorFallDown, [&](auto&, auto&) { ++falls; });
  duel.server.relays = false;
  const size_t before = duel.server.Received().size();
  card->GetCreatureData()->SetCurrentHP(0);
  duel.tick(10);
  // Health of 0 alone does not fell the card. The client reports the death once, and the card
  // stands idle until a server frame brings that report back.
  EXPECT_EQ(card->StateType, ActorStateType::Idle);
  ASSERT_TRUE(duel.await([&] { return duel.server.Received().size() > before; }));
  EXPECT_EQ(duel.server.Received().size(), before + 1);

  // Its news may have gone with the link.
  const std::string news = duel.server.Received().back();
  duel.loseLink();
  const auto timesTold = [&] {
    // Compares the first byte only, which is the action's type; the second hit is the report sent
    // again on the new link.
    return std::ranges::count(duel.server.Received(), news[0], [](const std::string& action) { return action[0]; });
  };
  EXPECT_TRUE(duel.runUntil([&] { return duel.closeFrame(), timesTold() == 2; }, 15));

  // Both clients have seen it.
  duel.server.Add(news);
  duel.server.Add(news);
  duel.tick(2);
  EXPECT_EQ(card->StateType, ActorStateType::Dead);
  EXPECT_EQ(falls, 1);
  EXPECT_TRUE(duel.runUntil([&] { return duel.tick(), duel.other() != card; }, 5)) << "the next card comes in";
}

TEST(LockStepActions, ABossDiesWithTheServersFrameAndAFallenCardIsRevived) {
  LockStepStage team;
  team.map = team.kTeamBattle;
  team.enterDuel();
  const auto point = make<ReqMapItem>();
  point->m_pointType = static_cast<int>(PointType::PT_Monster);
  point->m_id = team.kBoss, point->m_uid = 500, point->m_level = 1;
  point->m_position = make<ReqVector3>(team.hero()->GetPosition() + Vector3{0, 0, 4});
  point->m_rotation = make<ReqVector3>(Vector3::zero);
  point->m_scale = make<ReqVector3>(Vector3::one);
  SceneActor* boss = GameActorMgrHelper::Instance()->InitNewMonster(point);
  CardActor* card = team.hero();
  team.tick(5);
  const size_t before = team.server.Received().size();
  for (SceneActor* actor : std::initializer_list<SceneActor*>{boss, card}) actor->GetCreatureData()->SetCurrentHP(0);
  team.tick(2);
  // One report for each of the two and no third. The server relays them here, so both are dead two
  // ticks later.
  ASSERT_TRUE(team.await([&] { return team.server.Received().size() == before + 2; }));
  team.tick(2);
  EXPECT_EQ(boss->StateType, ActorStateType::Dead);
  EXPECT_EQ(card->StateType, ActorStateType::Dead);

  // Lies one unit beside the fallen card, so the position checked below comes from the action and
  // not from where the body lay.
  const Vector3 place = card->GetLogicPosition().vec3() + Vector3{1, 0, 0};
  LockStepNetMsgLogic::SendClientAction(Action::ePlayer_Revive, LockStepPlayerRevive(0, 500, place, Vector3::right));
  ASSERT_TRUE(team.await([&] { return team.server.Received().size() > before + 2; }));
  team.tick(2);
  EXPECT_EQ(card->StateType, ActorStateType::Idle);
  EXPECT_EQ(card->CurrentHP(), VInt(500));
  EXPECT_LT((card->GetLogicPosition().vec3() - place).length(), 0.2f);
}

TEST(LockStepActions, TheSlainDieWhoeverStrikesOn) {
  LockStepStage team;
  team.map = team.kTeamBattle;
  team.enterDuel();
  const LifePtr<SceneActor> soldier = team.create(team.kSoldier, {0, 0, 2});
  soldier->GetCreatureData()->SetCurrentHP(1);
  for (int ticks = 0; ticks < 150 && soldier; ++ticks) {
    // A blow falls at every fifth tick by turns: the hero at 0, the other at 5, the hero at 10.
    // They go on after the soldier has no health left, and the loop ends early once he is removed
    // and the LifePtr is empty.
    if (ticks % 5 == 0) FightStage::queueBlow(ticks % 2 == 0 ? team.hero() : team.other(), soldier, 10101);
    team.tick();
  }
  EXPECT_FALSE(soldier);
}

TEST(LockStepActions, TheOtherPlayersCardGoesWhereHeReportsAndGuardsWhenHeSaysSo) {
  LockStepStage duel;
  duel.enterDuel();
  const Vector3 place = duel.other()->GetLogicPosition().vec3() + Vector3{0.5f, 0, 0};
  duel.addAsOther(Action::ePlayer_MoveDir, LockStepMoveDirData(Vector3::right, place, true));
  duel.tick(5);
  EXPECT_EQ(duel.other()->StateType, ActorStateType::Move);
  // The logic position is exactly the reported one, even after five ticks of movement, while
  // GetPosition() may trail it by up to 0.2.
  EXPECT_EQ(duel.other()->GetLogicPosition(), VInt3(place)) << "only reports move it";
  EXPECT_GT(duel.other()->GetPosition().x, place.x - 0.2f);

  duel.addAsOther(Action::ePlayer_MoveDir, LockStepMoveDirData::Stop());
  duel.tick(30);
  EXPECT_EQ(duel.other()->StateType, ActorStateType::Idle);
  EXPECT_LT((duel.other()->GetPosition() - place).length(), 0.4f) << "the view keeps near";

  duel.addAsOther(Action::ePlayer_Block, LockStepBlockData(Vector3::zero, true));
  duel.tick(2);
  EXPECT_EQ(duel.other()->StateType, ActorStateType::Block);
  EXPECT_EQ(duel.hero()->StateType, ActorStateType::Idle);
}

TEST(LockStepActions, WhoLeavesOnTheRunOrInHisGuardStands) {
  LockStepStage duel;
  duel.enterDuel();
  FrameAction departure;
  departure.playerQuit = make<AreaRoleQuit>();
  departure.playerQuit->rid = duel.kOtherRid;
  // Checks first that the deed has begun, since a card that never moved or guarded would be idle
  // anyway. The departure is written as the server sends it, the action's byte and then the
  // encoded message.
  const auto expectHeStandsAfter = [&](int deed) {
    duel.tick(3);
    ASSERT_EQ(duel.other()->StateType, deed);
    duel.server.Add(static_cast<char>(Action::ePlayer_Quit) + encode(departure));
    duel.tick(30);
    EXPECT_EQ(duel.other()->StateType, ActorStateType::Idle);
    EXPECT_FALSE(LockStepMoveDir::IsMoving(duel.kOtherRid));
  };
  const Vector3 place = duel.other()->GetLogicPosition().vec3() + Vector3{0.5f, 0, 0};
  duel.addAsOther(Action::ePlayer_MoveDir, LockStepMoveDirData(Vector3::right, place, true));
  expectHeStandsAfter(ActorStateType::Move);
  duel.addAsOther(Action::ePlayer_Block, LockStepBlockData(Vector3::zero, true));
  expectHeStandsAfter(ActorStateType::Block);
}

TEST(LockStepActions, AfterAHashThatDiffersTheLogIsHandedIn) {
  LockStepStage duel;
  // Switched on before the players enter, because the log is searched below for the line on
  // AddPlayer.
  Constants::SetENABLE_LOCKSTEP_LOG(true);
  duel.enterDuel();
  LogUIMgr::IsIntrannet() = true;
  duel.script("function HintSys.AddHints(text) hint = text end");
  // Runs to frame 105, however long the entry took, so that the hash of frame 100 has been sent.
  duel.tick(105 - duel.ranFrame());
  ASSERT_TRUE(duel.await([&] { return !duel.server.Received().empty(); }));
  std::string hash = duel.server.Received().back();
  ASSERT_EQ(hash[0], static_cast<char>(Action::ePlayer_FrameHashCode));
  duel.server.Add(hash);
  // One copy agrees with the client's own hash, the other differs in the lowest bit of its last
  // byte.
  hash.back() ^= 1;
  duel.server.Add(hash);
  duel.tick(2);

  // Set to a side on purpose, so that the check for None below shows that Quit() resets it.
  CAccMgr::Instance()->Camp = PvpCamp::Blue;
  LockStepNetMgr::Instance()->Quit();
  const std::string log = FileStore::read(FilePathTool::CachePath() + "/LockStep/LockStepLog.json");
  EXPECT_THAT(log, testing::HasSubstr("1002 AddPlayer idx:1\n"));
  // Two entries cut the text into three pieces.
  EXPECT_EQ(splitText(log, "FrameHash frame:100 ").size(), 3u) << "ours and the one that agrees";
  // The sample game has nobody to send it to.
  EXPECT_EQ(Convert<std::string>::from(duel.script("return hint")), "日志上传失败，请手动导出日志");
  EXPECT_EQ(CAccMgr::Instance()->AreaId, 0);
  EXPECT_EQ(CAccMgr::Instance()->Camp, PvpCamp::None) << "else the next dungeon's monsters of that side are friends";
}

// ---- The battle field

TEST(LockStepBattleField, CountsEverySecondAndEndsOnce) {
  LockStepStage duel;
  duel.start();
  EventSys::AddHandler(EEventType::OnPVPBattleTimeCountDown, [](auto& left, auto&) { TestStage::note(toText(left)); });
  EventSys::AddHandler(EEventType::OnPVPBattleTimeOut, [](auto&, auto&) { TestStage::note("out"); });
  LockStepBattleField& field = *LockStepManager::Instance()->m_battleField;
  field.OnBattleStart(4);
  // The four seconds are over before the 200 steps are, so a second end or a count below 1 would
  // still be noted.
  for (int frame = 0; frame < 200; ++frame) field.UpdateLogic(LockStep::FRAME_TIME);
  EXPECT_EQ(TestStage::takeCalls(), "3 2 1 out");
}

TEST(LockStepBattleField, AnAreaBuffFiresOnlyWithTheServersFrame) {
  LockStepStage duel;
  duel.addRows("ResBuffList", R"(
- {ID: 7000, buffEffect: [7000], effectRate: 1000, effecttarget: [1], Lasttime: -1,
   condition: [{type: 17, value: ['2', '1,4000,4000', '1']}]})");
  duel.addRows("ResBuffEffectList",
               "- {ID: 7000, effectKind: 47, effectChangeType: 1, effectType: [2], effectValue: [10], duration: -1}");
  duel.enterDuel();
  const auto attackOf = [](const CardActor* card) { return card->GetCreatureData()->m_physicalAttack(); };
  const VInt own = attackOf(duel.hero()), others = attackOf(duel.other());
  for (CardActor* card : {duel.hero(), duel.other()})
    card->HandleAddTargetBuff({.m_targetActor = card, .m_buffId = 7000});
  // At once nothing changes; the 10 from effectValue comes only when the server has sent the
  // hero's report back.
  EXPECT_EQ(attackOf(duel.hero()), own);
  duel.tick(10);
  EXPECT_EQ(attackOf(duel.hero()), own + VInt(10));
  // His own client has not reported it.
  EXPECT_EQ(attackOf(duel.other()), others);
}

TEST(LockStepBattleField, AnAreaIsReportedAgainOnANewLinkAndCountedWhenConfirmed) {
  LockStepStage duel;
  duel.addRows("ResBuffList", R"(
- {ID: 7000, buffEffect: [7000], effectRate: 1000, effecttarget: [1], Lasttime: -1,
   condition: [{type: 17, value: ['0', '1,4000,4000', '1', '', '', '', '', '1']}]})");
  duel.addRows("ResBuffEffectList",
               "- {ID: 7000, effectKind: 47, effectChangeType: 1, effectType: [2], effectValue: [10], duration: -1}");
  duel.enterDuel();
  const auto attack = [&] { return duel.hero()->GetCreatureData()->m_physicalAttack(); };
  const VInt before = attack();
  duel.server.relays = false;
  duel.hero()->HandleAddTargetBuff({.m_targetActor = duel.hero(), .m_buffId = 7000});
  duel.tick(10);
  EXPECT_EQ(attack(), before);

  // Somebody joins him while the news is under way.
  duel.other()->SetLogicPosition(duel.hero()->GetLogicPosition(), true);
  duel.server.relays = true;
  duel.loseLink();
  EXPECT_TRUE(duel.runUntil([&] { return duel.tick(), attack() != before; }, 15));
  // Counted by who stands there when the server confirms: two players at 10 each make 20, though
  // the second one came after the first report.
  EXPECT_EQ(attack(), before + VInt(20));
  duel.tick(10);
  EXPECT_EQ(attack(), before + VInt(20));
}

TEST(LockStepBattleField, ACardMovesWhenTheServerSaysSo) {
  LockStepStage duel;
  duel.addRows("ResBuffList", R"(
- {ID: 7000, buffEffect: [7000], effectRate: 1000, effecttarget: [1], Lasttime: -1, condition: [{type: 21, value: ['9']}]})");
  duel.addRows("ResBuffEffectList",
               "- {ID: 7000, effectKind: 47, effectChangeType: 1, effectType: [2], effectValue: [10], duration: -1}");
  duel.enterDuel();
  const auto attack = [&] { return duel.hero()->GetCreatureData()->m_physicalAttack(); };
  const VInt before = attack();
  duel.hero()->HandleAddTargetBuff({.m_targetActor = duel.hero(), .m_buffId = 7000});
  // The same move is made twice. The hero sets out both times, ahead of the server, but the 10
  // comes only in the round in which his action is relayed.
  for (const bool relays : {false, true}) {
    duel.server.relays = relays;
    duel.hero()->m_ActorController->Move(VInt3::forward, true);
    duel.tick(5);
    EXPECT_EQ(duel.hero()->StateType, ActorStateType::Move);
    EXPECT_EQ(attack(), before + VInt(relays ? 10 : 0));
  }
}

TEST(LockStepBattleField, TheBonusOfOnesOwnCardsIsNobodysInASharedBattle) {
  LockStepStage duel;
  duel.logIn();
  duel.script("CardSkillSys = CardSkillSys or {}; function CardSkillSys:GetExSkillBuffList() return {9001} end");
  duel.enterDuel();
  for (const CardActor* card : {duel.hero(), duel.other()}) EXPECT_FALSE(card->buffComponent->Constains(9001));
}

TEST(LockStepBattleField, ACollectibleIsReplacedInTimeAndGivesItsBuff) {
  LockStepStage duel;
  duel.addRows("ResObjRefreshList", R"(
- {ID: 901, object: [901], firstRefresh: 1, refreshCD: 2, areaType: 1, pos: [{X: 900, Y: 100, Z: 900}]}
- {ID: 902, object: [901], firstRefresh: 1, refreshCD: 2, areaType: 2, pos: [{X: 900, Y: 100, Z: 800}]})");
  duel.addRows("ResCollectionItemList", R"(
- {ID: 901, name: Drum, actionType: 6, actionPar: [9001], canCollectModel: chest, textBeforeCollect: "",
   collectingText: "", textAfterCollect: "", handIcon: "", collectingAnim: "", disappearFx: "", scenePosDisplay: 0,
   CountdownDisplay: 0})");
  duel.enterDuel();
  // Collectibles are numbered downwards from the constant, so the first to appear has the constant
  // less one and its successor the constant less two.
  constexpr int kFirst = Constants::PVP_BEGIN_COLLECTION_UID - 1, kSecond = kFirst - 1;
  const auto isThere = [](int seq) { return GameActorMgr::Instance()->GetActorByID(seq) != nullptr; };
  // Aims at frame 60 of the battle itself, not at 60 frames after enterDuel(), which may take
  // longer or shorter.
  duel.tick(60 - duel.ranFrame());
  EXPECT_TRUE(isThere(kFirst) && !isThere(kSecond));
  duel.tick(40);
  EXPECT_FALSE(isThere(kFirst));
  EXPECT_TRUE(isThere(kSecond));

  // Standing on the spot is enough to collect it: actionPar names buff 9001, which he must have
  // six ticks later.
  duel.other()->SetLogicPosition(GameActorMgr::Instance()->GetActorByID(kSecond)->GetLogicPosition(), true);
  duel.tick(6);
  EXPECT_TRUE(duel.other()->buffComponent->GetBuffById(9001));
  EXPECT_FALSE(isThere(kSecond));
}

// ---- One fight on unlike clients

using Frames = std::vector<std::vector<std::string>>;
// The last event set by frame number comes at 380, which leaves 40 frames for its effect to show.
constexpr int kFightFrames = 420;

/// A hero's ball, which begins as the number of its skill says.
void summonBall(SceneActor* summoner, int skillNumber) {
  SummonConfig config;
  config.m_actor = summoner;
  config.m_skillNumber = skillNumber;
  config.m_lefeTime = 3;
  SummonItemManager::Instance()->AddSummonControll(SummonAIType::TaveshQiu, config);
}

/// Hurts every enemy around for a moment: whether the hero's blows find a monster is a matter of chance.
void summonBlast(SceneActor* summoner) {
  SummonConfig config;
  config.m_actor = summoner;
  config.m_skillID = 20201;
  config.m_skillLevel = 1;
  config.m_lefeTime = VInt::Num0_1;
  const Ptr<SummonItem> blast = SummonItemManager::Instance()->AddSummonControll(SummonAIType::SuicideBomber, config);
  const auto circle = make<ColliderExportInfo>();
  circle->m_colliderType = ActorColliderType::Sphere;
  circle->m_param0 = 200000;
  const auto collider = make<SummonCollider>();
  collider->Init(*blast);
  collider->InitColliderByColliderExportInfo(circle.get());
}

/// Everything about every actor and summon after each logic frame. Some monsters join in.
struct Witness : Object {
  void look(const VInt&) {
    // Everything extra is tied to the number of the logic frame, so that it happens at the same
    // point on each client, whatever its rate or lag.
    if (LockStepStage::ranFrame() == 30) callMonsters();
    if (LockStepStage::ranFrame() == 380) summonBlast(BattleTeamMgr::Instance()->GetMainCard(LockStepStage::kOwnRid));
    // Text is appended to the line and never assigned, so a frame that ran twice would give a
    // longer line and show as a difference.
    std::string& line = seen[LockStepStage::ranFrame()];
    for (const LifePtr<SceneActor>& actor : actors()) {
      if (!actor) continue;
      const VInt3 place = actor->GetLogicPosition(), facing = actor->GetLogicForward();
      // A player's own card sets out ahead of the server, so only the others know when it moves.
      const bool isWalkingCard =
          actor->GetSceneActorType() == ActorType::Player && actor->StateType == ActorStateType::Move;
      line += concat(actor->m_uniqueID, " at ", place.x.i, ",", place.y.i, ",", place.z.i, " facing ", facing.x.i, ",",
                     facing.z.i, " in ", isWalkingCard ? ActorStateType::Idle : actor->StateType, " with ",
                     actor->CurrentHP().i, "\n");
      states[actor->GetSceneActorType()] |= actor->StateType;
    }
    const std::map<int, int> balls = {{60, 11}, {70, 16}, {200, 12}, {210, 19}};
    if (const auto due = balls.find(LockStepStage::ranFrame()); due != balls.end())
      summonBall(LockStepStage::other(), due->second);
    for (const auto& item : SummonItemManager::Instance()->AllSummons()) {
      if (!item->IsAlive()) continue;
      const VInt3 place = item->m_ai->m_logicPos;
      line += concat("summon at ", place.x.i, ",", place.y.i, ",", place.z.i, "\n");
      hasSeenABullet |= item->m_type() == SummonAIType::FlyBullet;
    }
    // The seed catches a random number drawn too often or too seldom, even while all actors still
    // look the same.
    line += concat("draws ", RandomMgr::Instance()->GetRandomSeed());
  }
  List<LifePtr<SceneActor>> actors() const {
    List<LifePtr<SceneActor>> all = monsters;
    for (CardActor* card : BattleTeamMgr::Instance()->GetAllPlayerMainCards()) all.add(card);
    return all;
  }
  void callMonsters() {
    const Vector3 near = BattleTeamMgr::Instance()->GetMainCard(LockStepStage::kOwnRid)->GetLogicPosition().vec3();
    for (const int id : {MapStage::kSoldier, MapStage::kSoldier, MapStage::kSoldier, MapStage::kArcher}) {
      const auto point = make<ReqMapItem>();
      point->m_pointType = static_cast<int>(PointType::PT_Monster);
      point->m_id = id;
      // The list grows with each turn, so the four get the ids 500 to 503 and stand at 2, 2.5, 3
      // and 3.5 along z from the hero.
      point->m_uid = 500 + monsters.count();
      point->m_level = point->m_pass = point->m_batch = 1;
      point->m_areaRedius = 12, point->m_visionField = 14, point->m_chaseField = 40;
      point->m_position = make<ReqVector3>(near + Vector3{5, 0, 2 + 0.5f * static_cast<float>(monsters.count())});
      point->m_rotation = make<ReqVector3>(0, 270, 0);
      point->m_scale = make<ReqVector3>(Vector3::one);
      monsters.add(GameActorMgrHelper::Instance()->InitNewMonster(point));
    }
  }

  std::map<int, std::string> seen;
  List<LifePtr<SceneActor>> monsters;
  std::map<ActorType, int> states;
  bool hasSeenABullet = false;
};

struct Client {
  double framesPerSecond;
  /// The link is down from the one frame to the other.
  int lostAt = 0, backAt = 0;
  /// Its hero loses a point of health that the others know nothing of.
  int errsAt = 0;
  /// It has fought alone before, so all that it takes from its pools has a past.
  bool isVeteran = false;
  bool isSecondPlayer = false;
  int map = MapStage::kArena;
  /// A tenth of the datagrams is lost, a tenth doubled, a tenth overtaken.
  bool hasBadLink = false;
  /// The map allows auto battle, so each client's own hero has an AI. The first player leaves half the fight to his.
  bool hasAutoBattle = false;
};

// Both sides of a comparison must pass here before connect(), as the map and its rows have to be
// the same when the battle loads.
void prepare(LockStepStage& duel, const Client& client) {
  duel.map = client.map;
  if (client.hasAutoBattle) duel.allowAutoBattle();
}

Ptr<Witness> watch() {
  const auto witness = make<Witness>();
  // Registered between connect() and the first frame, so no frame goes unseen. The registration is
  // given only a raw pointer, so callers hold on to the returned one while frames run.
  SystemManager::Instance()->RegisterUpdateLogic(bind(witness.raw(), &Witness::look));
  return witness;
}

/// The hero runs, strikes and guards by his controller; the other player reports the same.
std::map<int, std::string> playFight(Frames& orders, const Client& client) {
  // Of the given client only the map and the auto battle count here; the model fight runs at the
  // default 30 frames per second with the link left alone.
  LockStepStage duel;
  prepare(duel, client);
  duel.connect();
  const auto witness = watch();
  duel.admitPlayers();
  LockStepSkillData strike;
  strike.m_strSkillKey = "A";
  while (duel.server.OpenFrame() < kFightFrames) {
    // One round of orders takes 90 frames. Nothing is ordered up to frame 40, so the hero's first
    // run is at frames 90 to 104, to the right, his first blows are at 120 and 130, and his next
    // run, forward, is at 180 to 194.
    const int frame = duel.server.OpenFrame(), beat = frame % 90;
    if (client.hasAutoBattle && frame >= kFightFrames / 2) {
      AutoBattleSys::Instance()->ChangeAutoBattleState(true);
    } else if (frame > 40) {
      ActorController& hero = *duel.hero()->m_ActorController;
      const VInt3 way = frame / 90 % 2 ? VInt3::right : VInt3::forward;
      if (beat < 15) hero.Move(way, true);
      if (beat == 15) hero.Move(VInt3::zero, true);
      if (beat == 30 || beat == 40) hero.CastSkill("A");
      if (beat == 70 || beat == 85) hero.CastBlock(VInt3::zero, beat == 70, true);
      const Vector3 step = duel.other()->GetLogicPosition().vec3() + Vector3{0.1f, 0, -0.2f};
      if (beat < 10) duel.addAsOther(Action::ePlayer_MoveDir, LockStepMoveDirData({0.1f, 0, -0.2f}, step, true));
      if (beat == 10) duel.addAsOther(Action::ePlayer_MoveDir, LockStepMoveDirData::Stop());
      if (beat == 50) duel.addAsOther(Action::ePlayer_Skill, strike);
    }
    duel.tick();
  }
  using Type = ActorStateType;
  constexpr int kEventful = Type::Move | Type::Skill | Type::Damage;
  // All bits of the mask must have occurred: a fight in which nobody moved, struck or was hurt
  // would prove little when the clients agree.
  EXPECT_EQ(witness->states[ActorType::NPC] & kEventful, kEventful);
  EXPECT_EQ(witness->states[ActorType::Player] & (kEventful | Type::Block), kEventful | Type::Block);
  EXPECT_TRUE(witness->hasSeenABullet);
  orders = duel.server.Frames();
  return witness->seen;
}

void fightAlone(MapStage& map) {
  map.enter();
  List<LifePtr<SceneActor>> monsters;
  for (const int id : {map.kSoldier, map.kArcher, map.kSoldier, map.kBoss}) {
    monsters.add(map.spawn(id, {0.5f * static_cast<float>(monsters.count()), 0, 2}, MapStage::Mind::Thinking));
  }
  for (const char* key : {"A", "B", "A", "A"}) map.hero()->CastSkill(key), map.run(0.7);
  monsters[0]->GetCreatureData()->SetCurrentHP(0);
  map.hero()->CastSkill("B");
  map.run(0.5);
  // It leaves with a bullet in flight and a ball about to fly.
  map.spawn(map.kArcher, {-4, 0, 6}, MapStage::Mind::Thinking);
  EXPECT_TRUE(map.runUntil([] { return !SummonItemManager::Instance()->AllSummons().empty(); }));
  for (const int skillNumber : {11, 16, 19}) summonBall(map.hero(), skillNumber);
}

/// The first frame in which a client that gets the same orders sees something else; 0 for none.
int firstDifference(const Frames& orders, const std::map<int, std::string>& truth, const Client& client) {
  LockStepStage duel;
  prepare(duel, client);
  duel.isSecondPlayer = client.isSecondPlayer;
  // Comes before connect(), so that the leftovers of the lone fight are there when the shared one
  // begins.
  if (client.isVeteran) fightAlone(duel);
  duel.connect();
  duel.framesPerSecond = client.framesPerSecond;
  // What this client sends is not passed on. It acts on the recorded orders alone, which also
  // bring the players, hence no admitPlayers().
  duel.server.relays = false;
  if (client.hasBadLink) duel.server.Link().SetWeather({0.1, 0.1, 0.1});
  const auto witness = watch();
  for (const auto& actions : orders) {
    const int frame = duel.server.OpenFrame();
    // With lostAt 100 and backAt 200 the link breaks at frame 100 and attempts are refused up to
    // frame 199. With both at 0 every frame admits.
    duel.server.admits = frame < client.lostAt || frame >= client.backAt;
    if (frame == client.lostAt) duel.loseLink();
    if (frame == client.errsAt) duel.hero()->GetCreatureData()->SetCurrentHPVint(duel.hero()->CurrentHP() - VInt::One);
    for (const std::string& action : actions) duel.server.Add(action);
    duel.tick();
  }
  // Gives a slow or lossy client time for the frames it still lacks. Only frames found in truth
  // are compared, so extra ones do no harm.
  duel.tick(30);
  for (const auto& [frame, line] : truth) {
    // A frame that never ran yields an empty line through operator[] and counts as different. The
    // map is sorted, so the first hit is the earliest.
    if (witness->seen[frame] == line) continue;
    if (!client.errsAt) ADD_FAILURE() << "frame " << frame << "\n" << line << "\nbut\n" << witness->seen[frame];
    return frame;
  }
  return 0;
}

class SameFight : public testing::TestWithParam<Client> {};

TEST_P(SameFight, ToTheLastDigit) {
  Frames orders;
  const auto truth = playFight(orders, GetParam());
  // Frames missing from truth are never compared, so without this check a fight cut short would
  // pass unnoticed.
  ASSERT_GE(truth.size(), kFightFrames - 1u);
  // The error made while frame 35 is open first shows in the line of frame 36, hence the added 1.
  EXPECT_EQ(firstDifference(orders, truth, GetParam()), GetParam().errsAt ? GetParam().errsAt + 1 : 0);
}

// The client lost from frame 1 to 200 misses the monsters of frame 30 and the balls of 60 and 70
// and has to make them up in its replay. The last one proves that the comparison notices a single
// point of health.
INSTANTIATE_TEST_SUITE_P(
    Clients, SameFight,
    testing::Values(
        Client{.framesPerSecond = 30, .isVeteran = true}, Client{60}, Client{144},
        Client{.framesPerSecond = 12, .hasBadLink = true}, Client{.framesPerSecond = 60, .lostAt = 100, .backAt = 200},
        Client{.framesPerSecond = 30, .lostAt = 1, .backAt = 200},
        Client{.framesPerSecond = 50, .isSecondPlayer = true},
        Client{.framesPerSecond = 50, .isSecondPlayer = true, .map = LockStepStage::kTeamBattle},
        Client{.framesPerSecond = 50, .isSecondPlayer = true, .map = LockStepStage::kTeamBattle, .hasAutoBattle = true},
        Client{.framesPerSecond = 30, .errsAt = 35}));

}  // namespace
}  // namespace brelm
