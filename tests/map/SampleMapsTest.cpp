/*
 * Runs the client on the sample maps and checks the ground they give: heights, areas, blocked
 * cells, doors, paths and the loading of scenes. A MapStage starts the client and enters maps; the
 * tests then question the shared map singletons or let frames pass and watch the hero. Those
 * singletons keep the map that was entered last, which the tests of damaged files rely on when
 * they look for the former map after a failed load. Events and callbacks leave notes on TestStage,
 * and takeCalls() returns them in order. A last test reads small drawings with GroundMaker and
 * needs no client.
 */
#include <gmock/gmock.h>

#include <random>

#include "actors/components/movement/ActorMoveComponent.h"
#include "battle/flow/SceneBaseMonsterComponent.h"
#include "client/MapStage.h"
#include "client/packer/GroundMaker.h"
#include "core/events/EventSys.h"
#include "engine/data/Yaml.h"
#include "lua/CacheLuaVariable.h"
#include "map/AdditiveSceneMgr.h"
#include "map/MapDatas.h"
#include "map/collision/MapCollision.h"
#include "map/collision/MapHeightDataUtil.h"
#include "map/paths/AStarFindPath.h"
#include "map/props/ScenePropComponent.h"
#include "map/props/kinds/SceneDoor.h"
#include "schema/map/map_file.h"

using namespace brelm;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct SampleMaps : testing::Test {
  /// Walks from corner to corner as a logic tick moves, and tells where that ends.
  static VInt3 walkOnGrid(VInt3 at, const VInt3& target) {
    const VInt kStep = VInt::One / 4;
    for (VInt3 corner : AStarFindPath::Instance()->FindPath(at, target, /*isPlayer=*/true)) {
      // A blocked walker stays where he is, so the ticks are limited; 400 steps of 0.25 still
      // cover 100 metres to each corner.
      for (int tick = 0; tick < 400 && (corner - at).magnitude() > kStep; ++tick) {
        const VInt3 way = (corner - at).normalized();
        VInt3 end = at + way * kStep;
        // Takes the new place only if SmoothMove agrees; otherwise the next tick tries again from
        // the old one.
        if (MapCollision::Instance()->SmoothMove(at, way, kStep, end)) at = end;
      }
    }
    return at;
  }

  /// Cut, with every number of its head oversized in turn, and random.
  static List<std::string> damagedForms(const std::string& whole, size_t head) {
    // Three bytes are less than one 32-bit number, and two bytes past the head end inside whatever
    // follows it.
    List<std::string> forms{whole.substr(0, 3), whole.substr(0, head + 2)};
    // Alternates between a negative number and the largest one, both little-endian: offset 0 gets
    // the negative, offset 4 gets 2147483647. A head of 0 adds no such form.
    for (size_t at = 0; at < head; at += 4)
      forms.add(std::string(whole).replace(at, 4, at % 8 ? "\xff\xff\xff\x7f" : "\x01\x01\x01\x80"));
    // A fixed seed gives the same bytes in every run, so the index in a failure message leads back
    // to the same form.
    std::mt19937 random(7);
    for (int i = 0; i < 20; ++i) {
      forms.add(std::string(40, 0));
      for (char& byte : forms.back()) byte = static_cast<char>(random());
    }
    return forms;
  }

  MapStage client;
};

// With MAP_PICTURES set it leaves a picture of each in that folder.
TEST_F(SampleMaps, EachLoadsWithItsPointsOnFreeGround) {
  const char* pictures = std::getenv("MAP_PICTURES");
  client.enter();
  // Without an opponent and his server.
  MapStage::script("local maps = require('Maps').byId; maps[3], maps[9].file = maps[9], 'Arena'");
  // Map 3 now leads to the record of map 9, with Arena as its file.
  for (const auto& [id, name] : {std::pair(1, "City"), {2, "Dungeon"}, {3, "Arena"}}) {
    client.enter(id);
    EXPECT_EQ(SceneSet::active()->name(), name);
    for (const auto& point : MapDatas::Instance()->GetCurrentReqMap()->m_mapItemList) {
      const auto type = static_cast<PointType>(point->m_pointType);
      if (type != PointType::PT_Player && type != PointType::PT_Monster) continue;
      const VInt3 place(point->m_position->GetVector3());
      // Asked with y 0, so the height has to come from the ground data and not from the point
      // itself.
      EXPECT_EQ(MapDatas::GetMapHeight({place.x, 0, place.z}), place.y) << name << point->m_uid;
      // Start and end are the same, which tests the spot and no way to it.
      EXPECT_FALSE(MapDatas::CheckColliderArea(place, place)) << name << point->m_uid;
      EXPECT_FALSE(MapCollision::Instance()->CheckMapBlock(place.x.scalari(), place.z.scalari()))
          << name << point->m_uid;
    }
    // The corner cell is blocked on each of these maps; without this an empty grid would pass the
    // checks above.
    EXPECT_TRUE(MapCollision::Instance()->CheckMapBlock(1, 1)) << name;
    if (pictures) client.picture(concat(pictures, "/", name, ".png"));
  }
}

