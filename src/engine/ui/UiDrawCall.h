#pragma once
#include <vector>

#include "engine/render/MeshRenderer.h"

namespace engine {

class UiPanel;
class UiWidget;

/// One draw of a panel: neighbouring widgets with the same material, texture and layer. It has a mesh and a material of
/// its own, a copy of the widgets', which who draws into the widgets' picture may change.
class UiDrawCall : public MeshRenderer {
 public:
  /// In the order in which their corners stand in the mesh.
  const std::vector<UiWidget*>& widgets() const noexcept { return widgets_; }
  Matrix4 placement() const override;

 private:
  friend class UiPanel;
  std::vector<UiWidget*> widgets_;
  UiPanel* panel_ = nullptr;
};

}  // namespace engine
