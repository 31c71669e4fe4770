#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace engine {
class Material;
class Renderer;
class UiPanel;
}  // namespace engine

namespace brelm {

/// Cuts the effects below it off where the panels above it clip. A renderer whose shader has no variant that can do
/// this stays whole.
class BrelmParticleMask : public Component {
 public:
  /// Switches the clipping on in the shaders of effects.
  static constexpr char kMaskClipKeyword[] = "_UI_MASK_CLIP";

  List<Ptr<UiPanel>> m_uiPanels;

  /// Looks for the renderers anew, and for the panels.
  void RefreshTargets();
  void RefreshPanle();
  void AddRenderer(const Ptr<Renderer>& renderer);
  void UpdateClipRect();

  void onStart() override;
  void onFrame() override { UpdateClipRect(); }
  void onDestroy() override { ReleaseTargets(); }

 private:
  void ReleaseTargets();

  OrderedMap<Ptr<Renderer>, Ptr<Material>> m_Materials;
};

}  // namespace brelm
