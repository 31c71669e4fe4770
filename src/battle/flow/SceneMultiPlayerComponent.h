#pragma once
#include "battle/flow/SceneModeComponent.h"

namespace brelm {

/// Several players against monsters. It brings two fixed groups and leaves the rest to the triggers.
class SceneMultiPlayerComponent : public SceneModeComponent {
 public:
  void Leave() override;
  void UpdateLogic(const VInt& deltaTime) override;

 private:
  void EnterLogic() override;
  Routine InitGameSceneCor() override;
};

}  // namespace brelm
