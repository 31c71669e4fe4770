#pragma once
#include "Ground.h"

namespace brelm {

/// The part of a battle map that brings its monsters.
class SceneBaseMonsterComponent : public Object {
 public:
  /// How far the monsters' models have been loaded, 0 to 1.
  virtual float loadingProgress() const;
};

}  // namespace brelm
