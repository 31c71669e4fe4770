/*
 * Applies stacked adjustment rows to a damage or a skill record and compares the result with
 * values worked out by hand. Each test first adds its table rows and then starts the client, since
 * records and adjustors are built from those tables. Three tests drive an adjustor directly
 * through the fixture's helpers. The last goes through the hero's own adjustments and the combo
 * manager, where borrowed combos are kept and handed out again.
 */
#include "actors/components/ActorAttributeComponent.h"
#include "client/Player.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/CHard.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/adjustments/SkillAdjustData.h"
#include "combat/skills/adjustments/SkillAdjustor.h"
#include "combat/skills/adjustments/SkillAdjustorMgr.h"
#include "combat/skills/combos/AttackComboMgr.h"
#include "combat/summons/bullets/Bullet.h"
#include "schema/tables/damage.h"
#include "schema/tables/skills.h"

namespace brelm {

namespace {

struct Adjustments : testing::Test, Player {
  /// Ids with their stacks.
  using Stacks = std::initializer_list<std::pair<int, int>>;

  // Collects the ids in list order, then changes the target in place and returns the same pointer.
  // The order counts: between equal priorities the id listed first wins.
  template <class Adjustor, class Target>
  static Ptr<Target> adjusted(Ptr<Target> target, Stacks stacks) {
    Adjustor adjustor;
    for (const auto& [id, count] : stacks) adjustor.AddSkillAdjust(id, count, 0);
    adjustor.ApplySkillAdjust(*target);
    return target;
  }
  static Ptr<CDamageInfo> damageWith(Stacks stacks) {
    return adjusted<SkillDamageAdjustor>(make<CDamageInfo>(1), stacks);
  }
  static Ptr<CSkill> skillWith(Stacks stacks) {
    return adjusted<SkillDisplayAdjustor>(make<CSkill>(10101, 1, 1, 0), stacks);
  }
};

TEST_F(Adjustments, GroupsAreWrittenInTheOrderReplaceAddMultiply) {
  // Lengths are in thousandths, so the unadjusted radius is 2.
  addRows("ResDamageList", R"(- {ID: 1, DamageScopeType: 1, DamageScopeParam1: 2000,
   param: [{coef: [0, 0]}, {coef: [0, 0]}]})");
  addRows("ResDamageAdjustList", R"(
- {ID: 1, adjustType: 2, adjustGroupType: 2, DamageScope: {Param1: 1500}}
- {ID: 2, adjustType: 1, adjustGroupType: 1, DamageScope: {Param1: 500, Param2: 30}, DamageSuperArmorLevel: 2}
- {ID: 3, adjustType: 3, adjustGroup: 7, adjustGroupPri: 1, DamageScope: {Type: 2, Param1: 1000, Param2: 90}}
- {ID: 4, adjustType: 3, adjustGroup: 7, adjustGroupPri: 1, DamageScope: {Type: 1, Param1: 4000}}
- {ID: 5, adjustType: 3, adjustGroup: 7, adjustGroupPri: 2, DamageScope: {Type: 1, Param1: 5000}}
- {ID: 6, adjustType: 1, adjustGroup: 7, DamageScope: {Param1: 9000}}
- {ID: 7, adjustType: 3, adjustGroupType: 1, DamageScope: {Type: 1, Param1: 9000}})");
  ASSERT_TRUE(start());
  const auto radiusWith = [](Stacks stacks) { return damageWith(stacks)->m_damageScopeParam1.scalar(); };
  // Each stack multiplies again: 2 * 1.5 * 1.5 = 4.5.
  EXPECT_FLOAT_EQ(radiusWith({{1, 2}}), 4.5f);
  // Row 3 replaces 2 by 1, two stacks of row 2 add 0.5 each, and row 1 multiplies by 1.5: (1 + 1)
  // * 1.5 = 3. Listing the multiplier first changes nothing.
  EXPECT_FLOAT_EQ(radiusWith({{1, 1}, {2, 2}, {3, 1}}), 3);
  EXPECT_FLOAT_EQ(radiusWith({{3, 1}, {4, 1}}), 1) << "of equal priorities the first";
  // Row 5 wins group 7 by its higher priority. Its three stacks still write 5 once, and id 99,
  // which has no row, is passed over.
  EXPECT_FLOAT_EQ(radiusWith({{3, 1}, {5, 3}, {99, 1}}), 5);
  EXPECT_EQ(damageWith({{2, 3}})->m_nSuperArmorLevel, 6);
  // A circle's second number is a length, a sector's an angle.
  EXPECT_FLOAT_EQ(damageWith({{2, 1}})->m_damageScopeParam2.scalar(), 0.03f);
  // Row 3 turns the circle into a sector before row 2 adds, so both numbers count as degrees: 90 +
  // 30 = 120.
  EXPECT_FLOAT_EQ(damageWith({{2, 1}, {3, 1}})->m_damageScopeParam2.scalar(), 120);

