#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"

namespace engine {
class Camera;
class Material;
class PostEffectContext;
class RenderTexture;
}  // namespace engine

namespace brelm {

/// Lets light scatter under the skin: the picture is blurred across and then upwards, where its depth marks skin.
class SkinRender : public Object {
 public:
  void Init(const Ptr<Camera>& camera);
  static void PreRender();
  /// A temporary texture, which the caller gives back.
  Ptr<RenderTexture> Render(const Ptr<RenderTexture>& source, PostEffectContext& context) const;
  static void DrawRenderBuffer(const Ptr<RenderTexture>& source, const Ptr<RenderTexture>& color,
                               const Ptr<RenderTexture>& depth, const Ptr<Material>& material, int pass, bool clear);

  float sssWidth = 0.02f;
  Vector3 lightDir;

 private:
  Ptr<Camera> renderCamera;
};

}  // namespace brelm
