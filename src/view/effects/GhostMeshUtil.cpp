#include "view/effects/GhostMeshUtil.h"

#include "engine/base/ProcessState.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "resources/loaders/MaterialLoadManager.h"

namespace brelm {
namespace {

struct LastGhostCopy {
  Ptr<SceneObject> m_obj;
};

}  // namespace

void GhostMeshUtil::ShowGhost(const Ptr<SkinnedRenderer>& renderer, const Vector3& position, const Rotation& rotation,
                              float fadeOutTime) {
  if (fadeOutTime <= 0 || !renderer) return;
  Ptr<SceneObject>& ghost = processState<LastGhostCopy>().m_obj;
  destroy(ghost);
  ghost = SceneObject::create("Ghost");
  ghost->transform()->setPosition(position);
  ghost->transform()->setRotation(rotation);

  const auto pose = make<Mesh>();
  renderer->bake(*pose);
  const auto material = make<Material>(MaterialLoadManager::Instance()->FindShader("Morva2/Ghost"));
  material->setColor(Color::blue);
  const Ptr<MeshRenderer> copy = ghost->addComponent<MeshRenderer>();
  copy->setSharedMesh(pose);
  copy->setSharedMaterials(List<Ptr<Material>>(renderer->sharedMaterials().size(), material));
  copy->shadowMode = Renderer::ShadowMode::Off;
  copy->receivesShadows = false;
}

}  // namespace brelm
