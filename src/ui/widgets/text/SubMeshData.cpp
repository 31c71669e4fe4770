/*
 * Gathers the material, font and textures for one part of a rich text, and has RichTextMeshHelper
 * find or make the shared material for them. The values come from the mesh first; a sprite on the
 * first character then replaces texture and filter.
 */
#include "ui/widgets/text/SubMeshData.h"

#include "engine/effects/RichTextMesh.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/ui/widgets/UiAtlas.h"
#include "ui/widgets/text/RichTextMeshHelper.h"
#include "ui/widgets/text/TextMeshUIAtlasData.h"

namespace brelm {

SubMeshData::SubMeshData(const RichTextMesh& mesh)
    : refMat(mesh.textMaterial), refFont(mesh.font), refFilter(mesh.filter) {}

SubMeshData::SubMeshData(const RichTextMesh& mesh, const RichTextCharacter& first) : SubMeshData(mesh) {
  maskTiling = Vector2::one;
  const auto sprite = as<TextMeshUIAtlasData>(first.sprite);
  // Without a textured sprite refTex stays null, and the material keeps the main texture of its
  // base.
  if (!sprite || !sprite->m_atlas || !sprite->m_atlas->texture()) return;
  refTex = sprite->m_atlas->texture();
  refFilter = refTex->filter;
  const Ptr<Material>& ofAtlas = sprite->m_atlas->material();
  // For other shaders the mask stays null, which sets _UseAlphaTex to 0 in the material.
  if (ofAtlas->shader() && ofAtlas->shader()->name().find("AlphaChannel") != std::string::npos)
    refAlphaMask = ofAtlas->getTexture("_AlphaTex");
}

Ptr<Material> SubMeshData::AsMaterial(int queue) const {
  return RichTextMeshHelper::GetOrAddMaterial(refMat, refTex, refAlphaMask, refFont, maskTiling, refFilter, queue);
}

Ptr<Material> SubMeshData::material(int queue) { return AsMaterial(queue); }

}  // namespace brelm
