#pragma once
#include "battle/EScenarioStateType.h"
#include "core/systems/TCoreSystem.h"

namespace engine {
class Transform;
}

namespace brelm {

/// The story map, a sand table of hexagons.
class ScenarioManager : public TCoreSystem<ScenarioManager> {
 public:
  void OnEnter(int defalutCountry);
  void OnExit();
  void ChangeState(EScenarioStateType type, bool fromEmptyType);
  void HideSceneMainRootChildren();

  /// Carries the animator of the camera.
  Ptr<Transform> mCameraAnimatorRoot;

  void Init() override;
};

}  // namespace brelm
