#include "battle/compete/ClashGrowth.h"

namespace brelm {

VInt ClashGrowth::UpdateMonsterFrameAddCoefficient(const Tuning& tuning, VInt monsterShare, VInt deltaTime) {
  const Side now = monsterShare > tuning.m_criticalValueY   ? Side::Ahead
                   : monsterShare < tuning.m_criticalValueX ? Side::Behind
                                                            : m_side;
  if (std::exchange(m_side, now) != now) m_changeCrossingTime = VInt::zero;
  if (m_side == Side::Neither) return VInt::One;

  m_changeCrossingTime += deltaTime;
  const VInt factor = m_side == Side::Ahead ? tuning.m_preponderanceCoefficient : tuning.m_weakCoefficient;
  if (m_changeCrossingTime < tuning.m_coefficientCrossTime)
    return VInt::Lerp(VInt::One, factor, m_changeCrossingTime / tuning.m_coefficientCrossTime);
  return m_changeCrossingTime - tuning.m_coefficientCrossTime > tuning.m_coefficientChangeStayTime ? VInt::One : factor;
}

}  // namespace brelm
