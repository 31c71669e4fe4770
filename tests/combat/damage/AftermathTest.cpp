/*
 * Plays blows, catches and deaths on the test yard, lets them run their course and then checks
 * what is left of them: health, shields, invincibility, buffs, layers and parents in the scene
 * tree. Rows that a test adds come before `enter()`; after it the actors are placed, struck and
 * watched with `run` or `runUntil`. `strike` updates the victim at once and runs two frames, while
 * `queueBlow` only leaves the blow for his next update, so the choice decides what has already
 * happened by the next line.
 */
#include <gtest/gtest.h>

#include "actors/GameActorMgrHelper.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/data/CreatureData.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorWeaponControllerComponent.h"
#include "actors/presentation/effects/ActorEffectController.h"
#include "actors/states/ActorStateType.h"
#include "combat/FightStage.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/reactions/DamageState.h"
#include "combat/damage/state/ActorPABodyComponent.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "core/events/EventSys.h"
#include "engine/math/Vector3.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "math/VInt.h"
#include "schema/enums/CreatureAttributeType.h"
#include "schema/enums/EEventType.h"
#include "schema/wire/shared_cards.h"

namespace brelm {
namespace {

/// What a blow has brought ends with it, and ends nothing else.
struct Aftermath : testing::Test, FightStage {
  // `kOwn` is the id under which a test puts whatever row it needs. `kGripRow` repeats the number
  // 7001 as text, so the two must change together.
  static constexpr int kThrust = 10101, kOwn = 7001;
  static constexpr char kGripRow[] =
      "- {ID: 7001, nodeParent: bone_RF_R_Weapon, nodeName: bone_RF_Spine02, releaseHardType: 3, catchNodeP: {x: "
      "0, y: 0, z: 0}, catchNodeR: {x: 0, y: 0, z: 0}}";

