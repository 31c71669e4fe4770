#pragma once
#include "view/water/WaterRenderer.h"

namespace brelm {

/// Draws the scene mirrored in the water, small and plain, for the main camera alone.
class WaterReflection : public Object {
 public:
  void Render(const WaterRenderer& water, const Ptr<Camera>& cam);
  /// Gives camera and texture back, and lets the materials do without.
  void Clear(const WaterRenderer& water);

 private:
  bool CreateMirrorObjects(const WaterRenderer& water);
  static void UpdateCameraModes(const Camera& source, Camera& destination);
  void Draw();

  Ptr<RenderTexture> m_ReflectionTexture;
  Ptr<Camera> m_reflectCamera;
};

}  // namespace brelm
