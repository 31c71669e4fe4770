/*
 * Pins how map records derive values: the pass state they keep and the cutting of floats to
 * integers.
 */
#include <gtest/gtest.h>

#include "battle/GamePassState.h"
#include "schema/map/map_file.h"
#include "schema/wire/shared_basics.h"

using namespace brelm;

namespace {

TEST(MapRecords, KeepTheStateThatWasAskedForFirst) {
  const auto item = make<ReqMapItem>();
  item->m_pass = 2;
  item->m_batch = 1;
  const Ptr<GamePassState> state = item->GetState();
  // Comes after the first GetState, so it must not reach the state already made.
  item->m_batch = 9;
  EXPECT_EQ(item->GetState(), state);
  // The pass is compared before the batch.
  EXPECT_TRUE(*state == GamePassState(2, 1) && *state > GamePassState(1, 9999));
}

TEST(MapRecords, CutVectorsTowardsZero) {
  const ReqVector2 cell(Vector2(-1.7f, 2.9f));
  EXPECT_TRUE(cell.x == -1 && cell.y == 2);
  // Metres become hundredths before the cut: -0.019 gives -1.9, then -1.
  const Possition position(Vector3(1.234f, -0.019f, 12.5f), 90);
  EXPECT_TRUE(position.x == 123 && position.y == -1 && position.z == 1250 && position.dir == 90);
}

}  // namespace
