#pragma once

#include <gmock/gmock.h>
#include <thread>

#include "Ground.h"
#include "engine/scene/Clock.h"
#include "engine/testing/TestStage.h"
#include "standin/Wire.h"

namespace brelm {

/// Waits by the machine's clock for what another thread does, and tells whether it came.
template <class Test>
bool comesTrue(Test test, std::chrono::seconds patience = std::chrono::seconds(20)) {
  const auto end = std::chrono::steady_clock::now() + patience;
  while (!test()) {
    if (std::chrono::steady_clock::now() > end) return false;
    std::this_thread::sleep_for(std::chrono::microseconds(200));
  }
  return true;
}

}  // namespace brelm
