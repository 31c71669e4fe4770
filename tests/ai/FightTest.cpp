// The sample game's trees in the running client.
#include <set>

#include "actors/components/ActorController.h"
#include "ai/AiStage.h"
#include "ai/PatrolPosData.h"
#include "battle/compete/AutoBattleSys.h"
#include "combat/summons/SummonAI.h"
#include "combat/summons/SummonItem.h"
#include "combat/summons/SummonItemManager.h"
#include "schema/tables/maps.h"

namespace brelm {
namespace {

// Fights with the monsters' real trees. Most tests wait until a behaviour shows and fail if it
// takes too long. Those that measure something over a whole fight pass a condition that stays
// false, so that the full time runs.
struct Fight : testing::Test, AiStage {
  // A row along x, 1.5 apart and 9 before the hero. Six of them stand from -4 to 3.5.
  List<SceneActor*> spawnSoldiers(int count) {
    List<SceneActor*> soldiers;
    for (int i = 0; i < count; ++i)
      soldiers.add(spawn(kSoldier, {1.5f * static_cast<float>(i) - 4, 0, 9}, Mind::Thinking));
    return soldiers;
  }
  static bool chases(const SceneActor* soldier) {
    return soldier->behaviorComponent->CurrentAIState() == EAIStateType::AS_Chasing;
  }

