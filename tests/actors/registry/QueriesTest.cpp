/*
 * Most of these tests put a few actors at known offsets from the hero and ask the registry for
 * them by group, camp, shape, area, type or id. The offsets decide the expected answers, so moving
 * an actor changes several of them. The first test needs no client and checks the lists that hold
 * actors. The last ones cover the script's side of the registry and the making of cards, teams,
 * pets and statues.
 */
#include "actors/containers/SceneActorList.h"
#include "actors/creation/CardCreateHelper.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/CCard.h"
#include "actors/data/MonsterData.h"
#include "actors/data/SceneCardData.h"
#include "actors/kinds/CollectionActor.h"
#include "actors/kinds/NPCActor.h"
#include "actors/registry/RegistryStage.h"
#include "combat/damage/FilterType.h"
#include "math/geometry/VRect.h"
#include "schema/wire/shared_cards.h"

using namespace brelm;
using testing::ElementsAre;

namespace {

struct QueriesTest : RegistryStage {};

// The plain list takes two actors with the same serial for one. The other list compares the
// objects themselves, so twins can be in it side by side.
TEST(SceneActorList, TellsActorsApartBySerialOrByIdentity) {
  struct Actor {
    int64_t m_SerialID;
  } first{1}, twin{1}, second{2};
  SceneActorList<Actor> bySerial;
  EXPECT_TRUE(bySerial.Add(&first));
  EXPECT_FALSE(bySerial.Add(&twin));
  EXPECT_TRUE(bySerial.Insert(0, &second));
  // The twin was refused, but its serial 1 is enough to take out the first.
  EXPECT_TRUE(bySerial.Remove(&twin));
  EXPECT_THAT(bySerial.GetActorList(), ElementsAre(&second));

  SceneActorListWithHashActor<Actor> byIdentity;
  // The second Add of the first actor has no effect. The order is then second, first, twin, and
  // index 1 is the first actor.
  for (Actor* actor : {&second, &first, &twin, &first}) byIdentity.Add(actor);
  EXPECT_EQ(byIdentity.RemoveAt(1), &first);
  EXPECT_FALSE(byIdentity.Contains(&first));
  byIdentity.Sort([](const Actor* a, const Actor* b) { return a->m_SerialID < b->m_SerialID; });
  EXPECT_THAT(byIdentity.GetActorList(), ElementsAre(&twin, &second));
}

TEST_F(QueriesTest, ActorsAreFoundByGroupAreaShapeAndRank) {
  constexpr int kGroup = 4, kFollower = 205;
  enter();
  // Without their AI the actors stay where they are put, and the distances below hold.
  actors().EnableAI = false;
  SceneActor* const near = spawn(kSoldier, {0, 0, 2});
  SceneActor* const far = spawn(kSoldier, {0, 0, 8});
  SceneActor* const boss = spawn(kBoss, {4, 0, 8});
  SceneActor* const follower = spawn(kFollower, {-2, 0, 0});
  CollectionActor* const chest = helper().CreateBattleFieldCollection(kChest, 7000, far->GetPosition());
  near->GetMonsterData()->m_miniMapGroup = far->GetMonsterData()->m_miniMapGroup = kGroup;
  run(0.5);

  EXPECT_EQ(actors().SearchActorNum(kGroup), 2);
  // The second argument is a range. The near soldier stands 2 from the hero, so 3 reaches it and 1
  // does not.
  EXPECT_EQ(actors().SearchActor(kGroup, 3), near);
  EXPECT_EQ(actors().SearchActor(kGroup, 1), nullptr);
  EXPECT_THAT(actors().GetAllBossEnemys(CampType::GreenCamp), ElementsAre(boss));
  EXPECT_THAT(actors().GetAssistNPC(CampType::GreenCamp), ElementsAre(follower));
  // The asking actor is part of its own answer.
  EXPECT_THAT(actors().GetSceneActorByCampAndShape(near, near->GetMonsterData()->m_shape), ElementsAre(near, far));
  EXPECT_THAT(actors().GetCollectByID(kChest), ElementsAre(chest));
  EXPECT_EQ(actors().GetLockStepActorByUniqueID(hero()->m_uniqueID), hero());
  // The boss wins by quality. It is neither first in the list nor nearest, and the follower is a
  // friend.
  EXPECT_THAT(
      actors().GetTargetList(hero(), {near, boss, far, follower}, FilterType::Single | FilterType::SortByQuality, true),
      ElementsAre(boss));

  const VInt3 place = hero()->GetLogicPosition();
  // The rectangle reaches the near soldier at z +2 and the follower at x -2, but not the two at z
  // +8.
  const VRect around(VInt2(place.x, place.z), VInt2(VInt(4), VInt(4)));
  GameActorMgr::Actors hit;
  EXPECT_THAT(actors().GetCanAttackEnemys(hero(), around, hit), ElementsAre(near));
  // The same list is handed in twice, yet the second answer has no soldier left over from the
  // first.
  EXPECT_THAT(actors().GetCanAttackEnemys(hero(), around, hit, HitTeamType::FriendWithoutSelf), ElementsAre(follower));

  EXPECT_EQ(actors().GetMonsterID(boss->m_SerialID), kBoss);
  EXPECT_FALSE(actors().CheckMonsterDeathByID(kBoss));
  // Being destroyed counts as death here, although no blow was struck.
  helper().Destroy(boss->m_SerialID, true);
  EXPECT_TRUE(actors().CheckMonsterDeathByID(kBoss));
}

TEST_F(QueriesTest, WhereTeamsCompeteCampsDoNotCount) {
  // The script below needs a running client, and it has to change the kinds of maps before the map
  // is entered. That is why start comes apart from enter.
  ASSERT_TRUE(start());
  // Counts single dungeons among the maps where card teams compete, so that the ordinary yard
  // follows those rules.
  script("local Maps = require 'Maps'; Maps.kinds.CARDCOMPETE = {Maps.types.SINGLEDUNGEON}; Account.PlayAlone()");
  enter();
  SceneActor* const soldier = create(kSoldier);
  // A monster is against every player, and a card only against the target that its team was given.
  EXPECT_THAT(actors().GetEnemys(soldier), ElementsAre(hero()));
  EXPECT_THAT(actors().GetEnemys(CampType::RedCamp), ElementsAre(hero()));
  EXPECT_TRUE(actors().CheckIsEnemy(soldier, hero(), false));
  // Enmity goes one way here: the soldier has the hero for an enemy, but the hero has none.
  EXPECT_TRUE(actors().GetEnemys(hero()).empty());
  EXPECT_FALSE(actors().CheckIsEnemy(hero(), soldier, false));
  EXPECT_FALSE(actors().CheckIsFriend(hero(), hero(), true));
  EXPECT_TRUE(actors().GetFriends(CampType::GreenCamp).empty());
}

TEST_F(QueriesTest, ScriptsMayGiveEveryArgumentAndMakeTheRecords) {
  enter();
  spawn(kSoldier, {0, 0, 3});
  // An optional argument may be left out or given as nil with the same result, and the list that
  // comes back is indexed from 0. The soldier's z is compared with a tolerance of 0.1 around the 3
  // it was spawned at. The last lines write a position from one actor to another and check the
  // defaults of records made by the script.
  script(R"(
    local actors = classes.GameActorMgr.Instance
    local hero = actors:GetHero()
    local foe = actors:GetEnemysByMonsterID(hero.attrCompCamp, 201, nil)[0]
    assert(foe == actors:GetEnemysByMonsterID(hero.attrCompCamp, 201)[0])
    assert(math.abs(foe:GetPosition(false).z - hero:GetPosition().z - 3) < 0.1)
    assert(foe.m_reqMapItem.m_id == 201 and foe.buffComponent and foe.pointType and foe.GameObject)
    assert(foe.moveComponent:GetPosition().z == foe:GetPosition().z)
    foe.m_bornPosition = hero.m_bornPosition
    assert(classes.CreateCardParam().m_suitID == -1 and classes.MonsterData().m_ID == 0))");
}

TEST_F(QueriesTest, TheCrossbowCardNeedsNoRowOfItsOwn) {
  enter();
  const Ptr<CCard> card = CardCreateHelper::GetCard({}, CardActor::kNuPaoCardID);
  EXPECT_EQ(CardCreateHelper::GetCardPrefabID(card, false), 199);
}

TEST_F(QueriesTest, AFurtherTeamIsMadeWholeOrNotAtAll) {
  enter();
  // pcall turns an error into false, and the extra parentheses keep just that first result and
  // drop the message.
  const auto add = [](const char* teams) {
    return script(concat("return (pcall(WrapSys.CreateMoreCardActorTeam, 10016, ", hero()->Rid(), ", ", teams, "))"));
  };
  // 102 is good and x is not. The count remains 3, so 102 must not be left behind when a later
  // entry fails.
  EXPECT_FALSE(Convert<bool>::from(add("{'102', '103,x'}")));
  EXPECT_EQ(actors().GetActorByType(ActorType::Player).count(), 3);
  // Two cards join the three that are there, which makes 5.
  EXPECT_TRUE(Convert<bool>::from(add("{'102,103'}")));
  EXPECT_EQ(actors().GetActorByType(ActorType::Player).count(), 5);
  run(0.3);
  // The new cards exist, but of all the players the hero alone is in sight.
  for (const BaseSceneActor* card : actors().GetActorByType(ActorType::Player))
    EXPECT_EQ(card->IsInSight(), card == hero());
}

TEST_F(QueriesTest, APetWaitsHiddenAndAStatueIsLarge) {
  enter();
  const auto item = make<petItem>();
  item->ID = 205;
  item->level = 1;
  // Held weakly, so that the check at the end also tells whether the pet has lived through the
  // frames between.
  const LifePtr<NPCActor> pet = helper()._InitPetActorByPetItem(item, false);
  const auto data = make<SceneCardData>();
  data->m_ID = 5000;
  data->m_id = data->m_monsterID = kSwordsman;
  data->m_level = 1;
  data->m_pos = hero()->GetPosition() + Vector3(1, 0, 2);
  CardActor* statue = helper().CreateStatue(data);
  // The scale is read from the model's transform, so the model has to be there first.
  ASSERT_TRUE(waitForModel(statue));
  run(0.5);
  EXPECT_EQ(statue->gameObject()->transform()->localScale(), Vector3::one * 2);
  ASSERT_TRUE(pet);
  EXPECT_TRUE(pet->IsForceHide() && pet->IsFriend() && !pet->IsDead());
}

}  // namespace
