/*
 * Fights on the test yard and checks a blow's whole course: the damage, the stagger and its end,
 * the armour gauge, guard, catches, shields and death. A blow may come through `CastSkill`, which
 * plays the attacker's skill, through `strike`, which lands a row's blow on the victim at once and
 * runs two frames, or through `queueBlow`, which leaves it for his next update. Rows that a test
 * adds come before `enter()`. Actors that may vanish during a test are held in a `LifePtr`, which
 * turns empty when they do.
 */
#include <gtest/gtest.h>

#include <utility>

#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/components/ActorController.h"
#include "actors/components/EActorControllState.h"
#include "actors/data/CreatureData.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "actors/states/ActorStateType.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/FightStage.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/DamageEvents.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/reactions/BaseHitEffect.h"
#include "combat/damage/reactions/DamageState.h"
#include "combat/damage/records/DamageKinds.h"
#include "combat/damage/state/ActorPABodyComponent.h"
#include "combat/damage/state/ActorRageComponent.h"
#include "combat/damage/state/ActorShieldComponent.h"
#include "combat/damage/state/PABodyStateInfo.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/events/EventSys.h"
#include "engine/math/Vector3.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"
#include "math/VInt.h"
#include "math/VInt3.h"
#include "schema/enums/CreatureAttributeType.h"
#include "schema/enums/EEventType.h"
#include "schema/map/map_file.h"

namespace brelm {
namespace {

struct Blows : testing::Test, FightStage {
  // `kOwn` and `kOther` are for rows that a test adds itself. The rows of `addBlowOfEachType`
  // begin at 7002, which is also `kOther`, so a test cannot use both.
  static constexpr int kThrust = 10101, kLaunch = 10104, kFell = 10105, kSlash = 20101, kOwn = 7001, kOther = 7002;

