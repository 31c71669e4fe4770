/*
 * Puts two or more buffs on actors of a simulated fight stage and checks what still works when one
 * of them fires, ends, is removed or changes card. A test writes its buff rows, enters the stage,
 * and only then hands buffs out and lets time pass with run(). Outcomes are read from attributes,
 * buff lists and the display, or from a set of words kept by event handlers. Lasttime and duration
 * are thousandths of the unit run() takes, so many checks depend on the sum of the runs before
 * them.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <set>
#include <string>

#include "actors/components/ActorComponentEvents.h"
#include "actors/components/EActorControllState.h"
#include "actors/equipment/WeaponGameInstance.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorMountComponent.h"
#include "actors/presentation/ActorWeaponControllerComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/effects/SampleFollowTarget.h"
#include "actors/presentation/model/ActorShaderControllerComponent.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/FightStage.h"
#include "combat/buffs/Buff.h"
#include "core/events/EventArg.h"
#include "core/events/EventSys.h"
#include "engine/data/Yaml.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"
#include "records/Codec.h"
#include "records/RecordText.h"
#include "view/lighting/SceneShaderController.h"
#include "view/materials/ShaderControllerDLL.h"
#include "view/post/RadialBlurType.h"

namespace brelm {
namespace {

/// What two buffs do to each other, and one that waits for its condition to others.
struct BuffsTogether : testing::Test, FightStage {
  // Some row texts spell 7000 and 7001 out as digits, so these numbers cannot change alone. Tests
  // also count upwards from them: the looks reach kFirst + 7.
  static constexpr int kStun = 9002, kFirst = 7000, kSecond = 7001, kThird = 7002;
  static constexpr char kTenMoreAttack[] = "effectKind: 47, effectChangeType: 1, effectType: [2], effectValue: [10], ";
  // Ends in an open `duration: `, so the caller must append the number, as in concat(kStuns, -1).
  static constexpr char kStuns[] = "effectKind: 5, effectChangeType: 1, effectValue: [1000], duration: ";
  static constexpr char kWhenHurt[] = "condition: [{type: 6}], area: {centerType: 0, type: 1, attr: [9000]}, ";

  static ActorBuffComponent& buffs(const SceneActor* actor = hero()) { return *actor->buffComponent; }
  static void give(int id, SceneActor* source = nullptr) { Fighter::AddBuff(hero(), id, source); }
  static int attack(const SceneActor* actor = hero()) { return actor->GetCreatureData()->m_physicalAttack().scalari(); }
  static bool waits(const SceneActor* actor = hero()) {
    return std::ranges::any_of(buffs(actor).BuffList(), &Buff::m_isTriggerBuff);
  }
  // Fires the waiting condition by its event alone, without a blow. The 0.3 that pass count
  // against the lifetime of whatever has just been brought.
  void hurt(const SceneActor* actor = hero()) {
    buffs(actor).SendTriggerEvent(TriggerBuffType::Crited);
    // Those who stand further off are not updated in every frame.
    run(0.3);
  }
  void switchTo(int card) {
    ASSERT_TRUE(BattleTeamMgr::Instance()->TrySwitchCard(hero()->Rid(), card, true));
    ASSERT_TRUE(runUntil([&] { return hero()->m_cardID == card; }, 1));
  }
};

// ---- Buffs that wait, and what they bring

TEST_F(BuffsTogether, APassiveThatStunsOthersIsNoStunOfItsCarriers) {
  addBuff(kFirst, concat(kWhenHurt, "Lasttime: -1, bufftype: [10], buffkind: 2"), concat(kStuns, -1), "[2]");
  // Would add 10 attack if its condition were met; the final check for exactly 100 shows that
  // carrying the passive does not meet it.
  addBuff(kSecond, "Lasttime: -1, condition: [{type: 13, value: ['10']}]", concat(kTenMoreAttack, "duration: -1"));
  const char* const endings[] = {"effectKind: 16, effectType: [10]", "effectKind: 9, effectType: [10]",
                                 "effectKind: 9, effectType: [2]"};
  for (int i = 0; i < 3; ++i) addBuff(kThird + i, "Lasttime: 300", concat(endings[i], ", duration: -1"));
  enter();
  // Gives a stun counted against the hero something to add, so that a resistance of zero at the
  // end means none was counted.
  hero()->GetCreatureData()->SetStunresincrease(VInt(0.1f));
  give(kFirst), give(kSecond);
  for (int i = 0; i < 3; ++i) {
    give(kThird + i);
    // While he is immune he may get it, too.
    buffs().RemoveBuffByID(kFirst), give(kFirst);
    // Outlasts the 300 of the ending just given, so each of the three meets the passive alone.
    run(0.5);
    EXPECT_TRUE(buffs().Constains(kFirst)) << endings[i];
  }
  EXPECT_EQ(attack(), 100);
  EXPECT_EQ(hero()->GetCreatureData()->m_vnVertigoReduce(), VInt::zero);
}

TEST_F(BuffsTogether, ABlowEndsAStunAndNotThePassiveThatBringsIt) {
  addBuff(kFirst, concat(kWhenHurt, "Lasttime: -1"), concat(kStuns, -1), "[2]");
  addBuff(kSecond, concat(kWhenHurt, "Lasttime: -1"), concat(kStuns, -1), "[1]");
  enter();
  for (const int passive : {kFirst, kSecond}) {
    SceneActor* soldier = dummy();
    // The soldier carries a passive in both rounds, so there is one to look for after the blow. In
    // the first round the hero's passive stuns him, in the second his own does.
    give(kFirst), Fighter::AddBuff(soldier, passive, soldier);
    hurt(passive == kFirst ? hero() : soldier);
    ASSERT_TRUE(Fighter::IsUnder(soldier, EActorControllState::C_Dizziness)) << passive;
    strike(hero(), soldier, 10101);
    run(1);
    EXPECT_FALSE(Fighter::IsUnder(soldier, EActorControllState::C_Dizziness)) << passive;
    EXPECT_TRUE(waits(soldier)) << passive;
    GameActorMgrHelper::Instance()->Destroy(soldier->m_SerialID, true);
  }
}

TEST_F(BuffsTogether, AWiderReachBeginsAndEndsWithItsEffect) {
  addBuff(kFirst, concat(kWhenHurt, "Lasttime: -1"), "effectKind: 13, effectValue: [1000], duration: 1000");
  addDamage(kFirst, "HardType: 1", "DamageScopeType: 1, DamageScopeParam1: 2000");
  enter();
  const SceneActor* soldier = dummy({0, 0, 3.5f});
  // Deals the damage row straight from the hero and takes lost health as the sign of a hit. Each
  // call also uses up 0.5 of the effect's time.
  const auto isReached = [&] {
    const int64_t before = health(soldier);
    hero()->HandleQueueEffect(CAttackedInfo::OfDamageRow(kFirst, hero()->attributeComponent.get()));
    run(0.5);
    return health(soldier) < before;
  };
  give(kFirst);
  EXPECT_FALSE(isReached());
  hurt();
  EXPECT_TRUE(isReached());
  // The effect holds for 1000 after it fires. hurt() used 0.3 and the last isReached() 0.5, so
  // that hit came by 0.8; this run brings the time to 1.3, past the end.
  run(0.5);
  EXPECT_FALSE(isReached());
}

TEST_F(BuffsTogether, AFriendsPassiveOfTheSameGroupTakesNothingAndReachesAll) {
  for (const int level : {1, 2})
    addBuff(kFirst + level, concat(kWhenHurt, "Lasttime: -1, playershare: 1, buffgroup: 5, buffgrouplevel: ", level),
            concat(kTenMoreAttack, "duration: -1"), "[3]");
  enter();
  SceneActor *low = dummy({1, 0, 3}), *high = dummy({-1, 0, 3});
  const int plain = attack(low);
  // Tried from both sides: the lower level must reach the carrier of the higher one and the
  // reverse, and the buff that arrives must not push out the passive of its own group that waits
  // there.
  for (const auto& [one, other] : {std::pair(low, high), {high, low}}) {
    Fighter::AddBuff(low, kFirst + 1, low), Fighter::AddBuff(high, kFirst + 2, high);
    hurt(one);
    EXPECT_EQ(attack(other), plain + 10);
    EXPECT_TRUE(waits(other));
    buffs(low).ClearAllBuff(), buffs(high).ClearAllBuff();
  }
}

TEST_F(BuffsTogether, WhatIsDoneToABuffByItsNumberMeansTheOneThatWorks) {
  // The number 7000 stands for two buffs here, the waiting passive and the one it has brought,
  // which adds 10 to an attack of 100. Removing the second gives 100, two stacks give 120, and a
  // lengthened one still gives 110 after its own time.
  const struct {
    const char* deed;
    int attackLater;
  } cases[] = {
      {"effectKind: 16, effectChangeType: 1, effectType: [7000], effectValue: [1]", 100},
      {"effectKind: 30, effectChangeType: 1, effectType: [7000], effectValue: [2]", 120},
      {"effectKind: 41, effectChangeType: 1, effectType: [7000, 0], effectValue: [1000]", 110},
  };
  addBuff(kFirst, concat(kWhenHurt, "Lasttime: 1000, stacktype: 1"), concat(kTenMoreAttack, "duration: -1"), "[3]");
  int id = kSecond;
  for (const auto& one : cases) addBuff(id++, "Lasttime: 0", one.deed);
  enter();
  id = kSecond;
  for (const auto& one : cases) {
    SCOPED_TRACE(one.deed);
    // The expected 110 also selects the long wait: 0.3 in hurt() and 1.2 later make 1.5, past the
    // 1000 of the row. The other cases are read at 0.4, before the buff would end by itself.
    const bool isLengthened = one.attackLater == 110;
    give(kFirst);
    hurt();
    give(id++);
    EXPECT_TRUE(waits());
    run(isLengthened ? 1.2 : 0.1);
    EXPECT_EQ(attack(), one.attackLater);
    buffs().ClearAllBuff();
  }
}

// ---- Looks

TEST_F(BuffsTogether, WhatRemainsOfTwoLooksIsSeenAndEndsWithTheLast) {
  constexpr int kWeaponGlow = 1, kBodyGlow = 2, kTrail = 3, kFury = 4, kFrost = 5, kMaterial = 6, kGhost = 7;
  // Body glow, fury and material share one sign, the highlight of the main shader controller, so
  // this cannot tell them apart. The trail is looked for in the whole scene, whoever it belongs
  // to.
  const auto isSeen = [](int look) {
    ShaderControllerDLL& body = *hero()->viewComponent->m_shaderComponent->m_mainShaderController;
    if (look == kFrost) return body.isFrozonOn;
    if (look == kGhost) return body.CacheMaterials()[0]->isKeywordEnabled("_GHOST_ON");
    if (look == kTrail) return !SceneObject::findComponents<SampleFollowTarget>().empty();
    return look == kWeaponGlow ? hero()->weaponControllerComponent->GetShaderControllers()[0]->isHighLightOn
                               : body.isHighLightOn;
  };
  for (int look = kWeaponGlow; look <= kGhost; ++look)
    addBuff(kFirst + look, "Lasttime: 600, stacktype: 1", concat("effectKind: -1, duration: -1, matEffect: ", look));
  enter();
  SceneActor* other = dummy();
  // The fury comes where a body has glowed before.
  for (const auto& [first, second] : List<std::pair<int, int>>{{kWeaponGlow, kWeaponGlow},
                                                               {kBodyGlow, kBodyGlow},
                                                               {kFury, kFury},
                                                               {kTrail, kTrail},
                                                               {kFrost, kFrost},
                                                               {kGhost, kGhost},
                                                               {kMaterial, kMaterial},
                                                               {kFrost, kBodyGlow},
                                                               {kBodyGlow, kFury}}) {
    SCOPED_TRACE(concat(first, " ", second));
    give(kFirst + first);
    run(0.2);
    give(kFirst + first);
    run(0.4);
    // The hero's own buff, renewed at 0.2, is over by 0.8, while this one runs from 0.6 to 1.2.
    // The check at 1.0 falls where only the other actor's buff is left, after the end of the first
    // could have switched the look off.
    give(kFirst + second, other);
    run(0.4);
    EXPECT_TRUE(isSeen(second));
    run(2);
    EXPECT_FALSE(isSeen(first) || isSeen(second));
  }
}

TEST_F(BuffsTogether, ASuperWeaponStaysWithTheSecondOfTwoBuffs) {
  addBuff(kFirst, "Lasttime: 600", "effectKind: 56, duration: -1");
  addBuff(kSecond, "Lasttime: 300", "effectKind: 28, effectType: [-1], duration: -1");
  enter();
  const auto isSuper = [] {
    return hero()->weaponControllerComponent->GetCurrentWeaponGameInstance()->IsSuperWeapon();
  };
  give(kFirst), give(kSecond);
  // At 0.4 the buff of 300 is over and the one of 600 still holds, so the end of one must not take
  // the weapon away; at 0.8 both are over.
  run(0.4);
  EXPECT_TRUE(isSuper());
  run(0.4);
  EXPECT_FALSE(isSuper());
}

/// Buffs with all that buffs can show on the screen. `seen` follows what the interface and the camera are told.
struct OnTheScreen : BuffsTogether {
  // All the buffs get the same columns, so they live, end and change cards alike. The handlers are
  // added before a buff is given, so that they hear the first message of each.
  void enterWith(const char* columns) {
    addRows("ResBuffFxList", "- {ID: 1, UIFxName: edge, UIPosition: 1}");
    addBuff(kFirst, concat(columns, ", buffFx: [1]"), "effectKind: -1, lightColor: red, duration: -1");
    int id = kSecond;
    for (const char* effect :
         {"effectKind: 19, effectType: [4]", "effectKind: 50, screentype: 1, screenValue: [255, 255, 255, 500]",
          "effectKind: 50, screentype: 2, screenValue: [500, 500, 500, 100, 100]",
          "effectKind: 50, screentype: 3, screenValue: [500, 500]"})
      addBuff(id++, columns, concat(effect, ", duration: -1"));
    enter();
    follow(EEventType::UI_ShowScreenFx, "edge", [](EventArg, EventArg isOn) { return isTrue(isOn); });
    follow(EEventType::UI_Msg_PlayDebuffFx, "tint", [](EventArg isOn, EventArg) { return isTrue(isOn); });
    follow(EEventType::UI_Msg_Silence, "silence", [](EventArg, EventArg isOn) { return isTrue(isOn); });
    // The fifth number decides: 0 puts the word into the set, and another value takes it out.
    follow(EEventType::ScreenCorrectEffect, "colours",
           [](EventArg colours, EventArg) { return unbox<List<float>>(colours)[4] == 0; });
    follow(EEventType::RadialBlur, "blur", [](EventArg type, EventArg) {
      return static_cast<RadialBlurType>(toInt64(type)) == RadialBlurType::enhance;
    });
  }
  void giveAll(SceneActor* source = nullptr) {
    // Covers the first row and the four effects that enterWith() adds; a further effect there
    // needs a higher bound here.
    for (int id = kFirst; id < kFirst + 5; ++id) give(id, source);
    run(0.1);
  }
  // The set yields its words sorted. Grey is read from a shared flag instead of a message and is
  // appended last, which fixes the order in kAll.
  std::string all() {
    run(0.1);
    return joinText(List<std::string>(seen->begin(), seen->end()), " ") +
           (SceneShaderController::Shared().EnableSceneGray ? " grey" : "");
  }

  /// It outlasts the stage, which ends the buffs.
  const std::shared_ptr<std::set<std::string>> seen = std::make_shared<std::set<std::string>>();

 private:
  template <class Test>
  void follow(EEventType event, const char* what, Test isOn) {
    // The handler holds its own share of the set and not `this`, because members of this struct
    // are destroyed before the FightStage base, whose end may still send messages.
    EventSys::AddHandler(event, [seen = seen, what, isOn](EventArg first, EventArg second) {
      // The last message wins and nothing is counted. If the first of two buffs sends an off when
      // it ends, the word is gone although the second still works, which is what the tests look
      // for.
      if (seen->erase(what); isOn(first, second)) seen->insert(what);
    });
  }
};

constexpr char kAll[] = "blur colours edge silence tint grey";

TEST_F(OnTheScreen, WhatRemainsOfTwoStaysAndEndsWithTheLast) {
  enterWith("Lasttime: 600");
  SceneActor* other = dummy();
  giveAll();
  run(0.3);
  giveAll(other);
  // Each giveAll() and all() adds 0.1. The first buffs are over at 0.6 and the second run from 0.4
  // to 1.0, so the check at 0.9 sees the second alone and the one at 1.4 comes after both.
  run(0.3);
  EXPECT_EQ(all(), kAll);
  run(0.4);
  EXPECT_EQ(all(), "");
}

TEST_F(OnTheScreen, WhatMovesToTheNextCardIsSeenThere) {
  // With changetype 1 the buffs go over to the card that comes in; with 3, as in the next test,
  // they stay with the card that leaves.
  enterWith("Lasttime: -1, changetype: 1");
  giveAll();
  EXPECT_EQ(all(), kAll);
  switchTo(kSwordsman);
  EXPECT_EQ(all(), kAll);
}

TEST_F(OnTheScreen, WhatStaysWithACardLeavesAndReturnsWithIt) {
  enterWith("Lasttime: -1, changetype: 3");
  giveAll();
  switchTo(kSwordsman);
  EXPECT_EQ(all(), "");
  ASSERT_TRUE(runUntil([] { return isIdle(hero()); }, 5));
  switchTo(kSpearman);
  EXPECT_EQ(all(), kAll);
}

// ---- What lasts until the last of them

TEST_F(BuffsTogether, WhoIsStunnedBeyondAFreezeMovesAndStaggers) {
  addBuff(kFirst, "Lasttime: 300", "effectKind: 6, duration: -1");
  enter();
  SceneActor* soldier = dummy();
  for (const int id : {kStun, kFirst}) Fighter::AddBuff(soldier, id, hero());
  // Past the 300 of the freeze, with the stun given before it still on him: the end of the freeze
  // must set the animation going although another control remains.
  run(1);
  EXPECT_GT(soldier->viewComponent->m_animationComponent->m_AnimationContext()->AnimSpeed(), 0);
  strike(hero(), soldier, 10101);
  EXPECT_EQ(soldier->StateType, ActorStateType::Damage);
}

TEST_F(BuffsTogether, AResistanceGrowsUntilTheLastStunHasEnded) {
  addBuff(kFirst, "Lasttime: 300, bufftype: [10]", concat(kStuns, -1));
  addBuff(kSecond, "Lasttime: 3000, bufftype: [10]", concat(kStuns, -1));
  enter();
  CreatureData& data = *hero()->GetCreatureData();
  data.SetStunresincrease(VInt(0.1f)), data.SetStunresdecrease(VInt(0.1f));
  give(kFirst), give(kSecond);
  // The stun of 300 is over and the one of 3000 still holds, so the resistance has to have kept
  // growing after the first of them ended.
  run(2);
  EXPECT_GT(data.m_vnVertigoReduce(), VInt(0.1f));
}

TEST_F(BuffsTogether, ASlowAndAGrowthRideAlongAndEndInTheSaddle) {
  addBuff(kFirst, "Lasttime: -1", "effectKind: 21, duration: -1");
  addBuff(kSecond, "Lasttime: -1", "effectKind: 24, effectValue: [500], duration: -1");
  enter();
  const auto speed = [] { return hero()->GetCreatureData()->m_moveSpeed(); };
  const auto size = [] { return hero()->viewComponent->m_mainModelTransform->scale().x; };
  // A true flag means getting off: ride(false) mounts and ride(true) dismounts.
  const auto ride = [&](bool isLeft) {
    ActorRideMountEvent ride;
    ride.m_mountID = 301;
    ride.m_change = isLeft;
    hero()->RideMountHandle(ride);
    run(1);
  };
  const VInt onFoot = speed();
  const float usual = size();
  ride(false);
  const VInt onHorse = speed();
  ride(true);
  give(kFirst), give(kSecond);
  ride(false);
  EXPECT_LT(speed(), onHorse * VInt::PointFive);
  // The growth began on foot and ends in the saddle. Size is compared only after he has got off,
  // where a growth kept with the model on foot would show.
  buffs().RemoveBuffByID(kSecond);
  ride(true);
  EXPECT_LT(speed(), onFoot * VInt::PointFive);
  EXPECT_FLOAT_EQ(size(), usual);
  buffs().RemoveBuffByID(kFirst);
  EXPECT_EQ(speed(), onFoot);
}

TEST_F(BuffsTogether, WhomAScriptProtectsStaysSoDuringAndAfterANearDeath) {
  addBuff(kFirst, "Lasttime: 300", "effectKind: 17, duration: -1");
  enter();
  SceneActor* soldier = dummy();
  Fighter::AddBuff(soldier, kFirst);
  EXPECT_EQ(soldier->attributeComponent->MinHP(), 1);
  script("WrapSys.SetActorHpProtect(201, 500)");
  EXPECT_EQ(soldier->attributeComponent->MinHP(), 500);
  // Past the 300 of the buff, whose end must not put back the lowest health from before the
  // script.
  run(0.5);
  EXPECT_EQ(soldier->attributeComponent->MinHP(), 500);
}

TEST_F(BuffsTogether, ALimitOfDamageFollowsTheStacks) {
  addBuff(kFirst, "Lasttime: -1, stacktype: 1",
          "effectKind: 47, effectChangeType: 1, effectType: [92], effectValue: [10], duration: -1");
  enter();
  const auto limit = [] { return hero()->GetCreatureData()->GetTotal(CreatureAttributeType::GetDmgUpperLimit); };
  give(kFirst), give(kFirst);
  run(0.1);
  EXPECT_EQ(limit(), VInt(20));
  // The last argument takes one stack and not the whole buff: two stacks of 10 make 20, and one
  // makes 10.
  buffs().RemoveBuffByID(kFirst, nullptr, 1);
  run(0.1);
  EXPECT_EQ(limit(), VInt(10));
}

TEST_F(BuffsTogether, AClearingTakesWhatTheEndOfAShieldBringsItsCarrierAndLeavesWhatItBringsOthers) {
  addBuff(kFirst, "Lasttime: -1",
          "effectKind: 7, effectChangeType: 1, effectType: [0, 0, 0, 7001], effectValue: [100, 0], duration: -1");
  addBuff(kSecond, "Lasttime: -1, area: {centerType: 0, type: 1, attr: [9000]}", concat(kTenMoreAttack, "duration: -1"),
          "[1, 2]");
  enter();
  const SceneActor* soldier = dummy();
  give(kFirst);
  // The end of the shield brings 7001, which is kSecond, to hero and soldier while the hero's list
  // is being emptied. The newcomer must go from his list too, but stay with the soldier.
  buffs().ClearAllBuff();
  EXPECT_TRUE(buffs().BuffList().empty());
  EXPECT_TRUE(buffs(soldier).Constains(kSecond));
}

TEST_F(BuffsTogether, EachNewStackIsAnnounced) {
  for (const int stackType : {1, 2})
    addBuff(kFirst + stackType, concat("Lasttime: -1, stacktype: ", stackType), "effectKind: -1, duration: -1");
  enter();
  std::set<int> told;
  EventSys::AddHandler(EEventType::AddBuff, [&](EventArg, EventArg id) {
    // The count is read while the message is handled, so the buff must already be in the list with
    // its stack added. The set hides repeated messages but not a missed step.
    told.insert(buffs().GetBuffById(static_cast<int>(toInt64(id)))->m_buffStackCount());
  });
  for (const int id : {kFirst + 1, kFirst + 2}) {
    told.clear();
    for (int i = 0; i < 3; ++i) give(id), run(0.1);
    EXPECT_THAT(told, testing::ElementsAre(1, 2, 3));
  }
}

TEST_F(BuffsTogether, ASwampHoldsWhoHasLeftAnotherThatReachesIntoIt) {
  addBuff(kFirst, "Lasttime: -1", concat(kTenMoreAttack, "duration: -1"));
  const std::string file = package + "/MapFile/Yard.mapFile";
  const auto yard = decode<ReqMap>(FileStore::read(file));
  // With a radius of 1.5 the swamps cover z from 57.5 to 60.5 and from 59.5 to 62.5. The hero goes
  // from 58 through the overlap at 60 to 62, where he has left the first, and its end must not
  // take the buff the second still gives. At 65 he is outside both.
  for (const int z : {59, 61}) {
    const std::string point = concat("{m_pointType: 10013, m_id: -1, m_range_buffId: 7000, m_uid: ", z,
                                     ", m_pass: 1, m_batch: 1, m_areaRedius: 1.5, m_scale: {x: 1, y: 1, z: 1}, "
                                     "m_position: {x: 16, y: 1, z: ",
                                     z, "}, m_rotation: {x: 0, y: 0, z: 0}}");
    yard->m_mapItemList.add(as<ReqMapItem>(fromText(ReqMapItem::kType, parseYaml(point, "point"))));
  }
  FileStore::write(file, encode(*yard));
  enter();
  const auto attackAt = [this](float z) {
    hero()->moveComponent->OnActorTransfer(VInt3(Vector3(16, 1, z)));
    run(0.4);
    return attack();
  };
  EXPECT_EQ(attackAt(58), 110);
  EXPECT_GT(attackAt(60), 100);
  EXPECT_EQ(attackAt(62), 110);
  EXPECT_EQ(attackAt(65), 100);
}

}  // namespace
}  // namespace brelm
