#pragma once
#include "core/states/BaseGameState.h"
#include "engine/scene/Routine.h"
#include "schema/enums/ELevelStateType.h"

namespace brelm {

/// A battle map, and how far its battle has come.
class GameState : public BaseGameState {
 public:
  using ELevelStateType = brelm::ELevelStateType;

  static ELevelStateType GetLevelStateType() { return Level().m_currentLevelStateType; }
  static ELevelStateType GetLastLevelStateType() { return Level().m_lastLevelStateType; }
  /// Leaving a battle does not change it. Observers hear of the state if wanted, also when it was this one already.
  static void SetLevelStateType(ELevelStateType state, bool sendEvent);
  /// The battle has been won or lost, or its end is being awaited.
  static bool CheckHasGameOver();

  EGameStateType GetStateType() const override { return EGameStateType::GameState; }
  void Init() override;
  /// Waits for the systems and for the scene's monsters.
  void Enter() override;
  void QuickEnter();
  void ReEnter() override;
  /// Behind a loading screen everything is cleared; without one only what belonged to the battle.
  void Leave() override;
  void LevelAgainLeave() override;
  void NotifyEndCreateScene() override;

 private:
  struct LevelStates {
    ELevelStateType m_lastLevelStateType = ELevelStateType::Level_InsceneAnim;
    ELevelStateType m_currentLevelStateType = ELevelStateType::Level_InsceneAnim;
  };
  static LevelStates& Level() { return processState<LevelStates>(); }

  void HandleSetNeedLoadingUI(const Ptr<Object>& needLoading, const Ptr<Object>& needClear);
  void HandleLevelAgain(const Ptr<Object>& again, const Ptr<Object>& param2);
  static Routine EnterCheck(Ptr<GameState> self);
  static Routine LevelAgainCoroutine(Ptr<GameState> self);
  void LightLeave();
  void GameAgainLeave();

  /// For the next `Leave` only.
  bool needLoadingUI = true;
  /// Whether a light leave frees templates and assets as well.
  bool needClearRes = true;
};

}  // namespace brelm
