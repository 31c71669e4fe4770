#pragma once
#include "battle/flow/SceneStagedComponent.h"

namespace brelm {

/// The boss room in which players compete for the boss; CardCompeteTeamMgr has its rules.
class SceneCardCompeteComponent : public SceneStagedComponent {
 public:
  void Init() override;
  /// Only a full entry starts the rules.
  void Enter() override;
  void Leave() override;
  void UpdateLogic(const VInt& deltaTime) override;

  bool InScene = false;

 private:
  void EnterLogic() override;

  VInt m_currentTime;
};

}  // namespace brelm
