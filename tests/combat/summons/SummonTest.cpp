/*
 * Puts bullets, balls, bombers and effects into a running stage and checks whom they hurt, how
 * they move and when they end. Bullets go through FlyBulletHandle as they would from a skill,
 * while the other kinds are added to SummonItemManager directly with a collider of their own. The
 * manager, the damage queue and the loaded tables are shared, so a test adds its rows before it
 * enters the stage. After that it lets time run and looks at the summons still alive and at the
 * health of its victims.
 */
#include "actors/GameActorMgrHelper.h"
#include "actors/presentation/effects/ActorEffectController.h"
#include "ai/AiStage.h"
#include "client/Wall.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "combat/summons/StoneThrowerFX.h"
#include "combat/summons/SummonCollider.h"
#include "combat/summons/SummonItemManager.h"
#include "combat/summons/balls/TaveshBall.h"
#include "combat/summons/balls/TaveshBallAI.h"
#include "combat/summons/bullets/Bullet.h"
#include "combat/summons/bullets/BulletDamageMgr.h"
#include "combat/summons/bullets/FlyBulletAI.h"
#include "combat/summons/bullets/FlyBulletHandle.h"
#include "core/time/ActorClock.h"
#include "lua/CacheLuaVariable.h"
#include "map/collision/ColliderExportInfo.h"
#include "map/props/SceneProp.h"
#include "map/props/ScenePropComponent.h"
#include "map/props/ScenePropFactory.h"
#include "schema/tables/bullets.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

using BState = TaveshBallAI::BState;

/// The hero shoots with the archer's skill, whose first attack strikes around the bullet.
struct Summons : testing::Test, AiStage {
  static constexpr int kSkill = 20201, kBullet = 2022;

  static SummonItemManager& manager() { return *SummonItemManager::Instance(); }
  // The manager's list may also hold items that have ended, so those are left out.
  static List<Ptr<SummonItem>> living() {
    List<Ptr<SummonItem>> items = manager().AllSummons();
    items.removeIf([](const Ptr<SummonItem>& item) { return !item->IsAlive(); });
    return items;
  }
  // False if the time runs out first. With nothing alive it is true at once, so a test that must
  // see a bullet fly has to check for one beforehand.
  bool allEnd(double seconds = 6) {
    return runUntil([] { return living().empty(); }, seconds);
  }

  // The columns are added to the row of kBullet, which must be in the table before the stage is
  // entered.
  void enterWithBullet(const std::string& columns) {
    addRows("ResBulletEffectList",
            concat("- {ID: ", kBullet, ", bulletflyfx: fx_ball, bulletcenter: 1, ", columns, "}"));
    enter();
  }
  SceneActor* victimAt(const Vector3& fromHero) {
    SceneActor* victim = spawn(kSoldier, fromHero);
    makeTough(victim);
    return victim;
  }
  // Compares with the health that makeTough gives, so it means something only for actors that went
  // through it. An ordinary soldier would count as hurt from the start.
  static bool isHurt(const SceneActor* actor) { return actor->CurrentHP() < VInt(1000000); }

  // An id with a row in the group table makes a volley, and the model is then not used. Other ids
  // make a single bullet with the given model. The shot skips the skill's timeline, so it leaves
  // at once.
  static void shoot(int id = kBullet, SceneActor* shooter = hero(), const std::string& model = "fx_ball") {
    const auto volley = TableLoader::Instance()->GetEntry<ResBulleteffectgroupList>(id);
    const auto entry =
        volley ? make<Bullet>(kSkill, id, 0, 0, 0, *volley, 1, 0) : make<Bullet>(kSkill, id, 0, 0, 0, 0, 0, model);
    entry->m_skillLevel = 1;
    make<FlyBulletHandle>()->Execute(*shooter->fightLogicComponent, *entry);
  }

