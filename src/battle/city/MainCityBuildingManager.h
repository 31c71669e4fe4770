#pragma once
#include "core/systems/TCoreSystem.h"

namespace engine {
class SceneObject;
}

namespace brelm {

/// The buildings of the main city.
class MainCityBuildingManager : public TCoreSystem<MainCityBuildingManager> {
 public:
  /// The root of the main city's scene.
  Ptr<SceneObject> m_MainScene;

  /// Finds the buildings in the scene; they go on loading afterwards.
  void InitBuildings();
  bool BuildingLoadDone() const;
  void ReleaseBuilding();

  void Init() override;
};

}  // namespace brelm
