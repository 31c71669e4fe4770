/*
 * Works out a countdown on demand from its length and the moment it was set, both on the clock its
 * type selects.
 */
#include "core/time/TimeCount.h"

#include "core/time/ActorClock.h"
#include "core/time/GameTime.h"

namespace brelm {

double TimeCount::Now() const {
  switch (_TType) {
    case TimeCountType::ScaledNormal:
      return ActorClock::Now().scalarD();
    case TimeCountType::ScaledReal:
      return GameTime::Shared().m_realTime;
    case TimeCountType::UnScaledReal:
      return GameTime::Shared().m_unScaledRealTime;
  }
  // For a number outside the enum the clock stands at 0, so the countdown doesn't move.
  return 0;
}

// Set to 10 at moment 100, it reads 7 at 103 and 0 from 110 on.
double TimeCount::Value() const { return std::max(0.0, m_count - (Now() - m_curTime)); }

void TimeCount::SetValue(double seconds) {
  m_count = seconds;
  m_curTime = Now();
}

}  // namespace brelm
