#pragma once
#include "Ground.h"
#include "battle/sandtable/EScenarioStateType.h"
#include "engine/base/Delegate.h"

namespace brelm {

/// One view of the sand table. Most play a clip of the camera when they are entered; at its end they go on to the next
/// view, or hand the camera to the player's fingers.
///
///   HeroView -> HeroForward -> HeroIdle -> MapForward -> MoveToState -> MapDetail <-> MapView <-> StateView
///       ^--------- HeroBack <-----'                                                                   |
///       '--------- MapBack <--------------------------------------------------------------------------'
///
/// Each tells its coming and going with `Scenario_EnterState` and `Scenario_ExitState`: its type and the country.
class ScenarioStateBase : public Object {
 public:
  using Action = Delegate<void()>;

  /// None for what is no view.
  static Ptr<ScenarioStateBase> Create(EScenarioStateType type);

  virtual void OnEnter(EScenarioStateType /*preStateType*/) {}
  /// The callback, which may be none, enters the next view. It runs when this one is done, which on the way from the
  /// map back to the heroes is after a flight of the camera, or never when that leads elsewhere.
  virtual void OnExit(const Action& exitCallback, EScenarioStateType nextStateType);
  virtual void MoveToCenter(int /*x*/, int /*y*/, bool /*isUIClick*/) {}
  /// One step back.
  virtual void ReturnWindow() {}
  /// The view has handed the camera to the fingers since it was entered.
  virtual bool HasCamera() const { return false; }

  EScenarioStateType mType = EScenarioStateType::Empty;
};

}  // namespace brelm