  // Row 6 adds within a group that row 3 has claimed for replacing, and row 7 pairs replacing with
  // another group type. Both are reported and dropped, so the 1 of row 3 stands.
  EXPECT_FLOAT_EQ(radiusWith({{3, 1}, {6, 1}, {7, 1}}), 1);
  using testing::HasSubstr;
  EXPECT_THAT(TestStage::takeErrors(), testing::ElementsAre(HasSubstr("id0:3 id1:6"), HasSubstr("互斥 id:7")));
}

TEST_F(Adjustments, ADamageTakesCoefficientGuardWearStaggersAndTriggers) {
  addRows("ResDamageList", R"(- {ID: 1, Formula: 1, param: [{formula: 1, coef: [0, 1000]}, {formula: 1, coef: [0, 0]}],
   blockBreakProportion: 400, small: {HardType: 1, HardHTime: 500}, middle: {HardType: 1, HardHTime: 500}})");
  addRows("ResDamageAdjustList", R"(
- {ID: 1, adjustType: 2, param: [{formula: 1, coef1: 1500}], SkillAngerBase: 1000, blockBreakProportion: 1500}
- {ID: 2, adjustType: 3, small: {HardType: 2, HardHTime: 900}, middle: {HardHTime: 900}}
- {ID: 3, adjustType: 4, adjustGroupType: 3, trigger: [{Type: 1, strParam: Q}], Buff: [{id: 9001, During: 500}]})");
  ASSERT_TRUE(start());
  const auto plain = damageWith({}), changed = damageWith({{1, 1}, {2, 1}, {3, 2}});
  // With a coefficient of zero the comparison below would hold whatever the factor.
  ASSERT_GT(plain->m_damageCoef, VInt::zero);
  EXPECT_EQ(changed->m_damageCoef, plain->m_damageCoef * 1.5f);
  EXPECT_EQ(changed->m_blockBreakProportion, 600);
  EXPECT_EQ(changed->m_smallHard->m_hardHRime, VInt(0.9f));
  // The replacing row gives the middle stagger no HardType, so its 900 is ignored and the 500 of
  // the damage row stays.
  EXPECT_EQ(changed->m_middleHard->m_hardHRime, VInt(0.5f));
  // Two stacks of row 3 append its trigger and its buff twice.
  ASSERT_EQ(changed->m_triggers.count(), 2);
  EXPECT_EQ(changed->m_triggers[1].m_tID, 1);
  ASSERT_EQ(changed->m_buffList.count(), 2);
  EXPECT_EQ(changed->m_buffList[1].m_duration, VInt(0.5f));
}

