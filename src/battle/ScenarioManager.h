#pragma once
#include "core/TCoreSystem.h"

namespace brelm {

/// The story map, a sand table of hexagons.
class ScenarioManager : public TCoreSystem<ScenarioManager> {
 public:
  void HideSceneMainRootChildren();

  void Init() override;
};

}  // namespace brelm
