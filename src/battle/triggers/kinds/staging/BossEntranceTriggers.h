#pragma once
#include "battle/triggers/BaseSceneTrigger.h"

namespace brelm {

class SceneActor;

/// Stops the fight and hides heroes and boss, while a copy of the boss plays his entrance and carries the camera. It
/// waits for a combined skill to end. Numbers: milliseconds until his title shows, the boss, the effect. Texts: the
/// animation, and the copy's rotation and position.
class BossComingPrepareTrigger : public BaseSceneTrigger {
  bool Execute() override;
  void Update(VInt deltaTime) override;
  void PlayEntrance(SceneActor& copy) const;
  void ShowTitleLater() const;
};

/// Puts everything back. Second number: the boss.
class BossComingEndTrigger : public BaseSceneTrigger {
  bool Execute() override;
};

}  // namespace brelm