  /// With a circle of one metre.
  static Ptr<SummonItem> summon(SummonAIType type, VInt seconds, int skillNumber = 0, SceneActor* summoner = hero()) {
    SummonConfig config;
    config.m_actor = summoner;
    config.m_skillID = kSkill;
    config.m_skillLevel = 1;
    config.m_skillNumber = skillNumber;
    config.m_lefeTime = seconds;
    // Ties the item to its summoner: it ends when he is gone, however much of its time is left.
    config.m_lifeEndAfterActorDie = true;
    const Ptr<SummonItem> item = manager().AddSummonControll(type, config);
    const auto circle = make<ColliderExportInfo>();
    circle->m_colliderType = ActorColliderType::Sphere;
    // Raw units, ten thousand to the metre.
    circle->m_param0 = 10000;
    const auto collider = make<SummonCollider>();
    collider->Init(*item);
    collider->InitColliderByColliderExportInfo(circle.get());
    return item;
  }
  // The skill number chooses how the ball moves. The reference points into an item that the
  // manager may end and use again, so after a ball's end it may show another one's state.
  static TaveshBallAI& ball(int skillNumber, VInt seconds = 5) {
    return as<TaveshBall>(summon(SummonAIType::TaveshQiu, seconds, skillNumber))->m_BAI();
  }
};

// ---- Bullets

struct Flight {
  const char *name, *columns;
  /// The one is in its way, the other not.
  Vector3 victim, bystander;
};
struct BulletKinds : Summons, testing::WithParamInterface<Flight> {};

TEST_P(BulletKinds, FliesHitsAndEnds) {
  enterWithBullet(
      concat(GetParam().columns,
             ", lifttime: 3000, destroykind: 1, hitattackindex: 1, targetselect: '1,2', scopeParam: [12000]"));
  SceneActor *victim = victimAt(GetParam().victim), *bystander = victimAt(GetParam().bystander);
  shoot();
  ASSERT_EQ(living().count(), 1);
  // One frame after the shot nobody may be hurt: the wound has to come from the flight and not
  // from the launch.
  frame();
  EXPECT_FALSE(isHurt(victim));
  // The bullet could live for three seconds, so an end within two is not due to its lifetime.
  EXPECT_TRUE(allEnd(2));
  // Leaves time for a hit that is still on its way when the bullet is gone.
  run(0.2);
  EXPECT_TRUE(isHurt(victim));
  EXPECT_FALSE(isHurt(bystander));
}

// Victims stand where only the right path leads. The Bezier curve passes (4, 4) half way, as (0 +
// 2 * 8 + 0) / 4 = 4 across and (0 + 2 * 4 + 8) / 4 = 4 ahead, while its bystander stands on the
// straight line between the ends. The circling bullet starts three metres ahead and meets its
// victim three metres behind. Where a target is chosen, the victim is nearer than the bystander.
INSTANTIATE_TEST_SUITE_P(
    , BulletKinds,
    testing::Values(
        // Three metres in a frame: it passes nobody all the same.
        Flight{"NoTarget", "bulletkind: 1, bulletspeed: 50000, shotposition: '0,1000,0'", {0, 0, 7}, {3, 0, 2}},
        Flight{"HasTarget",
               "bulletkind: 2, bulletspeed: 9000, downspeedfix: 9000, targetpoint: '0,1000,0'",
               {4, 0, 3},
               {0, 0, 8}},
        Flight{"Bezier",
               "bulletkind: 3, ratio: [{end: 1000, speed: 9000}], pathposition: ['0,1000,0', '8000,1000,4000', "
               "'0,1000,8000']",
               {4, 0, 4},
               {0, 0, 4}},
        Flight{"FollowTarget", "bulletkind: 4, bulletspeed: 6000, targetpoint: '0,1000,0'", {-3, 0, -3}, {0, 0, 8}},
        Flight{"Encircle", "bulletkind: 5, bulletspeed: 12000, shotposition: '0,0,3000'", {0, 0, -3}, {0, 0, 6}}),
    [](const auto& flight) { return flight.param.name; });

