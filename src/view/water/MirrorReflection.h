#pragma once
#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/scene/Component.h"

namespace engine {
class Renderer;
}

namespace brelm {

/// The shining floor of a model's stage. Whichever camera draws it, it shows what the camera given to `Init` would see
/// in a mirror there.
class MirrorReflection : public Component {
 public:
  void Init(const Ptr<Camera>& camera);

  void onWillBeDrawn(const Ptr<Camera>& camera) override;
  void onDisable() override;

  bool m_DisablePixelLights = true;
  int m_TextureSize = 512;
  float m_ClipPlaneOffset = 0.07f;
  uint32_t m_ReflectLayers = 0xffffffff;
  Ptr<Camera> m_Camera;
  float m_ShadowAlphaExp = 0.69f, m_ShadowColorExp = 0.3f;

 private:
  Ptr<Camera> CreateMirrorObjects(const Ptr<Camera>& viewer);
  static void UpdateCameraModes(const Camera& source, Camera& destination);

  /// By the camera whose view they mirror.
  OrderedMap<Ptr<Camera>, Ptr<Camera>> m_ReflectionCameras;
  Ptr<RenderTexture> m_ReflectionTexture;
  Ptr<Renderer> m_Renderer;
};

}  // namespace brelm
