#pragma once
#include "Ground.h"
#include "engine/math/Bounds.h"
#include "engine/math/Matrix4.h"
#include "engine/scene/Component.h"

namespace engine {
class CommandBuffer;
class Material;
class Light;
class Renderer;
}  // namespace engine

namespace brelm {

/// Lets one model throw shadows on itself: once in a frame, when it is about to be drawn, its depth is drawn from the
/// light into a map of its own.
///
/// Only an object with a renderer hears that it is about to be drawn. On another one this puts a proxy beside the
/// first renderer below.
class Shadows : public Component {
 public:
  struct State {
    /// The quality switch of all self-shadows.
    bool enableSelfShadow = true;
    /// For those that have no light of their own.
    Ptr<Light> mainLight;
  };
  static State& Shared() { return processState<State>(); }

  /// From now on it draws exactly these, and looks for no others.
  void SetCharRenders(const List<Ptr<Renderer>>& renderers);
  void ReleaseResource();
  /// The first material with a shader that can show self-shadows, or -1.
  static int GetCharMaterialId(const List<Ptr<Material>>& materials);
  /// Fits the matrices tightly round the box. One that is a line to the light leaves them as they are.
  void SetupPerObjectProjection(const Bounds& box, const Vector3& lightDir);

  void onEnable() override;
  void onStart() override;
  void onFrame() override;
  void onWillBeDrawn(const Ptr<Camera>& camera) override;
  void onDisable() override;

  Ptr<Light> shadowLight;
  bool isUIActor = true;
  bool softShadow = true;
  int shadowMapSize = 1024;
  float perObjectShadowDepthBias = 10, perObjectShadowSlopeScaleDepthBias = 3, userShadowSlopeBias = 0.5f,
        shadowMaxSlopeScaleDepthBias = 1;
  /// From the world to the light's picture, and to the map's texture coordinates and depth.
  Matrix4 shadowCasterViewProjMatrix = Matrix4::zero, subjectMatrix = Matrix4::zero;
  /// Depth bias, slope bias, largest slope bias, inverse depth.
  Vector4 shadowParams;

 private:
  void FindRenderers();
  Bounds MergeBounds() const;
  void UpdateShaderDepthBias(float minZ, float maxZ, float inverseDepth, float radius);
  void DrawMap(const Vector3& lightDir);

  Ptr<RenderTexture> shadowMap;
  Ptr<CommandBuffer> shadowCB;
  List<Ptr<Renderer>> charRenders;
  /// Beside `charRenders`, while it finds them itself.
  List<int> charMatIds;
  /// Of a proxy: who draws.
  Ptr<Shadows> parent;
  bool hasRenderer = true, inFrame = true;
};

}  // namespace brelm