TEST_F(Summons, ARowWithoutAKindIsRefused) {
  enterWithBullet("bulletkind: 9");
  shoot();
  EXPECT_TRUE(living().empty());
  // ElementsAre wants this one error and no other.
  EXPECT_THAT(TestStage::takeErrors(), testing::ElementsAre(testing::HasSubstr("there is no kind 9")));
}

TEST_F(Summons, ABulletWithoutItsModelStillHits) {
  enterWithBullet("bulletkind: 1, bulletspeed: 4000, lifttime: 3000, destroykind: 1, hitattackindex: 1");
  SceneActor* victim = victimAt({0, 0, 6});
  shoot(kBullet, hero(), "nothing");
  // Six metres at four metres a second take 1.5 s, well within the wait. The missing model costs
  // an error but neither the flight nor the hit.
  EXPECT_TRUE(runUntil([&] { return isHurt(victim); }, 3));
  EXPECT_THAT(TestStage::takeErrors(), testing::Contains(testing::HasSubstr("Fly Bullet Instance Fail")));
}

TEST_F(Summons, AVolleySpreadsOverTheEnemies) {
  addRows("ResBulleteffectgroupList", "- {ID: 20202, bulletID: [2022, 2022, 2022]}");
  enterWithBullet("bulletkind: 2, bulletspeed: 9000, lifttime: 1000, targetselect: '2', scopeParam: [12000]");
  SceneActor *near = victimAt({2, 0, 4}), *far = victimAt({-3, 0, 6});
  shoot(20202);
  List<SceneActor*> targets;
  for (const auto& item : living()) targets.add(as<FlyBulletAI>(item->m_ai)->TargetActor());
  // Two enemies for three bullets: each enemy is taken once, and the bullet left over flies
  // without a target instead of doubling up.
  EXPECT_THAT(targets, testing::UnorderedElementsAre(near, far, nullptr));
  EXPECT_TRUE(allEnd());
  // The group must go with its last bullet, or its entry would stay behind in the manager.
  EXPECT_EQ(manager().GetSummonGroupByID(manager().GroupID()), nullptr);
}

TEST_F(Summons, TheArchersCurvedShotsHurtEachVictimOnce) {
  enter();
  SceneActor* victim = victimAt({0, 0, 7});
  // Gives the health lost to one shot. It waits for the bullets to end and then half a second
  // more, so that late hits are counted to this shot and not to the next.
  const auto woundOf = [&](int shot) {
    const VInt before = victim->CurrentHP();
    shoot(shot);
    EXPECT_TRUE(allEnd());
    run(0.5);
    return before - victim->CurrentHP();
  };
  const VInt one = woundOf(2023);
  EXPECT_GT(one, VInt::zero);
  // The group shot may not cost more than the single one, so its bullets together wound the same
  // victim only once.
  EXPECT_EQ(woundOf(20202), one);
}

/// Walls around an archer at z = 0, who shoots at the hero at z = -5.
struct ArcherAtWalls {
  struct Wall {
    // The place is the offset from the archer; the size is the whole extent, half of it to either
    // side.
    Vector3 place, size;
  };
  const char* name;
  List<Wall> walls;
  bool isHit;
};
struct Arrows : Summons, testing::WithParamInterface<ArcherAtWalls> {};

TEST_P(Arrows, AreStoppedByWallsAndNotByThePlacesBesideThem) {
  enter();
  SceneActor* archer = spawn(kArcher, {0, 0, 5});
  for (const auto& [place, size] : GetParam().walls) buildWall(archer->GetPosition() + place, size);
  makeTough(hero());
  // The arrow flies towards -z, so only walls with a negative z, or one around the archer himself,
  // are in its way.
  shoot(20201, archer);
  EXPECT_TRUE(allEnd(3));
  run(0.1);
  EXPECT_EQ(isHurt(hero()), GetParam().isHit);
}

