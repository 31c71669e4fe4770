#include "actors/components/ActorAttributeComponent.h"
#include "actors/containers/NPCActorContainer.h"
#include "actors/creation/ActorCreators.h"
#include "actors/registry/RegistryStage.h"
#include "map/MapDatas.h"
#include "sdk/account/CAccMgr.h"

using namespace brelm;

namespace {

struct CampsTest : RegistryStage {
  /// The camps that may attack it, by their numbers.
  static std::string attackersOf(SceneActor* actor) {
    std::string camps;
    for (int camp = 0; camp < static_cast<int>(CampType::Num); ++camp) {
      if (actors().GetEnemys(static_cast<CampType>(camp)).contains(actor)) camps += concat(camp);
    }
    return camps;
  }
};

TEST_F(CampsTest, TheEnemyListsFollowCampDeathAndRevival) {
  enter();
  SceneActor* soldier = create(kSoldier);
  // Indexed by the soldier's own camp, with the camps that may attack it as digits: in camp 0 it
  // is a target for 1, 2 and 5, in camp 1 for nobody.
  const char* const attackers[] = {"125", "", "015", "2", "", "02"};
  for (int camp = 0; camp < static_cast<int>(CampType::Num); ++camp) {
    soldier->SetAttrCompCamp(static_cast<CampType>(camp));
    EXPECT_EQ(attackersOf(soldier), attackers[camp]) << camp;
    EXPECT_EQ(std::ranges::count(actors().GetAllActors(), soldier), 1);
  }
  // Takes the soldier off the target lists without destroying it, so GetAllEnemys still knows it.
  // The soldier is in the last camp at this point, whose attackers "02" come back below.
  actors().HandleEnemyList(false, CampType::DragonCamp, soldier);
  EXPECT_EQ(attackersOf(soldier), "");
  EXPECT_TRUE(actors().GetAllEnemys(hero()).contains(soldier));
  actors().HandleEnemyList(true, CampType::DragonCamp, soldier);
  EXPECT_EQ(attackersOf(soldier), "02");

  // One who has become invulnerable does not stay behind as a target, nor a destroyed one in this frame's list.
  soldier->attributeComponent->IgnoreDamage = true;
  soldier->SetAttrCompCamp(CampType::RedCamp);
  EXPECT_EQ(attackersOf(soldier), "");
  EXPECT_TRUE(actors().GetAllEnemys(hero()).contains(soldier));
  helper().Destroy(soldier->m_SerialID, true);
  EXPECT_THAT(actors().GetAllEnemys(hero()), testing::IsEmpty());
}

TEST_F(CampsTest, APointOfTheMapDecidesTheCamp) {
  enter();
  CAccMgr::Instance()->Camp = PvpCamp::Blue;
  // Camp 0 leaves the choice to the monster and the type of its point: the soldier is red as a
  // monster and green as an NPC. Another number overrides this, so monster 205 turns from green to
  // red with camp 1.
  const struct {
    int monster;
    PointType type;
    int camp;
    CampType expected;
  } cases[] = {
      {kSoldier, PointType::PT_Monster, 0, CampType::RedCamp},   {kSoldier, PointType::PT_NPC, 0, CampType::GreenCamp},
      {205, PointType::PT_Monster, 0, CampType::GreenCamp},      {205, PointType::PT_Monster, 1, CampType::RedCamp},
      {kSoldier, PointType::PT_Monster, 2, CampType::GreenCamp}, {kWind, PointType::PT_Trap, 2, CampType::BlueCamp},
  };
  for (const auto& one : cases) {
    const auto point = pointOf(one.monster, {0, 0, 3}, one.type);
    point->m_camp = one.camp;
    // The difference of the pointers is the index of the case, printed when it fails.
    EXPECT_EQ(helper().InitNewMonster(point)->attrCompCamp(), one.expected) << &one - cases;
  }
  EXPECT_EQ(create(kSoldier, {}, PointType::PT_Player), nullptr);
  SceneActor* tower = create(kBuilding);
  EXPECT_THAT(actors().GetBuildings(), testing::ElementsAre(tower));
}

TEST_F(CampsTest, AnAllyWhoIsTheHeroHimselfGivesWayToAStandIn) {
  addRows("ResScenarioBasicList", "- {ID: {id: 9, level: 1}, typeParam: [0, 0, 1]}");
  addRows("ResScenarioList_1", "- {ID: {id: 9, level: 1}, monsterlevel: 1, exchangeAssistId: 205}");
  enter();
  actors().EnableAI = false;
  MapDatas::Instance()->GetCurrentReqMap()->m_mapItemList.add(pointOf(kSpearman, {2, 0, 0}, PointType::PT_NPC));
  // The point was added after the map had been entered, so the points have to be sorted in again
  // before the ally is made.
  MapDatas::Instance()->InitReqMapItem();
  helper().InitAssistNPC();
  ASSERT_EQ(actors().GetActorsByMonsterID(205).count(), 1);
  SceneActor* standIn = actors().GetActorsByMonsterID(205)[0];
  SceneActor* ally = actors().GetActorsByMonsterID(kSpearman).back();
  ASSERT_TRUE(waitForModel(standIn));
  EXPECT_TRUE(ally->IsForceHide());
  EXPECT_EQ(standIn->CurrentHP(), ally->CurrentHP());

  // A value that neither of them had by itself, to show that the life is carried back along with
  // the place.
  standIn->GetCreatureData()->SetCurrentHP(50);
  actors().npcActorContainer->RestoreAssistNPC(hero()->m_SerialID);
  ASSERT_TRUE(waitForModel(ally));
  EXPECT_TRUE(standIn->IsForceHide());
  EXPECT_FALSE(ally->IsForceHide());
  EXPECT_EQ(ally->CurrentHP(), VInt(50));
  EXPECT_NEAR(Vector3::distance(ally->GetPosition(), standIn->GetPosition()), 0, 0.1f);
}

}  // namespace
