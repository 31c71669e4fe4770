#pragma once
#include "Ground.h"
#include "schema/enums/EGameStateType.h"

namespace brelm {

/// A top-level state with a behaviour of its own. By itself it enters at once and clears everything when it is left.
class BaseGameState : public Object {
 public:
  /// How far the state that is being entered has come, 0 to 1. The loading screen shows it.
  static float ProgressValue() { return m_progressValue(); }

  virtual EGameStateType GetStateType() const { return EGameStateType::StateNone; }
  virtual void Init() {}
  void BaseReset() { Reset(); }

  /// The state's scene is there. The loading screen goes one frame after the state has been entered.
  virtual void Enter();
  /// Once more, without loading the scene again.
  virtual void ReEnter() {}
  virtual void GameUpdate() {}

  // The way out, in this order.
  virtual void ClearProgress() { m_progressValue() = 0; }
  virtual void BeforeUnLoadScene() {}
  virtual void Leave();

  /// What a new attempt at the same level must not find.
  virtual void LevelAgainLeave();
  virtual void NotifyEndCreateScene();

 protected:
  static float& m_progressValue() { return processState<Progress>().value; }
  virtual void Reset() {}
  /// The end of every way out, whatever went wrong before: the next scene must run at normal speed.
  void FinishLeave();
  /// The world goes on at its normal speed.
  static void EndPause();

 private:
  struct Progress {
    float value = 0;
  };
  static void ClearSystems();
};

}  // namespace brelm
