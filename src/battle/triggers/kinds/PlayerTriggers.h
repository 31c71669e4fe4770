#pragma once
#include "battle/triggers/BaseSceneTrigger.h"

namespace brelm {

// Triggers that act on the hero, on NPCs and on doors.

/// Lets somebody ride on an object of the scene. Number: a scene creature, or 0 for the hero. Texts: tag and child.
class PlayerParentTrigger : public BaseSceneTrigger { EXEC };
/// Takes him off again. Numbers: 1 to make him stand still; as the third a monster, or 0 for the hero.
class PlayerReturnRootTrigger : public BaseSceneTrigger { EXEC };
/// Number: 0 hides them, else they show.
class PlayerHideWeaponTrigger : public BaseSceneTrigger { EXEC };
/// The opening scene is over: on to the next state.
class PlayerInsceneOverTrigger : public BaseSceneTrigger { EXEC };
/// Ends the hero's attacks, makes him stand still and takes the camera back.
class PlayerClearAttackTrigger : public BaseSceneTrigger { EXEC };
/// Only ends his attacks.
class ClearHeroAttackTrigger : public BaseSceneTrigger { EXEC };
/// Numbers: a pass and a batch, or as the third the unique id of one door.
class ClearDoorTrigger : public BaseSceneTrigger { EXEC };
/// Numbers: the NPC or 0 for all, and 1 to show that he can be talked to.
class EnableTalkNPCTrigger : public BaseSceneTrigger { EXEC };
/// Each number is a monster and the text at its place "x,z"; 1 instead makes the other cards follow.
class MoveNpcPositionTrigger : public BaseSceneTrigger { EXEC };

// Rows of these two only count as executed.

class CallballistaTrigger : public BaseSceneTrigger {
  bool Execute() override { return false; }
};

class SceneShipMoveTrigger : public BaseSceneTrigger {
  bool Execute() override { return true; }
  bool CanRemove() override { return false; }
};

}  // namespace brelm
