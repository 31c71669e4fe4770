#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace engine {
class Material;
}  // namespace engine

namespace brelm {

/// Makes the camera beside it the source of a projected shadow: it draws a mask of what it sees into a small texture,
/// which the projector below it casts.
class UIShadowRender : public Component {
 public:
  static constexpr int renderTexSize = 512;

  /// Square, and of one channel where the device has that.
  static Ptr<RenderTexture> MakeRenderTexture(int size);
  void ChangeTextureSize(int size);

  void onStart() override;

 private:
  void UseNewTexture(int size);

  int currentSize = 0;
  Ptr<Material> mat;
};

}  // namespace brelm
