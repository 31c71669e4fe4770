#pragma once
#include "core/time/LockStep.h"
#include "engine/scene/Clock.h"

namespace brelm {

/// When an object that is not updated every frame is due again.
struct UpdateData {
  explicit UpdateData(int type)
      : m_type(type), m_nextUpdateFrame(LockStep::IsOn() ? LockStep::Frame() : Clock::frameCount() + 1) {}

  /// The kind of update, which tells the interval.
  int m_type;
  int m_nextUpdateFrame;
};

}  // namespace brelm
