/*
 * Checks path finding and ground search on a small town mesh that the fixture reads from YAML
 * text. The fixture's tests ask Navigation through static calls, which work on the surface and the
 * obstacles as they are at that moment. No frame runs between a change and the next question, so
 * moving, resizing or disabling an obstacle has to count at once. The last test does without the
 * fixture and reads a faulty mesh.
 */
#include "engine/navigation/Navigation.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/TextNode.h"
#include "engine/data/Yaml.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"

using namespace engine;
using testing::ElementsAre;
using Status = NavigationPath::Status;

namespace {

/// A yard of 20 x 20, a ramp from its east side up to a terrace, and an island that nothing leads to.
const char* const kTown = R"(
navigation: town
polygons:
  - [[0, 0, 0], [20, 0, 0], [20, 0, 20], [0, 0, 20]]
  - [[20, 0, 8], [30, 5, 8], [30, 5, 12], [20, 0, 12]]
  - [[30, 5, 0], [30, 5, 20], [34, 5, 20], [34, 5, 0]]
  - [[40, 0, 0], [50, 0, 0], [50, 0, 10]]
)";

class NavigationTest : public testing::Test {
 protected:
  NavigationTest() {
    registerNavigation();
    surface = SceneObject::create("town")->addComponent<NavigationSurface>();
    // Yard and terrace are wound in opposite directions, and the ramp meets just z 8 to 12 of
    // their edges, which are 20 long. The mesh has to join them all the same.
    surface->mesh = NavigationMesh::read(parseYaml(kTown, "town.nav"));
  }
  Ptr<NavigationObstacle> obstacle(const Vector3& position, const Vector3& size) {
    const auto object = SceneObject::create("block");
    object->transform()->setPosition(position);
    const auto result = object->addComponent<NavigationObstacle>();
    result->size = size;
    result->carving = true;
    return result;
  }
  // A wrong status is reported without ending the test, because ASSERT cannot be used in a
  // function that returns a value.
  static List<Vector3> corners(const Vector3& from, const Vector3& to, Status status = Status::Complete) {
    const NavigationPath path = Navigation::path(from, to);
    EXPECT_EQ(path.status, status);
    return path.corners;
  }

  // Declared before the surface, so it is built first and destroyed last.
  TestStage stage;
  Ptr<NavigationSurface> surface;
};

TEST_F(NavigationTest, FindTheShortestWayRoundCorners) {
  EXPECT_THAT(corners({1, 0, 1}, {19, 0, 19}), ElementsAre(Vector3(1, 0, 1), Vector3(19, 0, 19)));
  EXPECT_THAT(corners({10, 0.5f, 2}, {32, 5, 2}),
              ElementsAre(Vector3(10, 0, 2), Vector3(20, 0, 8), Vector3(30, 5, 8), Vector3(32, 5, 2)))
      << "from the ground below the position, up the ramp";

  // Covers x 8 to 12 and z 3 to 17. Seen from z 9, one end is 6 aside and the other 8, so the path
  // turns at z 3.
  const auto block = obstacle({10, 1, 10}, {4, 2, 14});
  EXPECT_THAT(corners({2, 0, 9}, {18, 0, 9}),
              ElementsAre(Vector3(2, 0, 9), Vector3(8, 0, 3), Vector3(12, 0, 3), Vector3(18, 0, 9)));
  // Now z 2 to 16 is covered, and from z 10 the end at 16 is the nearer one.
  block->transform()->setPosition({10, 1, 9});
  EXPECT_THAT(corners({2, 0, 10}, {18, 0, 10}),
              ElementsAre(Vector3(2, 0, 10), Vector3(8, 0, 16), Vector3(12, 0, 16), Vector3(18, 0, 10)))
      << "an obstacle that was moved a line earlier";
  block->transform()->setPosition({10, 8, 9});
  EXPECT_EQ(corners({2, 0, 10}, {18, 0, 10}).count(), 2) << "it hangs high above the ground";
  // It goes back into the way first, so that the straight path below is due to the disabling
  // alone.
  block->transform()->setPosition({10, 1, 9});
  block->setEnabled(false);
  EXPECT_EQ(corners({2, 0, 10}, {18, 0, 10}).count(), 2);
}

