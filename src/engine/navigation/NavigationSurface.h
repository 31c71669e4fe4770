#pragma once
#include "engine/navigation/NavigationMesh.h"
#include "engine/scene/Component.h"

namespace engine {

/// Brings a mesh into the world for as long as it is switched on.
class NavigationSurface : public Component {
 public:
  Ptr<NavigationMesh> mesh;

  void onEnable() override;
  void onDisable() override;
};

}  // namespace engine