// In the corner both walls begin 0.51 m from the archer, as 1.01 - 0.5, so he touches neither and
// the shot is free. The thin wall reaches from 0.25 to 0.45 m in front of him, and the thick one
// 0.75 m to either side. In these two cases the arrow must be stopped although the wall is right
// at the bow. The brazier is one metre high and is shot over; the walls of three metres are not.
INSTANTIATE_TEST_SUITE_P(
    , Arrows,
    testing::Values(ArcherAtWalls{"FromACorner", {{{1.01f, 0, 0}, {1, 3, 6}}, {{0, 0, 1.01f}, {6, 3, 1}}}, true},
                    ArcherAtWalls{"OverABrazier", {{{0, 0, -2.5f}, {1, 1, 1}}}, true},
                    ArcherAtWalls{"AgainstAWall", {{{0, 0, -2.5f}, {3, 3, 0.2f}}}, false},
                    ArcherAtWalls{"FromBehindAThinOne", {{{0, 0, -0.35f}, {3, 3, 0.2f}}}, false},
                    ArcherAtWalls{"FromWithinOne", {{{0, 0, 0}, {3, 3, 1.5f}}}, false}),
    [](const auto& archer) { return archer.param.name; });

TEST_F(Summons, AShotHurtsWhoIsNearOnlyOnceItFlies) {
  constexpr double kBeforeAnyShot = 0.2;
  enter();
  for (const auto& [monster, key] : {std::pair(kArcher, "1"), std::pair(kArcher, "2"), std::pair(kBoss, "3")}) {
    SceneActor* shooter = spawn(monster, {0, 0, 1.4f});
    // Fills the hero's health up again in each round, so that isHurt speaks of this shooter alone.
    makeTough(hero());
    shooter->CastSkill(key, /*isRelease=*/false);
    // At 1.4 m the hero is close enough to be struck by anything that does harm before the shot is
    // out.
    run(kBeforeAnyShot);
    EXPECT_FALSE(isHurt(hero())) << monster << " with " << key;
    EXPECT_TRUE(runUntil([] { return isHurt(hero()); }, 3)) << monster << " with " << key;
    // The shooter goes and his bullets run out before the next one comes, or a late hit would be
    // blamed on the wrong one.
    GameActorMgrHelper::Instance()->Destroy(shooter->m_SerialID, true);
    EXPECT_TRUE(allEnd());
    run(1);
  }
}

TEST_F(Summons, AHomingBulletLeavesTheFallenAlone) {
  enterWithBullet("bulletkind: 4, bulletspeed: 6000, lifttime: 3000, targetselect: '1,2', scopeParam: [12000]");
  SceneActor *fallen = victimAt({0, 0, 2}), *standing = victimAt({0, 0, 6});
  // He is nearer than the other, so he would be chosen if health did not count.
  fallen->GetCreatureData()->SetCurrentHP(0);
  shoot();
  EXPECT_EQ(as<FlyBulletAI>(living()[0]->m_ai)->TargetActor(), standing);
}

TEST_F(Summons, ABulletThatIsShotAnewLastsItsTimeFromThen) {
  enterWithBullet("bulletkind: 1, lifttime: 1000, bulletTag: 4, bulletTagTopLimit: 1, bulletTagStack: 2");
  shoot();
  // Shots at 0, 0.6, 1.2 and 1.8 s. The tag allows one bullet, so each further shot renews the one
  // that flies.
  for (int times = 0; times < 3; ++times) run(0.6), shoot();
  ASSERT_EQ(living().count(), 1);
  // 2.6 s after the first shot but 0.8 s after the last: the one second counts from the last.
  // Another 0.4 s make 1.2 s and end it.
  run(0.8);
  EXPECT_EQ(living().count(), 1);
  run(0.4);
  EXPECT_TRUE(living().empty());
}

