/*
 * Keeps the enabled decals and readies their materials for a camera; it issues no draw call
 * itself. Decals come and go through AddDecal and RemoveDecal, and RenderDecals walks the list.
 * The grab flag of the post effects is shared state: RenderDecals raises it, and the last decal to
 * leave or Close lowers it.
 */
#include "view/passes/DecalRenderer.h"

#include "core/tools/M2Util.h"
#include "engine/render/Camera.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/Transform.h"
#include "view/passes/Decal.h"
#include "view/post/PostEffectsBehaviour.h"
#include "view/shaders/ShaderKeywords.h"

namespace brelm {

DecalRenderer& DecalRenderer::Instance() { return processState<DecalRenderer>(); }

void DecalRenderer::AddDecal(const Ptr<Decal>& decal) { m_decalList.add(decal); }

void DecalRenderer::RemoveDecal(const Ptr<Decal>& decal) {
  // Removing a decal that was not listed changes nothing, so it does not lower the flag either.
  if (m_decalList.remove(decal) && !active()) ClearCommandBuffers();
}

const Ptr<Mesh>& DecalRenderer::DefaultMesh() {
  if (m_sharedCubeMesh) return m_sharedCubeMesh;
  std::vector<Vector3> corners;
  // Corners 0 to 3 lie at z = -0.5 and 4 to 7 at z = 0.5, so corner i + 4 is opposite corner i.
  for (const float z : {-0.5f, 0.5f})
    corners.insert(corners.end(), {{0.5f, -0.5f, z}, {-0.5f, -0.5f, z}, {-0.5f, 0.5f, z}, {0.5f, 0.5f, z}});
  m_sharedCubeMesh = make<Mesh>();
  m_sharedCubeMesh->setVertices(corners);
  // Two triangles a side, 12 in all. By the right-hand rule their normals point outwards; keep
  // that winding when changing an index.
  m_sharedCubeMesh->setTriangles(
      {0, 1, 2, 0, 2, 3, 4, 7, 5, 5, 7, 6, 1, 5, 6, 1, 6, 2, 0, 3, 4, 3, 7, 4, 2, 6, 3, 3, 6, 7, 1, 4, 5, 0, 4, 1});
  return m_sharedCubeMesh;
}

void DecalRenderer::RenderDecals(const Ptr<Camera>& camera) {
  if (!m_stencilMarkMat || !m_stencilMarkMat->shader()) {
    const Ptr<Shader> shader = M2Util::FindShader(StencilMarkShader);
    if (!shader) return Close();
    m_stencilMarkMat = make<Material>(shader);
  }
  if (m_bUseBuildinDepth) {
    camera->depthTextures |= Camera::Depth;
  } else {
    PostEffectsBehaviour::Shared().DoGrabSceneTexture = true;
  }

  const PropertyId toDecal("_DecalWorldToLocalMatrix");
  for (const Ptr<Decal>& decal : m_decalList) {
    if (!decal || !decal->DecalMaterial()) continue;
    decal->DecalMaterial()->setKeyword(ShaderKeywords::UseBuildinDepth, m_bUseBuildinDepth);
    // Written on each call, because a decal may have moved since the last one.
    decal->DecalMaterial()->setMatrix(toDecal, decal->transform()->worldToLocal());
  }
}

void DecalRenderer::ClearCommandBuffers() { PostEffectsBehaviour::Shared().DoGrabSceneTexture = false; }

void DecalRenderer::Close() {
  m_stencilMarkMat = nullptr;
  ClearCommandBuffers();
}

}  // namespace brelm
