#include "net/lockstep/CFrameData.h"

#include <gtest/gtest.h>

#include "core/time/GameTime.h"
#include "engine/testing/TestStage.h"

namespace brelm {
namespace {

TEST(CFrameData, AValueIsComputedAndChangedOnceInAFrame) {
  TestStage stage;
  int computed = 0;
  const CFrameData<int> kept([&] { return ++computed; });
  CFrameChangeData<int> sum([&](int added) { return sum.ReturnValue() + added; });
  for (const int frame : {1, 2}) {
    GameTime::Shared().m_frameCount = frame;
    for (const int added : {10, 500}) {
      sum.SetValue(added);
      EXPECT_EQ(std::pair(kept.ReturnValue(), sum.ReturnValue()), std::pair(frame, 10 * frame));
    }
  }
}

}  // namespace
}  // namespace brelm