TEST_F(Summons, AFullTagEndsItsOldestBullet) {
  // A lifetime of -1 does not run out, so only the limit of two can end a bullet here.
  enterWithBullet("bulletkind: 1, lifttime: -1, bulletTag: 4, bulletTagTopLimit: 2, bulletTagStack: 1");
  shoot();
  const LifePtr<SummonItem> oldest = living()[0].get();
  shoot(), shoot();
  // The weak pointer is empty as soon as the third shot is out, with no frame in between.
  EXPECT_FALSE(oldest);
  EXPECT_EQ(manager().GetAllBulletByTag(hero()->m_SerialID, 4)->count(), 2);
}

TEST_F(Summons, AnExchangeBeginsWhereTheOldBulletWas) {
  addRows("ResBulletEffectList", "- {ID: 2023, bulletkind: 1, lifttime: 1000, targetTag: 4, exchangeTag: 1}");
  enterWithBullet("bulletkind: 1, bulletspeed: 4000, lifttime: 5000, bulletTag: 4");
  shoot();
  run(1);
  const VInt3 place = living()[0]->m_ai->m_logicPos;
  // After a second at four metres a second the old bullet is well away from the hero. The new one
  // has to take over that place and not start from the shooter.
  shoot(2023);
  ASSERT_EQ(living().count(), 1);
  EXPECT_EQ(living()[0]->m_ai->m_config.m_bulletID, 2023);
  EXPECT_EQ(living()[0]->m_ai->m_logicPos, place);
}

TEST_F(Summons, BulletsOfAShooterThatIsGoneEnd) {
  // A lifetime of 900 s cannot end it in this test. The 300 ms of delay are why the wait below is
  // 0.6 s and not a frame.
  addRows("ResBulletEffectList", "- {ID: 2023, bulletkind: 1, lifttime: 900000, bulletburndelay: 300}");
  enterWithBullet("bulletkind: 1, lifttime: -1, bulletTag: 4");
  SceneActor* archer = spawn(kArcher, {0, 0, 5});
  // Kept beforehand, since the archer may not be asked once he is destroyed.
  const int64_t id = archer->m_SerialID;
  shoot(kBullet, archer), shoot(2023, archer);
  frame();
  GameActorMgrHelper::Instance()->Destroy(id, true);
  EXPECT_TRUE(allEnd(0.6));
  EXPECT_EQ(manager().GetAllBulletByTag(id, 4), nullptr);
}

TEST_F(Summons, AMarkerLiesUnderTheTargetUntilItsBulletEnds) {
  enterWithBullet(
      "bulletkind: 2, bulletspeed: 2000, lifttime: 1000, targetselect: '2', scopeParam: [12000], "
      "targetAreaFx: {Range: 1500, DelayTime: 300, RemainTime: 9000}");
  SceneActor* victim = victimAt({2, 0, 6});
  shoot();
  const FlyBulletAI& bullet = *as<FlyBulletAI>(living()[0]->m_ai);
  run(0.2);
  // The marker comes after 300 ms: at 0.2 s there is none yet, at 0.5 s there is.
  EXPECT_FALSE(bullet.m_warningInstance);
  run(0.3);
  const LifePtr<ActorEffectController> marker = bullet.m_warningInstance;
  ASSERT_TRUE(marker);
  EXPECT_LT((marker->transform()->position() - victim->GetPosition()).lengthSquared(), 0.01);
  // The range of 1500 thousandths becomes the scale.
  EXPECT_FLOAT_EQ(marker->transform()->localScale().x, 1.5);
  // The marker itself would stay for nine seconds. It goes within this one because its bullet ends
  // after one second.
  EXPECT_TRUE(runUntil([&] { return !marker; }, 1));
}

