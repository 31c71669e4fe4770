/*
 * The first two tests work on a bare CreatureData and pin down its arithmetic: how a total comes
 * out of its slots, and when a change of health is reported. The others start the client and build
 * MonsterData from its three sources, which are an id with a level, a card sent by the server, and
 * another monster's data. The expected numbers depend on the game's tables, so a change of balance
 * there shows up here.
 */
#include "actors/data/MonsterData.h"

#include <gmock/gmock.h>

#include "actors/data/MonsterCreatureTemplateMgr.h"
#include "client/ClientStage.h"
#include "schema/enums/CardTeamType.h"
#include "schema/wire/shared_cards.h"

using namespace brelm;

namespace {

using Attribute = CreatureAttributeType;
using Slot = CreatureAttributeValueType;

TEST(CreatureDataTest, TheTotalFollowsTheFormulaUntilItIsWrittenItself) {
  CreatureData data;
  // (1000 + 200) * 1.5 = 1800: the effect is added before the scale is applied.
  data.SetValue(Attribute::MaxHP, Slot::Original, VInt(1000));
  data.AddAttrValue(Attribute::MaxHP, Slot::BuffEffect, VInt(200));
  data.SetValue(Attribute::MaxHP, Slot::BuffScale, 1.5f);
  EXPECT_EQ(data.m_maxHP(), VInt(1800));
  // Adding to the total changes the stored result itself, 1800 + 100 = 1900.
  data.AddAttrValue(Attribute::MaxHP, Slot::Total, VInt(100));
  EXPECT_EQ(data.m_maxHP(), VInt(1900));
  // A change of another slot works the total out anew, 1000 * 1.5 = 1500, and the 100 added by
  // hand is lost.
  data.MinusAttrValue(Attribute::MaxHP, Slot::BuffEffect, VInt(200));
  EXPECT_EQ(data.m_maxHP(), VInt(1500));
  EXPECT_THROW(data.GetTotal(Attribute::TypeStore), IndexOutOfRange);
}

TEST(CreatureDataTest, HealthIsToldOnceItIsStoredAndReadsHalvesAsEven) {
  CreatureData data;
  List<int64_t> told;
  // The handler reads the value back from the data, so it has to be stored before the call.
  data.m_onHPChanged = [&] { told.add(data.m_currentHP()); };
  // A half goes to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4.
  data.SetCurrentHPVint(VInt(2.5f));
  data.SetCurrentHPVint(VInt(3.5f));
  // Writing the slot directly does not call the handler, so 9 is missing from the list.
  data.SetValue(Attribute::CurrentHP, Slot::Total, VInt(9));
  EXPECT_THAT(told, testing::ElementsAre(2, 4));
}

struct MonsterDataTest : ClientStage, testing::Test {
  // A failed assertion here makes gtest skip the test's body, which could not read the tables
  // without a client.
  void SetUp() override { ASSERT_TRUE(start()); }
  void TearDown() override { EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty()); }

  static Ptr<FightAttr> attribute(int id, int value) {
    const auto given = make<FightAttr>();
    given->id = id;
    given->val = value;
    return given;
  }
};

TEST_F(MonsterDataTest, AMonsterHasItsShareOfTheValuesOfItsLevel) {
  const MonsterData archer(202, 1), veteran(202, 6);
  EXPECT_EQ(archer.m_currentHP(), 210);
  EXPECT_EQ(veteran.m_currentHP(), 315);
  EXPECT_EQ(archer.m_moveSpeed(), VInt(3));
  // A column that is 0 leaves the default.
  EXPECT_EQ(archer.m_VnFastSpeed(), VInt(1.3f));
  EXPECT_EQ(archer.m_fight, 21 + 2 * 24 + 5);
  EXPECT_EQ(archer.m_minAttackDistance, VInt(4));
}

TEST_F(MonsterDataTest, TheServerGivesACardAllButItsLocalAttributes) {
  cardItem card;
  card.id = 101;
  card.level = 1;
  card.attrs = {attribute(1, 5000), attribute(2, 70), attribute(44, 250), attribute(12, 99), attribute(6, 1)};
  // This list has the last word over the card: attack is 70 on the card and 80 here.
  const MonsterData::FightAttrs overall{attribute(2, 80)};
  const MonsterData data(101, card, &overall);
  EXPECT_EQ(data.m_currentHP(), 5000);
  EXPECT_EQ(data.m_physicalAttack(), VInt(80));
  // The ratio is sent in thousandths, 250 for 0.25.
  EXPECT_EQ(data.GetTotal(Attribute::CritRatio), VInt(0.25f));
  EXPECT_EQ(data.m_moveSpeed(), VInt(6));

  // Somebody who is only seen must not be dead.
  card.attrs.clear();
  // With no attributes on the card and no overall list, health comes out as 1 and not 0.
  EXPECT_EQ(MonsterData(101, card, nullptr).m_currentHP(), 1);
}

TEST_F(MonsterDataTest, AStandInFightsLikeTheOriginalAndIsBornAlive) {
  const MonsterData boss(203, 1);
  MonsterData standIn(201, 1);
  // Id and weapon remain those of 201, while quality and health come from the boss. Current health
  // and body value are set as well, not just their maxima.
  standIn.CopyFromData(boss);
  EXPECT_EQ(standIn.m_ID, 201);
  EXPECT_EQ(standIn.m_weaponID, 201);
  EXPECT_EQ(standIn.m_quality, 5);
  EXPECT_EQ(standIn.m_currentHP(), 3000);
  EXPECT_EQ(standIn.m_currentPABodyValue(), boss.m_maxPABodyValue());
}

}  // namespace
