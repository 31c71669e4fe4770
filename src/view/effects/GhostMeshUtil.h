#pragma once

#include "Ground.h"
#include "engine/base/Ptr.h"
#include "engine/math/Rotation.h"

namespace engine {
class SkinnedRenderer;
}

namespace brelm {

struct GhostMeshUtil {
  /// Leaves a blue copy of the renderer's present pose there, in place of the copy before. Nothing without a time.
  static void ShowGhost(const Ptr<SkinnedRenderer>& renderer, const Vector3& position, const Rotation& rotation,
                        float fadeOutTime);
};

}  // namespace brelm
