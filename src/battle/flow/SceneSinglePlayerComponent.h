#pragma once
#include <optional>

#include "battle/flow/SceneStagedComponent.h"

namespace engine {
class SceneObject;
}

namespace brelm {

/// A dungeon that is played alone, from its loading to victory or failure.
class SceneSinglePlayerComponent : public SceneStagedComponent {
 public:
  void PreEnter() override;
  void QuickEnter() override;
  /// Unlike other modes it leaves states, level state and time scale to the next entry.
  void Leave() override;
  void UpdateLogic(const VInt& deltaTime) override;

  /// A state whose library loops leads to pass 10, batch 1.
  void NextState() override;
  /// Forward only, and only to a state that the map has.
  void SkipState(int pass, int batch) override;
  void CheckGameState() override;
  bool IsDecided() const override;
  void NoteDefeat() override { m_outcome = Outcome::Fallen; }

  int GetEnemyCount() const;
  /// As counted when monsters were called last.
  int EnemyCount() const { return m_nEnemyCount; }
  /// Code 0, or none, is the victory.
  void HandleSceneFinish(EventArg code, EventArg);

  /// How many points of the whole map have each monster.
  OrderedMap<int, int> m_curLevelMonsterList;

 private:
  void EnterLogic() override;
  void EnterDungeon(bool isQuick);
  Routine InitGameSceneCor() override;
  void QuickInitGameScene();
  void CalulateMonsterNum();
  void CancelWaits();

  MapItems DrawMonsters(const Ptr<GamePassState>& target) override;
  void SetMonsterRandomList();
  bool RefreshStateMonster(const GamePassState& state, bool announce) override;
  EEventType MonstersAnnouncement() const override { return EEventType::SceneCreateNextMonsterFinish; }
  /// Not during a combined skill: the state's monsters come after it, and a state without any looks beaten.
  void MoveTo(const Stage& stage) override;
  void AnnounceMove() override;
  void HandlePassADoor(EventArg pass, EventArg);

  void GoOnAfterRevival();
  void HandleLevelFailure(int code);
  void HandleLevelVictory();
  void ChangeToVitoryState(int);
  void HandleSceneQuit(EventArg code, EventArg);

  // Triggers change the scene's trigger object. An untouched copy takes its place for the next visit.
  void ReplaceTriggerObj();
  void CacheSceneTrriggerObjs(const Ptr<SceneObject>& live);
  void ClearCacheTriggerObjs();
  Ptr<SceneObject> SwapInTriggerObj();

  /// To which it moves when the combined skill is over.
  Ptr<GamePassState> m_awaitedState;
  Ptr<SceneObject> CacheSceneGameObj;
  int m_nEnemyCount = 0;
  int m_stateRetry = 0, m_victoryWait = 0, m_poseRetry = 0;

  /// One result is told. Only who has fallen may stand up again, and fight on.
  enum class Outcome { Open, Won, Failed, Fallen };
  Outcome m_outcome = Outcome::Open;
  /// It has come while nobody stood, and waits for that.
  std::optional<int> m_lateResult;
};

}  // namespace brelm
