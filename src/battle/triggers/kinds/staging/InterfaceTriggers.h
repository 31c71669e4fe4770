#pragma once
#include "battle/triggers/BaseSceneTrigger.h"

namespace brelm {

// Triggers that change what the player sees.

/// Number: 0 hides the battle's interface, else it shows.
class HideOrShowPlayUITrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Switches an object of the scene, or some of its children. Numbers: 1 for on; 1 for a transition; 1 to hide the main
/// interface or 2 to show it. Texts: the tag, and the names.
class SceneActiveTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Shows everybody around a monster for a while. Numbers: the monster, millimetres, milliseconds.
class ShowActorsViewTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Numbers: 1 to show an actor, 1 to let it take input, the monster or 0 for the hero.
class ActorMeshTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Numbers: 1 to open the boss's title, and the boss.
class MonsterWarningTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// The panel of a friend in danger. Numbers: 1 to show it, the friend, the health of its red line. Texts: steps of
/// health, and a face for each.
class ShowProtectFriendTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// The arrow under the player's feet. Numbers: 1 to show it, 1 to keep its place. Text: the points that it leads to.
class PlayerShowTaskGuideTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Numbers: the markers of the small map that stop blinking.
class ClearMapGlitterTrigger : public BaseSceneTrigger {
  bool Execute() override;
};

/// Hands its texts to the storm's progress bar, as soon as the battle's window is open.
class BaoFengProgressTrigger : public BaseSceneTrigger {
  bool Execute() override;
  void RegisterBaoFengProgress();
};

/// What a dungeon's type asks for at the start. Numbers: 4 takes the input; 1 and 5 give the player's cards something
/// to protect. Texts: its model, and optionally a bone with position and rotation.
class PrepareBeginScenarioTrigger : public BaseSceneTrigger {
  bool Execute() override;
};

}  // namespace brelm
