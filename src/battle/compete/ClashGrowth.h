#pragma once
#include "math/VInt.h"

namespace brelm {

/// How fast the monster's value grows in a clash. When it falls far behind or gets far ahead, the factor ramps to
/// another value, stays there for a while and returns to 1; the same side does not get that twice in a row.
class ClashGrowth {
 public:
  struct Tuning {
    VInt m_weakCoefficient, m_preponderanceCoefficient;
    VInt m_coefficientCrossTime, m_coefficientChangeStayTime;
    /// The monster is behind below the first share, ahead above the second.
    VInt m_criticalValueX, m_criticalValueY;
  };

  VInt UpdateMonsterFrameAddCoefficient(const Tuning& tuning, VInt monsterShare, VInt deltaTime);

 private:
  enum class Side { Neither, Behind, Ahead };

  /// Where the monster was last, and since when.
  Side m_side = Side::Neither;
  VInt m_changeCrossingTime;
};

}  // namespace brelm
