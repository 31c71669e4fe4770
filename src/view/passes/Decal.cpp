/*
 * Finds what a decal is drawn with when it is enabled, and keeps it listed with the DecalRenderer
 * until it is disabled. Prepare sets m_renderer only after its checks have passed, so a failed
 * search is repeated at the next enabling and a successful one is kept.
 */
#include "view/passes/Decal.h"

#include "engine/base/Log.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/shapes/ParticleRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"
#include "view/passes/DecalRenderer.h"

namespace brelm {

void Decal::Prepare() {
  if (m_isParticleDecal) {
    const Ptr<ParticleRenderer> particles = object()->componentInChildren<ParticleRenderer>();
    if (!particles || !particles->sharedMaterial() || particles->mode != ParticleRenderer::Mode::Mesh ||
        !particles->mesh)
      return Log::error("粒子贴花必须是Mesh渲染模式!");
    m_renderer = particles;
    m_decalMesh = particles->mesh;
    particles->material()->setInt("_ZTest", 0);
  } else {
    const Ptr<Renderer> renderer = object()->componentInChildren<Renderer>();
    if (!renderer || !renderer->sharedMaterial()) return Log::error("缺少贴花材质!");
    m_renderer = renderer;
    // The mesh is optional here, unlike in the particle branch: without a MeshRenderer the default
    // cube below steps in.
    if (const auto withMesh = object()->componentInChildren<MeshRenderer>()) m_decalMesh = withMesh->sharedMesh();
  }
  // Both branches meet here only after success, so a material that is set tells onEnable that the
  // decal can be drawn.
  m_decalMaterial = m_renderer->material();
  if (!m_decalMesh) m_decalMesh = DecalRenderer::Instance().DefaultMesh();
}

void Decal::onEnable() {
  if (!m_renderer) Prepare();
  if (m_decalMaterial) DecalRenderer::Instance().AddDecal(this);
}

void Decal::onDisable() { DecalRenderer::Instance().RemoveDecal(this); }

}  // namespace brelm
