#pragma once
#include "Ground.h"

namespace engine {
class SceneObject;
}

namespace brelm {

/// Switches a model between its look in the scene and its look in a window.
class BrelmModelShowUtil {
 public:
  static void ToggleModelUIShader(const Ptr<SceneObject>& model, bool isUI, bool isShadow, bool setCharacterLight,
                                  bool bTraverseSubNode);
  /// The shaders alone, of every active renderer in the tree.
  static void DirectToggleUIShader(const Ptr<SceneObject>& model, bool isUI, bool isShadow);
  static void SetModelGray(const Ptr<SceneObject>& model, bool bGray);
};

}  // namespace brelm