  // `share` is the part of a blow's damage that goes back to whoever dealt it: with 0.5, a thrust
  // of 102 returns 51.
  static void rebound(SceneActor* actor, float share) {
    actor->GetCreatureData()->SetValue(CreatureAttributeType::ReboundDmgRatio, CreatureAttributeValueType::Original,
                                       share);
  }
};

TEST_F(Aftermath, WhoHasLessThanAPointOfHealthDies) {
  enter();
  SceneActor *soldier = dummy(), *other = dummy({3, 0, 3});
  // The thrust takes 102, and 0.0657 of that is 6.7. Of his 7 points the hero keeps 0.3, which is
  // more than zero but less than one.
  rebound(soldier, 0.0657f);
  hero()->GetCreatureData()->SetCurrentHP(7);
  // Nobody strikes this one. He is given the same 0.3 directly, so the rule has to hold without a
  // blow too.
  other->GetCreatureData()->SetCurrentHPVint(VInt(0.3f));
  const LifePtr<SceneActor> attacker = hero();
  strike(hero(), soldier, kThrust);
  EXPECT_TRUE(runUntil([&] { return attacker->StateType == ActorStateType::Dead; }, 1));
  EXPECT_EQ(other->StateType, ActorStateType::Dead);
}

TEST_F(Aftermath, AShieldThatReboundUsesUpBreaks) {
  enter();
  SceneActor* soldier = dummy();
  rebound(soldier, 0.5f);
  hero()->GetCreatureData()->SetCurrentHP(1000);
  int broken = 0;
  hero()->RegisterComponentEvent<ActorShieldBrokenEvent>(
      [&](const ActorShieldBrokenEvent& event) { broken = event.m_shieldID; });
  // Half of 102 comes back, which is 51. The shield takes 30 of it and breaks, and the other 21 go
  // to his health.
  hero()->HandleAddShield(5, 30, 4);
  strike(hero(), soldier, kThrust);
  // The rebound is not yet there after the two frames of `strike`, so it gets this wait.
  run(0.3);
  EXPECT_EQ(broken, 5);
  EXPECT_FALSE(hero()->attributeComponent->LargeSuperArmor());
  EXPECT_EQ(health(hero()), 1000 - 21);
}

TEST_F(Aftermath, TheInvincibilityOfAFallEndsNoOther) {
  enter();
  SceneActor* soldier = dummy();
  hero()->CastSkill("B");
  // He must become invincible, stand up and have lost it again, in this order. Only then is the
  // flag set below surely not that of the fall.
  ASSERT_TRUE(runUntil([&] { return Fighter::IsInvincible(soldier); }, 5));
  ASSERT_TRUE(runUntil([&] { return isIdle(soldier); }, 3));
  ASSERT_FALSE(Fighter::IsInvincible(soldier));
  soldier->attributeComponent->SetIsInvincible(true);
  // Time for whatever the fall may have left running. If that cleared the flag now, it would take
  // away an invincibility that is not its own.
  run(2.2);
  EXPECT_TRUE(Fighter::IsInvincible(soldier));
}

TEST_F(Aftermath, WhoRisesAgainIsCountedAgainAndHasHisWeapon) {
  enter();
  SceneActor* soldier = dummy();
  int kills = 0;
  EventSys::AddHandler(EEventType::KillComboAdd, [&](auto&, auto&) { ++kills; });
  for (int death = 1; death <= 2; ++death) {
    // `dummy` gave him 100000 points, so he is brought down to one for the thrust to kill him, in
    // the second round as in the first.
    soldier->GetCreatureData()->SetCurrentHP(1);
    strike(hero(), soldier, kThrust);
    ASSERT_TRUE(runUntil([&] { return soldier->StateType == ActorStateType::Dead; }, 3));
    // The count has to equal the round, so the second death must be reported just as the first
    // was.
    EXPECT_EQ(kills, death);
    EXPECT_FALSE(soldier->weaponControllerComponent->IsShowWeapon());
    script(concat("WrapSys.RebirthActor(", soldier->m_SerialID, ")"));
    ASSERT_TRUE(isIdle(soldier));
    frame();
    EXPECT_TRUE(soldier->weaponControllerComponent->IsShowWeapon());
  }
}

TEST_F(Aftermath, AChiefWhoRisesAgainWearsHisArmour) {
  constexpr int kSuperArmour = 9006;
  enter();
  SceneActor* boss = dummy({0, 0, 2.5f}, kBoss);
  // The test itself adds no such buff. Without this check the last one could not tell a restored
  // armour from one that came only with the rebirth.
  ASSERT_TRUE(boss->buffComponent->Constains(kSuperArmour));
  boss->GetCreatureData()->SetCurrentHP(0);
  ASSERT_TRUE(runUntil([&] { return boss->StateType == ActorStateType::Dead; }, 3));
  script(concat("WrapSys.RebirthActor(", boss->m_SerialID, ")"));
  EXPECT_TRUE(boss->buffComponent->Constains(kSuperArmour));
}

TEST_F(Aftermath, WhoIsBeatenInFreePracticeGoesOnWithHisBuffs) {
  constexpr int kBirth = 7004, kTactics = 7005;
  for (const int buff : {kBirth, kTactics}) addBuff(buff, "Lasttime: -1", "effectKind: -1, duration: -1");
  ASSERT_TRUE(start());
  // The script needs a started game, and has to list this kind of map as free practice before
  // `enter()` goes there.
  script("local Maps = require 'Maps'; Maps.kinds.FREE_PRACTICE = {Maps.types.SINGLEDUNGEON}; Account.PlayAlone()");
  enter();
  ActorBuffComponent& buffs = *hero()->buffComponent;
  const auto birth = make<BuffItem>();
  birth->id = kBirth;
  // `ResetBirthBuff` works from this list, so the list is filled first.
  hero()->GetMonsterData()->m_birthBuffId = {birth};
  buffs.ResetBirthBuff();
  hero()->HandleAddTargetBuff({.m_targetActor = hero(), .m_buffId = kTactics});
  // He goes into defeat with one buff of the two: `kTactics` is on him and must stay, `kBirth` is
  // gone and must come back.
  buffs.RemoveBuffByID(kBirth);
  hero()->GetCreatureData()->SetCurrentHP(0);
  // Defeat shows here as health that is full again, not as a state of death.
  ASSERT_TRUE(runUntil([] { return hero()->HPRatio() == VInt::One; }, 1));
  EXPECT_TRUE(buffs.Constains(kTactics));
  EXPECT_TRUE(buffs.Constains(kBirth)) << "what he had lost";
}

TEST_F(Aftermath, WhatABuffShowsIsInItsPlaceAfterACatch) {
  constexpr int kGrowth = 7002, kRing = 7003;
  addDamage(kOwn, "HardType: 11", "DamageScopeType: 1, PVP: {HardType: 11}");
  addRows("ResProgramAniConfigList", kGripRow);
  addBuff(kGrowth, "Lasttime: -1", "effectKind: 24, effectValue: [500], duration: -1");
  addRows("ResBuffFxList", "- {ID: 1, fxName: fx_ring, fxPosition: 1, fxStartTime: -1, fxEndTime: -1}");
  addBuff(kRing, "Lasttime: -1, buffFx: [1]", "effectKind: -1, duration: -1");
  enter();
  const Ptr<SceneObject> model = hero()->gameObject();
  // No ring counts as height 0, so waiting for more than 1 also waits until the effect has
  // appeared.
  const auto ringHeight = [&] {
    const auto rings = model->componentsInChildren<ActorEffectController>();
    return rings.empty() ? 0 : rings[0]->transform()->localPosition().y;
  };
  for (const int buff : {kRing, kGrowth}) Fighter::AddBuff(hero(), buff);
  ASSERT_TRUE(runUntil([&] { return ringHeight() > 1; }, 3));
  SceneActor* boss = dummy({0, 0, 2.5f}, kBoss);
  // A catch ends with its attacker's skill, so the boss begins one before he strikes.
  boss->comboComponent->PushComboByInputKey("1");
  strike(boss, hero(), kOwn);
  ASSERT_TRUE(DamageState::IsCaught(hero()));
  // The growth ends while the hero is still held. His release must not bring the grown scale back,
  // hence the check for exactly 1 below.
  hero()->buffComponent->RemoveBuffByID(kGrowth);
  ASSERT_TRUE(runUntil([&] { return isIdle(hero()); }, 8));
  EXPECT_EQ(model->transform()->localScale().x, 1);
  EXPECT_GT(ringHeight(), 1);
}

TEST_F(Aftermath, TwoWhoCatchEachOtherBothGetFree) {
  addDamage(kOwn, "HardType: 11");
  addRows("ResProgramAniConfigList", kGripRow);
  enter();
  SceneActor *first = dummy(), *second = dummy({2, 0, 2});
  const Ptr<Transform> home = first->gameObject()->transform()->parent();
  // Both blows are queued before anybody is updated. `strike` would land the first at once, and
  // the second would then come from one who is already caught.
  queueBlow(first, second, kOwn);
  queueBlow(second, first, kOwn);
  run(2 * kFrame);
  // The lost health proves that both blows landed; two soldiers who were never touched would be
  // idle as well.
  EXPECT_LT(health(first), kToughHealth);
  EXPECT_LT(health(second), kToughHealth);
  EXPECT_TRUE(runUntil([&] { return isIdle(first) && isIdle(second); }, 6));
  for (SceneActor* actor : {first, second}) EXPECT_EQ(actor->gameObject()->transform()->parent(), home);
}

TEST_F(Aftermath, APullStopsShortOfItsPointForEverybody) {
  // The row allows 9 metres of movement from a distance of 6. Without a stop the pull would carry
  // him 3 metres past the hero.
  addDamage(kOwn, "HardType: 2, HardHTime: 900, HardHSpeed: 8000, HardHDistance: 9000",
            "DamageScopeType: 1, Adsorbent: {Type: 2, Distance: 2000}");
  enter();
  // The second id lies above 0x7FFF'FFFF and would be negative in 32 bits. The pull must end alike
  // for both.
  for (const int64_t id : {int64_t{0x7000'0001}, int64_t{0xF000'0001}}) {
    SceneActor* soldier = dummy({0, 0, 6});
    soldier->m_uniqueID = id;
    strike(hero(), soldier, kOwn);
    float nearest = 6;
    for (int tick = 0; tick < 30; ++tick, frame()) {
      const float distance = soldier->GetPosition().z - hero()->GetPosition().z;
      // He may come nearer or stay, but not move away again; the hundredth leaves room for
      // rounding.
      EXPECT_LE(distance, nearest + 0.01f);
      nearest = distance;
    }
    EXPECT_GE(nearest, 0);
    GameActorMgrHelper::Instance()->Destroy(soldier->m_SerialID, true);
  }
}

TEST_F(Aftermath, TheMarkOfAWeaknessLeavesWithItsBoss) {
  addWeakness(kOwn);
  enter();
  SceneActor* boss = dummy({0, 0, 2.5f}, kBoss);
  // The blow opens the weakness on the boss but puts the mark on the hero, so removing the boss
  // has to reach another actor's buffs.
  strike(hero(), boss, kThrust);
  ASSERT_TRUE(hero()->buffComponent->Constains(kOwn));
  GameActorMgrHelper::Instance()->Destroy(boss->m_SerialID, true);
  run(0.1);
  EXPECT_FALSE(hero()->buffComponent->Constains(kOwn));
}

TEST_F(Aftermath, AfterAVortexTheHeroIsSeenAsBefore) {
  addDamage(kOwn, "HardType: 12", "DamageScopeType: 1, PVP: {HardType: 12}");
  enter();
  SceneActor* soldier = dummy();
  const int layer = hero()->viewComponent->layer();
  strike(soldier, hero(), kOwn);
  // Makes sure that the vortex did change the layer, or the last check would prove nothing.
  ASSERT_NE(hero()->viewComponent->layer(), layer);
  ASSERT_TRUE(runUntil([] { return isIdle(hero()); }, 8));
  EXPECT_EQ(hero()->viewComponent->layer(), layer);
}

}  // namespace
}  // namespace brelm
