#pragma once
#include "Ground.h"
#include "engine/math/Matrix4.h"

namespace engine {
class Camera;
class Material;
class RenderTexture;
}  // namespace engine

namespace brelm {

class SunShaftModel;

/// Where the sun is in the picture, for sun shafts, atmospheric fog and flares.
class AtmosFogSunShaftCommon {
 public:
  struct State {
    /// Where the main light shines to.
    Vector3 sunDirection;
  };
  static State& Shared() { return processState<State>(); }

  /// A point far away against the light, with its height scaled.
  static Vector4 GetSunPosition(const Vector3& viewOrigin, float dirYScale);
  /// The sun is in the upper half of the picture, or up to a tenth beyond its edges.
  static bool ShouldRenderSunShaft(const Vector3& viewOrigin, const Matrix4& viewProjMatrix, float sunDirectionYScale);
  static void SetSunShaftParameters(Material& material, const SunShaftModel& model, const Matrix4& viewProjMatrix,
                                    const Vector3& viewOrigin, int sceneWidth, int sceneHeight);
  static void SetRadialBlurParameters(Material& material, int passIndex);
  static void SetSourceTexture(Material& material, const Ptr<RenderTexture>& source);
  /// The colour of the active target.
  static void Clear();
  static void DrawFullscreenQuad(const Ptr<Material>& material, int pass, bool doclear);
  static Matrix4 GetScreenToWorldMatrix(const Camera& camera);
  /// Relative to where the camera stands.
  static Matrix4 GetScreenToTranslatedWorldMatrix(const Camera& camera);
};

}  // namespace brelm
