// What monsters make of walls and slopes.
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/states/MoveState.h"
#include "ai/AiStage.h"
#include "ai/PatrolPosData.h"
#include "battle/teams/BattleTeamMgr.h"
#include "client/Wall.h"
#include "lua/CacheLuaVariable.h"

namespace brelm {
namespace {

struct Obstacles : testing::Test, AiStage {
  /// To the south and to the north of the court's wall. The gate is some metres to the east.
  static constexpr Vector3 kOutside{7.1f, 1, 46}, kInside{7.1f, 1, 48.4f};
};

// The archer starts between the hero and a wall at its own back. In the first round its sides are
// open, so when the hero first loses health it must be more than 3 metres off. In the second, side
// walls shut it in and it must have struck from within 3. The wait ends as soon as the ratio is
// below one, so each round has to begin with a hero at full health.
TEST_F(Obstacles, AnArcherBeforeAWallRunsAndInACornerItShoots) {
  enter();
  const Vector3 home = hero()->GetPosition();
  buildWall(home + Vector3(0, 0, 5), {12, 3, 1});
  for (const bool isCorner : {false, true}) {
    SCOPED_TRACE(isCorner);
    // The comma keeps both side walls under the `if`. The wall built before the loop stays, so
    // three walls make the corner.
    if (isCorner) buildWall(home + Vector3(1, 0, 3), {1, 3, 5}), buildWall(home + Vector3(-1, 0, 3), {1, 3, 5});
    makeTough(hero());
    put(hero(), home + Vector3(0, 0, 2));
    SceneActor* archer = spawn(kArcher, {0, 0, 1.9f}, Mind::Thinking);
    EXPECT_TRUE(runUntil([] { return hero()->HPRatio() < VInt::One; }, 15));
    EXPECT_EQ(distance(archer, hero()) > 3, !isCorner);
    GameActorMgrHelper::Instance()->Destroy(archer->m_SerialID, true);
  }
}

TEST_F(Obstacles, WhoStandsHigherStrikesDownAndUp) {
  enter();
  makeTough(hero());
  SceneActor* boss = spawnReady(kBoss, {0, 0, 1.3f});
  boss->OnActorEnableCorrectHeight(false);
  const auto strikes = [&] { return boss->StateType == ActorStateType::Skill; };
  for (const float height : {1.2f, -1.2f}) {
    put(boss, hero()->GetPosition() + Vector3(0, height, 1.3f));
    boss->SetAIEnable(true);
    EXPECT_TRUE(runUntil(strikes, 5)) << height;
    // The boss must have left its skill before the next height. Otherwise `strikes` would still be
    // true from the first blow and the second wait would end at once.
    boss->SetAIEnable(false);
    ASSERT_TRUE(runUntil([&] { return !strikes(); }, 5));
  }
}

TEST_F(Obstacles, ACompanionStaysOnItsLeadersSideOfAWall) {
  enter();
  BattleTeamMgr& teams = *BattleTeamMgr::Instance();
  CardActor* companion = teams.GetCardByCardID(kSwordsman);
  companion->GetMonsterData()->m_followAINumber = 205;
  CacheLuaVariable::Shared().m_isMultiActorGame = true;
  teams.MultiActorFightInScenes(hero()->Rid(), true);
  ASSERT_TRUE(runUntil([&] { return agentOf(companion); }, 5));
  give(companion, "FollowPlayer");
  put(hero(), kOutside);
  // The hero faces away from the wall, so the ground behind its back leads towards the far side,
  // where the companion must not go. The expectation is negative, so a good run takes the full 10
  // seconds.
  hero()->moveComponent->RotationComponent->SetForword(-Vector3::forward);
  put(companion, kOutside - Vector3(0, 0, 3));
  EXPECT_FALSE(runUntil([&] { return companion->GetPosition().z > kInside.z - 1; }, 10));
}

TEST_F(Obstacles, AChaserWhoseTargetIsBehindAWallGoesRoundItFromTheBeginning) {
  enter();
  put(hero(), kOutside);
  SceneActor* soldier = spawnReady(kSoldier, {0, 0, 12});
  give(soldier, "{Sequence: {children: [SearchTarget, ChaseTarget]}}");
  ASSERT_TRUE(runUntil([&] { return MoveState::Of(soldier); }, 3));
  // Asked as soon as a move state exists, so the very first stretch has to be navigated already,
  // not only a later one after the soldier has got stuck.
  EXPECT_TRUE(MoveState::Of(soldier)->IsInNavigation());
  EXPECT_TRUE(runUntil([&] { return distance(soldier, hero()) < 2; }, 20));
}

TEST_F(Obstacles, AStrollerBesideAWallWalksOn) {
  enter();
  const Vector3 home = hero()->GetPosition();
  buildWall(home + Vector3(0, 0, 8), {12, 3, 1});
  SceneActor* soldier = spawnReady(kSoldier, {0, 0, 7});
  soldier->GetMonsterData()->m_patrolType = 1;
  soldier->GetMonsterData()->m_patrolParam = {3000};
  give(soldier, "{Sequence: {children: [IsPatrolEnd, HandlePatrol]}}");
  // The long run gives the patrol time to get stuck at the wall. Only then is the place noted from
  // which it must still get more than 2 metres away.
  run(40);
  const Vector3 place = soldier->GetPosition();
  EXPECT_TRUE(runUntil([&] { return (soldier->GetPosition() - place).length() > 2; }, 10));
}

TEST_F(Obstacles, APatrolWalksOnAlsoWithAStopDistanceThatNobodyReaches) {
  enter();
  SceneActor* soldier = spawnReady(kSoldier, {-4, 0, 8});
  soldier->GetMonsterData()->m_patrolType = 1;
  soldier->GetMonsterData()->m_patrolParam = {3000};
  give(soldier, "{Sequence: {children: [{IsPatrolEnd: {stopDistance: 0.5}}, HandlePatrol]}}");
  OrderedSet<PatrolPosData*> points;
  // The comma adds the present point before the count is read. The set keeps an address once
  // however many frames it is seen in, so a count above 3 takes four different points.
  EXPECT_TRUE(runUntil([&] { return points.add(agentOf(soldier)->m_patrolPos.raw()), points.count() > 3; }, 30));
}

}  // namespace
}  // namespace brelm
