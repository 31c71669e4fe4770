#pragma once
#include "battle/triggers/BaseSceneTrigger.h"

namespace brelm {

class MonsterData;

// Triggers that change or remove the monsters that are there.

/// Numbers: 1 spares NPCs; as the third the monster, or 0 for all but what belongs to players.
class DestoryMonsterTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Numbers: 0 to stand still or 1 to lose control; as the third the monster, or 0 for the hero.
class MonsterStateTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Number: the monster, which stops and takes no side.
class ChangeMonsterToStandByTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Numbers: 1 for the players' side or else the other, and the monster.
class ChangeMonsterTeamTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// They flee. Numbers: their group on the small map or 0 for all ordinary ones, and millimetres from the hero.
class MonsterDispersedTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Numbers: the monster, 1 to follow, and the two parameters of that.
class ChangeMonsterToFollowTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Numbers: the monster, and 0 if hits no longer stagger it.
class ChangeIngoreHardTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Numbers: the vehicle, its driver, the distance of its hint, 2 if a player cannot be hurt in it.
class ChangeVehicleControlTypeTrigger : public BaseSceneTrigger {
  bool Execute() override;
};

/// Numbers: 3, or 2 and 2 without active points; as the third the patrol group; the monster. Text: the active points.
class ChangePatrolParamTrigger : public BaseSceneTrigger {
 public:
  /// For a monster that has no AI yet.
  static void ChangeMonsterPatrol(MonsterData& data, int group, const List<std::string>* activeIds);

 private:
  bool Execute() override;
};

/// Kills whoever has entered the collider, every time.
class SceneMonsterCollideDeath : public BaseSceneTrigger {
  bool Execute() override;
  bool CanRemove() override { return false; }
};

/// Marks where monsters turn back, and does nothing itself.
class SceneMonsterCollideReturn : public BaseSceneTrigger {
  bool Execute() override { return true; }
  bool CanRemove() override { return false; }
};

}  // namespace brelm
