#pragma once
#include "Ground.h"
#include "engine/ui/widgets/UiWidget.h"

namespace brelm {

/// Makes the renderer on its object a widget: it is drawn at its depth among the others, and fades with them.
class BrelmUIFx : public UiWidget {
 public:
  /// Otherwise the renderer gets materials of its own.
  bool useSharedMaterials = false;

  /// Takes the materials, once there are any.
  void Init();
  /// For its next drawing; -1 is the shader's own.
  void SetRenderQuene(int queue) { m_rendererQueue = queue; }
  int GetSortQuality() const { return 15; }

  int sortQuality() const override { return GetSortQuality(); }
  void setRenderQueue(int queue) override { SetRenderQuene(queue); }
  void onWake() override { Init(); }
  void onWillBeDrawn(const Ptr<Camera>& camera) override;

 private:
  List<Ptr<Material>> m_materials;
  int m_rendererQueue = -1;
  float m_lastFinalAlpha = 1;
};

}  // namespace brelm
