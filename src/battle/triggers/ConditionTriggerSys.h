#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

class BaseConditionTriggerHandle;

enum class ConditionTriggerType {
  EnterSingleFuben = 0,
  SingleFubenMeetMonster = 1,
  SingleFubenMonsterDead = 2,
  SingleFubenMonsterHpChange = 3,
  SingleFubenMoveToNextState = 15,
  SingleFubenDeathCount = 19,
  MaxEvent = 20,
};

/// Bubbles and notices that a map shows by chance when something happens on it. They need no point, and no logic
/// depends on them.
class ConditionTriggerSys : public TCoreSystem<ConditionTriggerSys> {
 public:
  void Init() override;
  void Release() override;
  /// Takes the rows of the map that is now the current one.
  void HandleGotoMap();
  /// What has been shown once may be shown again.
  void ResetTriggers();

 private:
  OrderedMap<ConditionTriggerType, Ptr<BaseConditionTriggerHandle>> m_Handles;
};

}  // namespace brelm
