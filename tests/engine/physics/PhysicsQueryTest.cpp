/*
 * Checks rays, overlaps and box casts against colliders of every shape that the fixture can place.
 * Queries are static calls that need no frame in between, so each one has to see positions, sizes,
 * layers and switches as they are at that moment. Results that hold several colliders are turned
 * into lists of names, which makes their order part of what is tested. Expected distances follow
 * from the default sizes: a box has sides of 1, and a sphere or capsule a radius of 0.5.
 */
#include "engine/physics/PhysicsQuery.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/SphereCollider.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class PhysicsQueries : public testing::Test {
 protected:
  PhysicsQueries() { registerPhysics(); }

  template <class T>
  Ptr<T> place(const std::string& name, const Vector3& position, const Vector3& degrees = {}) {
    const auto object = SceneObject::create(name);
    object->transform()->setPosition(position);
    object->transform()->setEulerAngles(degrees);
    return object->addComponent<T>();
  }
  template <class Found>
  static std::vector<std::string> names(const List<Found>& found) {
    std::vector<std::string> result;
    for (const auto& one : found) result.push_back(collider(one)->object()->name());
    return result;
  }
  // These two overloads let names() take both kinds of result, plain colliders from overlaps and
  // hits from rays and casts.
  static const Ptr<Collider>& collider(const Ptr<Collider>& one) { return one; }
  static const Ptr<Collider>& collider(const PhysicsHit& hit) { return hit.collider; }

  TestStage stage_;
};

TEST_F(PhysicsQueries, RaysMeetEveryShapeWhereItIs) {
  place<BoxCollider>("box", {0, 0, 10}, {0, 45, 0});
  place<BoxCollider>("wall", {50, 0, 10});
  const auto sphere = place<SphereCollider>("sphere", {10, 0, 10});
  // The largest factor counts for a sphere: 0.5 * 4 gives a radius of 2, so the ray from z 0 meets
  // it at 8.
  sphere->transform()->setLocalScale({1, 4, 2});
  // Turned about z it lies along x. With a height of 4 it reaches from 18 to 22, so the ray that
  // starts at x 25 travels 3.
  const auto capsule = place<CapsuleCollider>("capsule", {20, 0, 10}, {0, 0, 90});
  capsule->height = 4;
  place<CharacterController>("character", {30, 0, 10});
  // The turn stands the sheet upright with its front towards -z. Rays that come from the other
  // side pass through it.
  const auto ground = place<MeshCollider>("ground", {40, 0, 10}, {-90, 0, 0});
  ground->mesh = make<CollisionMesh>(std::vector<Vector3>{{-5, 0, -5}, {-5, 0, 5}, {5, 0, 5}, {5, 0, -5}},
                                     std::vector<int>{0, 1, 2, 0, 2, 3});
  // Ways need not have length 1, distances are in world units all the same. An empty normal means
  // that it is not compared: the first ray meets the box at an edge, where two faces join.
  const struct {
    const char* name;
    Vector3 from, way;
    float distance;
    Vector3 normal;
  } cases[] = {
      {"box", {0, 0, 0}, {0, 0, 1}, 10 - std::sqrt(0.5f), {}},
      {"box", {-5, 0, 5}, {1, 0, 1}, std::sqrt(50.0f) - 0.5f, {-std::sqrt(0.5f), 0, -std::sqrt(0.5f)}},
      // Along its top.
      {"wall", {50, 0.5f, 0}, {0, 0, 1}, 9.5f, {0, 0, -1}},
      {"sphere", {10, 0, 0}, {0, 0, 1}, 8, {0, 0, -1}},
      {"capsule", {20, 0, 0}, {0, 0, 1}, 9.5f, {0, 0, -1}},
      {"capsule", {25, 0, 10}, {-1, 0, 0}, 3, {1, 0, 0}},
      {"capsule", {21.2f, 5, 10}, {0, -1, 0}, 4.5f, {0, 1, 0}},
      {"character", {30, 5, 10}, {0, -1, 0}, 4, {0, 1, 0}},
      {"ground", {43, 2, 0}, {0, 0, 1}, 10, {0, 0, -1}},
  };
  for (const auto& one : cases) {
    const PhysicsHit hit = PhysicsQuery::ray({one.from, one.way});
    // Has to end the test on a miss, because the next line reads the collider.
    ASSERT_TRUE(hit.collider) << one.name;
    EXPECT_EQ(hit.collider->object()->name(), one.name);
    EXPECT_NEAR(hit.distance, one.distance, 1e-4f) << one.name;
    EXPECT_LT(Vector3::distance(hit.point, Ray(one.from, one.way).point(one.distance)), 1e-4f) << one.name;
    EXPECT_TRUE(one.normal == Vector3::zero || Vector3::distance(hit.normal, one.normal) < 1e-4f) << one.name;
  }
  // The box around the starting point is not reported, and nothing else stands further along.
  EXPECT_FALSE(PhysicsQuery::ray({{0, 0, 10}, {0, 0, 1}}).collider) << "a ray that starts inside";
  EXPECT_FALSE(PhysicsQuery::ray({{43, 2, 20}, {0, 0, -1}}).collider) << "the back of a mesh";
  EXPECT_FALSE(PhysicsQuery::ray({{10, 0, 0}, {0, 0, 1}}, 7.9f).collider) << "too short";
  EXPECT_TRUE(PhysicsQuery::line({10, 0, 0}, {10, 0, 8.1f}).collider);
}

