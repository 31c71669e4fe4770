#pragma once
#include "battle/triggers/BaseSceneTrigger.h"

namespace brelm {

// Triggers that act on the hero, on NPCs and on doors.

/// Lets somebody ride on an object of the scene. Number: a scene creature, or 0 for the hero. Texts: tag and child.
class PlayerParentTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Takes him off again. Numbers: 1 to make him stand still; as the third a monster, or 0 for the hero.
class PlayerReturnRootTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Number: 0 hides them, else they show.
class PlayerHideWeaponTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// The opening scene is over: on to the next state.
class PlayerInsceneOverTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Ends the hero's attacks, makes him stand still and takes the camera back.
class PlayerClearAttackTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Only ends his attacks.
class ClearHeroAttackTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Numbers: a pass and a batch, or as the third the unique id of one door.
class ClearDoorTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Numbers: the NPC or 0 for all, and 1 to show that he can be talked to.
class EnableTalkNPCTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Each number is a monster and the text at its place "x,z"; 1 instead makes the other cards follow.
class MoveNpcPositionTrigger : public BaseSceneTrigger {
  bool Execute() override;
};

// Rows of these two only count as executed.

class CallballistaTrigger : public BaseSceneTrigger {
  bool Execute() override { return false; }
};

class SceneShipMoveTrigger : public BaseSceneTrigger {
  bool Execute() override { return true; }
  bool CanRemove() override { return false; }
};

}  // namespace brelm
