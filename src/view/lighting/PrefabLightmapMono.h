#pragma once
#include "Ground.h"
#include "engine/math/Vector4.h"
#include "engine/scene/Component.h"

namespace engine {
class Renderer;
}  // namespace engine

namespace brelm {

/// Gives the renderers of a template the light maps that they had in the scene where they were baked; once for each
/// instance.
class PrefabLightmapMono : public Component {
 public:
  /// In the order of `m_render`.
  struct RendererInfo {
    List<int> lightmapIndex;
    List<Vector4> lightmapOffsetScale;
  };

  void ApplyLightData();
  void ApplyBySceneID(int sceneId);
  /// Records a lit copy of this object for a scene that has no record yet.
  void StoreLightMapInfo(const Ptr<SceneObject>& litCopy, int sceneId, bool applyScaleOffset);
  /// The first own renderer of the same class and material, or -1.
  int IndexOfRender(const Renderer& renderer) const;

  void onWake() override { ApplyLightData(); }

  List<Ptr<Renderer>> m_render;
  List<int> m_lightIndex;
  List<Vector4> m_lightScale;
  bool m_ApplyScaleOffset = true;
  /// Side by side.
  List<RendererInfo> m_lightScaleList;
  List<int> m_sceneIdList;

 private:
  bool m_isApplyData = false;
};

}  // namespace brelm
