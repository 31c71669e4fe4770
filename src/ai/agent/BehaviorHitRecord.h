#pragma once
#include "ai/agent/BaseBehaviorFunction.h"

namespace brelm {

/// Which of the actor's combos have hit its target lately, so that a tree can follow up.
class BehaviorHitRecord final : public BaseBehaviorFunction {
 public:
  void HandleHitSuc(SceneActor* attacked, int combinBegin);
  bool CheckHasHitCombo(int begin) const { return m_currentHitCombo.contains(begin); }
  /// Each with the time at which it is forgotten.
  const OrderedMap<int, VInt>& CurrentHitCombo() const { return m_currentHitCombo; }
  void ClearHitCombo() { m_currentHitCombo.clear(); }

  void Update() override;
  void Release() override;

 private:
  OrderedMap<int, VInt> m_currentHitCombo;
};

}  // namespace brelm
