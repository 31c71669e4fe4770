#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"

namespace brelm {

/// Everything that stands on a map and acts.
class BaseSceneActor : public Object {
 public:
  /// The player's own hero.
  bool m_isHero = false;

  /// Where players see it or, if asked for in a lockstep battle, where its logic has it.
  virtual Vector3 GetPosition(bool isNeedLockStep) const;
};

/// An actor that fights.
class SceneActor : public BaseSceneActor {};

}  // namespace brelm
