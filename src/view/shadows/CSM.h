#pragma once
#include <array>

#include "engine/scene/Component.h"
#include "view/shadows/Frustum.h"

namespace engine {
class CommandBuffer;
class Light;
class Material;
class Renderer;
}  // namespace engine

namespace brelm {

class QuadTree;

/// Draws the shadows of the main city, near ones finer than far ones; on the camera's object.
///
/// The view up to the shadow distance is cut into two or three splits. Each gets a projection from the light that is
/// fitted to what casts and receives there, and a layer of one depth texture. The commands that draw them run in every
/// frame, and are made anew every few frames.
class CSM : public Component {
 public:
  static constexpr int kMostSplits = 3;
  using RendererSet = OrderedSet<Ptr<Renderer>>;

  struct State {
    /// Frames between two updates.
    int UPDATE_FRAME_INTERVAL = 2;
    // ---- What the quality level affords
    bool disableShadow = false, softShadow = true;
    float shadowDistance = 60, globalShadowBias = 0;
    int numSplits = 3;
    // ---- The scene. Without a tree nothing is drawn.
    Ptr<QuadTree> tree;
    RendererSet terrains, shadowCasters;
    /// While this scripted scene is active, its renderers cast in place of the actors.
    Ptr<SceneObject> CGRoot;
  };
  static State& Shared() { return processState<State>(); }

  // ---- The scene (CSMScene.cpp)

  /// Sorts all that throws or shows shadows below the root by its place.
  static void CreateQuadTree(const Ptr<SceneObject>& root);
  static void InsertGameObject(const Ptr<SceneObject>& go);
  /// Only what was entered for this very object, not for its children.
  static void RemoveGameObject(const Ptr<SceneObject>& go);
  /// With `collectGarbage` the renderers of the old scene are let go of as well.
  static void ReleaseQuadTree(bool collectGarbage);
  /// For the depth pass: the buildings that the camera sees, if asked for, and the actors with skin within the
  /// distance.
  static void CullingWithCamera(const Ptr<Camera>& camera, List<Ptr<Renderer>>& staticObjects,
                                List<Ptr<Renderer>>& dynamicObjects, float distance, bool cullStaticObjects);
  /// The first material with the shader of a character, or -1.
  static int GetCharMaterialId(const List<Ptr<Material>>& materials);

  // ---- The cascades

  /// Logs when the device cannot.
  static bool CheckSupport();
  void OpenOrCloseCSM(bool open);

  struct Split {
    FrustumCorners corners;
    /// Its four sides as the light sees them, as rows: by these shaders tell the splits apart.
    Matrix4 planes;
    /// Round the whole split, before fitting.
    Matrix4 lightViewProj, lightSpace;
    /// Fitted: for drawing, and from the world to the map's texture coordinates and depth.
    Matrix4 view, projection, world2Shadow;
    RendererSet receivers, casters;
  };
  /// As of the last update.
  const Split& GetSplit(int index) const { return m_splits.at(static_cast<size_t>(index)); }

  void onEnable() override;
  void onLateFrame() override;
  void onDisable() override;

  /// Off hands the shadows back to the renderer's own.
  bool enableShadow = true;
  int shadowMapSize = 1024;
  /// The share of the distance over which shadows fade out.
  float shadowFadeRange = 0.15f;
  float shadowBias = 0.0002f, shadowStrength = 0.95f;
  /// The weather's main light unless set.
  Ptr<Light> mainlight;

 private:
  static void InsertRenders(const List<Ptr<Renderer>>& renderers);
  static int SplitCount();
  bool MayDraw() const;
  void PushSettings() const;
  FrustumCorners CornersBetween(float near, float far) const;
  void CalcMainCameraSplitsFrustumCorners();
  void ConstructLightViewProjMatrix();
  void ChooseRenderers();
  void ConstructShadowMatrix(Split& split) const;
  void RenderShadowMap();
  void CullDynamicObjects(const Frustum& frustum);
  void CullRenderList(const List<Ptr<Renderer>>& renderers, bool isNormalModel, const Frustum& frustum);

  Ptr<Camera> camera;
  Ptr<CommandBuffer> cb;
  Ptr<RenderTexture> shadowMapRT;
  bool csmReady = false, cbAttached = false;
  Vector3 mainLightDir;
  std::array<Split, kMostSplits> m_splits;
  List<Ptr<Renderer>> dynRenders;
  /// Which material of a moving caster is the character's.
  OrderedMap<Ptr<Renderer>, int> casterSubmeshId;
};

}  // namespace brelm
