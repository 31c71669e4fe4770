/*
 * Sets up a test stage with assets and rendering registered, and offers short ways to place
 * components, make materials and put cubes in front of a camera at the origin.
 */
#pragma once
#include "engine/assets/AssetStore.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawLog.h"
#include "engine/render/Render.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"

namespace engine {

/// A stage on which cameras draw.
class RenderStage : public TestStage {
 public:
  RenderStage() {
    registerAssets();
    registerRender();
  }

  template <class T>
  static Ptr<T> place(const std::string& name, const Vector3& position = {}) {
    const auto object = SceneObject::create(name);
    object->transform()->setPosition(position);
    return object->addComponent<T>();
  }
  static Ptr<Material> material(const std::string& name, int queue = Shader::Geometry) {
    // Every call makes a shader of its own, so a test may change its tags or passes without
    // touching other materials.
    const auto material = make<Material>(make<Shader>(name));
    material->setName(name);
    material->setQueue(queue);
    return material;
  }
  static Ptr<MeshRenderer> cube(const std::string& name, float distance, const Ptr<Material>& material) {
    const auto renderer = place<MeshRenderer>(name, {0, 0, distance});
    renderer->setSharedMesh(Mesh::shape(Mesh::Shape::Cube));
    // Set as the shared material, so several cubes can use the same one and the log shows its
    // plain name.
    renderer->setSharedMaterial(material);
    return renderer;
  }
};

}  // namespace engine