TEST_F(SampleMaps, OnTheGridAClosedDoorEndsTheWayThroughTheDungeon) {
  client.enter(MapStage::kDungeon);
  const VInt3 camp(10, 0, 10), court(24, 0, 56);
  // The first door stands at z 23 and the court lies at z 56, so the walk has to end in front of
  // the door.
  EXPECT_LT(walkOnGrid(camp, court).z, VInt(23));
  MapCollision::Instance()->OnOpen(101);
  const VInt3 atSecondDoor = walkOnGrid(camp, court);
  // With the first door open he gets past z 23 and on to the second, which still holds him before
  // z 47.
  EXPECT_GT(atSecondDoor.z, VInt(40));
  EXPECT_LT(atSecondDoor.z, VInt(47));
  MapCollision::Instance()->OnOpen(102);
  EXPECT_LT((walkOnGrid(camp, court) - court).magnitude(), VInt(2));

  // From the door's cell the step back to z 22 is now refused while the step on to z 24 is
  // allowed.
  MapCollision::Instance()->OnOneDir(101);
  EXPECT_FALSE(MapCollision::Instance()->Check(16, 23, 16, 22));
  EXPECT_TRUE(MapCollision::Instance()->Check(16, 23, 16, 24));
}

TEST_F(SampleMaps, TheHeroRunsThroughAnOpenDoorOnlyAndItShutsBehindHim) {
  client.enter(MapStage::kDungeon);
  // Keeps the monsters from acting, so that nothing but the door affects the run.
  GameActorMgr::Instance()->EnableAI = false;
  const auto door = as<SceneDoor>(CacheLuaVariable::Shared().m_propComponent->GetPropList(PointType::PT_Door)->front());
  const auto runNorth = [&](int frames) {
    for (; frames > 0; --frames) {
      // Thirty steps of 0.25 make 7.5 metres. From z 20 that leads to 27.5, so a free way ends
      // beyond 27 and only an obstacle keeps him below 23.
      MapStage::hero()->moveComponent->AddDeltaPosition({0, 0, 0.25f});
      client.frame();
    }
    return MapStage::hero()->GetPosition().z;
  };
  MapStage::hero()->SetPosition({16, 1, 20});
  EXPECT_LT(runNorth(30), 23);
  // Moves the battle on to its next state, which opens the door.
  CacheLuaVariable::Shared().m_monsterComponent->NextState();
  EXPECT_GT(runNorth(30), 27);
  EXPECT_TRUE(door->isPassed());

  // The probe goes from z 20 to z 26 and so crosses the door at z 23.
  const auto isBlocked = [] { return MapDatas::CheckColliderArea({16, 1, 20}, {16, 1, 26}); };
  EXPECT_TRUE(isBlocked());
  door->Disable();
  EXPECT_FALSE(isBlocked());
  // Taking the door away must leave the collider of its neighbour in place.
  EXPECT_TRUE(MapDatas::CheckColliderArea({12, 1, 23}, {12, 1, 23})) << "the tower beside it";
}

TEST_F(SampleMaps, TheTerraceTellsOnceThatTheHeroCannotRide) {
  client.enter(MapStage::kCity);
  // An Object, because handlers are bound to their owner and removed by it.
  struct Ear : Object {
    void enter(const Ptr<Object>&, const Ptr<Object>&) { TestStage::note("enter"); }
    void exit(const Ptr<Object>&, const Ptr<Object>&) { TestStage::note("exit"); }
  };
  const auto ear = make<Ear>();
  EventSys::AddHandler(EEventType::UI_Msg_EnterCantRide, bind(ear.get(), &Ear::enter));
  EventSys::AddHandler(EEventType::UI_Msg_ExitCantRide, bind(ear.get(), &Ear::exit));
  // The first two places are both on the terrace and the third is off it: moving within the area
  // must not tell of a second entry.
  for (const float z : {37.f, 38.f, 28.f}) {
    MapStage::hero()->moveComponent->OnActorTransfer(VInt3(Vector3(24, 1, z)));
    client.run(0.5);
  }
  EXPECT_EQ(TestStage::takeCalls(), "enter exit");
  // The handlers refer to the ear, so they go before it does.
  EventSys::RemoveHander(ear.get());
}

