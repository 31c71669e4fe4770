#pragma once
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/ShaderValues.h"
#include "engine/ui/widgets/UiGeometry.h"

namespace engine {

class UiPanel;
class UiWidget;

/// One draw of a panel: neighbouring widgets with the same material, texture and layer. Its mesh and material are its
/// own; the material is a copy of the widgets', made anew when that one gets other values.
class UiDrawCall : public MeshRenderer {
 public:
  /// What its widgets have in common.
  const UiLook& look() const noexcept { return look_; }
  /// In the order in which their corners stand in the mesh. Some may have gone since the draw was built.
  const std::vector<UiWidget*>& widgets() const noexcept { return widgets_; }

  Matrix4 placement() const override;

 private:
  friend class UiPanel;
  friend class UiWidget;
  static Ptr<UiDrawCall> create(UiPanel& panel);
  void setLook(const UiLook& look);
  void build(const std::vector<UiWidget*>& widgets);

  UiPanel* panel_ = nullptr;
  UiLook look_;
  std::vector<UiWidget*> widgets_;
  /// Those of them that have left, held until the draw is built anew.
  std::vector<Ptr<UiWidget>> gone_;
  /// The values of the widgets' material as they were copied.
  ShaderValues copied_;
};

}  // namespace engine
