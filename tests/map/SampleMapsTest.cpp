#include <gmock/gmock.h>

#include <random>

#include "client/ClientStage.h"
#include "client/GroundMaker.h"
#include "engine/data/Yaml.h"
#include "engine/picture/FramePicture.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "map/MapDatas.h"
#include "map/collision/MapCollision.h"
#include "map/collision/MapHeightDataUtil.h"
#include "map/paths/AStarFindPath.h"
#include "map/props/SceneDoor.h"
#include "map/props/ScenePropComponent.h"
#include "schema/map/map_file.h"

using namespace brelm;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct SampleMaps : testing::Test {
  void SetUp() override { ASSERT_TRUE(client.start()); }

  /// The scene and its ground, without actors or a battle.
  void load(const std::string& map) {
    ASSERT_TRUE(GameStateMgr::Instance()->ChangeStateForce(EGameStateType::GameState, map));
    for (int frame = 0; frame < 2000 && !(SceneSet::active() && SceneSet::active()->name() == map); ++frame) {
      client.stage.frame();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_EQ(SceneSet::active()->name(), map);
    client.stage.frames(5);
    MapDatas::Instance()->InitReqMapItem();
  }

  /// Walks from corner to corner as a logic tick moves, and tells where that ends.
  static VInt3 walkOnGrid(VInt3 at, const VInt3& target) {
    const VInt kStep = VInt::One / 4;
    for (VInt3 corner : AStarFindPath::Instance()->FindPath(at, target, /*isPlayer=*/true)) {
      for (int tick = 0; tick < 400 && (corner - at).magnitude() > kStep; ++tick) {
        const VInt3 way = (corner - at).normalized();
        VInt3 end = at + way * kStep;
        if (MapCollision::Instance()->SmoothMove(at, way, kStep, end)) at = end;
      }
    }
    return at;
  }

  /// Cut, with every number of its head oversized in turn, and random.
  static List<std::string> damagedForms(const std::string& whole, size_t head) {
    List<std::string> forms{whole.substr(0, 3), whole.substr(0, head + 2)};
    for (size_t at = 0; at < head; at += 4)
      forms.add(std::string(whole).replace(at, 4, at % 8 ? "\xff\xff\xff\x7f" : "\x01\x01\x01\x80"));
    std::mt19937 random(7);
    for (int i = 0; i < 20; ++i) {
      forms.add(std::string(40, 0));
      for (char& byte : forms.back()) byte = static_cast<char>(random());
    }
    return forms;
  }

  ClientStage client;
};

// With MAP_PICTURES set it leaves a picture of each in that folder.
TEST_F(SampleMaps, EachLoadsWithItsPointsOnFreeGround) {
  const char* pictures = std::getenv("MAP_PICTURES");
  for (const char* name : {"City", "Dungeon", "Arena"}) {
    load(name);
    for (const auto& point : MapDatas::Instance()->GetCurrentReqMap()->m_mapItemList) {
      const auto type = static_cast<PointType>(point->m_pointType);
      if (type != PointType::PT_Player && type != PointType::PT_Monster) continue;
      const VInt3 place(point->m_position->GetVector3());
      EXPECT_EQ(MapDatas::GetMapHeight({place.x, 0, place.z}), place.y) << name << point->m_uid;
      EXPECT_FALSE(MapDatas::CheckColliderArea(place, place)) << name << point->m_uid;
      EXPECT_FALSE(MapCollision::Instance()->CheckMapBlock(place.x.scalari(), place.z.scalari()))
          << name << point->m_uid;
    }
    EXPECT_TRUE(MapCollision::Instance()->CheckMapBlock(1, 1)) << name;
    if (!pictures) continue;
    FramePicture::prepare();
    const Ptr<Transform> eye = Camera::main()->transform();
    eye->setPosition(eye->position() + Vector3(0, 12, -12));
    client.stage.frames(2);
    FramePicture::save(concat(pictures, "/", name, ".png"));
  }
  EXPECT_THAT(TestStage::takeErrors(), IsEmpty());
}

TEST_F(SampleMaps, OnTheGridAClosedDoorEndsTheWayThroughTheDungeon) {
  load("Dungeon");
  const VInt3 camp(10, 0, 10), court(24, 0, 56);
  EXPECT_LT(walkOnGrid(camp, court).z, VInt(23));
  MapCollision::Instance()->OnOpen(101);
  const VInt3 atSecondDoor = walkOnGrid(camp, court);
  EXPECT_GT(atSecondDoor.z, VInt(40));
  EXPECT_LT(atSecondDoor.z, VInt(47));
  MapCollision::Instance()->OnOpen(102);
  EXPECT_LT((walkOnGrid(camp, court) - court).magnitude(), VInt(2));

  MapCollision::Instance()->OnOneDir(101);
  EXPECT_FALSE(MapCollision::Instance()->Check(16, 23, 16, 22));
  EXPECT_TRUE(MapCollision::Instance()->Check(16, 23, 16, 24));
}

TEST_F(SampleMaps, OffLockstepADoorBlocksTheGroundUntilItOpens) {
  load("Dungeon");
  const auto props = MapDatas::Instance()->AddScenePropComponent(true);
  props->PreEnter();
  props->Enter();
  const auto door = as<SceneDoor>(props->GetPropList(PointType::PT_Door)->front());
  const auto isBlocked = [] { return MapDatas::CheckColliderArea({16, 1, 20}, {16, 1, 26}); };
  EXPECT_TRUE(isBlocked());
  door->OpenDoor();
  EXPECT_FALSE(isBlocked());
  door->LevelDoor(0);
  EXPECT_TRUE(isBlocked());
  door->Disable();
  EXPECT_FALSE(isBlocked());
  EXPECT_TRUE(MapDatas::CheckColliderArea({12, 1, 23}, {12, 1, 23})) << "the tower beside it";
  props->Leave();
  EXPECT_THAT(TestStage::takeErrors(), IsEmpty());
}

TEST_F(SampleMaps, TheMeshLeadsRoundHousesAndUpTheSteps) {
  load("City");
  const List<VInt3> corners = AStarFindPath::Instance()->FindPath({10, 1, 2}, {24, 2, 38});
  ASSERT_GT(corners.count(), 1);
  EXPECT_NEAR(corners.back().y.scalar(), 1.9f, 0.11f);
  for (const VInt3& corner : corners) EXPECT_FALSE(MapDatas::CheckColliderArea(corner, corner));
  EXPECT_EQ(MapDatas::GetMapHeight({24, 0, 38}), VInt(1.9f));
  EXPECT_EQ(MapHeightDataUtil::Instance()->GetPosAreaType({24, 0, 18}), 2);
}

TEST_F(SampleMaps, DamagedFilesAreErrorsAndLeaveTheFormerMap) {
  load("Dungeon");
  const auto& ground = MapHeightDataUtil::Instance();
  const std::string folder = client.package + "/MapFile/";
  const auto tryEach = [&](const std::string& file, const List<std::string>& forms, const auto& read) {
    const std::string whole = FileStore::read(folder + file);
    for (int i = 0; i < forms.count(); ++i) {
      FileStore::write(folder + file, forms[i]);
      EXPECT_THROW(read(), FormatError) << file << " " << i;
      EXPECT_EQ(MapDatas::Instance()->m_mapConfigName, "Dungeon");
      EXPECT_EQ(MapDatas::GetMapHeight({16, 0, 70}), VInt::One);
      EXPECT_EQ(ground->GetPosAreaType({16, 0, 70}), 2);
      EXPECT_FALSE(MapCollision::Instance()->CheckMapBlock(16, 70));
      EXPECT_TRUE(MapCollision::Instance()->CheckMapBlock(16, 23));
    }
    FileStore::write(folder + file, whole);
  };
  const auto forms = [&](const char* file, size_t head) { return damagedForms(FileStore::read(folder + file), head); };
  tryEach("City.mhd", forms("City.mhd", 16), [&] { ground->Init("City"); });
  tryEach("City_Area.mhd", forms("City_Area.mhd", 0), [&] { ground->Init("City"); });
  tryEach("collider/City.col", forms("collider/City.col", 8),
          [] { MapCollision::Instance()->Load(std::string("City")); });
  tryEach("City.mapFile", forms("City.mapFile", 0),
          [] { GameStateMgr::Instance()->ChangeStateForce(EGameStateType::GameState, "City"); });
}

TEST_F(SampleMaps, AMapThatLiesAboutItsGridHasNone) {
  const auto map = GameStateMgr::LoadMapFile("Dungeon");
  for (const int width : {-5, INT32_MAX}) {
    map->m_ColliderDataInt->width = width;
    MapCollision::Instance()->Load(map);
    MapCollision::Instance()->OnOpen(101);
    EXPECT_FALSE(MapCollision::Instance()->Check(1, 1, 2, 2));
    EXPECT_THAT(TestStage::takeErrors(), testing::ElementsAre(HasSubstr("cells")));
  }
}

TEST(GroundMaker, TellsWhatIsWrongWithADrawing) {
  const auto reading = [](const char* drawing) {
    return [=] {
      GroundMaker("Yard", parseYaml(concat("plain: {}\nsigns: {a: {}}\ndrawing: \"", drawing, "\""), "Yard.yaml"));
    };
  };
  EXPECT_THAT(reading("aa\\na"), testing::ThrowsMessage<FormatError>(HasSubstr("Yard.yaml:3: this row")));
  EXPECT_THAT(reading("ab"), testing::ThrowsMessage<FormatError>(HasSubstr("\"b\"")));
}

}  // namespace
