#pragma once
#include "battle/flow/SceneBaseMonsterComponent.h"
#include "engine/scene/Routine.h"
#include "math/VInt.h"

namespace brelm {

class PreLoadJob;

/// What the flows of all modes have in common: they load over several frames, start the fight once when the map and
/// the players are there, and run their logic by tick on lockstep maps and by frame on others.
class SceneModeComponent : public SceneBaseMonsterComponent {
 public:
  void QuickEnter() override { EnterLogic(); }
  void Enter() override { EnterLogic(); }
  void Update() override;
  void Leave() override;
  void Release() override;

  virtual void UpdateLogic(const VInt& deltaTime) = 0;
  /// Applies the current state: doors, level state, monsters.
  virtual void CheckGameState();

 protected:
  virtual void EnterLogic() = 0;
  /// The mode's own steps of loading; they run only on a map that has points.
  virtual Routine InitGameSceneCor();
  /// For a mode that keeps the common steps.
  virtual bool WaitsForPreload() const { return true; }

  /// The first steps of every entry.
  void BeginEntry();
  void StartLoading();
  void StartTicking();
  /// No routine, tick or handler of this component acts any more.
  void Detach();

  /// Starts to load what the map needs.
  Ptr<PreLoadJob> Preload() const;
  void FinishLoading();
  /// True once for each entry, as soon as the map has loaded and the players have been created.
  bool TakeStart();
  static void AnnounceStart();
  /// The battle is decided: the hero can be hurt again and stops fighting by itself.
  static void CompleteLevel();

  /// Set while loading and again from the start of the fight.
  bool m_isLoadedPlayer = true;

 private:
  Routine m_loading;
};

}  // namespace brelm
