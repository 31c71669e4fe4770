/*
 * Runs a value linearly to a goal and back to 0; the phase changes inside Update, so the way back
 * starts at the first call after the time is over.
 */
#include "view/camera/follow/TimedOffset.h"

#include "engine/math/Scalars.h"

namespace brelm {

void TimedOffset::Start(double now, float time, float goal) {
  // Reads the old m_time and m_goal, so it must come before they are overwritten.
  m_start = m_time <= 0 ? 0 : approximately(m_goal, goal) ? goal : m_value;
  m_time = time;
  m_beginTime = now;
  m_goal = goal;
  m_isRecovery = false;
}

void TimedOffset::StartFromGoal(double now, float time, float goal) {
  if (time <= 0) return;
  m_value = m_goal;
  Start(now, time, goal);
}

float TimedOffset::Update(double now, float returnTime) {
  if (m_time > 0 && now - m_beginTime > m_time) {
    // The first expiry begins the way back, the second clears everything.
    if (std::exchange(m_isRecovery, true)) {
      *this = {};
    } else {
      m_beginTime = now;
      if (returnTime > 0) m_time = returnTime;
    }
  }
  if (m_time <= 0) return m_value = 0;
  const float share = static_cast<float>(now - m_beginTime) / m_time;
  return m_value = m_isRecovery ? lerp(m_goal, 0, share) : lerp(m_start, m_goal, share);
}

}  // namespace brelm