TEST_F(PhysicsQueries, NothingFallsThroughTheSeamsOfTheGround) {
  // Builds an uneven sheet of 30 x 30 cells with two triangles each. The sines shift the corners
  // sideways and in height, so that the seams run at odd angles and rounding would show.
  constexpr int kSide = 30;
  constexpr float kStep = 1.1f;
  std::vector<Vector3> corners;
  std::vector<int> indexes;
  for (int x = 0; x <= kSide; ++x) {
    for (int z = 0; z <= kSide; ++z) {
      corners.emplace_back(static_cast<float>(x) * kStep + 0.3f * std::sin(static_cast<float>(z)),
                           std::sin(static_cast<float>(x * z)), static_cast<float>(z) * kStep);
      // Corners are numbered along z first, 31 to a row. Cell (0, 0) has at = 0 and next = 31 and
      // gives the triangles 0, 1, 31 and 31, 1, 32.
      const int at = x * (kSide + 1) + z, next = at + kSide + 1;
      if (x < kSide && z < kSide) indexes.insert(indexes.end(), {at, at + 1, next, next, at + 1, next + 1});
    }
  }
  const auto ground = place<MeshCollider>("ground", {});
  ground->mesh = make<CollisionMesh>(corners, indexes);
  int holes = 0;
  for (size_t i = 0; i < indexes.size(); i += 3) {
    const auto corner = [&](size_t which) { return corners[static_cast<size_t>(indexes[i + which % 3])]; };
    for (size_t side = 0; side < 3; ++side) {
      // A share of 0 aims at the corner itself, where several triangles meet, the others at points
      // along the side.
      for (const float share : {0.0f, 0.3f, 0.5f}) {
        const Vector3 seam = corner(side) + (corner(side + 1) - corner(side)) * share;
        const float last = kSide * kStep;
        // Close to the border a ray may rightly miss, since the outline is wavy.
        if (seam.x < 1 || seam.x > last - 1 || seam.z < 1 || seam.z > last - 1) continue;
        holes += !PhysicsQuery::ray({seam + Vector3(0, 50, 0), {0, -1, 0}}).collider;
      }
    }
  }
  EXPECT_EQ(holes, 0);

  // Mirroring reverses the winding of the triangles, but the upper side must still be the one that
  // is hit.
  ground->transform()->setLocalScale({-1, 1, 1});
  const PhysicsHit hit = PhysicsQuery::ray({{-10, 50, 10}, {0, -1, 0}});
  ASSERT_TRUE(hit.collider);
  EXPECT_GT(hit.normal.y, 0) << "also when it is mirrored";
}

TEST_F(PhysicsQueries, SeeWhatIsThereAtThisMoment) {
  // "far" is made first on purpose: it leads a list ordered by creation and comes last in one
  // ordered by distance.
  const auto far = place<BoxCollider>("far", {0, 0, 9}), near = place<BoxCollider>("near", {0, 0, 3}),
             twin = place<BoxCollider>("twin", {0, 0, 3});
  const Ray ahead({0, 0, 0}, {0, 0, 1});
  const auto seen = [&](const PhysicsFilter& filter = {}, int limit = PhysicsQuery::kAll) {
    return names(PhysicsQuery::rayAll(ahead, PhysicsQuery::kEndless, filter, limit));
  };
  EXPECT_THAT(seen(), ElementsAre("near", "twin", "far")) << "by distance, then by creation";
  EXPECT_THAT(seen({}, 1), ElementsAre("near")) << "a full buffer drops the rest";
  // Both places are 2.5 away from the centre, at z 3.5 and z 8.5, so a radius of 2.6 just reaches
  // them. Overlaps are listed by creation.
  EXPECT_THAT(names(PhysicsQuery::overlapSphere({0, 0, 6}, 2.6f)), ElementsAre("far", "near", "twin"));

  near->isTrigger = true;
  EXPECT_THAT(seen({.ignoreTriggers = true}), ElementsAre("twin", "far"));
  near->transform()->setPosition({0, 0, 20});
  twin->setEnabled(false);
  // The default filter leaves out layer 2, so "far" is found again only when the mask names that
  // layer.
  far->object()->setLayer(2);
  EXPECT_THAT(seen(), ElementsAre("near")) << "moved, switched off, and on the layer that rays ignore";
  EXPECT_THAT(seen({.layers = 1u << 2}), ElementsAre("far"));
  near->object()->setActive(false);
  EXPECT_THAT(seen(), ElementsAre());
  EXPECT_EQ(near->bounds().center, Vector3(0, 0, 20)) << "its bounds can still be computed";
}