TEST_F(NavigationTest, GoAsNearAsItCan) {
  // Covers z 7 to 13 at x 20 and with it the whole foot of the ramp. The path then ends at the
  // point of the yard that is nearest to the goal.
  const auto door = obstacle({20, 1, 10}, {1, 2, 6});
  EXPECT_THAT(corners({10, 0, 2}, {32, 5, 2}, Status::Partial), ElementsAre(Vector3(10, 0, 2), Vector3(20, 0, 2)));
  door->setEnabled(false);
  EXPECT_EQ(corners({10, 0, 2}, {32, 5, 2}).count(), 4);
  // The goal lies on the island, so the path ends at the terrace's edge, x 34, the nearest place
  // within reach.
  EXPECT_EQ(corners({10, 0, 2}, {45, 0, 2}, Status::Partial).back(), Vector3(34, 5, 2));
  EXPECT_EQ(corners({10, 0, 2}, {60, 0, 2}, Status::None).count(), 0) << "the end is nowhere near the mesh";
}

TEST_F(NavigationTest, KnowTheNearestGround) {
  Vector3 found;
  EXPECT_TRUE(Navigation::nearestPoint({-1.5f, 1, 5}, 2, found));
  EXPECT_EQ(found, Vector3(0, 0, 5));
  // x and z are kept and the height is that of the ramp there: 5 * (25 - 20) / 10 = 2.5.
  EXPECT_TRUE(Navigation::nearestPoint({25, 2, 9}, 2, found));
  EXPECT_EQ(found, Vector3(25, 2.5f, 9)) << "half way up the ramp";
  EXPECT_FALSE(Navigation::nearestPoint({-2.5f, 0, 5}, 2, found));
  surface->setEnabled(false);
  EXPECT_FALSE(Navigation::nearestPoint({5, 0, 5}, 2, found)) << "without a mesh";
  EXPECT_EQ(Navigation::path({1, 0, 1}, {2, 0, 2}).status, Status::None);
}

TEST_F(NavigationTest, ObstaclesBlockHoweverTheyAreTurned) {
  const auto block = obstacle({10, 1, 10}, {4, 2, 14});
  // Each row is the same block in the world, 4 x 2 x 14. A quarter turn about z, for instance,
  // makes 4 x 2 out of 2 x 4, so the path must not change.
  const struct {
    Vector3 degrees, scale, size;
  } cases[] = {{{0, 0, 0}, {-1, 1, 1}, {4, 2, 14}},   {{180, 0, 0}, {1, 1, 1}, {4, 2, 14}},
               {{0, 0, 90}, {1, 1, 1}, {2, 4, 14}},   {{90, 0, 0}, {1, 1, 1}, {4, 14, 2}},
               {{0, 90, 180}, {1, -1, 1}, {14, 2, 4}}};
  for (const auto& one : cases) {
    block->transform()->setEulerAngles(one.degrees);
    block->transform()->setLocalScale(one.scale);
    block->size = one.size;
    const auto way = corners({2, 0, 9}, {18, 0, 9});
    ASSERT_EQ(way.count(), 4) << one.degrees.x << ' ' << one.degrees.y << ' ' << one.degrees.z;
    EXPECT_LT(Vector3::distance(way[1], {8, 0, 3}), 1e-3f);
  }
  block->size = {0, 2, 14};
  EXPECT_EQ(corners({2, 0, 9}, {18, 0, 9}).count(), 2) << "a wall without any thickness";
}

TEST_F(NavigationTest, KnowTheGroundBesideAWallInLineWithACorner) {
  // The western side of the wall points at the first corner, which then stands twice in what is left.
  surface->mesh = NavigationMesh::read(parseYaml("navigation: x\npolygons: [[[4, 0, 0], [0, 0, 8], [8, 0, 8]]]\n", "x"));
  // It covers z 2 to 4, which leaves the ground at z 1 free.
  obstacle({5, 1, 3}, {2, 2, 2});
  Vector3 found;
  EXPECT_TRUE(Navigation::nearestPoint({4, 0, 1}, 1, found));
  EXPECT_EQ(found, Vector3(4, 0, 1));
}

TEST(NavigationMesh, TellsWhichPolygonIsWrong) {
  const char* const text =
      "navigation: x\npolygons:\n  - [[0, 0, 0], [4, 0, 0], [4, 0, 4]]\n  - [[0, 0, 0], [4, 0, 0], [1, 0, 1], [0, 0, "
      "4]]\n";
  try {
    NavigationMesh::read(parseYaml(text, "x.nav"));
    ADD_FAILURE();
  } catch (const FormatError& error) {
    EXPECT_STREQ(error.what(), "x.nav:4: this polygon is not convex");
  }
}

}  // namespace
