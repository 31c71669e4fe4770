#pragma once
#include "ai/agent/BaseBehaviorFunction.h"

namespace brelm {

/// Numbers that trees put on actors, for a time or for good, to tell each other and the scene's triggers something.
class BehaviorSign final : public BaseBehaviorFunction {
 public:
  /// A negative time is for good. A sign that is there is extended, never shortened; but one for good gets an end.
  void AddSign(int sign, VInt stayTime);
  /// Each with its end on the agent's clock.
  const OrderedMap<int, VInt>& CurrentAISign() const { return m_currentAISign; }

  /// Removes those that have run out.
  void UpdateSign();

  void Update() override { UpdateSign(); }
  void Release() override;

 private:
  OrderedMap<int, VInt> m_currentAISign;
};

}  // namespace brelm
