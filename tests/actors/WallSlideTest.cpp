/*
 * Lets the hero run against, along and between walls and measures how far he gets. Each test
 * builds its walls around the hero's first place and removes them before the next arrangement. The
 * run helper moves him to a start, holds one direction for 15 frames and gives his progress along
 * it. Where a share of the way is expected, an unhindered run serves as the measure.
 */
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "client/MapStage.h"
#include "client/Wall.h"

namespace brelm {
namespace {

/// The yard, with walls where a test wants them. Places are seen from where the hero stood at first.
struct WallSlides : testing::Test {
  WallSlides() {
    map.enter();
    hero = map.hero();
    home = hero->GetPosition();
  }

  Ptr<SceneObject> build(const Vector3& at, const Vector3& size, float turn = 0) {
    return buildWall(home + at, size, turn);
  }

  /// Puts him there and lets him run; gives how far he gets in that direction. Nothing may throw him back.
  float run(const Vector3& from, const Vector3& direction) {
    hero->moveComponent->OnActorTransfer(VInt3(home + from));
    const Vector3 way = direction.normalized();
    hero->m_ActorController->Move(VInt3(way));
    float farthest = 0;
    for (int frame = 0; frame < 15; ++frame) {
      map.frame();
      // Only progress in the wanted direction counts, so sliding along a wall counts in part.
      const float now = Vector3::dot(hero->GetPosition() - home - from, way);
      // He may fall back by no more than 2 cm from the farthest point reached.
      EXPECT_GT(now, farthest - 0.02f);
      farthest = std::max(farthest, now);
    }
    // The frame after the stop lets him end the run before he is moved again.
    hero->m_ActorController->Move(VInt3::zero);
    map.frame();
    return farthest;
  }

  MapStage map;
  CardActor* hero = nullptr;
  Vector3 home;
};

TEST_F(WallSlides, AWallOfAnyHeightLeavesHimWhatRunsAlongIt) {
  const float free = run({}, {1, 0, 1});
  for (const float height : {0.5f, 1.f, 4.f}) {
    const auto wall = build({0, 0, 2}, {10, height, 1});
    // Running diagonally, he keeps about 0.71 of his speed along the wall, and 0.71 of that counts
    // in the direction he wanted: half of the free way, so 0.4 leaves a margin.
    EXPECT_GT(run({-2, 0, 1}, {1, 0, 1}), free * 0.4f) << height;
    EXPECT_LT(run({-2, 0, 1}, {0, 0, 1}), 0.01f) << height;
    destroyNow(wall);
  }
}

TEST_F(WallSlides, AWallEndsWhereItEnds) {
  const float free = run({}, {1, 0, 0});
  build({0, 0, 2}, {1, 3, 1});
  EXPECT_GT(run({-1, 0, 1}, {1, 0, 0}), free * 0.9f) << "touching it";
  // The wall's face is at 1.5 and he reaches to 1.6, so he catches the corner by a tenth and has
  // to go round it.
  EXPECT_GT(run({-1.5f, 0, 1.1f}, {1, 0, 0}), free * 0.9f) << "round its corner";
  // The wall begins at -0.5 and his radius is 0.5, so he stops with his middle at -1, half a metre
  // on.
  EXPECT_NEAR(run({-1.5f, 0, 2}, {1, 0, 0}), 0.5f, 0.01f) << "straight at it";
}

TEST_F(WallSlides, InACornerHeStands) {
  // Of two walls that meet before him; he runs at their corner, and past it to either side.
  for (const float corner : {60.f, 90.f, 105.f, 120.f, 135.f, 150.f}) {
    // Each wall turns by half of what the corner lacks to 180 degrees: 15 for a corner of 150, 60
    // for one of 60.
    const float turn = 90 - corner / 2;
    const auto left = build({0, 0, 2}, {12, 3, 0.5f}, -turn), right = build({0, 0, 2}, {12, 3, 0.5f}, turn);
    for (const float aside : {-0.2f, 0.f, 0.2f}) {
      // Brings him into the corner; how far he got does not matter here.
      run({}, {aside, 0, 1});
      Vector3 place = hero->GetPosition();
      float longest = 0;
      hero->m_ActorController->Move(VInt3(Vector3(aside, 0, 1).normalized()));
      for (int frame = 0; frame < 15; ++frame) {
        map.frame();
        // The exchange hands back the former place while storing the new one, so this is the
        // length of a single frame's step. A hero who trembles between the walls would show here,
        // though he got nowhere on the whole.
        longest = std::max(longest, (hero->GetPosition() - std::exchange(place, hero->GetPosition())).length());
      }
      hero->m_ActorController->Move(VInt3::zero);
      EXPECT_LT(longest, 0.02f) << corner << " degrees, " << aside;
    }
    destroyNow(left), destroyNow(right);
  }
}

TEST_F(WallSlides, WhoStandsALittleInsideTwoObliqueWallsIsEasedOut) {
  const Vector3 from = home + Vector3(0, 0, 0.1f);
  for (const float turn : {-15.f, 15.f}) {
    for (const auto& [straight, oblique] : {std::pair{1.f, 0.8f}, {0.8f, 1.f}}) {
      // The straight wall's face is at 0.5 or 0.3 and he reaches to 0.6, so he begins a tenth or
      // three tenths inside it.
      const auto one = build({0, 0, straight}, {12, 3, 1}), other = build({0, 0, oblique}, {12, 3, 1}, turn);
      hero->moveComponent->OnActorTransfer(VInt3(from));
      hero->m_ActorController->Move(VInt3(turn > 0 ? Vector3::right : Vector3::left));
      map.run(2 * MapStage::kFrame);
      // Two frames may move him out and a little along, but not fling him away.
      EXPECT_LT((hero->GetPosition() - from).length(), 0.6f) << turn << " degrees, " << straight;
      hero->m_ActorController->Move(VInt3::zero);
      map.frame();
      destroyNow(one), destroyNow(other);
    }
  }
}

TEST_F(WallSlides, OutOfAGapThatIsTooNarrowHeRunsEitherWay) {
  for (const float breadth : {0.9f, 0.98f, 1.f, 1.01f}) {
    // The walls are 1 wide, so this puts their inner faces half the breadth from him. At 0.9 he
    // overlaps each by 0.05, while at 1.01 there is 0.005 of air on either side.
    const float side = 0.5f + breadth / 2;
    const auto left = build({-side, 0, 2}, {1, 3, 2}), right = build({side, 0, 2}, {1, 3, 2});
    for (const Vector3& way : {Vector3(0, 0, 1), {0, 0, -1}, {1, 0, 1}, {-1, 0, 2}, {1, 0, -1}})
      EXPECT_GT(run({0, 0, 2}, way), 0.7f) << breadth << " towards " << way.x << " " << way.z;
    // Straight at a side wall there is no way out, and he may shift only by a few centimetres.
    EXPECT_LT(run({0, 0, 2}, {1, 0, 0}), 0.06f) << breadth;
    destroyNow(left), destroyNow(right);
  }
}

}  // namespace
}  // namespace brelm