TEST_F(Adjustments, ASkillTakesAttacksBuffsAndBullets) {
  addRows("ResSkillDisplayList",
          R"(- {ID: 10101, Attack: [{ID: 10101, Time: [1, 2], RepeatTime: 1}], Buff: [{id: 9001, During: 2000}],
   BulletID: [20202], BulletShotInterval: [1000], BulletRepeatTimes: [2]})");
  addRows("ResSkillDisplayAdjustList", R"(
- {ID: 1, adjustType: 1, adjustGroup: 5, adjustGroupType: 1, Attack: [{RepeatTime: 1}], Buff: [{id: 9001, During: 1}]}
- {ID: 2, adjustType: 1, adjustGroup: 5, adjustGroupType: 1, Attack: [{RepeatTime: 2}]}
- {ID: 3, adjustType: 3, Attack: [{ID: 10102, Time: [1]}, {ID: 77}, {ID: 10103, Time: [2]}], Buff: [{id: 9002, During: 3000}]}
- {ID: 4, adjustType: 2, adjustGroupType: 2, BulletID: [0], BulletShotInterval: [1500]}
- {ID: 5, adjustType: 3, BulletID: [99998]})");
  ASSERT_TRUE(start());
  // Rows of one group that both add are summed: 1 from the skill, 1 from row 1, and 2 for each of
  // two stacks of row 2.
  EXPECT_EQ(skillWith({{1, 1}, {2, 2}})->m_attckedInfoList[0]->m_repeatTime, 1 + 1 + 2 * 2);
  const auto replaced = skillWith({{1, 1}, {3, 1}});
  ASSERT_EQ(replaced->m_attckedInfoList.count(), 2) << "one has no damage row";
  EXPECT_EQ(replaced->m_attckedInfoList[1]->m_attackedInfoid, 10103);
  // Row 3 puts in a buff of 3 seconds, then row 1 adds its 1 as a whole second, by position and
  // although it names another buff.
  EXPECT_EQ(replaced->m_buffList[0].m_duration, VInt(4));
  // 1000 * 1.5 * 1.5 = 2250.
  EXPECT_EQ(skillWith({{4, 2}})->m_flyBulletList[0]->m_interval, 2250);
  EXPECT_EQ(skillWith({{5, 1}})->m_flyBulletList[0]->m_groupBullets.count(), 3)
      << "a volley that is not there replaces nothing";
}

TEST_F(Adjustments, ACardHasOneComboForEachSetOfThemEvenWhereTheBitsAreTheSame) {
  addRows("ResSkillDisplayAdjustList", R"(
- {ID: 12, adjustType: 1, adjustGroupType: 1, effecttag: "3,x,1", Attack: [{RepeatTime: 2}]}
- {ID: 13, adjustType: 1, adjustGroupType: 1, effecttag: "1", Attack: [{RepeatTime: 5}]})");
  enter();
  SkillAdjustData& own = *hero()->attributeComponent->m_skillAdjustData();
  // Hands the combo back at once, so that the next call may get the same object; the pointer
  // returned stays readable.
  const auto take = [](bool mayAdjust = true) {
    const auto combo = AttackComboMgr::Instance()->GetComobo(hero(), 10104, 10104, 1, 1, kSpearman, false, mayAdjust);
    AttackComboMgr::Instance()->Store(combo);
    return combo;
  };
  const auto repeatsOf = [](const Ptr<CCombo>& combo) { return combo->m_skill->m_attckedInfoList[0]->m_repeatTime; };

  own.AddAdjust(SkillAdjustType::SkillDisplay, 12, 1, 0);
  EXPECT_EQ(repeatsOf(take(false)), 1) << "who only asks adjusts nothing";
  const auto with12 = take();
  EXPECT_EQ(repeatsOf(with12), 3);
  // Without leave to adjust, a combo already adjusted for the present set is still found.
  EXPECT_EQ(take(false), with12);
  EXPECT_EQ(SkillAdjustorMgr::GetAdjustUID(own, *with12), 10'010'104);

  own.RemoveAdjust(SkillAdjustType::SkillDisplay, 12, 1);
  EXPECT_EQ(repeatsOf(take()), 1);
  own.AddAdjust(SkillAdjustType::SkillDisplay, 13, 1, 0);
  // Row 13 yields the same number as row 12 did, so the number alone cannot tell their combos
  // apart. The 6 below, 1 + 5, shows that the combo with 3 is not handed out again.
  EXPECT_EQ(SkillAdjustorMgr::GetAdjustUID(own, *with12), 10'010'104);
  EXPECT_EQ(repeatsOf(take()), 6);
}

}  // namespace

}  // namespace brelm