TEST_F(SampleMaps, TheHeroWalksToTheNpcThatIsCalled) {
  client.enter(MapStage::kCity);
  // Makes the Lua side take the main window for the topmost one, whatever is open in the test.
  MapStage::script("function UIManager.CheckTopWindowIsMain() return true end");
  const auto elder = [] { return CacheLuaVariable::Shared().m_propComponent->GetSceneTableData(204); };
  // The elder may not exist yet in the first frames, so the pointer is tested before his view.
  ASSERT_TRUE(client.runUntil([&] { return elder() && elder()->m_isInView(); }, 5));
  EventSys::AddEvent(EEventType::ClickNpc, box(204), box(3));
  EXPECT_TRUE(client.runUntil(
      [&] { return Vector3::distance(MapStage::hero()->GetPosition(), elder()->GetPosition()) < 4; }, 5));
  client.run(1);
}

TEST_F(SampleMaps, ASceneThatIsLeftWhileItLoadsNeverShows) {
  client.enter();
  AdditiveSceneMgr& scenes = *AdditiveSceneMgr::Instance();
  scenes.ResetCurScene();
  scenes.EnterAdditiveScene("Village", [] { TestStage::note("first"); });
  // No frame has run since the scene was asked for, so this leaves it in the middle of loading.
  // The callback of the first request must then stay silent although the same scene is asked for
  // again.
  scenes.ExitAdditiveScene(/*releaseScene=*/true);
  scenes.EnterAdditiveScene("Village", [] { TestStage::note("second"); });
  ASSERT_TRUE(client.runUntil(
      [&] { return scenes.GetAdditiveSceneLoadState("Village") == EAdditiveSceneLoadState::LoadDone; }, 5));
  EXPECT_EQ(TestStage::takeCalls(), "second");
  EXPECT_EQ(SceneSet::active()->name(), "Village");
  scenes.ExitAdditiveScene(/*releaseScene=*/true);
  client.run(0.5);

  scenes.EnterAdditiveScene("Village");
  // The same again without releasing the scene: a load that ends later must not make it the active
  // one.
  scenes.ExitAdditiveScene(/*releaseScene=*/false);
  client.run(1);
  EXPECT_EQ(SceneSet::active()->name(), "Dungeon");
}

TEST_F(SampleMaps, ASceneThatIsOpenedAgainWhileItGoesStays) {
  client.enter();
  AdditiveSceneMgr& scenes = *AdditiveSceneMgr::Instance();
  scenes.EnterAdditiveScene("Village");
  client.run(1);
  // By now the scene is loaded, so this starts to unload it, and the next line asks for it before
  // a frame has passed.
  scenes.ExitAdditiveScene(/*releaseScene=*/true);
  scenes.EnterAdditiveScene("Village", [] { TestStage::note("again"); });
  client.run(1);
  EXPECT_EQ(TestStage::takeCalls(), "again");
  EXPECT_EQ(SceneSet::active()->name(), "Village");
}

TEST_F(SampleMaps, TheMeshLeadsAlongTheTerraceToItsSteps) {
  client.enter(MapStage::kCity);
  const List<VInt3> corners = AStarFindPath::Instance()->FindPath({14, 1, 34}, {18, 2, 38});
  ASSERT_GT(corners.count(), 1);
  // The path ends on the mesh and not at the y that was asked for, so 1.79 to 2.01 is accepted
  // around the terrace height of 1.9.
  EXPECT_NEAR(corners.back().y.scalar(), 1.9f, 0.11f);
  // Ties the mesh to the grid: a corner in a blocked cell would lead walkers into a wall.
  for (const VInt3& corner : corners)
    EXPECT_FALSE(MapCollision::Instance()->CheckMapBlock(corner.x.scalari(), corner.z.scalari()));
  EXPECT_EQ(MapDatas::GetMapHeight({24, 0, 38}), VInt(1.9f));
  // Area type 2 is read from City_Area.mhd; the test of damaged areas expects 0 at this same
  // place.
  EXPECT_EQ(MapHeightDataUtil::Instance()->GetPosAreaType({24, 0, 18}), 2);
}