TEST_F(Summons, ABulletLeavesAMarkerAloneThatServesAnotherByNow) {
  const std::string aimed = "bulletkind: 2, bulletspeed: 1000, targetselect: '2', scopeParam: [12000], ";
  addRows("ResBulletEffectList",
          "- {ID: 2023, " + aimed + "lifttime: 5000, targetAreaFx: {Range: 1000, DelayTime: 0, RemainTime: 9000}}");
  enterWithBullet(aimed + "lifttime: 1000, targetAreaFx: {Range: 1000, DelayTime: 0, RemainTime: 200}");
  victimAt({2, 0, 8});
  const auto markerOfTheLast = [] { return as<FlyBulletAI>(living().back()->m_ai)->m_warningInstance.get(); };
  shoot();
  run(0.1);
  // Holds the object itself, to tell later whether the second bullet was given the same one.
  const Ptr<SceneObject> marker = markerOfTheLast()->object();
  // The first marker ends after 0.2 s while its bullet flies on until 1 s. The second bullet, shot
  // at 0.6 s, gets the freed object.
  run(0.5);
  shoot(2023);
  // At 1.6 s the first bullet has ended. If it still took the marker for its own, the second
  // bullet would have lost it here.
  run(1);
  ASSERT_EQ(living().count(), 1);
  ASSERT_EQ(markerOfTheLast()->object(), marker);
  EXPECT_EQ(markerOfTheLast()->destroyTime(), VInt(9));
}

TEST_F(Summons, NoHitOutlivesItsScene) {
  enterWithBullet("bulletkind: 1, lifttime: 9000, flyattackindex: 1");
  shoot();
  frame();
  auto& bullet = *as<FlyBulletAI>(living()[0]->m_ai);
  const Ptr<CAttackedInfo> attack = bullet.GetAtttedInfo();
  attack->m_time = {VInt(1), VInt(4)};
  attack->m_repeatTime = 3;
  // Three hits with the first at 1 s and 4 - 1 = 3 s between them fall at 1, 4 and 7 s, which fits
  // the returned time of the last.
  EXPECT_EQ(BulletDamageMgr::Instance()->AddDamage(attack, bullet, VInt3::up), ActorClock::Now() + VInt(7));
  EXPECT_EQ(BulletDamageMgr::Instance()->Count(), 3);
  // Entering anew must drop the hits that still wait, as they would otherwise strike on behalf of
  // a bullet from the old scene.
  enter();
  EXPECT_EQ(BulletDamageMgr::Instance()->Count(), 0);
  EXPECT_TRUE(manager().AllSummons().empty());
}

// ---- The other kinds

TEST_F(Summons, AllThatEndWithTheirSummonerDo) {
  enter();
  SceneActor* summoner = spawn(kSoldier, {0, 0, 6});
  // Several at once, because a loop that removed items while walking over them could leave some
  // behind. Their 60 s play no part.
  for (int i = 0; i < 5; ++i) summon(SummonAIType::SuicideBomber, 60, 0, summoner);
  GameActorMgrHelper::Instance()->Destroy(summoner->m_SerialID, true);
  EXPECT_TRUE(allEnd(0.1));
}

TEST_F(Summons, WhoHasGoneStoodWhereTheLastStepBegan) {
  enter();
  SceneActor* summoner = spawn(kSoldier, {0, 0, 3});
  // Filled in by hand: summon would set m_lifeEndAfterActorDie, and the item would end together
  // with the summoner it is asked about.
  SummonConfig config;
  config.m_actor = summoner;
  config.m_skillID = kSkill;
  config.m_lefeTime = 5;
  const Ptr<SummonItem> item = manager().AddSummonControll(SummonAIType::TaveshQiu, config);
  frame();
  const VInt3 place = item->m_ai->SummonerPose().position;
  summoner->SetLogicPosition(place + VInt3::right, true);
  // While he is there, the answer is where he stands now, even between two steps.
  EXPECT_EQ(item->m_ai->SummonerPose().position, place + VInt3::right);
  GameActorMgrHelper::Instance()->Destroy(summoner->m_SerialID, true);
  // Once he is gone, the answer is the pose kept at the last step. The question above saw him a
  // metre further on but may not change what was kept.
  EXPECT_EQ(item->m_ai->SummonerPose().position, place) << "a question in between must not count";
}

