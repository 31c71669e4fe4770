#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace engine {
class Material;
}  // namespace engine

namespace brelm {

/// Ends a frame whose windows were drawn into a texture in gamma space: it goes to the screen through a shader.
class GammaConversion : public Component {
 public:
  /// Its camera comes after all others.
  void onStart() override;

 protected:
  /// None while the windows are drawn to the screen.
  static Ptr<RenderTexture> GammaTexture();
  /// False without the shader.
  bool Convert(const Ptr<RenderTexture>& texture);

 private:
  Ptr<Material> m_GammaToLinearMat;
};

/// In the pass of the debug controls, once in a frame.
class GammaToLinear : public GammaConversion {
 public:
  void onFrame() override;
  void onDebugGui() override;
  void onDisable() override;

 private:
  bool inFrame = false;
  double m_errorTimer = -10000;
};

/// Right after its camera.
class GammaToLinearCreateUI : public GammaConversion {
 public:
  void onAfterRender() override;
  /// What its own camera sees is thrown away.
  void onImagePass(const Ptr<RenderTexture>&, const Ptr<RenderTexture>&) override {}
};

}  // namespace brelm
