#pragma once
#include "combat/skills/timeline/BaseEffectInfo.h"
#include "math/VInt.h"
#include "math/VInt2.h"

namespace brelm {

/// A skill effect that happens several times: each window begins where the one before it ended.
class RepeatableEffectInfo : public BaseEffectInfo {
 public:
  RepeatableEffectInfo() = default;
  RepeatableEffectInfo(int repeatTime, const VInt2& time) { SetRepeatInfo(repeatTime, time); }
  /// Start and end in milliseconds; a single number is both.
  RepeatableEffectInfo(int repeatTime, const List<int>& milliseconds);

  /// There is always at least one window.
  void SetRepeatInfo(int repeatTime, const VInt2& time);
  /// Whether another window is due.
  bool CheckTimeRepeat() const;
  void OnRepeated();
  /// Leaves the target's first window and the number of its present one as they are.
  void Clone(RepeatableEffectInfo& target) const;
  /// Back to the first window.
  void Reset() override;

  int m_repeatTime = 0, m_curRepeatTime = 1;
  VInt m_repeatInterval;
  VInt2 m_origTime;
};

}  // namespace brelm
