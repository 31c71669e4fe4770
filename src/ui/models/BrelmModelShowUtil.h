#pragma once
#include "Ground.h"

namespace engine { class SceneObject; }

namespace brelm {

/// Models in windows.
class BrelmModelShowUtil {
 public:
  /// Shades the model as in a window, or as in the scene.
  static void ToggleModelUIShader(const Ptr<SceneObject>& model, bool isUI, bool isShadow = false, bool setCharacterLight = false);
};

}  // namespace brelm
