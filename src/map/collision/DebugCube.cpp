/*
 * Builds a scene object that shows as a see-through, reddish cube at a given position. Each call
 * makes its own material, so that one cube can be recoloured without the others.
 */
#include "map/collision/DebugCube.h"

#include "core/tools/M2Util.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

Ptr<SceneObject> makeDebugCube(const std::string& name, const Vector3& position) {
  const Ptr<SceneObject> cube = SceneObject::create(name);
  cube->transform()->setPosition(position);
  const auto material = make<Material>(M2Util::FindShader("Transparent/Diffuse"));
  // The alpha of 0.4 takes effect through the transparent shader chosen above.
  material->setColor(Color(1, 0.5f, 0.5f, 0.4f));
  const auto renderer = cube->addComponent<MeshRenderer>();
  renderer->setSharedMesh(Mesh::shape(Mesh::Shape::Cube));
  renderer->setMaterial(material);
  return cube;
}

}  // namespace brelm
