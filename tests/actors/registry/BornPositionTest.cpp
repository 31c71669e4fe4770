/*
 * Checks where a player's card is born: from the server's text, from position tables by camp, or
 * from the map's points in an arena. The fixture registers the yard as the wanted kind of map
 * before entering it, since the choice depends on that kind; bornBy then starts from position 7,
 * 7, 7, so "700 700 0" means that nothing was changed.
 */
#include "actors/creation/ActorCreators.h"
#include "actors/registry/RegistryStage.h"
#include "sdk/account/CAccMgr.h"

using namespace brelm;

namespace {

struct BornPositionTest : RegistryStage {
  /// The yard becomes a map of that kind as well.
  void enterAs(const std::string& kind) {
    ASSERT_TRUE(start());
    script(
        concat("local Maps = require 'Maps'; Maps.kinds.", kind, " = {Maps.types.SINGLEDUNGEON}; Account.PlayAlone()"));
    enter();
  }
  static std::string bornBy(const std::string& text, PvpCamp camp = PvpCamp::Red) {
    CreateCardParam param;
    param.m_position = {7, 7, 7};
    param.m_pvpCamp = camp;
    CardCreator::SetPlayerSpecialBornPos(param, text);
    // Position 7 prints as 700, so these are hundredths, cut towards zero.
    return concat(VInt3(param.m_position).x.i / 100, " ", VInt3(param.m_position).z.i / 100, " ",
                  std::lround(param.m_rotation.y));
  }
};

TEST_F(BornPositionTest, TheServersTextHoldsUnlessItIsNoPosition) {
  enterAs("WHEELWAR");
  // The text counts in ten-thousandths: 12345 is 1.2345 and prints as 123, and 900000 is 90
  // degrees.
  EXPECT_EQ(bornBy("12345;0;-20050;900000"), "123 -200 90");
  EXPECT_EQ(bornBy(""), "700 700 0");
  for (const char* bad : {"1;2", "1;x;3"}) {
    EXPECT_EQ(bornBy(bad), "700 700 0");
    EXPECT_EQ(TestStage::takeErrors().size(), 1u);
  }
}

TEST_F(BornPositionTest, TheTablesGiveWholeMetresByCamp) {
  addRows("ResAreaTransPosList", "- {ID: {id: 17, index: 1, group: 1}, poslib: 5}");
  addRows("ResPlayPosLibList", "- {ID: {id: 5, idx: 1}, pos_x: 15000, pos_z: 39999, pos_r: 1800000}");
  enterAs("PVP_PK1V1");
  TestStage::takeErrors();  // The yard's own team is of no camp.
  // Here fractions are dropped: 1.5 becomes 1 and 3.9999 becomes 3.
  EXPECT_EQ(bornBy(""), "100 300 180");
  EXPECT_EQ(bornBy("", PvpCamp::Blue), "700 700 0");
  EXPECT_EQ(TestStage::takeErrors().size(), 1u);
}

TEST_F(BornPositionTest, AnArenaHasThreePointsForEachSide) {
  enterAs("ARENA");
  const auto pointFor = [](int count, bool isOwn, int idx) {
    CardCreator::Points points;
    while (points.count() < count) points.add(make<ReqMapItem>());
    CreateCardParam param;
    param.m_rid = CAccMgr::Instance()->RID + (isOwn ? 0 : 1);
    return points.indexOf(CardCreator::GetPlayerMapItem(points, param, 0, idx));
  };
  // Own players use points 0 to 2 and others 3 to 5; an index past 2 is held at 2. With just two
  // points, both indices fall back to the first.
  EXPECT_EQ(pointFor(6, true, 1), 1);
  EXPECT_EQ(pointFor(6, true, 3), 2);
  EXPECT_EQ(pointFor(6, false, 1), 4);
  EXPECT_EQ(pointFor(6, false, 3), 5);
  EXPECT_EQ(pointFor(2, true, 2), 0);
  EXPECT_EQ(pointFor(2, true, 3), 0);
}

}  // namespace
