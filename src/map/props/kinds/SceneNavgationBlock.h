#pragma once
#include "map/props/SceneProp.h"

namespace engine {
class NavigationObstacle;
}

namespace brelm {

/// Keeps paths on the navigation mesh away from its point while the battle is at the point's stage.
class SceneNavgationBlock : public SceneProp {
 public:
  using SceneProp::SceneProp;

  std::string resPath() const override { return MapElement("NavgationBlock"); }
  bool isUpdate() const override { return false; }
  void OnGameStateChange(const Ptr<GamePassState>& state) override;

 private:
  void OnEnable() override;
  void OnUnLoadRes() override;

  Ptr<NavigationObstacle> m_obstacle;
};

}  // namespace brelm
