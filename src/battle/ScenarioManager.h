#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// The story map, a sand table of hexagons.
class ScenarioManager : public TCoreSystem<ScenarioManager> {
 public:
  void HideSceneMainRootChildren();

  void Init() override;
};

}  // namespace brelm