TEST_F(SampleMaps, DamagedFilesAreErrorsAndLeaveTheFormerMap) {
  client.enter(MapStage::kDungeon);
  const auto& ground = MapHeightDataUtil::Instance();
  const std::string folder = client.package + "/MapFile/";
  const auto tryEach = [&](const std::string& file, const List<std::string>& forms, const auto& read) {
    const std::string whole = FileStore::read(folder + file);
    for (int i = 0; i < forms.count(); ++i) {
      FileStore::write(folder + file, forms[i]);
      EXPECT_THROW(read(), FormatError) << file << " " << i;
      // After each failure the name, height, area and cells must still be those of the dungeon.
      // One cell is free and one blocked, so neither an emptied nor a filled grid goes unnoticed.
      EXPECT_EQ(MapDatas::Instance()->m_mapConfigName, "Dungeon");
      EXPECT_EQ(MapDatas::GetMapHeight({16, 0, 70}), VInt::One);
      EXPECT_EQ(ground->GetPosAreaType({16, 0, 70}), 2);
      EXPECT_FALSE(MapCollision::Instance()->CheckMapBlock(16, 70));
      EXPECT_TRUE(MapCollision::Instance()->CheckMapBlock(16, 23));
    }
    // Puts the sound file back, so each file is tried while the others are whole.
    FileStore::write(folder + file, whole);
  };
  const auto forms = [&](const char* file, size_t head) { return damagedForms(FileStore::read(folder + file), head); };
  // A head of 16 bytes holds four numbers, which makes 26 forms: two cuts, four oversized and
  // twenty random.
  tryEach("City.mhd", forms("City.mhd", 16), [&] { ground->Init("City"); });
  tryEach("collider/City.col", forms("collider/City.col", 8),
          [] { MapCollision::Instance()->Load(std::string("City")); });
  // Goes through the change of game state, so an error while the map is read must also leave the
  // current state as it was.
  tryEach("City.mapFile", forms("City.mapFile", 0),
          [] { GameStateMgr::Instance()->ChangeStateForce(EGameStateType::GameState, "City"); });
}

TEST_F(SampleMaps, AMapDoesWithoutAreasThatAreDamaged) {
  ASSERT_TRUE(client.start());
  const auto& ground = MapHeightDataUtil::Instance();
  const std::string file = client.package + "/MapFile/City_Area.mhd", areas = FileStore::read(file);
  // Runs that are too long are clipped: only an early end is damage.
  for (const std::string& damaged : {areas.substr(0, 3), areas.substr(0, areas.size() - 4), std::string("some text")}) {
    FileStore::write(file, damaged);
    ground->Init("City");
    // Exactly one error is reported and nothing is thrown: areas are optional, unlike the heights,
    // which still answer below.
    EXPECT_EQ(TestStage::takeErrors().size(), 1u);
    EXPECT_EQ(ground->GetMapHeight({24, 0, 38}), VInt(1.9f));
    EXPECT_EQ(ground->GetPosAreaType({24, 0, 18}), 0);
  }
}

TEST_F(SampleMaps, AMapThatLiesAboutItsGridHasNone) {
  ASSERT_TRUE(client.start());
  const auto map = GameStateMgr::LoadMapFile("Dungeon");
  // A negative width, and one whose product with any height above 1 does not fit 32 bits.
  for (const int width : {-5, INT32_MAX}) {
    map->m_ColliderDataInt->width = width;
    MapCollision::Instance()->Load(map);
    // Opening a door has to cope with a map that has no grid.
    MapCollision::Instance()->OnOpen(101);
    EXPECT_FALSE(MapCollision::Instance()->Check(1, 1, 2, 2));
    EXPECT_THAT(TestStage::takeErrors(), testing::ElementsAre(HasSubstr("cells")));
  }
}

TEST(GroundMaker, TellsWhatIsWrongWithADrawing) {
  const auto reading = [](const char* drawing) {
    // Returns a callable because ThrowsMessage makes the call itself. Copying the pointer is
    // enough, as the drawings are literals.
    return [=] {
      GroundMaker("Yard", parseYaml(concat("plain: {}\nsigns: {a: {}}\ndrawing: \"", drawing, "\""), "Yard.yaml"));
    };
  };
  EXPECT_THAT(reading("aa\\na"), testing::ThrowsMessage<FormatError>(HasSubstr("Yard.yaml:3: this row")));
  // Only the sign a is declared, so b has no meaning.
  EXPECT_THAT(reading("ab"), testing::ThrowsMessage<FormatError>(HasSubstr("\"b\"")));
}

}  // namespace
