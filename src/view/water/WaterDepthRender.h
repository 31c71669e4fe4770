#pragma once
#include "view/water/WaterRenderer.h"

namespace engine {
class Shader;
}

namespace brelm {

/// Tells the water's materials how deep it is: by a camera of its own, or by the depth that the post effects grab.
class WaterDepthRender : public Object {
 public:
  void Render(const WaterRenderer& water, const Ptr<Camera>& cam);
  /// Gives camera and texture back, and lets the materials do without.
  void Clear(const WaterRenderer& water);

 private:
  bool InitResource(const Camera& cam);
  void Draw(const Camera& cam);

  Ptr<RenderTexture> m_depthTexture;
  Ptr<Camera> m_depthCamera;
  Ptr<Shader> m_depthShader;
};

}  // namespace brelm
