#pragma once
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
  bool IsWon() const override { return m_isWon; }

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
  void AnnounceMove() override;
  void HandlePassADoor(EventArg pass, EventArg);

  void HandleLevelFailure(int code);
  void HandleLevelVictory();
  void ChangeToVitoryState(int);
  void HandleSceneQuit(EventArg code, EventArg);

  // Triggers change the scene's trigger object. An untouched copy takes its place for the next visit.
  void ReplaceTriggerObj();
  void CacheSceneTrriggerObjs(const Ptr<SceneObject>& live);
  void ClearCacheTriggerObjs();
  Ptr<SceneObject> SwapInTriggerObj();

  Ptr<SceneObject> CacheSceneGameObj;
  int m_nEnemyCount = 0;
  int m_stateRetry = 0, m_victoryWait = 0, m_poseRetry = 0;
  bool m_isWon = false;
};

}  // namespace brelm
