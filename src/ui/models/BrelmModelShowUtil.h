#pragma once
#include "Ground.h"
#include "engine/base/Ptr.h"

namespace engine {
class SceneObject;
}  // namespace engine

namespace brelm {

/// Switches a model between its look in the scene and its look in a window. Nothing happens to none.
class BrelmModelShowUtil {
 public:
  /// The shaders of the model's main renderer, or of the bodies and weapons of all models in the tree. Weapons draw no
  /// trails in windows. With `setCharacterLight` the lights above the model take up the new materials.
  static void ToggleModelUIShader(const Ptr<SceneObject>& model, bool isUI, bool isShadow, bool setCharacterLight,
                                  bool bTraverseSubNode);
  /// The shaders alone, of every active renderer in the tree.
  static void DirectToggleUIShader(const Ptr<SceneObject>& model, bool isUI, bool isShadow);
  /// The lights above the model light this model alone.
  static void RefreshCharacterLightTarget(const Ptr<SceneObject>& model);
  static void EnableModelShadow(const Ptr<SceneObject>& model, bool bEnable, bool setLight);
  static void EnableModelSprings(const Ptr<SceneObject>& model, bool bEnable);
  static void SetModelGray(const Ptr<SceneObject>& model, bool bGray);
};

}  // namespace brelm
