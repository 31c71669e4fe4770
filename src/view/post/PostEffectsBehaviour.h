#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace engine {
class RenderTexture;
}

namespace brelm {

/// Colour and depth of the scene, for cameras that draw on top of it.
struct SceneColorDepthRT {
  Ptr<RenderTexture> gammaRT, depthRT;
};

/// Runs the post effects of a camera.
class PostEffectsBehaviour : public Component {
 public:
  static SceneColorDepthRT GetRenderTexture();
};

}  // namespace brelm
