#include "core/time/TimeCount.h"

#include "actors/GameActorMgr.h"
#include "core/start/GameRoot.h"

namespace brelm {

double TimeCount::Now() const {
  switch (_TType) {
    case TimeCountType::ScaledNormal:
      return GameActorMgr::m_fActorTime().scalar();
    case TimeCountType::ScaledReal:
      return GameRoot::Time().m_realTime;
    case TimeCountType::UnScaledReal:
      return GameRoot::Time().m_unScaledRealTime;
  }
  return 0;
}

double TimeCount::Value() const { return std::max(0.0, m_count - (Now() - m_curTime)); }

void TimeCount::SetValue(double seconds) {
  m_count = seconds;
  m_curTime = Now();
}

}  // namespace brelm