TEST_F(PhysicsQueries, OverlapExactlyWhatTheyTouch) {
  place<BoxCollider>("box", {0, 0, 0}, {0, 45, 0});
  const auto capsule = place<CapsuleCollider>("capsule", {5, 0, 0});
  capsule->height = 4;
  const auto ground = place<MeshCollider>("ground", {0, -3, 0});
  ground->mesh = make<CollisionMesh>(std::vector<Vector3>{{-50, 0, -50}, {-50, 0, 50}, {50, 0, 50}, {50, 0, -50}},
                                     std::vector<int>{0, 1, 2, 0, 2, 3});
  const auto at = [&](const Vector3& center, const Vector3& extents) {
    return names(PhysicsQuery::overlapBox(center, extents));
  };
  // Extents are half sizes. The turned box has its corner at x 0.707, and the query begins at 0.69
  // here but at 0.71 in the next line.
  EXPECT_THAT(at({1, 0, 0}, {0.31f, 1, 1}), ElementsAre("box"));
  EXPECT_THAT(at({1, 0, 0}, {0.29f, 1, 1}), ElementsAre()) << "the corner of the turned box is not reached";
  // The query's nearest corner is (0.4, 0.4), inside the bounds of the box, but its face runs
  // along x + z = 0.707.
  EXPECT_THAT(at({1, 0, 1}, {0.6f, 1, 0.6f}), ElementsAre()) << "only the boxes around them meet";
  // The round end is centred at y 1.5, and the query's nearest point (5.4, 1.9) is 0.57 away from
  // that, more than the radius.
  EXPECT_THAT(at({5.6f, 2, 0}, {0.2f, 0.1f, 0.2f}), ElementsAre()) << "past the round end";
  EXPECT_THAT(at({5.6f, 0, 0}, {0.2f, 0.1f, 0.2f}), ElementsAre("capsule"));
  // Here the corners of the triangles are all far away, so the inside of the face has to be
  // tested.
  EXPECT_THAT(at({30, 0, 30}, {1, 1000, 1}), ElementsAre("ground"));
  EXPECT_THAT(names(PhysicsQuery::overlapSphere({0, -4, 0}, 0.9f)), ElementsAre());
}

TEST_F(PhysicsQueries, CastABoxToWhereItFirstTouches) {
  const auto wall = place<BoxCollider>("wall", {2, 0, 10});
  wall->size = {10, 10, 2};
  place<SphereCollider>("ball", {0, 0, 5});
  place<BoxCollider>("inside", {0, 0, 0});
  const auto hits = PhysicsQuery::boxCast({0, 0, 0}, {0.3f, 0.3f, 0.001f}, {0, 0, 1}, {}, 20);
  EXPECT_THAT(names(hits), ElementsAre("inside", "ball", "wall"));
  EXPECT_EQ(hits[0].distance, 0);
  EXPECT_EQ(hits[0].point, Vector3::zero);
  // The ball begins at z 4.5, and the cast box reaches 0.001 ahead of its centre.
  EXPECT_NEAR(hits[1].distance, 4.499f, 1e-3f);
  EXPECT_NEAR(hits[2].distance, 8.999f, 1e-3f);
  EXPECT_LT(Vector3::distance(hits[2].point, {0, 0, 9}), 1e-3f) << "straight ahead";
  EXPECT_LT(Vector3::distance(hits[2].normal, Vector3::back), 1e-3f);
  EXPECT_EQ(PhysicsQuery::boxCast({0, 0, 0}, {0.3f, 0.3f, 0.001f}, {0, 0, 1}, {}, 5).count(), 2);
  // Going up as fast as forward, it has risen by about 2 when it meets the wall at z 9. The
  // tolerance allows for any point on its front, which is 0.3 high either way.
  const auto slanted = PhysicsQuery::boxCast({0, 0, 7}, {0.3f, 0.3f, 0.001f}, {0, 1, 1});
  ASSERT_THAT(names(slanted), ElementsAre("wall"));
  EXPECT_NEAR(slanted[0].point.y, 2, 0.31f);

  // The wall now begins at x 0.2 and the cast box ends at 0.3, so the point must lie in that
  // strip, around 0.25. The start at z 6.2 leaves the ball behind.
  wall->transform()->setPosition({5.2f, 0, 10});
  const auto edge = PhysicsQuery::boxCast({0, 0, 6.2f}, {0.3f, 0.3f, 0.5f}, {0, 0, 1});
  ASSERT_THAT(names(edge), ElementsAre("wall")) << "touched only beside the middle";
  EXPECT_NEAR(edge[0].point.x, 0.25f, 0.051f);
}

}  // namespace
