#pragma once
#include <array>
#include <optional>

#include "battle/triggers/BaseSceneTrigger.h"
#include "math/VInt3.h"

namespace brelm {

// Triggers that bring monsters at their point.

/// Brings a group: the first on the point, the others on cells of a hexagon about it. The cells are drawn once, while
/// the map is entered. Numbers: the monster, how many, and the radius in millimetres.
class CreateMonsterTrigger : public BaseSceneTrigger {
 public:
  VInt3 GetBornPosition(int idx) const;

 protected:
  bool Prepare() override { return LayOut(0, 2); }
  bool Execute() override;
  /// Given where among the numbers the monster and the radius stand.
  bool LayOut(int monsterAt, int radiusAt);
  void CreateGroup(int count) const;
  int CountAlive() const;

 private:
  struct Cell {
    int ring, step;
  };

  VInt m_unitEdgeLen;
  /// By sector.
  std::array<List<Cell>, 6> m_randomList;
};

/// Fills the group up again, as long as one of it lives.
class CreateMonsterMaxNumTrigger : public CreateMonsterTrigger {
  bool Execute() override;
};

/// One of the storm's waves, which come in turn: the first once, the others for ever. Numbers: which wave, how many,
/// how few of the wave before must be left, the monster, the radius.
class StormCreateMonsterTrigger : public CreateMonsterTrigger {
 public:
  /// The last wave of the whole table.
  int GetTriggerMaxIndex() const;

 private:
  bool Prepare() override;
  bool Execute() override;

  int m_maxTriggerIndex = 0;
};

/// Wave after wave, while the dungeon stays in the point's state. Numbers: how many, and milliseconds between them.
class UpdateInitMonsterTrigger : public BaseSceneTrigger {
  bool Prepare() override { return bool(m_mapItem); }
  bool Execute() override { return true; }
  void Update(VInt deltaTime) override;
  void Release() override { m_lastTime.reset(); }

  std::optional<VInt> m_lastTime;
};

/// The box that the team's trial has earned; the scripts say which and where. Number: its level.
class CreateBoxTrigger : public BaseSceneTrigger {
  bool Prepare() override { return bool(m_mapItem); }
  bool Execute() override;
};

/// Announces the next batch of the team's trial, if the scripts allow one.
class LoopCreateMonsterTrigger : public BaseSceneTrigger {
  bool Execute() override;
};

/// Loads a monster's model as a hidden scene creature. Number: the monster. Text: animations other than its own.
class ScenePreloadMonsterTrigger : public BaseSceneTrigger {
  bool Execute() override;
  bool CanSkip() override { return false; }
};

/// Puts one of some pickups at one of some places, and removes the one before. Number: its level. Texts: the ids;
/// rotations and positions, each "x,y,z;x,y,z".
class CreateRangeBuffTrigger : public BaseSceneTrigger {
  bool Prepare() override { return bool(m_mapItem); }
  bool Execute() override;
};

}  // namespace brelm
