#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"

namespace engine {
class Transform;
}

namespace brelm {

class SceneActor;

/// What stands over a head; each has a height of its own.
enum class HeadIconType { Tip3D = 4 };

/// Between the world and the interface.
class BaseUITools {
 public:
  /// From the middle of the screen, in the interface's own pixels.
  static Vector3 WorldToScreenPos(const Vector3& worldPos);
  /// Puts the node over the actor's head, or hides it and answers false. Times of -1 mean for ever.
  static bool SetPosition(const Ptr<Transform>& node, SceneActor* actor, float lastShowTime, float duration,
                          HeadIconType type, float widthOffset = 0, bool isParent = false, bool ignoreHide = false);
};

}  // namespace brelm
