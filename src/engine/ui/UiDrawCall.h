#pragma once
#include "engine/render/MeshRenderer.h"
#include "engine/render/ShaderValues.h"

namespace engine {

class Shader;
class UiPanel;
class UiWidget;

/// One draw of a panel: neighbouring widgets with the same material, texture and layer. Its mesh and material are its
/// own; the material is a copy of the widgets', made anew when that one gets other values.
class UiDrawCall : public MeshRenderer {
 public:
  /// What its widgets have in common.
  struct Look {
    Ptr<Material> material;
    Ptr<Texture> texture;
    Ptr<Shader> shader;
    int layer = 0;
    friend bool operator==(const Look&, const Look&) = default;
  };
  const Look& look() const noexcept { return look_; }
  /// In the order in which their corners stand in the mesh.
  const List<Ptr<UiWidget>>& widgets() const noexcept { return widgets_; }

  Matrix4 placement() const override;

 private:
  friend class UiPanel;
  static Ptr<UiDrawCall> create(UiPanel& panel);
  void setLook(const Look& look);
  void build(const List<Ptr<UiWidget>>& widgets);

  UiPanel* panel_ = nullptr;
  Look look_;
  List<Ptr<UiWidget>> widgets_;
  /// The values of the widgets' material as they were copied.
  ShaderValues copied_;
};

}  // namespace engine