TEST_F(Summons, ABomberHurtsAtEveryTouch) {
  enter();
  SceneActor* victim = victimAt({0, 0, 1.2f});
  summon(SummonAIType::SuicideBomber, VInt(0.5f));
  // The first touch comes almost at once. The health must drop again before the bomber's half
  // second is over.
  ASSERT_TRUE(runUntil([&] { return isHurt(victim); }, 0.2));
  const VInt afterTheFirst = victim->CurrentHP();
  EXPECT_TRUE(allEnd(1));
  EXPECT_LT(victim->CurrentHP(), afterTheFirst);
}

TEST_F(Summons, AnEffectWithoutAnAreaLiesAtZeroInEveryLife) {
  enter();
  for (int life = 0; life < 2; ++life) {
    const Ptr<SummonItem> effect = summon(SummonAIType::RandomPosFX, VInt(0.2f));
    // The exchange leaves a wrong place behind on purpose. If the second life is served by the
    // same object, it has to set the place anew to read zero.
    EXPECT_EQ(std::exchange(effect->m_ai->m_logicPos, VInt3::up), VInt3::zero);
    EXPECT_FALSE(effect->m_needUpdateCollider);
    EXPECT_TRUE(allEnd(1));
    // Gives the manager a frame to clear away the ended item before the next life begins.
    frame();
  }
}

TEST_F(Summons, AnEffectComesDownInItsSkillsAreaAndHurtsOnceWhileItsAttackLasts) {
  addRows("ResSkillDisplayList", "- {ID: 20201, Attack: [{ID: 20201, Time: [500, 1000], RepeatTime: 1}]}");
  enter();
  // The area lies around him with a size of one metre, so the effect comes down at most half a
  // metre away along x and z.
  SceneActor* victim = victimAt({3, 0, 7});
  const auto point = make<ReqMapItem>();
  point->m_pointType = static_cast<int>(PointType::SceneTriggerCollider);
  point->m_position = make<ReqVector3>(victim->GetPosition());
  point->m_rotation = make<ReqVector3>(0, 0, 0);
  point->m_scale = make<ReqVector3>(Vector3::one);
  const Ptr<SceneProp> area = ScenePropFactory::GetSceneProp(point);
  area->Init();
  // The area's object is loaded over some frames, and it has to exist before the area is
  // registered.
  ASSERT_TRUE(runUntil([&] { return area->gameObject(); }));
  CacheLuaVariable::Shared().m_propComponent->AddSkillArea(kSkill, area);

  const VInt3 offset = summon(SummonAIType::RandomPosFX, 2)->m_ai->m_logicPos - victim->GetLogicPosition();
  EXPECT_NE(offset, VInt3::zero);
  EXPECT_LE(VInt::Max(VInt::Abs(offset.x), VInt::Abs(offset.z)), VInt::PointFive);
  // The attack lasts from 0.5 to 1 s. At 0.4 s nothing may have happened; the hit must come within
  // the next 0.4 s.
  run(0.4);
  EXPECT_FALSE(isHurt(victim));
  ASSERT_TRUE(runUntil([&] { return isHurt(victim); }, 0.4));
  const VInt afterTheHit = victim->CurrentHP();
  EXPECT_TRUE(allEnd(2));
  // The effect lives for two seconds, but RepeatTime 1 allows a single hit.
  EXPECT_EQ(victim->CurrentHP(), afterTheHit);
  // The test made this area itself, so it also has to unload it.
  area->UnLoadRes();
}

