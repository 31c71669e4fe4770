#pragma once
#include "battle/BaseSceneComponent.h"

namespace brelm_resource {
struct PromptCondition;
}

namespace brelm {

struct SceneTriggerConditionConfig;

/// Turns the prompts that the guide table has for the map into triggers, one frame after the entry.
class SceneBattleGuideComponent : public BaseSceneComponent {
 public:
  void Enter() override;
  void QuickEnter() override { Enter(); }
  void Leave() override;
  bool isUpdate() const override { return true; }

  void HandleAddGuideTrigger();
  /// None when the prompt has too few parameters.
  static Ptr<SceneTriggerConditionConfig> GetTriggerCondition(const brelm_resource::PromptCondition& prompt);

 private:
  int m_timer = 0;
};

}  // namespace brelm
