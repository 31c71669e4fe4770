/*
 * Pins the random numbers that lockstep clients must agree on: first the generator with fixed
 * seeds, then the shared manager that seeds it anew for a frame.
 */
#include "math/random/RandomMgr.h"

#include "ExactCases.h"
#include "math/LockStepQuery.h"

using namespace brelm;

namespace {

TEST(SubtractiveRandom, GivesTheAgreedNumbers) {
  SubtractiveRandom random(12345), zero(0);
  for (int i = 0; i < 999; ++i) zero.Draw();
  // A braced list is evaluated from left to right, so the draws happen in the order written.
  // Moving a row changes the expected numbers.
  expectExact({
      {"first", random.Draw(), 143337951},
      {"second", random.Draw(), 150666398},
      {"third", random.Draw(), 1663795458},
      {"a range", random.DrawRange(-5, 1000), 508},
      {"the widest range", random.DrawRange(INT32_MIN, INT32_MAX), -1712597935},
      {"the thousandth of seed 0", zero.Draw(), 1297201354},
  });
  EXPECT_DOUBLE_EQ(random.DrawFraction(), 0.16595879530811627);
  EXPECT_EQ(SubtractiveRandom(-1).Draw(), SubtractiveRandom(1).Draw());
  EXPECT_THROW(random.DrawBelow(-1), InvalidArgument);
  EXPECT_THROW(random.DrawRange(2, 1), InvalidArgument);
}

// The manager is a single shared object and the steps build on each other: the refusals are
// expected before a query is installed and before a frame has set the seed.
TEST(RandomMgr, SharesOnlyLogicDrawsOfLockstepMaps) {
  RandomMgr& random = *RandomMgr::Instance();
  EXPECT_EQ(random.GetRandomSeed(100), 0);
  EXPECT_THROW(random.GetRandomSeed(), InvalidOperation);
  LockStepQuery::Install([] { return true; });
  EXPECT_THROW(random.GetRandom(0, 5, true), InvalidOperation);

  random.m_orgSeed = 0x1122334455667788;
  random.OnUpdateFrame(7);
  EXPECT_EQ(random.GetRandom(500, 3, true), 411) << "the seed of the frame, bounds in either order";
  // The same frame number with the same m_orgSeed starts the same sequence again, so the next
  // logic draw must be 411 once more.
  random.OnUpdateFrame(7);
  for (int i = 0; i < 20; ++i) random.GetRandom(0, 5, false);
  EXPECT_EQ(random.GetRandom(3, 500, true), 411) << "what players only see leaves the sequence alone";

  random.OnUpdateFrame(7);
  EXPECT_EQ(random.GetRandom(VInt::Raw(3), VInt::Raw(500), true).i, 411);
  EXPECT_EQ(random.GetRandom(4, 4, true), 4);
  // 2^31 raw steps are a negative number in 32 bits: the bounds arrive the other way round.
  EXPECT_NO_THROW(random.GetRandom(VInt(1), VInt::Raw(int64_t{1} << 31), true));

  // This seed differs from 5 only in bit 32, above the lower half, and must lead to the same draw.
  random.SetRandomSeed((int64_t{1} << 32) + 5);
  const int32_t folded = random.GetRandomSeed();
  random.SetRandomSeed(5);
  EXPECT_EQ(random.GetRandomSeed(), folded);
}

}  // namespace
