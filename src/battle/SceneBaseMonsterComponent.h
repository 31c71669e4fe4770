#pragma once
#include "battle/BaseSceneComponent.h"

namespace brelm {

/// The part of a battle map that brings its monsters.
class SceneBaseMonsterComponent : public BaseSceneComponent {
 public:
  /// How far the monsters' models have been loaded, 0 to 1.
  virtual float loadingProgress() const;
};

}  // namespace brelm
