#pragma once
#include "Ground.h"

namespace engine {
class Camera;
class RenderTexture;
class SceneObject;
}  // namespace engine

namespace brelm {

class SceneColorDepthRT;

/// Colour and depth of a size of their own, into which a camera draws in place of the screen. A second camera lays the
/// colour over the screen once the names in the scene are drawn too.
class SceneTarget {
 public:
  /// None while the camera draws to the screen.
  const Ptr<SceneColorDepthRT>& Textures() const { return m_textures; }
  void Fit(const Ptr<Camera>& camera, int width, int height);
  void Drop(const Ptr<Camera>& camera);

  /// Dropped textures stay out of the pool for three frames, since cameras that were told of them may still draw there.
  static void ReleaseDropped(bool youngOnesToo);

 private:
  Ptr<SceneColorDepthRT> m_textures;
  Ptr<SceneObject> m_presenter;
};

}  // namespace brelm