  // Types count from 1 up to and including `kLastType`. `kCatch` is the type that `addCatch` gives
  // its blow, together with a row for the grip.
  static constexpr int kLastType = 15, kCatch = 11;
  /// A blow for each type of stagger, which the slain take as the living do. Its id is that many above `kOwn`.
  void addBlowOfEachType() {
    for (int type = 1; type <= kLastType; ++type) {
      // The same text goes into four places of the row: `middle` and `floating` by way of
      // `addDamage`, and the two for collapse below. So the type does not depend on the state in
      // which the victim is struck.
      const std::string stagger = concat("HardType: ", type,
                                         ", HardHTime: 600, HardHSpeed: 2000, HardHDistance: 200, HardVSpeed: 4000, "
                                         "HardVFix: 20000, HardHightMax: 2000");
      addDamage(kOwn + type, stagger,
                concat("DamageScopeType: 1, collapse: {", stagger, "}, collapseBossFloating: {", stagger, "}"));
    }
  }
  /// `kOwn` seizes its victim, and holds it at this distance from the hand.
  void addCatch(float distance = 0) {
    // The grip is found under the id of the blow, so the 7001 in the text below has to stay equal
    // to `kOwn`.
    addDamage(kOwn, "HardType: 11");
    addRows("ResProgramAniConfigList",
            concat("- {ID: 7001, nodeParent: bone_RF_R_Weapon, nodeName: bone_RF_Spine02, releaseHardType: 3, "
                   "catchNodeP: {x: 0, y: 0, z: ",
                   distance, "}, catchNodeR: {x: 0, y: 0, z: 0}}"));
  }
};

TEST_F(Blows, TheChainKillsASoldierAndFillsThePeerlessGauge) {
  enter();
  // A plain `spawn` and not a `dummy`, since this one has to die: he has 300 points, not 100000.
  const LifePtr<SceneActor> soldier = spawn(kSoldier, {0, 0, 2});
  hero()->CastSkill("A");
  ASSERT_TRUE(runUntil([&] { return soldier->StateType == ActorStateType::Damage; }, 1));
  // 110, less a defence of 0.8 x 10 / 110.
  EXPECT_EQ(health(soldier), 300 - 102);
  // Two more casts make three blows. Even if the later ones were no stronger than the first, 3 x
  // 102 = 306 would be enough for his 300.
  for (int blow = 2; blow <= 3; ++blow) {
    hero()->CastSkill("A");
    run(0.45);
  }
  // Waits for zero health first and for his removal only afterwards, since his health can be read
  // only as long as he is there.
  EXPECT_TRUE(runUntil([&] { return health(soldier) == 0; }, 1));
  EXPECT_GT(hero()->RageComponent->GetValue(), VInt::zero);
  EXPECT_TRUE(runUntil([&] { return !soldier; }));
  EXPECT_EQ(CFightInfoSys::Instance()->GetPlayerKillCount(hero()->Rid()), 1);
}

TEST_F(Blows, ALaunchedSoldierFliesIsJuggledLiesInvincibleAndRises) {
  enter();
  SceneActor* soldier = dummy();
  hero()->CastSkill("B");
  // First above two metres, then below one: the thrust has to meet him on his way down, yet still
  // in the air.
  ASSERT_TRUE(runUntil([&] { return height(soldier) > VInt::Two; }, 2));
  ASSERT_TRUE(runUntil([&] { return height(soldier) < VInt::One; }, 2));
  const BaseHitEffect* juggle = DamageState::EffectOf(soldier);
  strike(hero(), soldier, kThrust);
  // A juggle goes on with the same effect object and only gives it a new upward speed. A new
  // effect here would mean that the stagger had started over.
  EXPECT_EQ(DamageState::EffectOf(soldier), juggle);
  EXPECT_GT(juggle->m_physical.m_verticalSpeed, VInt::zero);

  ASSERT_TRUE(runUntil([&] { return Fighter::IsInvincible(soldier); }, 3));
  // He is struck again as he lies. Comparing with this value shows that an invincible victim loses
  // nothing at all.
  const int64_t lying = health(soldier);
  strike(hero(), soldier, kThrust);
  EXPECT_EQ(health(soldier), lying);
  EXPECT_TRUE(runUntil([&] { return isIdle(soldier); }, 3));
  EXPECT_FALSE(Fighter::IsInvincible(soldier));
}

TEST_F(Blows, TheBossShrugsBlowsOffUntilHisArmourBreaksAndThenMendsIt) {
  enter();
  SceneActor* boss = dummy({0, 0, 2.5f}, kBoss);
  ActorPABodyComponent& body = *boss->PABodyComponent;
  // Two of these blows leave 20 on the gauge and do not stagger him; the third uses up the rest.
  for (int blow = 1; blow <= 2; ++blow) strike(hero(), boss, kFell);
  EXPECT_TRUE(isIdle(boss));
  EXPECT_EQ(boss->GetCreatureData()->m_currentPABodyValue(), VInt(20));
  strike(hero(), boss, kFell);
  ASSERT_TRUE(body.isInCollapse);
  // With his armour broken the launch lifts him. Further down, with the gauge full again, two of
  // the same launches leave him idle.
  strike(hero(), boss, kLaunch);
  EXPECT_NE(DamageState::FloatingOf(boss), nullptr);

  // The collapse ends by itself. The boss then has the next stage of armour, index 1, with a full
  // gauge.
  ASSERT_TRUE(runUntil([&] { return !body.isInCollapse; }));
  EXPECT_EQ(body.m_curPABodyEffectIndex(), 1);
  EXPECT_EQ(boss->PABodyValueRatio(), VInt::One);
  // The second stage has a weakness at half the gauge, whose breaking costs a fifth more.
  for (int blow = 1; blow <= 2; ++blow) strike(hero(), boss, kLaunch);
  EXPECT_TRUE(isIdle(boss));
  EXPECT_EQ(body.m_weaknessState(), WeaknessState::Open);
  strike(hero(), boss, kThrust);
  EXPECT_EQ(body.m_weaknessState(), WeaknessState::Broken);
  EXPECT_EQ(boss->GetCreatureData()->m_currentPABodyValue(), VInt(10));
}

TEST_F(Blows, TheGuardHoldsInFrontOnly) {
  enter();
  SceneActor *ahead = dummy(), *behind = dummy({0, 0, -2});
  const int64_t full = health(hero());
  // The guard is raised by the same event that the interface sends, and the pause gives the hero
  // time to get into it.
  EventSys::AddEventNow(EEventType::UI_Msg_ActorCastBlock, box(true));
  run(0.4);
  ASSERT_EQ(hero()->StateType, ActorStateType::Block);
  // The blow from the front must come first, as the one from behind puts the hero into `Damage`
  // and so ends the guard. In front the cost is taken from the block value and his health stays
  // whole.
  strike(ahead, hero(), kSlash);
  EXPECT_EQ(health(hero()), full);
  EXPECT_EQ(hero()->GetCreatureData()->m_blockValue(), VInt(85));
  strike(behind, hero(), kSlash);
  EXPECT_LT(health(hero()), full);
  EXPECT_EQ(hero()->StateType, ActorStateType::Damage);
}

TEST_F(Blows, AHeroWhomNobodySteersDies) {
  enter();
  const LifePtr<CardActor> victim = hero();
  // Here the monster gets a mind of its own, which the other tests do not ask for. It has to find
  // the hero and beat him without help, hence the long limit.
  spawn(kBoss, {0, 0, 3}, Mind::Thinking);
  EXPECT_TRUE(runUntil([&] { return victim->StateType == ActorStateType::Dead; }, 120));
}

TEST_F(Blows, EveryReactionEndsAndLeavesItsVictimStanding) {
  addBlowOfEachType();
  enter();
  SceneActor* soldier = dummy();
  // One soldier takes all the types in turn, so anything that one reaction leaves behind would
  // show in the next.
  for (int type = 1; type <= kLastType; ++type) {
    // A catch needs its grip row, which is not added here; the tests with `addCatch` cover it.
    if (type == kCatch) continue;
    SCOPED_TRACE(type);
    strike(hero(), soldier, kOwn + type);
    ASSERT_NE(DamageState::EffectOf(soldier), nullptr);
    EXPECT_EQ(DamageState::EffectOf(soldier)->m_hitType, HitType{type});
    ASSERT_TRUE(runUntil([&] { return isIdle(soldier); }, 8));
    EXPECT_EQ(height(soldier), VInt::zero);
    // Standing idle on the ground is not enough: a control state that was never lifted would still
    // hold him back.
    EXPECT_TRUE(soldier->attributeComponent->m_actorStateSnapshot.CheckInControll(EActorControllState::C_None));
  }
}

TEST_F(Blows, TheSlainDieHoweverQuicklyOneStrikesOn) {
  enter();
  // The paces make the next blow fall at different moments of his death. With 5 the hero casts in
  // frames 0, 5, 10 and so on.
  for (const int pace : {5, 8, 12, 16}) {
    const LifePtr<SceneActor> soldier = spawn(kSoldier, {0, 0, 2});
    // With one point of health the first hit kills, and what follows strikes a dying man. It must
    // not keep him from being removed.
    soldier->GetCreatureData()->SetCurrentHP(1);
    int frames = 0;
    EXPECT_TRUE(runUntil(
        [&] {
          if (frames++ % pace == 0) hero()->CastSkill("A");
          return !soldier;
        },
        6))
        << "a blow in " << pace << " frames";
    run(1);
  }
}

TEST_F(Blows, NobodyIsOnHisFeetAtOnceWhoIsStruckAsHeFallsLiesOrRises) {
  enter();
  for (const bool survives : {false, true}) {
    for (const int pace : {4, 7, 10, 13}) {
      SCOPED_TRACE(concat(survives ? "he lives" : "he is slain", ", a blow in ", pace, " frames"));
      const LifePtr<SceneActor> soldier = dummy();
      // The head shows whether he lies or stands. It is held as a `LifePtr` because it goes with
      // the body of the slain.
      const LifePtr<Transform> head = soldier->viewComponent->m_mainModelComponent->GetTrans("bone_RF_Head");
      if (!survives) soldier->GetCreatureData()->SetCurrentHP(1);
      // The survivor is felled, the other killed by a thrust, so both are on their way down when
      // the further blows begin.
      strike(hero(), soldier, survives ? kFell : kThrust);
      float height = head->position().y;
      for (int frames = 1; soldier && !isIdle(soldier) && frames < 90; ++frames) {
        // Only queued, as `strike` would run two frames of its own and the height between them
        // would go unchecked.
        if (frames % pace == 0) queueBlow(hero(), soldier, kThrust);
        frame();
        if (!head) break;
        // `exchange` stores the new height and returns the one of the frame before, so this is the
        // rise within one frame. From 0.4 to 0.6 is 0.2 and passes; from 0.4 to 1.5 is 1.1 and
        // fails. Falling gives a negative number and passes at any speed.
        ASSERT_LT(head->position().y - std::exchange(height, head->position().y), 0.3f) << frames;
      }
      EXPECT_TRUE(runUntil([&] { return !soldier || isIdle(soldier); }));
      // The survivor is still there and would stand in the way of the next round.
      if (soldier) GameActorMgrHelper::Instance()->Destroy(soldier->m_SerialID);
    }
  }
}

TEST_F(Blows, TheSlainDieWhateverTheyAreStruckWith) {
  addBlowOfEachType();
  enter();
  List<LifePtr<SceneActor>> slain;
  for (int type = 1; type <= kLastType; ++type) {
    // Sets them out in a grid two metres apart, so that each can be struck alone. Type 7 stands at
    // x = 2 x 2 - 4 = 0 and z = 1 x 2 + 2 = 4. The list counts from 0 and the types from 1, hence
    // `type - 1` below.
    slain.add(spawn(kSoldier, {static_cast<float>(type % 5) * 2 - 4, 0, static_cast<float>(type / 5) * 2 + 2}));
    slain.back()->GetCreatureData()->SetCurrentHP(1);
  }
  // Thirty rounds of five frames each. The blows go on through death, and those who are gone
  // already are passed over.
  for (int blow = 0; blow < 30; ++blow) {
    for (int type = 1; type <= kLastType; ++type) {
      if (slain[type - 1]) queueBlow(hero(), slain[type - 1], kOwn + type);
    }
    run(5 * kFrame);
  }
  for (int type = 1; type <= kLastType; ++type) EXPECT_FALSE(slain[type - 1]) << type;
}

TEST_F(Blows, AThrownHeroWhomAScriptSendsBackToIdleStandsOnTheGround) {
  enter();
  strike(dummy(), hero(), kLaunch);
  ASSERT_TRUE(runUntil([] { return height(hero()) > VInt::One; }, 2));
  GameActorMgr::Instance()->ResetStateControlActor(false);
  // No frame runs between the script's call and these checks, so the call itself has to put him on
  // the ground. Both the logical height and the controller's own must be zero, or he would be idle
  // in the air.
  EXPECT_TRUE(isIdle(hero()));
  EXPECT_EQ(height(hero()), VInt::zero);
  EXPECT_EQ(hero()->m_ActorController->height(), VInt::zero);
}

TEST_F(Blows, APushGoesAsFarAsItsRowSays) {
  // Distances in the row are in thousandths of a metre: 1500 gives the 1.5 expected below.
  addDamage(kOwn, "HardType: 2, HardHSpeed: 8000, HardHDistance: 1500");
  enter();
  SceneActor* soldier = dummy();
  const Vector3 before = soldier->GetPosition();
  strike(hero(), soldier, kOwn);
  run(1);
  EXPECT_NEAR((soldier->GetPosition() - before).z, 1.5, 0.05);
}

TEST_F(Blows, EachCatchHasItsOwnNodeAndEndsWithItsAttackersSkill) {
  addCatch();
  enter();
  SceneActor *other = dummy({5, 0, 0}), *first = dummy({0, 0, -4}), *second = dummy({5, 0, 5});
  const Ptr<Transform> home = first->gameObject()->transform()->parent();
  // A monster's first update gets all the time that it took to load, which would see a skill to its end.
  run(2);
  // Both captors have to be in a skill before they strike, because a catch ends with it. The two
  // checks for `Skill` make sure that neither is over yet.
  hero()->CastSkill("A");
  other->m_ActorController->CastSkill("1", false, true);
  strike(other, second, kOwn);
  strike(hero(), first, kOwn);
  ASSERT_EQ(hero()->StateType, ActorStateType::Skill);
  ASSERT_EQ(other->StateType, ActorStateType::Skill);
  ASSERT_TRUE(DamageState::IsCaught(first));
  ASSERT_TRUE(DamageState::IsCaught(second));
  // Two catches from the same row at the same time: each victim must hang on his own captor and
  // not on the one who came last.
  EXPECT_TRUE(first->gameObject()->transform()->isChildOf(hero()->gameObject()->transform()));
  EXPECT_TRUE(second->gameObject()->transform()->isChildOf(other->gameObject()->transform()));

  // At this moment `second` is a child of `other` in the scene tree. He has to be taken off before
  // his captor goes, or he would go with him.
  GameActorMgrHelper::Instance()->Destroy(other->m_SerialID, true);
  EXPECT_TRUE(runUntil([&] { return isIdle(first) && isIdle(second); }, 6));
  EXPECT_EQ(first->gameObject()->transform()->parent(), home);
  EXPECT_EQ(second->gameObject()->transform()->parent(), home);
}

TEST_F(Blows, OnlyItsOwnReleaseBlowEndsACatch) {
  addCatch();
  // Its type 3 is the `releaseHardType` of the grip, so this blow can end the catch, but only when
  // the captor deals it.
  addDamage(kOther, "HardType: 3", "DamageScopeType: 8");
  enter();
  SceneActor *other = dummy({5, 0, 0}), *victim = dummy({0, 0, -4});
  hero()->CastSkill("A");
  strike(hero(), victim, kOwn);
  // The same row from a bystander leaves the victim caught.
  strike(other, victim, kOther);
  ASSERT_TRUE(DamageState::IsCaught(victim));
  strike(hero(), victim, kOther);
  ASSERT_TRUE(DamageState::Of(victim)->IsBeatenDown());
  // The victim was taken from four metres behind the hero. Subtracting the hero's place and one
  // step forward leaves how far he is from the point just ahead of the hero, where he has to be
  // set down.
  EXPECT_LT((victim->GetPosition() - hero()->GetPosition() - hero()->GetLogicForward().vec3()).length(), 0.3f);
  EXPECT_TRUE(runUntil([&] { return isIdle(victim); }, 6));
}

TEST_F(Blows, WhoIsDroppedBesideAWallFallsOnTheSideOfHisCaptor) {
  addCatch(2.5f);
  enter();
  SceneActor* victim = dummy();
  // That of the yard is 13.5 metres beside the middle.
  const float wall = hero()->GetPosition().x + 13.5f;
  // The hero stands 0.8 metres from the wall and turns to it. Holding his victim 2.5 metres from
  // the hand puts the victim at about 12.7 + 2.5 = 15.2, well behind the wall at 13.5.
  hero()->SetLogicPosition(hero()->GetLogicPosition() + VInt3(12.7f, 0.f, 0.f), true);
  hero()->moveComponent->SetForword(Vector3::right);
  run(0.1);
  hero()->CastSkill("A");
  strike(hero(), victim, kOwn);
  // He has to be beyond the wall while held, or landing on the near side would prove nothing.
  ASSERT_TRUE(runUntil([&] { return victim->GetPosition().x > wall; }, 0.5));
  EXPECT_TRUE(runUntil([&] { return isIdle(victim); }, 6));
  EXPECT_LT(victim->GetPosition().x, wall);
}

TEST_F(Blows, WhoHasLeftTheFieldSinceHisBlowTakesNobodyAlong) {
  addCatch();
  enter();
  SceneActor* victim = dummy();
  const Vector3 place = victim->GetPosition();
  hero()->CastSkill("A");
  // The blow is queued and not struck, so the hero's health can be taken from him before it lands.
  queueBlow(hero(), victim, kOwn);
  hero()->GetCreatureData()->SetCurrentHP(0);
  ASSERT_TRUE(runUntil([&] { return DamageState::IsCaught(victim); }, 1));
  EXPECT_TRUE(runUntil([&] { return isIdle(victim); }, 6));
  // The catch takes hold but has nobody to carry the victim off, so he gets up within a metre of
  // where he was.
  EXPECT_LT((victim->GetPosition() - place).length(), 1);
}

TEST_F(Blows, ATriggerCastsItsKeyOncePerCast) {
  addDamage(
      kOwn, "HardType: 1",
      "DamageScopeType: 1, DamageScopeParam1: 4000, trigger: [{Type: 1, strParam: B, intParam: 0, Target: '12'}]");
  enter();
  dummy();
  for (const bool isFirst : {true, false}) {
    // The key must be ready in both rounds. Otherwise the second could stay without a skill merely
    // because `B` was still cooling down.
    ASSERT_TRUE(runUntil([] { return isIdle(hero()) && hero()->comboComponent->GetComboCDLeft("B") <= VInt::zero; }));
    AttackInfoHandle::HitList hits;
    ASSERT_TRUE(runUntil([&] {
      // Deals the row's blow by hand, frame after frame, until it hits somebody. The hero casts
      // nothing for it, so both rounds count as one cast.
      AttackInfoHandle::UpdateSkillDamage(CAttackedInfo::OfDamageRow(kOwn, hero()->attributeComponent.get()),
                                          hero()->fightLogicComponent.get(), &hits, false);
      return !hits.empty();
    }));
    run(0.15);
    // Reads both ways: in the first round the hit has to start the skill, in the second it must
    // not.
    EXPECT_EQ(hero()->StateType == ActorStateType::Skill, isFirst);
    // The skill on `B` throws its victims, so the second round gets a fresh one to hit.
    if (isFirst) dummy({-2, 0, -2});
  }
}

TEST_F(Blows, AWeaknessBelongsToTheCardOnTheFieldAndScriptsSeeIt) {
  addWeakness(kOwn);
  enter();
  SceneActor* boss = dummy({0, 0, 2.5f}, kBoss);
  const CardActor* first = hero();
  strike(hero(), boss, kThrust);
  ASSERT_EQ(boss->PABodyComponent->SelectActor(), first);
  // The first card opened the weakness and now leaves the field. The weakness has to pass to the
  // card that replaces it, without another blow.
  ASSERT_TRUE(BattleTeamMgr::Instance()->TrySwitchCard(first->Rid(), kSwordsman, true));
  ASSERT_TRUE(runUntil([&] { return hero() != first; }, 2));
  // One number checks two things: the sum is `kSwordsman` when the script sees that card as the
  // chosen one and the index is 0.
  EXPECT_EQ(script(concat("local actors = classes.GameActorMgr.Instance\n"
                          "local info = WrapSys.GetCurStateInfo(actors:GetActorByID(",
                          boss->m_SerialID, "))\nreturn info.m_selectActor.m_cardID + info.m_curIndex"))
                .integer(),
            kSwordsman);
  strike(hero(), boss, kThrust);
  EXPECT_EQ(boss->PABodyComponent->m_weaknessState(), WeaknessState::Broken);
  // The broken weakness takes its mark with it, also from the card that did not open it.
  EXPECT_FALSE(hero()->buffComponent->Constains(kOwn));
}

TEST_F(Blows, ShieldsBreakOldestFirst) {
  enter();
  SceneActor* soldier = dummy();
  List<int> broken;
  soldier->RegisterComponentEvent<ActorShieldBrokenEvent>(
      [&](const ActorShieldBrokenEvent& event) { broken.add(event.m_shieldID); });
  soldier->HandleAddShield(1, 30, 0);
  soldier->HandleAddShield(2, 100, 4);
  // The thrust takes 102. The older shield gives its 30 and breaks, the newer one bears the other
  // 72 and keeps 100 - 72 = 28, so his health is untouched.
  strike(hero(), soldier, kThrust);
  EXPECT_EQ(broken, List<int>{1});
  EXPECT_EQ(health(soldier), kToughHealth);
  EXPECT_EQ(soldier->GetCreatureData()->m_shieldValue(), VInt(28));
  EXPECT_TRUE(isIdle(soldier));
  // Ending a shield early also takes what is left of it out of the total.
  soldier->shieldComponent->ShieldEnd(2);
  EXPECT_EQ(soldier->GetCreatureData()->m_shieldValue(), VInt::zero);
  EXPECT_FALSE(soldier->attributeComponent->LargeSuperArmor());
}

TEST_F(Blows, LeechAndReboundComeAMomentLater) {
  enter();
  SceneActor* soldier = dummy();
  hero()->GetCreatureData()->SetValue(CreatureAttributeType::LeechRatio, CreatureAttributeValueType::Original, 1.f);
  soldier->GetCreatureData()->SetValue(CreatureAttributeType::ReboundDmgRatio, CreatureAttributeValueType::Original,
                                       0.5f);
  hero()->GetCreatureData()->SetCurrentHP(1000);
  strike(hero(), soldier, kThrust);
  // After the two frames of `strike` neither has come yet. Later he gains the full 102 and loses
  // half of it, 51.
  EXPECT_EQ(health(hero()), 1000);
  run(0.3);
  EXPECT_EQ(health(hero()), 1000 + 102 - 51);
}

TEST_F(Blows, RowsWithShortListsHurtNobodyAndBreakNothing) {
  addRows("ResDamageList",
          "- {ID: 7001, Formula: 1}\n- {ID: 7002, Formula: 1, param: [{formula: 1, coef: [1]}], DamageYRange: [1], "
          "DamageDeflection: x, middle: {HardType: 11}, Buff: [{id: 0}]}");
  enter();
  SceneActor* soldier = dummy();
  // 7001 has no `param` at all, 7002 has lists that are too short and a word in place of a
  // deflection, and 7003 has no row. Each must end without damage or stagger, and the three blows
  // must leave exactly three errors.
  for (const int id : {kOwn, kOther, 7003}) strike(hero(), soldier, id);
  EXPECT_EQ(health(soldier), kToughHealth);
  EXPECT_TRUE(isIdle(soldier));
  EXPECT_EQ(TestStage::takeErrors().size(), 3u);
}

TEST_F(Blows, EitherSideMayBeDestroyedInTheMiddleOfOne) {
  enter();
  for (const bool losesAttacker : {true, false}) {
    const LifePtr<SceneActor> attacker = dummy({2, 0, 2}), victim = dummy({2, 0, 4});
    const LifePtr<SceneActor> lost = losesAttacker ? attacker : victim;
    // A buff on the one who goes, so that he is destroyed with something still running on him.
    Fighter::AddBuff(lost, 9001);
    // Runs while the blow is being dealt. It holds its own `LifePtr`, and asks it first because
    // the event may come again after he is gone.
    attacker->RegisterComponentEvent<HitEvent>([lost](const HitEvent&) {
      if (lost) GameActorMgrHelper::Instance()->Destroy(lost->m_SerialID, true);
    });
    // This one waits in the queue until `strike` adds the second and updates the victim. Both then
    // fall into one update, and the second is still to come when the first destroys somebody.
    queueBlow(attacker, victim, kLaunch);
    strike(attacker, victim, 20302);
    run(1);
    EXPECT_FALSE(lost);
  }
}

/// Scripts put a boss's next form in his place as they hear of what befalls him. It is the same object from the pool.
TEST_F(Blows, WhoComesInTheMiddleOfThemHearsOfHisOwn) {
  enter();
  // Looks the boss up anew each time, as the one found earlier may have been replaced.
  const auto boss = [] { return GameActorMgr::Instance()->GetActorsByMonsterID(kBoss)[0]; };
  // Returns the boss of the moment, and the pointer turns empty once the event has replaced him.
  // The script clears `former` before it destroys him, so events raised by that very removal do
  // not replace him twice. Its 203 must be the same monster as `kBoss`.
  const auto replacedAt = [&](const char* event) {
    const LifePtr<SceneActor> former = boss();
    script(concat("former = classes.GameActorMgr.Instance:GetActorsByMonsterID(203)[0]\nLuaEvent.Add(classes.EEventType.",
                  event, R"(, function()
      if not former then return end
      local boss, at = former, former:GetPosition()
      former = nil
      WrapSys.DestroyActor(boss)
      WrapSys.CreateRogueLikeBoxActor(203, at.x, at.y, at.z)
    end))"));
    return former;
  };
  const auto strikeUntil = [&](auto isOver) {
    // Asks before each blow and gives up after eight. `boss()` is called every time, so a newcomer
    // gets the blows that follow.
    for (int blow = 0; blow < 8 && !isOver(); ++blow) strike(hero(), boss(), kFell);
    return isOver();
  };

  dummy({0, 0, 2.5f}, kBoss);
  LifePtr<SceneActor> former = replacedAt("UI_Msg_RemoveBuff");
  // The event comes from within this call, so he is replaced before it returns, with no frame in
  // between.
  former->StoreDisplayActorComponent();
  ASSERT_FALSE(former);
  EXPECT_TRUE(boss()->viewComponent) << "he is near, the former one was not";

  former = replacedAt("UpdatePABodyWeaknessState");
  ASSERT_TRUE(strikeUntil([&] { return !former; }));
  // The armour's change was under way for the former boss. It must not go on in his successor, who
  // comes with a whole gauge and his own buffs and can be broken in turn.
  EXPECT_FALSE(boss()->PABodyComponent->isInCollapse);
  EXPECT_FALSE(boss()->buffComponent->BuffList().empty()) << "his armour";
  EXPECT_TRUE(strikeUntil([&] { return boss()->PABodyComponent->isInCollapse; })) << "it breaks as well";

  former = replacedAt("UI_Msg_BossDirGet");
  former->GetCreatureData()->SetCurrentHP(1);
  strike(hero(), former, kFell);
  ASSERT_TRUE(runUntil([&] { return !former; }, 20));
  // Time for the former one's death to finish. It must not take the new boss along, though he is
  // the same object.
  run(1);
  EXPECT_FALSE(GameActorMgr::Instance()->GetActorsByMonsterID(kBoss).empty());
}

}  // namespace
}  // namespace brelm
