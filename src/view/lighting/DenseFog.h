#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace engine {
class Material;
}  // namespace engine

namespace brelm {

/// Lays fog over its camera's picture wherever the camera on its first child draws a mask.
class DenseFog : public Component {
 public:
  static constexpr char M_DENSE_FOG_SHADER[] = "trvn/DenseFog";

  /// The mask has half the size that the screen has now.
  void onStart() override;
  void onImagePass(const Ptr<RenderTexture>& source, const Ptr<RenderTexture>& destination) override;

 private:
  Ptr<RenderTexture> m_maskRenderTexutre;
  Ptr<Material> m_maskMat;
};

}  // namespace brelm
