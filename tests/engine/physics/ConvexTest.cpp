/*
 * Compares two independent answers on random pairs of solids: overlap() must be true exactly when
 * gapBetween() finds a gap of 0.
 */
#include "engine/physics/Convex.h"

#include <gtest/gtest.h>
#include <random>

namespace engine {
namespace {

TEST(Convex, TheShortWayToAnOverlapEndsWhereTheLongWayToTheGapDoes) {
  // Not seeded, so each run draws the same solids.
  std::minstd_rand dice;
  const auto upTo = [&](float most) { return most * static_cast<float>(dice() % 1000 + 1) / 1000; };
  const auto within = [&](float most) { return Vector3{upTo(most), upTo(most), upTo(most)}; };
  const auto solid = [&](int kind) {
    const Vector3 place = within(6), size = within(3), turn = within(360);
    return std::array{Convex::sphere(place, size.x), Convex::capsule(place, within(6), size.x / 3),
                      Convex::box(place, size, Rotation::euler(turn)),
                      Convex::triangle(place, place + size, turn / 60)}[kind];
  };
  int meetings = 0;
  for (int pair = 0; pair < 4000; ++pair) {
    // Runs through all 16 pairings of the four kinds, 250 times each.
    const Convex a = solid(pair % 4), b = solid(pair / 4 % 4);
    ASSERT_EQ(overlap(a, b), gapBetween(a, b).size == 0) << "pair " << pair;
    meetings += overlap(a, b);
  }
  // Guards the test itself: both outcomes must occur often enough.
  EXPECT_GT(meetings, 500);
  EXPECT_LT(meetings, 3500);
}

}  // namespace
}  // namespace engine
