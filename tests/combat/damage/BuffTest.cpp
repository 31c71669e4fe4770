/*
 * Plays buffs out in a running fight and checks what they do to the hero and those around him, and
 * that their work is undone when they end. A fight test writes its table rows as text, calls
 * enter() to begin the battle, gives buffs, lets time pass with run() or runUntil(), and then
 * reads attack, health, state or the buff list. The rows are written before enter() throughout,
 * and hero() is used after it. Waits are chosen to fall between two events of a buff, so a changed
 * duration in a row needs its waits worked out again. One test at the record level needs no battle
 * and checks how an effect row is converted.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <string>

#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/EActorControllState.h"
#include "actors/data/CreatureData.h"
#include "actors/equipment/WeaponGameInstance.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorWeaponControllerComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/effects/ActorEffectController.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "actors/states/ActorStateType.h"
#include "ai/ActorBehaviorComponent.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/FightStage.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/Buff.h"
#include "combat/buffs/BuffComCDData.h"
#include "combat/buffs/CBuffEffect.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/formula/ConditionalAttributeData.h"
#include "combat/damage/state/ActorRageComponent.h"
#include "combat/damage/state/ActorShieldComponent.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"
#include "lua/CacheLuaVariable.h"
#include "math/VInt.h"
#include "records/Enumeration.h"
#include "schema/enums/BuffEffectType.h"
#include "schema/enums/CreatureAttributeType.h"
#include "schema/tables/buffs.h"
#include "tables/TableHelper.h"
#include "view/lighting/SceneShaderController.h"

namespace brelm {
namespace {

// Fixture of the fight tests. Its helpers ask for hero() anew at each call, so after a card switch
// buffs(), give() and attack() mean the card that has come in; a test that still needs the old
// card must keep its own pointer.
struct Buffs : testing::Test, FightStage {
  // The tests write their own rows from 7000 upwards and use the 9000s without adding them. The
  // checks below rely on these traits: fury adds 20 attack per stack, up to three, for about ten
  // seconds; the stun lasts two seconds; the shield is worth 200.
  static constexpr int kFury = 9001, kStun = 9002, kPoison = 9003, kShield = 9004, kFirst = 7000, kSecond = 7001;
  // Ends in a comma so that a duration, and whatever else a test needs, can be appended. The
  // hero's attack is 100 without buffs, so one working copy reads as 110.
  static constexpr char kTenMoreAttack[] = "effectKind: 47, effectChangeType: 1, effectType: [2], effectValue: [10], ";

  // The default argument is evaluated at each call, not once, which is what makes buffs() follow a
  // card switch.
  static ActorBuffComponent& buffs(const SceneActor* actor = hero()) { return *actor->buffComponent; }
  static void give(int id, SceneActor* source = nullptr) { Fighter::AddBuff(hero(), id, source); }
  static int attack() { return hero()->GetCreatureData()->m_physicalAttack().scalari(); }

  /// All that effects change and undo.
  std::string portrait() const {
    const ActorAttributeComponent& it = *hero()->attributeComponent;
    std::string text;
    // Totals are compared rather than base values, so a bonus left behind in any attribute shows
    // up, even one that no case names.
    for (int type = 0; type < CreatureData::kAttributeCount; ++type)
      text += concat(type, "=", it.creatureData->GetTotal(CreatureAttributeType{type}), " ");
    // Starts at 1 and stops before C_Max, so the value 0 and the end marker are not asked for.
    for (int control = 1; control < static_cast<int>(EActorControllState::C_Max); ++control)
      text += concat(Fighter::IsUnder(hero(), EActorControllState{control}), " ");
    // Everything goes into one string, so a single comparison covers it all and a failure prints
    // both states side by side. Poison is the probe for immunity: a case that grants immunity to
    // something else would not show here. What a new effect kind changes must be added to this
    // text before the table below can cover that kind.
    return concat(text, it.MinHP(), it.m_isChaos, it.m_isWild, it.m_superArmorBreak, it.LargeSuperArmor(), " lists ",
                  it.m_buffDamageAddList.count(), it.m_addBuffToAttackEnemy.count(),
                  it.m_conditionalAttribs->ItemList().count(), buffs().InEffectAdjustBuffList().count(), " time ",
                  it.m_addBuffTime.m_time, " immune ", buffs().CheckImmune(*TableHelper::GetResBuff(kPoison)), " size ",
                  hero()->viewComponent->m_mainModelComponent->height, " ",
                  hero()->gameObject()->transform()->localScale().x, " super weapon ",
                  hero()->weaponControllerComponent->GetCurrentWeaponGameInstance()->IsSuperWeapon(), " tint ",
                  isTinted);
  }

  // Kept up to date by an event handler, because the tint is announced by an event and not read
  // from the hero.
  bool isTinted = false;
};

// Takes each effect through stacking, repeated firing by the interval, the loss of single stacks
// and the final removal. The portrait must differ from the first one for as long as any stack is
// left, and equal it afterwards.
TEST_F(Buffs, WhatIsStackedAndFiredAgainLeavesNoTrace) {
  const char* const effects[] = {
      "effectKind: 5, effectValue: [1000]",
      "effectKind: 6",
      "effectKind: 7, effectChangeType: 1, effectValue: [50, 2]",
      "effectKind: 8",
      "effectKind: 9, effectType: [9003]",
      "effectKind: 9, effectType: [20]",
      "effectKind: 9, effectType: [2]",
      "effectKind: 10",
      "effectKind: 17",
      "effectKind: 19, effectType: [1]",
      "effectKind: 21",
      "effectKind: 22",
      "effectKind: 24, effectValue: [500]",
      "effectKind: 25",
      "effectKind: 26",
      "effectKind: 28, effectType: [-1]",
      "effectKind: 39, effectValue: [500]",
      "effectKind: 40, effectType: [9001], effectValue: [500]",
      "effectKind: 41, effectChangeType: 1, effectType: [9001, 1], effectValue: [500]",
      "effectKind: 42, effectChangeType: 1, effectType: [2], effectValue: [7000]",
      "effectKind: 47, effectType: [1], effectValue: [250]",
      "effectKind: 47, effectType: [2], effectValue: [100]",
      "effectKind: 47, effectChangeType: 1, effectType: [15], effectValue: [50]",
      "effectKind: 47, effectChangeType: 1, effectType: [44], effectValue: [75]",
      "effectKind: 47, effectType: [92], effectValue: [100]",
      "effectKind: 47, effectChangeType: 1, effectType: [93], effectValue: [5]",
      "effectKind: 48, effectType: [19], effectValue: [100]",
      "effectKind: 50, screentype: 2, screenValue: [500, 500, 500, 100, 100]",
      "effectKind: 56",

  };
  // Ids are handed out in table order here and counted again from kFirst in the loop below, so
  // both loops must walk the same table in the same order.
  int id = kFirst;
  for (const char* effect : effects)
    addBuff(id++, "Lasttime: -1, stacktype: 1, interval: 200", concat(effect, ", duration: -1"));
  addRows("ResDamageAdjustList", "- {ID: 7000}");
  enter();
  SceneActor* other = dummy({5, 0, 5});
  // Registered before the first portrait is taken, so that no tint goes unnoticed. A first colour
  // component other than 1 counts as tinted.
  EventSys::AddHandler(EEventType::ScreenCorrectEffect, [this](const Ptr<Object>& colours, const Ptr<Object>&) {
    isTinted = unbox<List<float>>(colours)[0] != 1;
  });
  // Taken after the second source has been placed, and shared by all cases.
  const std::string before = portrait();
  id = kFirst;
  for (const char* effect : effects) {
    SCOPED_TRACE(effect);
    // Two stacks of one source beside one of another, each run again by the interval.
    for (SceneActor* source : List<SceneActor*>{hero(), other, hero()}) {
      // A wait of 0.25 seconds is longer than the interval of 200 ms, so each stack is fired again
      // at least once before the next one comes.
      give(id, source);
      run(0.25);
    }
    EXPECT_NE(portrait(), before);
    // Takes one stack of the hero's own. After the second such call his two are gone and the other
    // source's stack is left, which is why the portrait must still differ.
    buffs().RemoveBuffByID(id, hero(), 1);
    run(0.25);
    buffs().RemoveBuffByID(id, hero(), 1);
    run(0.25);
    EXPECT_NE(portrait(), before);
    // Without a source this takes what is left, here the stack of the other actor. The id moves on
    // at this point, after its last use in the case.
    buffs().RemoveBuffByID(id++);
    run(0.1);
    // An assertion that stops the test, since anything left behind would also spoil the comparison
    // with the shared first portrait in every later case.
    ASSERT_EQ(portrait(), before);
  }
  EXPECT_TRUE(isIdle(hero()));
}

// Removing one of two stacks has two right outcomes. A lasting bonus goes back to what one stack
// gave, while a deed already done, such as a lost stack of fury, stays as two stacks left it. In
// neither case may the remaining stack do its work again.
TEST_F(Buffs, ALostStackTakesBackWhatItGaveAndRepeatsNothing) {
  const struct {
    const char* effect;
    bool isTakenBack;
  } cases[] = {
      {"effectKind: 7, effectChangeType: 1, effectValue: [50, 0], duration: -1", true},
      {"effectKind: 40, effectType: [9001], effectValue: [500], duration: -1", true},
      {"effectKind: 16, effectChangeType: 1, effectType: [9001], effectValue: [1], duration: -1", false},
      {"effectKind: 18, effectType: [4], effectValue: [10], duration: -1", false},
      {"effectKind: 18, effectType: [4], effectValue: [10]", false},
      {"effectKind: 28, effectType: [10101], duration: -1", false},
      {"effectKind: 47, effectType: [1, 1], effectValue: [10], duration: -1", false},
      {"effectKind: 51, effectType: [1], effectValue: [10, 1000], duration: -1", false},
      {"effectKind: 53, effectType: [20101], duration: -1", false},
  };
  int id = kFirst;
  for (const auto& one : cases) addBuff(id++, "Lasttime: -1, stacktype: 1", one.effect);
  enter();
  // Counts casts, so that an effect which makes the hero cast is seen, and a second cast caused by
  // the removal would be seen too.
  int casts = 0;
  EventSys::AddHandler(EEventType::SkillPlay, [&](auto&, auto&) { ++casts; });
  // Holds what the cases can change. Fury may be gone altogether, hence the check of the pointer
  // before its stacks are read.
  const auto state = [&] {
    const Ptr<Buff> fury = buffs().GetBuffById(kFury);
    return concat(health(hero()), " shield ", hero()->GetCreatureData()->m_shieldValue(), " casts ", casts, " answers ",
                  hero()->attributeComponent->m_addBuffToAttackEnemy.count(), " fury ",
                  fury ? fury->m_buffStackCount() : 0);
  };
  id = kFirst;
  for (const auto& one : cases) {
    SCOPED_TRACE(one.effect);
    // Half of full health, which is 2000 going by the revival tests below. That leaves room for
    // healing as well as for damage; at full health a healing effect could not show.
    hero()->GetCreatureData()->SetCurrentHP(1000);
    // Gives the kind 16 case something to take away. Without fury its first and second stack would
    // leave the same state, and the check that they differ would fail.
    for (int stacks = 0; stacks < 3; ++stacks) give(kFury);
    give(id);
    run(1.5);
    const std::string withOne = state();
    give(id);
    run(1.5);
    const std::string withTwo = state();
    // Guards the comparison below: if both states were equal, either expectation would hold and
    // prove nothing.
    EXPECT_NE(withOne, withTwo);
    buffs().RemoveBuffByID(id++, hero(), 1);
    run(0.2);
    EXPECT_EQ(state(), one.isTakenBack ? withOne : withTwo);
    // Also removes the fury of this case, so the next one begins with three fresh stacks.
    buffs().ClearAllBuff();
  }
}

// It shows only in the cooldown of a cast, and so has no place in the table above.
TEST_F(Buffs, AShortenedCooldownStaysSoWithOtherTacticsAndIsWholeAgainAfterwards) {
  // The effect names the skill by its key in effecttext, and the test casts that same "O".
  addBuff(kFirst, "Lasttime: -1, stacktype: 1, interval: 200",
          "effectKind: 52, effectChangeType: 1, effecttext: [O], effectValue: [100], duration: -1");
  enter();
  // Waits until the hero is free and the last cooldown has run below zero, then reads the new one
  // straight after the cast. No time passes in between, so two casts under equal conditions give
  // exactly equal numbers.
  const auto cooldownOfACast = [this] {
    runUntil([] { return isIdle(hero()) && hero()->comboComponent->GetComboCDLeft("O") < VInt::zero; });
    hero()->CastSkill("O");
    return hero()->comboComponent->GetComboCDLeft("O").scalar();
  };
  const float whole = cooldownOfACast();
  give(kFirst), give(kFirst);
  // Changes the tactics while the buff is at work. The shortening must not be lost with the combos
  // it was first applied to.
  hero()->comboComponent->ChangeTacticCombo(nullptr, nullptr, nullptr);
  EXPECT_LT(cooldownOfACast(), whole);
  buffs().RemoveBuffByID(kFirst);
  EXPECT_EQ(cooldownOfACast(), whole);
}

// This one shows only in a cast, too. The blow meets its own dealer, so that what it gives begins to listen to him
// while he is being told of the hit.
TEST_F(Buffs, HitsGiveABuffUntilTheGiverEndsEvenOneThatListensToTheSameActor) {
  // Two stacks of this buff are given, yet the check below expects one copy of kSecond.
  addBuff(kFirst, "Lasttime: -1, stacktype: 1, interval: 200",
          "effectKind: 37, effectType: [-1, 7001], effectValue: [1000, 0], duration: -1");
  // Condition 4 is being hit. It makes kSecond a listener to the very event during which it is
  // added.
  addBuff(kSecond, "Lasttime: -1, condition: [{type: 4}]", concat(kTenMoreAttack, "duration: -1"));
  addDamage(kFirst, "HardType: 0");
  enter();
  give(kFirst), give(kFirst);
  // The first pass runs with the giver on the hero, the second after its removal, when the same
  // cast and blow must bring nothing.
  for (const int given : {1, 0}) {
    ASSERT_TRUE(runUntil([] { return isIdle(hero()); }));
    run(0.5);
    hero()->CastSkill("A");
    strike(hero(), hero(), kFirst);
    EXPECT_EQ(buffs().GetAllBuffById(kSecond).count(), given);
    // Read without letting time pass: 110 in the first pass means that kSecond not only arrived
    // but was also fired by the blow that brought it.
    EXPECT_EQ(attack(), 100 + 10 * given);
    buffs().RemoveBuffByID(kFirst), buffs().RemoveBuffByID(kSecond);
  }
}

// Fury is given at 0, 1, 2 and 3 seconds. The fourth giving adds no stack, so attack is 100 + 3 *
// 20 = 160, but it does restart the time.
TEST_F(Buffs, StacksStopAtTheirLimitAndRestartTheTime) {
  enter();
  for (int add = 1; add <= 4; ++add) {
    give(kFury);
    run(1);
  }
  EXPECT_EQ(attack(), 160);
  // Asks through Lua as well, so that the stack count handed to scripts agrees with the one the
  // fight works with.
  EXPECT_EQ(
      script("return WrapSys.GetActorBuffData(classes.GameActorMgr.Instance:GetHero())[0].m_buffStackCount").integer(),
      3);
  // Now 12.5 seconds after the first giving but 9.5 after the last, so fury holds only because its
  // time was restarted. One second later, at 10.5 after the last, it must be gone.
  run(8.5);
  EXPECT_EQ(attack(), 160);
  run(1);
  EXPECT_EQ(attack(), 100);
  EXPECT_TRUE(buffs().BuffList().empty());
}

// The stronger row of a group takes the place of the weaker one but inherits its running time, and
// giving the weaker one again changes nothing.
TEST_F(Buffs, AHigherOneOfAGroupKeepsTheTimeAndWorks) {
  addBuff(kFirst, "Lasttime: 3000, buffgroup: 1, buffgrouplevel: 1", concat(kTenMoreAttack, "duration: 3000"));
  addBuff(kSecond, "Lasttime: 3000, buffgroup: 1, buffgrouplevel: 2",
          "effectKind: 47, effectChangeType: 1, effectType: [2], effectValue: [30], duration: 3000");
  enter();
  // Longer than the three seconds a buff lasts here, so a time wrongly counted from the start of
  // the battle would already have run out.
  run(4);
  give(kFirst);
  run(1);
  give(kSecond), give(kFirst);
  // 2.5 seconds after the first giving the stronger bonus works alone: 130, not 140. At 3.2
  // seconds both are over, although the stronger row itself was given only 2.2 seconds before.
  run(1.5);
  EXPECT_EQ(attack(), 130);
  run(0.7);
  EXPECT_EQ(attack(), 100);
}

// The buff lasts 200 ms and its effect a full second. After half a second the bonus is still
// there; it ends by itself by 1.2 seconds, or at once when all buffs are cleared.
TEST_F(Buffs, AnEffectMayOutliveItsBuffButNotAClearing) {
  addBuff(kFirst, "Lasttime: 200", concat(kTenMoreAttack, "duration: 1000, interrelatebufftime: 2"));
  enter();
  for (const bool clears : {false, true}) {
    give(kFirst);
    run(0.5);
    EXPECT_EQ(attack(), 110);
    clears ? buffs().ClearAllBuff() : run(0.7);
    EXPECT_EQ(attack(), 100);
    EXPECT_TRUE(buffs().BuffList().empty());
  }
}

// ---- Buffs that meet buffs

TEST_F(Buffs, RowsThatBringEachOtherWithoutEndAreRefused) {
  // Kind 20 brings another buff, so 7000 brings 7001, which brings 7000 again. The test is that
  // giving one of them returns at all and leaves a single error behind.
  addBuff(kFirst, "Lasttime: -1", "effectKind: 20, effectType: [7001], duration: -1");
  addBuff(kSecond, "Lasttime: -1", "effectKind: 20, effectType: [7000], duration: -1");
  enter();
  give(kFirst);
  // Taking the errors also empties the list of them, and the match demands exactly one.
  EXPECT_THAT(TestStage::takeErrors(), testing::ElementsAre(testing::HasSubstr("without end")));
}

// The same circle as above, but spread over an area with five more bearers in it. The refusal must
// be reported once, not once for each bearer or path.
TEST_F(Buffs, RowsThatSpreadInACircleAreRefusedOnce) {
  const char* const aroundAll = "Lasttime: -1, area: {centerType: 0, type: 1, attr: [9000]}";
  addBuff(kFirst, aroundAll, "effectKind: 20, effectType: [7001], duration: -1", "[4]");
  addBuff(kSecond, aroundAll, "effectKind: 20, effectType: [7000], duration: -1", "[4]");
  enter();
  for (int i = -2; i <= 2; ++i) dummy({static_cast<float>(i), 0, 2});
  give(kFirst);
  EXPECT_EQ(TestStage::takeErrors().size(), 1);
}

// The counterpart of the two refusals: a long but finite spread must go through. Forty bearers of
// the first row may each bring the second to all forty, up to 1600 givings, so a guard that merely
// counts them could refuse too early.
TEST_F(Buffs, WhatSpreadsInACrowdMayBringWhatSpreadsToo) {
  const char* const aroundAll = "Lasttime: -1, stacktype: 4, area: {centerType: 0, type: 1, attr: [9000]}";
  addBuff(kFirst, aroundAll, "effectKind: 20, effectType: [7001], duration: -1", "[4]");
  addBuff(kSecond, aroundAll, "effectKind: -1, duration: -1", "[4]");
  enter();
  List<SceneActor*> crowd;
  // Five ranks of eight. i / 8 is a whole-number division and gives the rank, so the depth runs
  // from 2 to 5.2. The farthest two stand about 7.7 apart, within the 9000 of the area if that is
  // thousandths.
  for (int i = 0; i < 40; ++i) crowd.add(create(kSoldier, {static_cast<float>(i % 8 - 4), 0, 2 + i / 8 * 0.8f}));
  run(0.5);
  give(kFirst);
  EXPECT_TRUE(std::ranges::all_of(crowd, [](SceneActor* one) { return buffs(one).Constains(kSecond); }));
}

// One row both sets the stacks of fury (kind 30) and clears fury (kind 16), with the setting
// listed first. From two stacks, worth 140, exactly one must be left, worth 120; if the clearing
// had the last word, attack would be 100.
TEST_F(Buffs, OneRowMayClearABuffAndSetItAnew) {
  addRows("ResBuffList", "- {ID: 7000, buffEffect: [7000, 7001], effectRate: 1000, effecttarget: [1], Lasttime: 0}");
  addRows("ResBuffEffectList", R"(
- {ID: 7000, effectKind: 30, effectType: [9001], effectChangeType: 1, effectValue: [1]}
- {ID: 7001, effectKind: 16, effectType: [9001]})");
  enter();
  give(kFury), give(kFury);
  give(kFirst);
  run(0.1);
  EXPECT_EQ(attack(), 120);
}

// Here the 3 in effectValue is not the number of stacks: after one critical hit fury stands at
// one. The bonus must follow the count down, from 160 to 120, and not just the number shown.
TEST_F(Buffs, AsManyStacksAsCountedAlsoWorkAsSoMany) {
  addBuff(kFirst, "Lasttime: -1, condition: [{type: 6}]",
          "effectKind: 30, effectType: [9001], effectChangeType: 1, effectValue: [3]");
  enter();
  give(kFury), give(kFury), give(kFury);
  give(kFirst);
  run(0.1);
  ASSERT_EQ(attack(), 160);
  buffs().SendTriggerEvent(TriggerBuffType::Crited);
  run(0.1);
  EXPECT_EQ(buffs().GetBuffById(kFury)->m_buffStackCount(), 1);
  EXPECT_EQ(attack(), 120);
}

// The row allows one stack, but kind 30 asks for more at each firing. Such a request must not
// restart the effect, or a bonus of one second would go on for as long as blows keep coming.
TEST_F(Buffs, MoreStacksThanTheRowAllowsDoNotBeginAnewEachTime) {
  constexpr int kToTwo = 7002, kAsCounted = 7003;
  addBuff(kFirst, "Lasttime: -1, buffpile: 1", concat(kTenMoreAttack, "duration: 1000"));
  for (const int id : {kToTwo, kAsCounted})
    addBuff(id, "Lasttime: -1, condition: [{type: 4}]",
            concat("effectKind: 30, effectType: [7000], effectChangeType: 1, effectValue: [", id - kFirst, "]"));
  enter();
  int blow = 0;
  for (const int id : {kToTwo, kAsCounted}) {
    give(kFirst), give(id);
    run(0.1);
    EXPECT_EQ(attack(), 110);
    for (int firing = 0; firing < 5; ++firing) {
      // Each event carries a new blow number, so none can be taken for a repetition of the one
      // before.
      for (int i = 0; i < 3; ++i) buffs().SendTriggerEvent(TriggerBuffType::Attacked, {++blow, 0, 0});
      run(0.25);
    }
    // Five firings of 0.25 seconds after the first 0.1 make 1.35 seconds, past the single second
    // the effect may last. Had any firing begun it anew, attack would still be above 100.
    EXPECT_EQ(attack(), 100) << id;
    buffs().ClearAllBuff();
  }
}

// A buff with a condition stays on the hero and waits, while its firing puts a separate copy to
// work. The copy has the same id, so each stacktype from 0 to 4 must leave both in place, also at
// the second firing.
TEST_F(Buffs, AFiredCopyStandsBesideTheBuffThatWaits) {
  constexpr int kStackTypes = 5;
  for (int type = 0; type < kStackTypes; ++type)
    addBuff(
        kFirst + type,
        concat("Lasttime: -1, area: {centerType: 0, type: 1, attr: [4000]}, condition: [{type: 6}], stacktype: ", type),
        concat(kTenMoreAttack, "duration: -1"), "[3]");
  enter();
  for (int type = 0; type < kStackTypes; ++type) {
    SCOPED_TRACE(type);
    give(kFirst + type);
    for (int firing = 0; firing < 2; ++firing) {
      buffs().SendTriggerEvent(TriggerBuffType::Crited);
      run(0.1);
      // At least 110 rather than exactly, because depending on the stacktype the second firing may
      // add to the first.
      EXPECT_GE(attack(), 110);
      // A pointer to a member works as the predicate here, since the algorithm applies it through
      // each element's pointer.
      EXPECT_TRUE(std::ranges::any_of(buffs().BuffList(), &Buff::m_isTriggerBuff));
    }
    buffs().ClearAllBuff();
  }
}

// Renews a buff again and again, once by itself and once by another row of its group. Attack must
// read 110 throughout: 100 would be a gap between the old and the new, 120 an overlap of both.
TEST_F(Buffs, WhatIsRenewedAsItRunsOutStandsOn) {
  addBuff(kFirst, "Lasttime: 500, stacktype: 3", concat(kTenMoreAttack, "duration: -1"));
  addBuff(kSecond, "Lasttime: 500, buffgroup: 1, buffgrouplevel: 2", concat(kTenMoreAttack, "duration: 500"));
  addBuff(kSecond + 1, "Lasttime: 500, buffgroup: 1, buffgroupstacktype: 3", concat(kTenMoreAttack, "duration: 500"));
  enter();
  for (const auto& [id, renewedBy, pause] : {std::tuple{kFirst, kFirst, 15}, std::tuple{kSecond, kSecond + 1, 10}}) {
    give(id);
    for (int frames = 1; frames <= 90; ++frames) {
      // Steps and checks frame by frame, because a gap of a single frame would slip through a
      // longer run.
      frame();
      if (frames % pause == 0) give(renewedBy);
      ASSERT_EQ(attack(), 110) << id << " after " << frames;
    }
    buffs().ClearAllBuff();
  }
}

// The second number in effectType limits the clearing to buffs of the clearer's own source. The
// delay of 300 ms lets that source be destroyed before the clearing happens, and a missing source
// must not be taken to match everyone: the hero's own fury stays, at 120.
TEST_F(Buffs, AClearingOfItsOwnSourceSparesOthersWhenThatHasGone) {
  addBuff(kFirst, "Lasttime: -1", "effectKind: 16, effectType: [9001, 1], delayTime: 300, duration: -1");
  enter();
  SceneActor* soldier = dummy();
  give(kFury);
  give(kFirst, soldier);
  GameActorMgrHelper::Instance()->Destroy(soldier->m_SerialID, true);
  run(0.5);
  EXPECT_EQ(attack(), 120);
}

// ---- Time

TEST_F(Buffs, EffectsRunOnWithinAnInterval) {
  const struct {
    const char *buff, *effect;
    /// In the middle of each fifth of a second.
    List<int> attack;
  } cases[] = {
      {"interval: 600, condition: [{type: 20, value: ['1']}]", "duration: 200", {110, 100, 100, 110, 100, 100}},
      {"interval: 600, condition: [{type: 20, value: ['1']}]", "duration: 600", {110, 110, 110, 110, 110, 110}},
      {"interval: 600", "duration: 200", {110, 100, 100, 110, 100, 100}},
      {"interval: 600", "delayTime: 200, duration: 200", {100, 110, 100, 100, 110, 100}},
      // The first cycle begins at once, however young the battle is.
      {"interval: 3600000", "duration: 400", {110, 110, 100, 100, 100, 100}},
  };
  int id = kFirst;
  for (const auto& one : cases) addBuff(id++, concat("Lasttime: -1, ", one.buff), concat(kTenMoreAttack, one.effect));
  enter();
  id = kFirst;
  for (const auto& one : cases) {
    SCOPED_TRACE(concat(one.buff, " ", one.effect));
    give(id++);
    run(0.1);
    List<int> seen;
    // The wait stands in the loop's step, so it follows each sample, and the wait of 0.1 before
    // the loop sets the first one in the middle of its fifth.
    for (; seen.count() < one.attack.count(); run(0.2)) seen.add(attack());
    EXPECT_EQ(seen, one.attack);
    buffs().ClearAllBuff();
  }
}

// The second slow begins while the first has already taken 300 thousandths of the speed. When it
// ends last it must give back the full speed, not the 70 percent it found at its beginning.
TEST_F(Buffs, ASlowEndsWithTheSpeedOfThatMoment) {
  addBuff(kFirst, "Lasttime: -1", "effectKind: 47, effectType: [12], effectValue: [-300], duration: -1");
  addBuff(kSecond, "Lasttime: -1", "effectKind: 21, duration: -1");
  enter();
  const auto speed = [] { return hero()->GetCreatureData()->m_moveSpeed(); };
  const VInt whole = speed();
  give(kFirst), give(kSecond);
  for (const int ending : {kFirst, kSecond}) {
    // Checked before each removal: first with both slows at work, then with the second alone,
    // which must keep the speed under half by itself.
    EXPECT_LT(speed(), whole * VInt::PointFive);
    buffs().RemoveBuffByID(ending);
  }
  EXPECT_EQ(speed(), whole);
}

// The slow is taken away in the middle of the reaction to a blow. Restoring the speed then must
// not disturb that reaction, which has to end within three seconds.
TEST_F(Buffs, ASlowThatEndsDuringAStaggerDoesNotHoldItUp) {
  constexpr int kPush = 20201;
  addBuff(kFirst, "Lasttime: -1", "effectKind: 21, duration: -1");
  enter();
  SceneActor* soldier = dummy();
  Fighter::AddBuff(soldier, kFirst, nullptr);
  strike(hero(), soldier, kPush);
  ASSERT_TRUE(runUntil([&] { return soldier->StateType == ActorStateType::Damage; }, 1));
  // Two frames make sure the stagger is under way when the slow ends.
  run(2 * kFrame);
  buffs(soldier).RemoveBuffByID(kFirst);
  EXPECT_TRUE(runUntil([&] { return isIdle(soldier); }, 3));
}

// Two things stop the animation here, the freeze and a pause of 0.1 seconds. The end of the pause
// must not set the speed back to 1 while the freeze lasts.
TEST_F(Buffs, AFrozenOneStandsStillThoughHisHitStopEnds) {
  addBuff(kFirst, "Lasttime: -1", "effectKind: 6, duration: -1");
  enter();
  const auto speed = [] { return hero()->viewComponent->m_animationComponent->m_AnimationContext()->AnimSpeed(); };
  give(kFirst);
  hero()->HandlePauseAnimation(VInt(0.1f));
  run(0.3);
  EXPECT_EQ(speed(), 0);
  buffs().RemoveBuffByID(kFirst);
  run(0.1);
  EXPECT_EQ(speed(), 1);
}

// Removes each of two lengthening buffs in turn. What remains must be the promise of the one still
// there: 2 seconds when the first goes, 1 when the second goes, and nothing once both are gone.
TEST_F(Buffs, OfTwoThatLengthenLaterBuffsTheOneThatStaysKeepsItsPromise) {
  const char* const lengthens = "effectKind: 41, effectChangeType: 1, effectType: [3, 1], duration: -1, effectValue: ";
  addBuff(kFirst, "Lasttime: -1", concat(lengthens, "[1000]"));
  addBuff(kFirst + 1, "Lasttime: -1", concat(lengthens, "[2000]"));
  enter();
  // A reference, so each check below reads the present value and not the one from before the
  // buffs.
  const VInt& promised = hero()->attributeComponent->m_addBuffTime.m_time;
  for (const int ending : {0, 1}) {
    give(kFirst);
    give(kFirst + 1);
    buffs().RemoveBuffByID(kFirst + ending);
    EXPECT_EQ(promised, VInt(2 - ending));
    buffs().ClearAllBuff();
    EXPECT_EQ(promised, VInt::zero);
  }

  // The key under which a cooldown is kept holds both the buff and the actor. Equal pairs must
  // compare equal, and the same buff with another actor must not.
  const BuffComCDData key{kFirst, hero()};
  EXPECT_EQ(key, (BuffComCDData{kFirst, hero()}));
  EXPECT_NE(key, (BuffComCDData{kFirst, nullptr}));
}

// A limit is not a sum, so ending one buff cannot simply subtract its value. With limits 1 and 2
// the one that stays must hold: 3 - 1 = 2 after the first ends, 3 - 2 = 1 after the second.
TEST_F(Buffs, OfTwoLimitsOfDamageTheOneThatStaysHolds) {
  for (const int limit : {1, 2})
    addBuff(kFirst + limit, "Lasttime: -1",
            concat("effectKind: 47, effectChangeType: 1, effectType: [92], duration: -1, effectValue: [", limit, "]"));
  enter();
  const auto limit = [] {
    return hero()->GetCreatureData()->GetTotal(CreatureAttributeType::GetDmgUpperLimit).scalari();
  };
  // The value without any limit is read rather than assumed, and must return exactly.
  const int none = limit();
  for (const int ending : {1, 2}) {
    give(kFirst + 1), give(kFirst + 2);
    buffs().RemoveBuffByID(kFirst + ending);
    EXPECT_EQ(limit(), 3 - ending);
    buffs().ClearAllBuff();
    EXPECT_EQ(limit(), none);
  }
}

// Both attributes also get a share from something that is not a buff: a shield gives armour, a
// constant gives rage. Clearing all buffs must take back their share and leave the other.
TEST_F(Buffs, BonusesThatNoBuffHasGivenOutlastThoseOfBuffs) {
  constexpr int kArmour = 55, kRageOfAHit = 30;
  for (const int attribute : {kArmour, kRageOfAHit})
    addBuff(
        kFirst + attribute, "Lasttime: -1",
        concat("effectKind: 47, effectChangeType: 1, effectType: [", attribute, "], duration: -1, effectValue: [5]"));
  addRows("ResConstantList", "- {ID: 2008072, value: 500, symbol: ''}");
  enter();
  const auto armour = [] { return hero()->GetCreatureData()->m_skillSuperArmorDefenseAdd().scalari(); };
  const auto rage = [] { return hero()->GetCreatureData()->m_peerlessAttackAddFix().scalari(); };
  const int plain = rage();
  // Makes sure the constant has really reached the attribute; without it the check that it
  // outlasts the buffs would prove little.
  EXPECT_GE(plain, 500);
  // The shield is known by the number 5, with which it is ended below, and brings 3 of armour.
  // With 5 from the buff that makes 8, then 3 after the clearing, then 0 once the shield ends.
  hero()->HandleAddShield(5, 30, 3);
  give(kFirst + kArmour), give(kFirst + kRageOfAHit);
  EXPECT_EQ(armour(), 8);
  EXPECT_EQ(rage(), plain + 5);
  buffs().ClearAllBuff();
  EXPECT_EQ(armour(), 3);
  EXPECT_EQ(rage(), plain);
  hero()->shieldComponent->ShieldEnd(5);
  EXPECT_EQ(armour(), 0);
}

// Checks the conversion of a raw row alone: a duration of -1 becomes the greatest value, 1500 ms
// become 1.5 seconds, and the first effectValue is also kept as a share, 250 as 0.25. The list
// keeps the raw numbers, and an empty list reads as zero.
TEST(BuffRecords, AnEffectRowIsCopiedInSecondsAndShares) {
  const auto row = make<ResBuffEffect>();
  row->duration = -1;
  EXPECT_EQ(CBuffEffect(*row).m_duration, VInt::MaxValue);
  EXPECT_EQ(CBuffEffect(*row).m_effectValue, VInt::zero);
  row->duration = 1500;
  row->effectValue = {250, 3};
  const CBuffEffect effect(*row);
  EXPECT_EQ(effect.m_duration, VInt(1.5f));
  EXPECT_EQ(effect.m_effectRadio, VInt(0.25f));
  EXPECT_EQ(effect.m_effectValueList, (List<VInt>{VInt(250), VInt(3)}));
}

// Resistance is in thousandths. At 500 the stun is halved to one second; at 900 it is refused
// altogether, while an endless control given at the same moment still takes hold.
TEST_F(Buffs, ResistanceShortensAndRefusesControlsButNotEndlessOnes) {
  addBuff(kFirst, "Lasttime: -1, bufftype: [10]", "effectKind: 5, effectValue: [1000], duration: -1");
  enter();
  const auto resist = [](int thousandths) { hero()->GetCreatureData()->SetVnVertigoRes(thousandths); };
  resist(500);
  give(kStun);
  EXPECT_EQ(buffs().GetBuffById(kStun)->m_buffRealLastTime(), VInt::One);
  buffs().ClearAllBuff();
  resist(900);
  give(kStun), give(kFirst);
  EXPECT_FALSE(buffs().Constains(kStun));
  EXPECT_EQ(hero()->StateType, ActorStateType::UnControl);

  // A blow ends a stun.
  strike(dummy(), hero(), 20101);
  EXPECT_FALSE(Fighter::IsUnder(hero(), EActorControllState::C_Dizziness));
}

// The soldier who gave the poison is destroyed at once, yet the hero must go on losing health:
// five times 5 in five seconds.
TEST_F(Buffs, PoisonGoesOnAfterItsSourceHasGoneAndKillsOnce) {
  addBuff(kFirst, "Lasttime: -1, condition: [{type: 24, value: ['2']}]", concat(kTenMoreAttack, "duration: -1"));
  enter();
  SceneActor* soldier = dummy();
  const int64_t full = health(hero());
  give(kPoison, soldier);
  GameActorMgrHelper::Instance()->Destroy(soldier->m_SerialID, true);
  run(5);
  EXPECT_EQ(health(hero()), full - 5 * 5);

  give(kFirst);
  SceneActor* dying = spawn(kSoldier, {0, 0, 2});
  // Little enough for the poison to kill within half a second. Health must stop at 0, and the
  // hero's waiting buff, given just before, must fire once for it: 110.
  dying->GetCreatureData()->SetCurrentHP(10);
  Fighter::AddBuff(dying, kPoison, hero());
  run(0.5);
  EXPECT_EQ(health(dying), 0);
  EXPECT_EQ(attack(), 110);
}

// The soldier bears the buff, but its fired effect is meant for his opponents nearby. So his death
// raises the attack of the hero, who does not bear the buff himself.
TEST_F(Buffs, OneThatWaitsForADeathFiresWithIt) {
  addBuff(kFirst, "Lasttime: -1, condition: [{type: 11}], area: {centerType: 0, type: 1, attr: [4000]}",
          concat(kTenMoreAttack, "duration: -1"), "[2]");
  enter();
  SceneActor* soldier = dummy();
  Fighter::AddBuff(soldier, kFirst);
  run(0.3);
  EXPECT_EQ(attack(), 100);
  soldier->GetCreatureData()->SetCurrentHP(0);
  EXPECT_TRUE(runUntil([] { return attack() == 110; }, 2));
}

// The last two numbers of effectType name the buff for a broken shield and the one for a shield
// that ran out. The blow breaks the shield of 10 and brings kShield, whose 200 must be whole: the
// rest of that blow may not eat into it.
TEST_F(Buffs, AShieldBringsOneBuffWhenItBreaksAndAnotherWhenItRunsOut) {
  addBuff(kFirst, "Lasttime: 500",
          "effectKind: 7, effectChangeType: 1, effectType: [0, 0, 9004, 9001], effectValue: [10, 0], duration: -1");
  enter();
  SceneActor* soldier = dummy();
  give(kFirst);
  strike(soldier, hero(), 20101);
  EXPECT_EQ(hero()->GetCreatureData()->m_shieldValue(), VInt(200));
  EXPECT_FALSE(buffs().Constains(kFirst) || buffs().Constains(kFury));
  give(kFirst);
  run(0.7);
  EXPECT_TRUE(buffs().Constains(kFury));
  // The second shield of 10 came on top of the 200 and ran out after 500 ms, so only its own part
  // may have gone.
  EXPECT_EQ(hero()->GetCreatureData()->m_shieldValue(), VInt(200));
}

// Each case gives a waiting buff, makes sure that nothing happens for 0.3 seconds, and then brings
// about the cause.
TEST_F(Buffs, ConditionsFireWhenTheyShouldAndNotBefore) {
  // Still null while the table is built. The causes hold it by reference and look at it when they
  // are called, after enter() has made a soldier possible.
  SceneActor* soldier = nullptr;
  const auto beHit = [&] { strike(soldier, hero(), 20201); };
  const auto cast = [] { hero()->CastSkill("A"); };
  const struct {
    const char* condition;
    Delegate<void()> cause;
  } cases[] = {
      {"type: 2", cast},
      {"type: 3", cast},
      {"type: 32, value: ['2', '0']", cast},
      {"type: 28, value: ['0']", cast},
      {"type: 4", beHit},
      {"type: 37, value: ['3000', '10']", beHit},
      {"type: 12, value: ['9004']", [] { give(kShield); }},
      {"type: 34, value: ['9004']", [] { give(kShield); }},
      {"type: 14, value: ['300']", [] { hero()->GetCreatureData()->SetCurrentHP(600); }},
      {"type: 19, value: ['600']", [] {}},
      {"type: 23, value: ['1']", [] { hero()->RageComponent->SetValue(100); }},
      {"type: 17, value: ['1', '0,4000,45000', '2']",
       [&] {
         dummy({0.5f, 0, 3});
       }},
      {"type: 21, value: ['2']", [&] { strike(soldier, hero(), 10105); }},
      {"type: 22, value: ['7']", [&] { strike(soldier, hero(), 10104); }},
  };
  int id = kFirst;
  for (const auto& one : cases)
    addBuff(id++, concat("Lasttime: -1, condition: [{", one.condition, "}]"), concat(kTenMoreAttack, "duration: -1"));
  enter();
  soldier = dummy();
  id = kFirst;
  for (const auto& one : cases) {
    SCOPED_TRACE(one.condition);
    // The blow or cast of the last case must be over for both, or it could fire the new buff too
    // early or keep the hero from casting.
    ASSERT_TRUE(runUntil([&] { return isIdle(hero()) && isIdle(soldier); }));
    // Earlier blows and casts may have moved either of them, and several causes need the soldier
    // within reach in front of the hero.
    soldier->SetLogicPosition(hero()->GetLogicPosition() + hero()->GetLogicForward() * VInt::Two, true);
    give(id++);
    run(0.3);
    EXPECT_EQ(attack(), 100);
    one.cause();
    // The case of type 19 has an empty cause: its 600 ms simply run out. They are longer than the
    // 0.3 seconds above, so that the check before it still finds 100. For type 14, health of 600
    // is exactly 300 thousandths of 2000.
    EXPECT_TRUE(runUntil([] { return attack() > 100; }, 5));
    buffs().ClearAllBuff();
  }
}

// One swing meets two soldiers. The buff that waits for a hit adds 10 and not 20, and the one that
// waits for the cast reaches both soldiers at a distance of about 2, but neither the one at 8 nor
// the hero, who is not among its targets.
TEST_F(Buffs, ABlowOnManyCountsOnceAndSpreadsAFiredBuffToTheArea) {
  addBuff(kFirst, "Lasttime: -1, condition: [{type: 3}]", concat(kTenMoreAttack, "duration: -1"));
  addBuff(kSecond, "Lasttime: -1, condition: [{type: 2}], area: {centerType: 0, type: 1, attr: [4000]}",
          "effectKind: 26, duration: -1", "[2]");
  enter();
  const SceneActor *left = dummy({-0.7f, 0, 2}), *right = dummy({0.7f, 0, 2}), *far = dummy({0, 0, 8});
  give(kFirst), give(kSecond);
  hero()->CastSkill("A");
  run(0.6);
  EXPECT_LT(std::max(health(left), health(right)), kToughHealth);
  EXPECT_EQ(attack(), 110);
  EXPECT_TRUE(left->attributeComponent->m_isWild && right->attributeComponent->m_isWild);
  EXPECT_FALSE(far->attributeComponent->m_isWild || hero()->attributeComponent->m_isWild);
}

// With changetype 1 a buff goes over to the card that comes in; fury, given without it, ends.
TEST_F(Buffs, OnACardSwitchOneMovesWithItsTimeAndStacksAndAnotherEnds) {
  addBuff(kFirst, "Lasttime: 4000, stacktype: 1, changetype: 1", concat(kTenMoreAttack, "duration: 4000"));
  enter();
  const CardActor* leaving = hero();
  give(kFirst), give(kFirst), give(kFury);
  run(1);
  ASSERT_TRUE(BattleTeamMgr::Instance()->TrySwitchCard(leaving->Rid(), kSwordsman, true));
  ASSERT_TRUE(runUntil([&] { return hero() != leaving; }, 1));
  run(1);
  const int boosted = attack();
  // The card that left may have no buff component any more, so that is asked first.
  EXPECT_TRUE(!leaving->buffComponent || buffs(leaving).BuffList().empty());
  EXPECT_FALSE(buffs().Constains(kFury));
  run(2.2);
  // By now at least 4.2 seconds have passed since the giving, more than the 4 of the row, so the
  // time went on across the switch. A fall of 20 shows that both stacks of 10 had come along.
  EXPECT_EQ(attack(), boosted - 20);
}

// Follows two buffs through one switch. The fired copy of the first must go on working on the new
// card, and the end of the second, caused by the switch, must strike the soldier.
TEST_F(Buffs, OnACardSwitchAFiredBuffGoesOnWorkingAndAnEndStrikesOthers) {
  const char* const around = "area: {centerType: 0, type: 1, attr: [4000]}, ";
  addBuff(kFirst, concat(around, "Lasttime: -1, changetype: 1, condition: [{type: 6}]"), "effectKind: 26, duration: -1",
          "[3]");
  addBuff(kSecond, concat(around, "Lasttime: -1, condition: [{type: 18}]"), "effectKind: 26, duration: -1", "[2]");
  enter();
  const CardActor* leaving = hero();
  const SceneActor* soldier = dummy();
  give(kFirst);
  buffs().SendTriggerEvent(TriggerBuffType::Crited);
  run(0.1);
  // Removes the waiting buff and leaves its fired copy, so that the new card can have its wildness
  // from the copy alone. The Ptr built here is a holder of its own and keeps the buff alive while
  // the list drops its element. The search relies on a waiting buff being there.
  buffs().RemoveBuff(Ptr<Buff>(*std::ranges::find_if(buffs().BuffList(), &Buff::OnlyHandsOn)));
  ASSERT_TRUE(hero()->attributeComponent->m_isWild);
  give(kSecond);
  ASSERT_TRUE(BattleTeamMgr::Instance()->TrySwitchCard(leaving->Rid(), kSwordsman, true));
  ASSERT_TRUE(runUntil([&] { return hero() != leaving; }, 1));
  EXPECT_TRUE(hero()->attributeComponent->m_isWild);
  EXPECT_TRUE(soldier->attributeComponent->m_isWild);
}

// Being hidden and shown again must not free a soldier from a freeze, and a card that has been
// switched out must stay under a buff that was given to it.
TEST_F(Buffs, WhoWasOutOfSightIsStillUnderWhatHisBuffsDo) {
  addBuff(kFirst, "Lasttime: -1, changetype: 3", "effectKind: 25, duration: -1");
  addBuff(kSecond, "Lasttime: -1", "effectKind: 6, duration: -1");
  enter();
  SceneActor* soldier = dummy();
  Fighter::AddBuff(soldier, kSecond);
  soldier->NotifyOutSight();
  soldier->NotifyInSight();
  run(0.3);
  EXPECT_EQ(soldier->StateType, ActorStateType::UnControl);

  const CardActor* card = hero();
  give(kFirst);
  for (const int next : {kSwordsman, kSpearman}) {
    // The Rid of the first card serves for the second switch too, though that card is no longer
    // the one in the fight.
    ASSERT_TRUE(BattleTeamMgr::Instance()->TrySwitchCard(card->Rid(), next, true));
    ASSERT_TRUE(runUntil([&] { return hero()->m_cardID == next && isIdle(hero()); }, 5));
  }
  EXPECT_TRUE(Fighter::IsInvincible(card));
  // buffs() means the third card by now. Removing the buff there must also end the invincibility
  // of the first card, which is off the field.
  buffs().RemoveBuffByID(kFirst);
  EXPECT_FALSE(Fighter::IsInvincible(card));
}

// A revival may come at any stage of the switch that a death sets off. The table goes backwards
// through it, from the successor standing ready to the fallen card still falling, and each time
// the fallen card must become the hero again.
TEST_F(Buffs, AFallenCardRisesWithTheShareOfItsHealth) {
  addBuff(kFirst, "Lasttime: 0", "effectKind: 4, effectValue: [500]");
  enter();
  CardActor* card = hero();
  SceneActor* soldier = dummy();
  const auto stepsIn = [&] { return hero() != card && hero()->StateType == ActorStateType::Skill; };
  const std::pair<const char*, Delegate<bool()>> moments[] = {
      {"the next card stands", [&] { return hero() != card && isIdle(hero()); }},
      {"the next card steps in", stepsIn},
      {"it still falls", [&] { return card->StateType == ActorStateType::Damage; }},
  };
  for (const auto& [when, hasCome] : moments) {
    SCOPED_TRACE(when);
    // The card may still be invincible from its last rise, and then the blow would not kill it.
    ASSERT_TRUE(runUntil([&] { return !Fighter::IsInvincible(card); }));
    card->GetCreatureData()->SetCurrentHP(1);
    strike(soldier, card, 20101);
    ASSERT_TRUE(runUntil(hasCome, 8));
    ASSERT_EQ(health(card), 0);
    Fighter::AddBuff(card, kFirst);
    ASSERT_TRUE(runUntil([&] { return hero() == card && isIdle(card); }, 5));
    // Gives a switch that was already under way the time to show itself; it must not replace the
    // risen card later.
    run(2);
    EXPECT_EQ(hero(), card);
    ASSERT_LT((card->GetPosition() - soldier->GetPosition()).length(), 8);
    // 500 thousandths of a full health of 2000.
    EXPECT_EQ(health(card), 1000);
  }
}

// The revival is fired by the death itself. The card must remain the hero, still count as an enemy
// for the soldier, and not be replaced by a late consequence of its death during the next three
// seconds.
TEST_F(Buffs, WhoRisesAtTheMomentOfHisDeathFightsOn) {
  addBuff(kFirst, "Lasttime: -1, condition: [{type: 11}]", "effectKind: 4, effectValue: [500]");
  enter();
  CardActor* card = hero();
  SceneActor* soldier = dummy();
  give(kFirst);
  card->GetCreatureData()->SetCurrentHP(1);
  strike(soldier, card, 20101);
  ASSERT_TRUE(runUntil([&] { return health(card) == 1000; }, 5));
  ASSERT_TRUE(runUntil([&] { return hero() == card && isIdle(card); }, 5));
  EXPECT_TRUE(GameActorMgr::Instance()->GetEnemys(soldier).contains(card));
  run(3);
  EXPECT_TRUE(hero() == card && isIdle(card));
}

// With all cards in the field at once, a companion who rises must not take over as hero. It has to
// stand in sight, think for itself and be a target again, whether it rises at its death or two
// seconds after it.
TEST_F(Buffs, WhereAllCardsFightOneRisesBesideTheHero) {
  addBuff(kFirst, "Lasttime: -1, condition: [{type: 11}]", "effectKind: 4, effectValue: [500]");
  addBuff(kSecond, "Lasttime: 0", "effectKind: 4, effectValue: [500]");
  enter();
  CardActor* leader = hero();
  CacheLuaVariable::Shared().m_isMultiActorGame = true;
  BattleTeamMgr& teams = *BattleTeamMgr::Instance();
  teams.MultiActorFightInScenes(leader->Rid(), true);
  CardActor* companion = teams.GetCardByCardID(kSwordsman);
  SceneActor* soldier = dummy();
  run(0.5);
  for (const bool risesAtOnce : {true, false}) {
    SCOPED_TRACE(risesAtOnce);
    // The first pass needs the buff before the death that fires it; the second gives its buff
    // after the companion is dead.
    if (risesAtOnce) Fighter::AddBuff(companion, kFirst);
    companion->GetCreatureData()->SetCurrentHP(0);
    if (!risesAtOnce) {
      ASSERT_TRUE(runUntil([&] { return companion->StateType == ActorStateType::Dead; }, 5));
      run(2);
      Fighter::AddBuff(companion, kSecond);
    }
    ASSERT_TRUE(runUntil([&] { return health(companion) > 0 && companion->StateType != ActorStateType::Dead; }, 5));
    run(1);
    EXPECT_EQ(hero(), leader);
    EXPECT_TRUE(leader->IsInSight() && companion->IsInSight());
    EXPECT_TRUE(companion->behaviorComponent->EnableAI());
    EXPECT_TRUE(GameActorMgr::Instance()->GetEnemys(soldier).contains(companion));
    // Removes a revival that could otherwise still be waiting and change the second pass.
    buffs(companion).ClearAllBuff();
  }
}

// Both buffs name the same effect row, so one ring is shown for the two. It must be neither
// doubled by the second nor taken away with the first.
TEST_F(Buffs, TwoShareAnEffectUntilTheLastEnds) {
  addRows("ResBuffFxList", "- {ID: 1, fxName: fx_ring, fxPosition: 3, fxStartTime: -1, fxEndTime: -1}");
  for (const int id : {kFirst, kSecond}) addBuff(id, "Lasttime: -1, buffFx: [1]", "effectKind: -1, duration: -1");
  enter();
  const auto rings = [] { return hero()->gameObject()->componentsInChildren<ActorEffectController>().count(); };
  give(kFirst);
  ASSERT_TRUE(runUntil([&] { return rings() == 1; }, 3));
  give(kSecond);
  buffs().RemoveBuffByID(kFirst);
  run(0.3);
  EXPECT_EQ(rings(), 1);
  buffs().RemoveBuffByID(kSecond);
  run(0.3);
  EXPECT_EQ(rings(), 0);
}

// The id of each buff is used as the fourth screen value and comes back in thousandths, 7.000 or
// 7.001, which tells whose grey is on the screen. After one ends, the value of the other must be
// in force.
TEST_F(Buffs, OfTwoGreyScreensTheOneThatStaysIsSeen) {
  for (const int id : {kFirst, kSecond})
    addBuff(id, "Lasttime: -1",
            concat("effectKind: 50, screentype: 1, screenValue: [255, 255, 255, ", id, "], duration: -1"));
  enter();
  const auto& screen = SceneShaderController::Shared();
  for (const int ending : {kFirst, kSecond}) {
    give(kFirst), give(kSecond);
    buffs().RemoveBuffByID(ending);
    EXPECT_TRUE(screen.EnableSceneGray);
    EXPECT_EQ(screen.sSceneGrayParam.w, (ending == kFirst ? 7.001f : 7.f));
    buffs().ClearAllBuff();
    EXPECT_FALSE(screen.EnableSceneGray);
  }
}

// The soldier exists before his model does. An effect that begins in that time must be held back
// and appear, once, when the model is there.
TEST_F(Buffs, WhatComesBeforeTheModelIsShownWithIt) {
  addRows("ResBuffFxList", "- {ID: 1, fxName: fx_ring, fxPosition: 3, fxStartTime: -1, fxEndTime: -1}");
  addBuff(kFirst, "Lasttime: -1, buffFx: [1]", "effectKind: -1, duration: -1");
  enter();
  SceneActor* soldier = create(kSoldier, {0, 0, 3});
  ASSERT_FALSE(soldier->gameObject());
  Fighter::AddBuff(soldier, kFirst);
  EXPECT_TRUE(runUntil(
      [&] {
        return soldier->gameObject() &&
               soldier->gameObject()->componentsInChildren<ActorEffectController>().count() == 1;
      },
      5));
}

// Goes through every number up to the last effect kind and condition with rows that carry no
// parameters. They must neither stop the game nor stay beyond their 100 ms.
TEST_F(Buffs, EveryKindBearsARowWithoutParametersAndAClearingOfItself) {
  constexpr int kLastCondition = 39, kConditions = 7100;
  // Taken from the enumeration, so new kinds are covered without a change here, provided the last
  // member has the highest value. The kinds take the ids from 7000 and the conditions those from
  // 7100, so there is room for a hundred kinds.
  const auto kLastKind = static_cast<int>(enumerationOf(BuffEffectType{}).members().back().value);
  for (int kind = 0; kind <= kLastKind; ++kind) addBuff(kFirst + kind, "Lasttime: 100", concat("effectKind: ", kind));
  for (int type = 0; type <= kLastCondition; ++type)
    addBuff(kConditions + type, concat("Lasttime: 100, condition: [{type: ", type, "}]"), "effectKind: -1");
  // A buff that grants immunity to itself. It has no end of its own, so the list can be empty
  // below only if it has cleared itself, and its immunity must then be gone too.
  addBuff(7200, "Lasttime: -1", "effectKind: 9, effectType: [7200], duration: -1");
  enter();
  for (int kind = 0; kind <= kLastKind; ++kind) give(kFirst + kind);
  for (int type = 0; type <= kLastCondition; ++type) give(kConditions + type);
  give(7200);
  run(0.5);
  EXPECT_TRUE(buffs().BuffList().empty());
  EXPECT_FALSE(buffs().CheckImmune(*TableHelper::GetResBuff(7200)));
  using testing::HasSubstr;
  // Rows without parameters may be complained about, but only in these three ways; any other error
  // is a failure.
  for (const std::string& error : TestStage::takeErrors())
    EXPECT_THAT(error, testing::AnyOf(HasSubstr("needs a number"), HasSubstr("id:0"), HasSubstr("DAMAGE TAB")));
}

}  // namespace

}  // namespace brelm
