#pragma once
#include "core/states/BaseGameState.h"
#include "engine/scene/Routine.h"

namespace brelm {

/// The main city, where the player walks among others.
class MainCityState : public BaseGameState {
 public:
  static const Ptr<MainCityState>& instance() { return Shared(); }

  EGameStateType GetStateType() const override { return EGameStateType::MainCityState; }
  void Init() override { Shared() = this; }
  /// Waits for the systems, for the scene of the story map, which lies in the same place, and for the buildings; for
  /// these no longer than ten seconds.
  void Enter() override;
  void QuickEnter();
  void ReEnter() override;
  void BeforeUnLoadScene() override;
  void Leave() override;
  void NotifyEndCreateScene() override;

 private:
  static Ptr<MainCityState>& Shared() { return processState<Slot>().state; }
  struct Slot {
    Ptr<MainCityState> state;
  };

  static Routine EnterCheck(Ptr<MainCityState> self);
  void LoadScenarioScene(const std::string& sceneName);
  static void AddShadows();

  bool m_isScenarioLoaded = false;
  /// From the entry until the city goes. Scenes that arrive later go at once.
  bool m_isThere = false;
};

}  // namespace brelm