  /// Three points before the hero, four metres apart.
  void drawRoute() {
    // The points lie around a place 9 before the hero, so he must be on the map. With 4 * (id - 2)
    // the ids 1, 2 and 3 come to -4, 0 and +4 along x.
    const Vector3 centre = hero()->GetPosition() + Vector3(0, 0, 9);
    for (const int id : {1, 2, 3}) {
      addRows("ResCopyRouteNodeList",
              concat("- {ID: ", id, ", posX: ", centre.x + 4.0f * static_cast<float>(id - 2), ", posY: ", centre.y,
                     ", posZ: ", centre.z, ", waitTime: 500, loopType: 2}"));
    }
  }
  /// The next of the route's points that he sets out for.
  List<int> pointsOf(const BrBehaviorTree& agent, int count) {
    List<int> points;
    runUntil([&] {
      // No patrol point counts as 0 and is not noted, nor is the same point twice running. If time
      // runs out, the list is shorter than asked for, and the comparison in the test fails.
      const int id = agent.m_patrolPos ? agent.m_patrolPos->m_resCopyRoute->ID : 0;
      if (id != 0 && (points.empty() || points.back() != id)) points.add(id);
      return points.count() == count;
    });
    return points;
  }
};

TEST_F(Fight, SoldiersFormARingAndTakeTurns) {
  enter();
  // A million of health lets the hero outlast the fight, so that it does not end early.
  makeTough(hero());
  const List<SceneActor*> soldiers = spawnSoldiers(6);
  OrderedSet<SceneActor*> attackers;
  int mostAtOnce = 0;
  runUntil(
      [&] {
        int now = 0;
        for (SceneActor* soldier : soldiers) {
          // Counts who is using a skill in this very frame. The set remembers them for the whole
          // fight, which shows that the turns really pass from one to another.
          if (soldier->StateType == ActorStateType::Skill) ++now, attackers.add(soldier);
        }
        mostAtOnce = std::max(mostAtOnce, now);
        return false;
      },
      25);

  EXPECT_LE(mostAtOnce, 2);
  EXPECT_GE(attackers.count(), 3);
  EXPECT_LT(hero()->HPRatio(), VInt::One);
  for (SceneActor* soldier : soldiers) EXPECT_LT(distance(soldier, hero()), 8);
  // The hero's own component keeps the lists of who stands in the inner and the middle ring around
  // him.
  EXPECT_GE(hero()->behaviorComponent->InAreaActorListCount(), 2);
  EXPECT_GE(hero()->behaviorComponent->MiddleAreaActorListCount(), 1);
}

TEST_F(Fight, WhoIsNearButBehindAWallGoesRoundIt) {
  enter();
  makeTough(hero());
  // South of the court's wall. The gate is nine metres to the east. The nearer soldier is within the inner ring.
  for (const float distance : {4.f, 3.f}) {
    // The hero is put back for each round, since the soldier may have hit him or he may have
    // moved.
    put(hero(), {7.1f, 1, 46});
    SceneActor* soldier = spawn(kSoldier, {0, 0, distance}, Mind::Thinking);
    // The soldier starts at z 50 or 49 and the hero is at 46, so a z below 46.5 means that it has
    // come round to his side.
    EXPECT_TRUE(runUntil([&] { return soldier->GetPosition().z < 46.5f; }, 15)) << distance;
    // Removed so that the next round has one soldier again.
    GameActorMgrHelper::Instance()->Destroy(soldier->m_SerialID, true);
  }
}

TEST_F(Fight, TheArcherKeepsItsDistanceAndHitsWithArrows) {
  enter();
  makeTough(hero());
  SceneActor* archer = spawn(kArcher, {0, 0, 2}, Mind::Thinking);
  // Waits for the first arrow. The archer began at a distance of 2 and must have drawn back beyond
  // 4 by then.
  ASSERT_TRUE(runUntil([] { return !SummonItemManager::Instance()->AllSummons().empty(); }));
  EXPECT_GT(distance(archer, hero()), 4);
  // The hero is still unhurt when the arrow appears: the harm comes with its arrival, not with the
  // shot.
  EXPECT_EQ(hero()->HPRatio(), VInt::One);
  EXPECT_TRUE(runUntil([] { return hero()->HPRatio() < VInt::One; }, 2));
}

TEST_F(Fight, AllGoHomeWhenTheHeroIsFarAway) {
  enter();
  makeTough(hero());
  const List<SceneActor*> soldiers = spawnSoldiers(3);
  const auto all = [&](auto test) { return runUntil([&] { return std::ranges::all_of(soldiers, test); }); };
  const auto fromHome = [](SceneActor* soldier) {
    return VInt3::Distance(soldier->GetLogicPosition(), soldier->m_bornPosition);
  };
  // They must first have gone more than 3 from home, or the check for their return would pass at
  // once.
  ASSERT_TRUE(all([&](SceneActor* soldier) { return fromHome(soldier) > VInt(3); }));

  // The yard is small: far is what they take for it.
  for (SceneActor* soldier : soldiers) {
    soldier->GetMonsterData()->m_outOfFightDis = 12;
    agentOf(soldier)->SetMaxActiveDis(11);
  }
  // They were born 9 before him, and 5 steps back make it 14, which is beyond both limits of 11
  // and 12.
  put(hero(), hero()->GetPosition() + Vector3(0, 0, -5));
  EXPECT_TRUE(all([&](SceneActor* soldier) {
    return fromHome(soldier) < VInt::One && agentOf(soldier)->m_currentAiStateType() == EAIStateType::AS_StandBy;
  }));
}

TEST_F(Fight, TheHeroOnAutoBattleBeatsThem) {
  enter();
  // Weak pointers, because a beaten enemy may be destroyed before the others fall. One that is
  // gone counts as beaten.
  List<LifePtr<SceneActor>> enemies;
  for (SceneActor* soldier : spawnSoldiers(3)) enemies.add(soldier);
  enemies.add(spawn(kArcher, {4, 0, 10}, Mind::Thinking));
  // Auto battle is first allowed and then switched on. The hero keeps his normal health here, so
  // he has to win by fighting well enough.
  AutoBattleSys::Instance()->SetCanAutoState(true);
  AutoBattleSys::Instance()->OpenAutoState(true);
  const auto isBeaten = [](const LifePtr<SceneActor>& enemy) { return !enemy || enemy->IsDead(); };
  EXPECT_TRUE(runUntil([&] { return std::ranges::all_of(enemies, isBeaten); }, 90));
  EXPECT_FALSE(hero()->IsDead());
}

TEST_F(Fight, TheBossStrikesAlsoWhoRunsAroundIt) {
  enter();
  makeTough(hero());
  const SceneActor* boss = spawn(kBoss, {0, 0, 3}, Mind::Thinking);
  double longestRest = 0, rest = 0;
  runUntil(
      [&] {
        const Vector3 way = boss->GetPosition() - hero()->GetPosition();
        const float closer = way.length() > 2.5f ? 0.5f : 0;
        // Turning the way to the boss by a quarter gives a circle around it. Beyond 2.5 half of
        // the way is added, so that he does not drift off. With the boss at (0, 0, 3) from him he
        // runs along (-3, 0, 1.5), made one long.
        hero()->m_ActorController->Move(VInt3((Vector3(-way.z, 0, way.x) + way * closer).normalized()));
        // The time since the boss last used a skill. It starts at 0 with the fight, so a slow
        // beginning counts too.
        rest = boss->StateType == ActorStateType::Skill ? 0 : rest + kFrame;
        longestRest = std::max(longestRest, rest);
        return false;
      },
      40);
  EXPECT_LT(longestRest, 8);
}

TEST_F(Fight, TheArcherAndTheBossShootEveryBulletOfTheSampleGame) {
  enter();
  makeTough(hero());
  spawn(kArcher, {-3, 0, 6}, Mind::Thinking);
  spawn(kBoss, {3, 0, 3}, Mind::Thinking);
  std::set<int> seen;
  EXPECT_TRUE(runUntil(
      [&] {
        for (const auto& item : SummonItemManager::Instance()->AllSummons()) {
          // Just bullets that are alive are noted, by their id. The set ignores repeats, and the
          // test ends as soon as it holds six.
          if (item->IsAlive()) seen.insert(item->m_ai->m_config.m_bulletID);
        }
        return seen.size() == 6;
      },
      120));
}

TEST_F(Fight, AFollowerKeepsUpAndFights) {
  enter();
  SceneActor* follower = spawn(205, {0, 0, 11}, Mind::Thinking);
  EXPECT_TRUE(runUntil([&] { return distance(follower, hero()) < 4; }, 8));
  // With this much room the follower lets the hero get more than 5 away. The smaller numbers below
  // bring it back to within 4.
  follower->GetMonsterData()->m_followParam = {20000, 20000};
  put(hero(), hero()->GetPosition() + Vector3(6, 0, 0));
  run(2);
  EXPECT_GT(distance(follower, hero()), 5) << "a trigger has given it more room";
  follower->GetMonsterData()->m_followParam = {6000, 2000};
  EXPECT_TRUE(runUntil([&] { return distance(follower, hero()) < 4; }, 8));
  SceneActor* enemy = spawn(kSoldier, {3, 0, 3});
  EXPECT_TRUE(runUntil([&] { return enemy->HPRatio() < VInt::One; }, 10));
}

TEST_F(Fight, APatrolWalksItsRouteBackAndForthUntilItSeesTheHero) {
  // The route is added before the map is entered. Its points can only follow afterwards, because
  // they are placed around the hero.
  addRows("ResCopyRouteList", "- {ID: 1, listMumber: [1, 2, 3]}");
  enter();
  drawRoute();
  SceneActor* soldier = spawnReady(kSoldier, {-4, 0, 10});
  soldier->GetMonsterData()->m_patrolType = 2;
  soldier->GetMonsterData()->m_patrolParam = {1};
  BrBehaviorTree& agent = *agentOf(soldier);
  // The route passes the hero at a distance of 9. A limit of 3 keeps the soldier from noticing
  // him, and 15 later lets him do so.
  agent.SetMaxActiveDis(3);
  soldier->SetAIEnable(true);
  // He turns at the ends without stopping at them twice: 3 is followed by 2, and 1 by 2 again.
  EXPECT_EQ(pointsOf(agent, 6), (List<int>{1, 2, 3, 2, 1, 2}));
  agent.SetMaxActiveDis(15);
  EXPECT_TRUE(runUntil([&] { return chases(soldier); }, 2));
}

TEST_F(Fight, ARouteWithTargetsIsLeftForThoseAlone) {
  addRows("ResCopyRouteList", "- {ID: 1, listMumber: [1, 2, 3]}");
  enter();
  makeTough(hero());
  drawRoute();
  SceneActor* soldier = spawn(kSoldier, {-4, 0, 8}, Mind::Thinking);
  ASSERT_TRUE(runUntil([&] { return chases(soldier); }));
  // No list of targets is given here, so anybody he would normally fight can draw him off the
  // route.
  agentOf(soldier)->ResetPatrolGroup(1, nullptr);
  EXPECT_TRUE(runUntil([&] { return chases(soldier); }, 3)) << "on a plain route he wakes again when he sees the hero";

  const List<std::string> theHero{"1"}, archers{concat(kArcher)};
  put(soldier, hero()->GetPosition() + Vector3(0, 0, 9));
  agentOf(soldier)->ResetPatrolGroup(1, &theHero);
  // Fills the hero's health again, since the soldier may have struck him before. A ratio below one
  // then proves a new hit.
  makeTough(hero());
  EXPECT_TRUE(runUntil([] { return hero()->HPRatio() < VInt::One; }, 10)) << "he may be one of them";

  agentOf(soldier)->ResetPatrolGroup(1, &archers);
  // The hero is in plain reach but not on the list, so the soldier walks the whole route.
  EXPECT_EQ(pointsOf(*agentOf(soldier), 3), (List<int>{1, 2, 3}));
  spawn(kArcher, {0, 0, 10});
  EXPECT_TRUE(runUntil([&] { return chases(soldier); }, 3));
  // A second look after a while: he has to keep to the chase and not fall back to the route.
  run(1);
  EXPECT_TRUE(chases(soldier));
}

TEST_F(Fight, WhoIsSetToAnotherStateInAFightCanBeWokenAgain) {
  enter();
  makeTough(hero());
  SceneActor* soldier = spawn(kSoldier, {0, 0, 6}, Mind::Thinking);
  ASSERT_TRUE(runUntil([&] { return chases(soldier); }));
  // Forced out of the chase from outside, he must take it up again within 2 by himself.
  soldier->HandleAIEvent(true, EAIStateType::AS_Vigilant);
  EXPECT_TRUE(runUntil([&] { return chases(soldier); }, 2));
}

TEST_F(Fight, WhoChangesSidesStrikesForTheNewOne) {
  enter();
  makeTough(hero());
  SceneActor* turncoat = spawn(kSoldier, {0, 0, 3}, Mind::Thinking);
  // He has to have struck the hero first, so that he carries a target from his old side into the
  // new one.
  ASSERT_TRUE(runUntil([] { return hero()->HPRatio() < VInt::One; }));
  // Both the camp and the team are changed, so that he belongs to the hero's side in either
  // respect.
  turncoat->SetAttrCompCamp(CampType::GreenCamp);
  turncoat->GetMonsterData()->m_team = 1;
  SceneActor* enemy = spawn(kSoldier, {4, 0, 5});
  EXPECT_TRUE(runUntil([&] { return enemy->HPRatio() < VInt::One; }, 15));
}

TEST_F(Fight, ATargetThatIsDestroyedIsForgotten) {
  enter();
  // Both trees stand still, so the target changes only through the calls made here.
  SceneActor* soldier = spawnReady(kSoldier, {0, 0, 3});
  SceneActor* other = spawnReady(kSoldier, {2, 0, 3});
  other->SetAttrCompCamp(CampType::GreenCamp);
  // The large threat puts the other soldier ahead of the hero as a target.
  agentOf(soldier)->HandleAttacked(other, VInt::One, 100000, true);
  agentOf(soldier)->BehaviorThreatFunc().ChooseThreatTarget(true);
  ASSERT_EQ(agentOf(soldier)->m_target(), other);

  GameActorMgrHelper::Instance()->Destroy(other->m_SerialID, true);
  spawn(kSoldier, {2, 0, 3});  // the same object from the pool, now a friend
  // The old target's address may now belong to a friend. The choice must fall on the hero and not
  // on whoever lives at that address.
  agentOf(soldier)->BehaviorThreatFunc().ChooseThreatTarget(true);
  EXPECT_EQ(agentOf(soldier)->m_target(), hero());
}

TEST_F(Fight, AScriptMayDestroyAMonsterAsItStrikes) {
  enter();
  const LifePtr<SceneActor> soldier = spawn(kSoldier, {0, 0, 2}, Mind::Thinking);
  // The caster is destroyed from within the event that his own skill raises, so the code that
  // raised it goes on without him. The hero is spared, as he casts too.
  script("LuaEvent.Add(classes.EEventType.ActorCastSkill, function(caster)"
         " if not caster.m_isHero then WrapSys.DestroyActor(caster) end end)");
  EXPECT_TRUE(runUntil([&] { return !soldier; }, 20));
  // Some more frames, in which leftovers of the broken skill would show.
  run(1);
}

}  // namespace
}  // namespace brelm
