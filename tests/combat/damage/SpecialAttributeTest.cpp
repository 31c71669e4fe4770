/*
 * Puts actors with special behaviour on the fight stage, such as drops, doors, a rider and a
 * vehicle, and checks what they do to the hero or when they vanish. A test enters the stage,
 * spawns its actor, acts on it and lets simulated time pass. Outcomes show in health, in events
 * collected by the fixture, or in a LifePtr that turns empty once its actor is gone.
 */
#include <gtest/gtest.h>

#include <string>

#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/SceneActor.h"
#include "actors/components/movement/MoveTypes.h"
#include "actors/data/CreatureData.h"
#include "actors/data/MonsterTypeEnum.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "ai/ActorBehaviorTools.h"
#include "combat/FightStage.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "core/events/EventSys.h"
#include "engine/math/Vector3.h"
#include "math/VInt.h"
#include "math/VInt3.h"
#include "schema/enums/EEventType.h"
#include "schema/map/map_file.h"
#include "schema/tables/monsters.h"

namespace brelm {
namespace {

struct Specials : testing::Test, FightStage {
  static constexpr int kThing = 701, kThrust = 10101, kPoison = 9003;

  /// With the soldier's skill and the boss's health.
  SceneActor* enterWithThing(MonsterTypeEnum type, const Vector3& fromHero = {0, 0, 1.5f},
                             const std::string& model = "soldier") {
    // The rows must be added before enter(). The 701 in them is kThing, which spawn() asks for
    // below.
    addRows("ResMonsterList",
            "- {ID: 701, monsterAttrID: 205, monsterModelResourcesID: 701, monsterBattleID: 201, quality: 1}");
    addRows("ResMonsterModelResourcesList",
            concat("- {ID: 701, modelPath: ", model, ", shape: 2, type: ", static_cast<int>(type), "}"));
    enter();
    return spawn(kThing, fromHero);
  }
  /// The first parameters, from now on.
  const List<Ptr<Object>>& listenTo(EEventType event) {
    // There is one list for the whole fixture, so listening to a second event would mix both. It
    // grows in place, and the returned reference shows later arrivals.
    EventSys::AddHandler(event, [this](const Ptr<Object>& first, const Ptr<Object>&) { heard.add(first); });
    return heard;
  }

