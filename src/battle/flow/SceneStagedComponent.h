#pragma once
#include "battle/flow/SceneModeComponent.h"
#include "schema/enums/EEventType.h"

namespace brelm {

class SceneDoor;

/// A mode that moves through the states of its map, opens the doors of each pass and brings the monsters of each
/// state once. Triggers and doors decide when it moves; it decides where to.
class SceneStagedComponent : public SceneModeComponent {
 public:
  SceneStagedComponent();
  ~SceneStagedComponent() override;

  void Leave() override;
  void NextState() override;
  void NextPass() override;
  void CheckGameState() override;

 protected:
  void InitDoors();
  /// Opens those of the current pass; false when it has none.
  bool OpenDoors();
  /// A door of the current state brings the next monsters as soon as it opens.
  bool HasTriggerDoor() const;
  void StandByOrFight();
  void BeginFight();

  /// Brings the monsters of the current state or, ahead of time, those of the next.
  void NextMonster(bool isAhead);
  /// Draws the monsters of the target state; the answer is its points.
  virtual MapItems DrawMonsters(const Ptr<GamePassState>& target);
  /// Tells whether they were new.
  virtual bool RefreshStateMonster(const GamePassState& state, bool announce);
  virtual EEventType MonstersAnnouncement() const { return EEventType::SceneNextMonsterFinish; }
  bool IsLooping() const;

  virtual void MoveTo(const Stage& stage);
  virtual void AnnounceMove();

  OrderedMap<int, List<Ptr<SceneDoor>>> m_doors;
  /// Hash codes of the states whose monsters are on their way.
  OrderedSet<int> m_refreshMonster;
};

}  // namespace brelm