TEST_F(Summons, AStoneComesDownOnItsTarget) {
  // A circle around the place of the effect.
  addRows("ResDamageList",
          "- {ID: 20201, Formula: 1, param: [{formula: 1, coef: [0, 2000]}, {formula: 1, coef: [0, 0]}], "
          "DamageScopeType: 5, DamageScopeParam1: 2500, small: {HardType: 1}}");
  enter();
  // He is 1.5 m from the hero, within the 2.5 m of the damage. He would be hurt if the circle lay
  // around the summoner instead of the stone.
  SceneActor* bystander = victimAt({-1.5f, 0, 0});
  SceneActor* victim = victimAt({2, 0, 8});
  // Must be set before the summoning, as the stone goes to the hero's attack target.
  hero()->behaviorComponent->SetAttackTarget(victim);
  const auto stone = as<StoneThrowerFX>(summon(SummonAIType::StoneThrowerFX, 10));
  run(0.2);
  EXPECT_FALSE(stone->m_needUpdateCollider);
  ASSERT_TRUE(runUntil([&] { return stone->m_hasTrigger; }, 3));
  EXPECT_LT((stone->m_ai->m_logicPos - victim->GetLogicPosition()).magnitude2D(), VInt::Two);
  // After it has struck, the stone stays for between 0.8 and 1.2 s, long before its ten seconds
  // are over.
  EXPECT_FALSE(allEnd(0.8));
  EXPECT_TRUE(allEnd(0.4));
  EXPECT_TRUE(isHurt(victim));
  EXPECT_FALSE(isHurt(bystander));
}

TEST_F(Summons, ALaterSkillLaunchesTheBallsThatCircle) {
  enter();
  // A weak pointer, since this ball is expected to be gone when the later skill comes.
  const LifePtr<TaveshBallAI> oldest = &ball(11);
  List<TaveshBallAI*> circling;
  for (int i = 0; i < 4; ++i) circling.add(&ball(12));
  run(0.5);
  EXPECT_NEAR((oldest->m_logicPos - hero()->GetLogicPosition()).magnitude2D().scalar(), 2, 0.05);
  // Number 14 ends the first ball and sends the four others straight ahead in the same call,
  // before any frame runs.
  ball(14, 1);
  EXPECT_FALSE(oldest);
  for (const TaveshBallAI* launched : circling) EXPECT_EQ(launched->m_state(), BState::Straight);
  // The circling balls still had about 4.5 s left, so it is the launch that ends them this soon.
  EXPECT_TRUE(allEnd(1.5));

  const TaveshBallAI& waiting = ball(13);
  // Number 19 begins in PreFlying and sets off the ball of number 13 that waits; that one changes
  // to ExFlying a little later.
  EXPECT_EQ(ball(19).m_state(), BState::PreFlying);
  EXPECT_TRUE(runUntil([&] { return waiting.m_state() == BState::ExFlying; }, 1.3));
  EXPECT_TRUE(allEnd(3));
  EXPECT_EQ(ball(16, 1).m_state(), BState::LeftRight);
  EXPECT_TRUE(allEnd(1.5));
}

TEST_F(Summons, AUsedBallHasNoPast) {
  enter();
  SceneActor* victim = victimAt({0, 0, 2});
  // Kept only to compare addresses: the later balls must be this same object, or the test would
  // say nothing about reuse.
  const TaveshBallAI* first = &ball(11);
  ASSERT_TRUE(runUntil([&] { return isHurt(victim); }, 2));
  manager().StopSummonItem();
  // The stopped ball can be handed out again only after a frame.
  frame();
  ASSERT_EQ(&ball(19), first);
  manager().StopSummonItem();
  run(1);

  makeTough(victim);
  // Back to two metres from the hero, which is the radius of the circle, in case the hits have
  // moved him.
  put(victim, hero()->GetPosition() + Vector3(0, 0, 2));
  ASSERT_EQ(&ball(11), first);
  run(2);
  EXPECT_EQ(first->m_state(), BState::Circle);
  // The ball struck this same victim in its first life. If it still remembered him, or the motion
  // of number 19, it would miss him now.
  EXPECT_TRUE(isHurt(victim));
}

}  // namespace
}  // namespace brelm