  List<Ptr<Object>> heard;
};

TEST_F(Specials, RationsHealWhoTouchesThemOnceTheyHaveLanded) {
  constexpr int kRations = 401;
  enter();
  hero()->GetCreatureData()->SetCurrentHP(1000);
  const LifePtr<SceneActor> rations = spawn(kRations, {0, 0, 4});
  // Gives the rations time to land before the hero is put on top of them.
  run(2);
  hero()->SetLogicPosition(rations->GetLogicPosition(), true);
  EXPECT_TRUE(runUntil([&] { return !rations; }, 2));
  EXPECT_EQ(health(hero()), 1600);
}

TEST_F(Specials, ADropWithItemsFliesToTheHero) {
  constexpr int kRations = 401;
  enter();
  hero()->GetCreatureData()->SetCurrentHP(1000);
  const LifePtr<SceneActor> drop = spawn(kRations, {0, 0, 6});
  // The item is added before any time passes. The hero then stays where he is, so the drop has to
  // cover the distance of 6 itself.
  drop->GetMonsterData()->m_dropItem.add(make<ResDropItem>());
  EXPECT_TRUE(runUntil([&] { return !drop; }, 5));
  EXPECT_EQ(health(hero()), 1600);
}

TEST_F(Specials, ARewardBoxDropsOnce) {
  SceneActor* chest = enterWithThing(MonsterTypeEnum::RewardBox, {0, 0, 2}, "chest");
  const auto& drops = listenTo(EEventType::MonsterDrop);
  for (int blow = 1; blow <= 2; ++blow) strike(hero(), chest, kThrust);
  // The drop comes late: none is heard after this wait and one after the next, although there were
  // two blows.
  run(1.5);
  EXPECT_EQ(drops.count(), 0);
  run(2);
  EXPECT_EQ(drops.count(), 1);
}

TEST_F(Specials, AHingeDoorOpensOnlyForAHeroWhoWaits) {
  enterWithThing(MonsterTypeEnum::HingeDoor);
  run(0.3);
  const auto& button = listenTo(EEventType::UI_Msg_ShowOpenDoorButton);
  // The refused try comes first because the list keeps growing: the skill, cast after the request,
  // must leave it at 0, and the undisturbed wait brings it to 1.
  for (const bool waits : {false, true}) {
    EventSys::AddEventNow(EEventType::UI_Msg_OpenDoor);
    if (!waits) hero()->CastSkill("A");
    run(2.5);
    EXPECT_EQ(button.count(), waits ? 1 : 0);
  }
}

TEST_F(Specials, AStoneShattersAtTheEndOfItsWay) {
  const LifePtr<SceneActor> stone = enterWithThing(MonsterTypeEnum::Door, {3, 0, 3});
  run(1);
  ActorBehaviorTools::SetMutiPosNav(stone, {stone->GetLogicPosition() + VInt3(0, 0, 4)}, VInt::One, EMoveType::Run);
  EXPECT_TRUE(runUntil([&] { return !stone; }, 10));
}

TEST_F(Specials, ARiderTramplesOnlyWhileRunning) {
  SceneActor* rider = enterWithThing(MonsterTypeEnum::Cavalry, {0, 0, 1});
  const int64_t full = health(hero());
  run(1);
  EXPECT_EQ(health(hero()), full);
  // The goal lies 4 beyond the hero, on the side away from the rider, so the way leads through
  // him. Standing 1 away from him did no harm before.
  ActorBehaviorTools::SetMutiPosNav(rider, {hero()->GetLogicPosition() - VInt3(0, 0, 4)}, VInt::One, EMoveType::Run);
  EXPECT_TRUE(runUntil([&] { return health(hero()) < full; }, 3));
}

TEST_F(Specials, AReinforcingEliteRefillsItsRanks) {
  enter();
  // Borrows the map item of a dummy, which is already filled in, and changes only what makes the
  // next monster an elite with two archers.
  const Ptr<ReqMapItem> point = dummy({3, 0, 6})->m_reqMapItem;
  point->IsAddMemElite = true;
  point->AddMemNum = 2;
  point->m_customInts = {kArcher};
  GameActorMgrHelper::Instance()->InitNewMonster(point);
  const auto archers = [] { return GameActorMgr::Instance()->GetActorsByMonsterID(kArcher); };
  run(1);
  ASSERT_EQ(archers().count(), 2);
  const LifePtr<SceneActor> fallen = archers()[0];
  strike(hero(), fallen, 10107);
  ASSERT_TRUE(runUntil([&] { return !fallen; }));
  // The fallen archer is gone, so a count of 2 means that another has taken its place.
  EXPECT_EQ(archers().count(), 2);
}

TEST_F(Specials, AVehicleSetsItsDriverDownWhenItDies) {
  enter();
  // Kept apart because hero() need not mean him while he drives: the manager then gives the
  // chariot as the hero.
  CardActor* driver = hero();
  const Ptr<ReqMapItem> point = dummy({3, 0, 6})->m_reqMapItem;
  point->m_position = make<ReqVector3>(driver->GetPosition() + Vector3::forward * 2);
  point->m_canDrive = true;
  point->m_vehicle = static_cast<int>(VehicleType::HuZhanChe);
  SceneActor* chariot = GameActorMgrHelper::Instance()->InitNewMonster(point);
  // The new actor is not taken as ready at once; the driver gets in only when it is in view and
  // counts as a vehicle.
  ASSERT_TRUE(runUntil([&] { return chariot->m_isInView() && chariot->IsVehicle(); }, 3));
  ActorDriveComponent::SetActorDrive(*driver, *chariot, true);
  run(0.5);
  EXPECT_EQ(GameActorMgr::Instance()->GetHero(), chariot);
  // With 1 health left the poison would be enough to kill him, so the check for 1 shows that he
  // cannot die while seated.
  driver->GetCreatureData()->SetCurrentHP(1);
  Fighter::AddBuff(driver, kPoison, chariot);
  run(1.5);
  EXPECT_EQ(health(driver), 1) << "he would fall in his seat";
  chariot->GetCreatureData()->SetCurrentHP(0);
  EXPECT_TRUE(runUntil([&] { return hero() == driver; }, 5));
  EXPECT_FALSE(Fighter::IsDriving(driver));
}

}  // namespace

}  // namespace brelm
