#pragma once
#include "Ground.h"

namespace engine {
class Camera;
template <class T>
class TypeBuilder;
}  // namespace engine

namespace brelm {

class WrapSys;

/// What scripts set about the picture.
class WrapQuality {
 public:
  /// Nothing happens for no camera, or one without such effects.
  static void EnableCameraPostEffects(const Ptr<Camera>& camera, bool enable);
  static void Register(engine::TypeBuilder<WrapSys>& wrapSys);

  /// Smooth edges.
  static void EnableAntiAliasing(bool enable);
  /// The better look of skin.
  static void EnableSkinRender(bool enable);
  /// Depth of field; it comes on only where the quality settings allow bloom.
  static void PostprocessToggleDOF(bool enable);
  /// The frame rate that game and windows want.
  static void ReSetFPS(int fps);
};

}  // namespace brelm
