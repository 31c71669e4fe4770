/*
 * Turns the geometry of neighbouring widgets into one mesh with a material of its own. The panel
 * creates a draw, gives it a look and then builds it from a list of widgets. Corners are stored in
 * the panel's space and placed by the panel's transform, so a panel can move without a new mesh.
 */
#include "engine/ui/widgets/UiDrawCall.h"

#include <numeric>

#include "engine/render/shapes/Mesh.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/UiLookup.h"
#include "engine/ui/UiState.h"
#include "engine/ui/widgets/UiPanel.h"
#include "engine/ui/widgets/UiWidget.h"

namespace engine {

// The draws stand apart from the widgets: who walks through the renderers of a window means its effects and models.
Ptr<UiDrawCall> UiDrawCall::create(UiPanel& panel) {
  Ptr<SceneObject>& draws = UiState::get().draws;
  if (!draws) {
    draws = SceneObject::create("UiDraws");
    SceneSet::keep(draws);
  }
  const auto draw = SceneObject::create("UiDraw", draws->transform())->addComponent<UiDrawCall>();
  draw->panel_ = &panel;
  draw->shadowMode = ShadowMode::Off;
  draw->receivesShadows = false;
  draw->setMesh(make<Mesh>());
  return draw;
}

Matrix4 UiDrawCall::placement() const { return panel_->transform()->localToWorld(); }

// An equal look only says that it is the same material. Whether its values were written since the
// last copy shows in the address of their store.
void UiDrawCall::setLook(const UiLook& look) {
  // Values that were copied share their store until one side changes.
  const bool isSame =
      look == look_ && sharedMaterial() && (!look.material || &look.material->entries() == &copied_.entries());
  if (isSame) return;
  look_ = look;
  object()->setLayer(look.layer);
  Ptr<Material> own;
  if (look.material) {
    own = look.material->clone();
    // This copy holds on to the shared store, so a later write to the widgets' material must part
    // from it and is noticed by the next call.
    copied_ = *look.material;
  } else {
    own = make<Material>(look.shader ? look.shader : UiLookup::current().findShader(""));
  }
  if (look.texture) own->setMainTexture(look.texture);
  setMaterials({own});
}

void UiDrawCall::build(const std::vector<UiWidget*>& widgets) {
  size_t count = 0;
  for (const UiWidget* widget : widgets) count += widget->geometry_.vertices.size();
  std::vector<Vector3> vertices;
  std::vector<Vector2> uvs;
  std::vector<Color> colors;
  vertices.reserve(count);
  uvs.reserve(count);
  colors.reserve(count);
  for (const UiWidget* widget : widgets) {
    const UiGeometry& geometry = widget->geometry_;
    for (const Vector3& vertex : geometry.vertices) vertices.push_back(widget->place_.point(vertex));
    uvs.insert(uvs.end(), geometry.uvs.begin(), geometry.uvs.end());
    colors.insert(colors.end(), geometry.colors.begin(), geometry.colors.end());
  }
  // The list is kept to be compared with the next run. Widgets that left are let go only after it
  // is replaced, as the old list may still name them.
  widgets_ = widgets;
  gone_.clear();

  Mesh& mesh = *this->mesh();
  // The indexes merely count up, 0 to 11 for three quads, so they stay right while the number of
  // corners does. With another number the mesh is emptied first, or old indexes could point past
  // the end of fewer corners.
  const bool isOtherCount = mesh.vertexCount() != static_cast<int>(count);
  if (isOtherCount) mesh.clear();
  mesh.setVertices(std::move(vertices));
  mesh.setUv(std::move(uvs));
  mesh.setColors(std::move(colors));
  if (isOtherCount) {
    std::vector<int> indexes(count);
    std::iota(indexes.begin(), indexes.end(), 0);
    mesh.setIndexes(std::move(indexes), 0, Mesh::Topology::Quads);
  } else {
    mesh.updateBounds();
  }
}

}  // namespace engine
