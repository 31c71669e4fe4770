#pragma once
#include <cmath>

#include "core/settings/Constants.h"
#include "math/VInt.h"

namespace brelm {

/// How a group is written into a skill or a damage.
enum class SkillAdjustPolicy { None = 0, Add = 1, Mulitply = 2, Replace = 3, Extend = 4 };
/// How the rows and stacks of a group make one. Of a `Mutex` group only the row of the highest priority counts, once.
enum class SkillAdjustGroupPolicy { Mutex = 0, Add = 1, Mulitply = 2, Extend = 3 };

inline VInt PerMille(VInt thousandths) { return thousandths * Constants::VALUE_RATIO; }
inline int RoundedValue(VInt value) { return RoundHalfEven<int>(value.scalarD()); }

/// What so many stacks of a factor in thousandths make together.
inline float StackedFactor(VInt factor, int stacks) {
  return std::pow(Constants::VALUE_RATIO * factor.scalar(), static_cast<float>(stacks));
}

/// Factors of 0 and below are none. A value of 0 has had no factor yet.
inline void MultiplyByStacks(VInt& value, VInt factor, int stacks) {
  if (factor <= VInt::zero) return;
  if (value == VInt::zero) {
    value = factor;
    --stacks;
  }
  if (stacks > 0) value *= StackedFactor(factor, stacks);
}

/// Writes a factor in thousandths into a skill's value, unless it is none.
inline void ScaleBy(VInt& value, VInt factor) {
  if (factor > VInt::zero) value *= PerMille(factor);
}

}  // namespace brelm
