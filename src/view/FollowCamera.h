#pragma once
#include "Ground.h"

namespace engine {
class Component;
class Transform;
}  // namespace engine

namespace brelm {

/// The camera that goes with the hero.
class FollowCamera {
 public:
  struct Current {
    /// The main camera, or none.
    Ptr<Component> m_Camera;
    Ptr<Transform> m_currentTrans;
    /// A test of the game at low and changing frame rates.
    bool bLimitFrame = false;
  };
  static Current& Shared() { return processState<Current>(); }
};

}  // namespace brelm
