#include "client/MapStage.h"

using namespace brelm;

namespace {

TEST(Maps, TheHeroStandsInTheYard) {
  MapStage map;
  map.enter();
  EXPECT_EQ(map.hero()->m_cardID, MapStage::kSpearman);
  EXPECT_NEAR(map.spawn(MapStage::kSoldier, {1, 0, 3})->GetPosition().z, 59, 0.1);
  map.run(1);
}

TEST(Maps, FromTheCityIntoTheDungeonAndBack) {
  MapStage map;
  for (const int id : {MapStage::kCity, MapStage::kDungeon, MapStage::kCity}) {
    map.enter(id);
    map.run(1);
    EXPECT_EQ(map.script("return WrapSys.GetCardActorList().Count").integer(), id == MapStage::kCity ? 1 : 3);
  }
}

}  // namespace
