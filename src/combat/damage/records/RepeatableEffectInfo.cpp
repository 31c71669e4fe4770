/*
 * Works on a start and end time that SetRepeatInfo stores twice: m_origTime stays as given for
 * Reset, while OnRepeated moves m_time on by the window's own length.
 */
#include "combat/damage/records/RepeatableEffectInfo.h"

#include <algorithm>

#include "combat/damage/records/TableLists.h"
#include "combat/skills/timeline/BaseEffectInfo.h"
#include "core/settings/Constants.h"
#include "math/VInt.h"
#include "math/VInt2.h"

namespace brelm {

RepeatableEffectInfo::RepeatableEffectInfo(int repeatTime, const List<int>& milliseconds) {
  const int start = ElementOrZero(milliseconds, 0), end = milliseconds.count() > 1 ? milliseconds[1] : start;
  SetRepeatInfo(repeatTime, VInt2(VInt(start), VInt(end)) * Constants::TIME_RATIO_VINT);
}

void RepeatableEffectInfo::SetRepeatInfo(int repeatTime, const VInt2& time) {
  m_repeatTime = std::max(1, repeatTime);
  // An end before the start gives a length of zero, and then OnRepeated leaves the window where it
  // is.
  m_repeatInterval = VInt::Max(time.y - time.x, VInt::zero);
  m_time = m_origTime = time;
}

bool RepeatableEffectInfo::CheckTimeRepeat() const { return m_curRepeatTime < m_repeatTime && RunTime >= m_time.y; }

void RepeatableEffectInfo::OnRepeated() {
  // With 3 repeats of 100 to 300, the length is 200: the next windows are 300 to 500 and 500 to
  // 700. A further call only raises the counter.
  if (++m_curRepeatTime <= m_repeatTime) m_time += VInt2(m_repeatInterval, m_repeatInterval);
}

void RepeatableEffectInfo::Clone(RepeatableEffectInfo& target) const {
  BaseEffectInfo::Clone(target);
  target.m_repeatTime = m_repeatTime;
  target.m_repeatInterval = m_repeatInterval;
}

void RepeatableEffectInfo::Reset() {
  BaseEffectInfo::Reset();
  m_curRepeatTime = 1;
  m_time = m_origTime;
}

}  // namespace brelm
