/*
 * Small helpers for shadow code: they pick a material by the name of its shader, read a renderer's
 * shadow flags, and build the matrices that lead from a light's space to texture coordinates.
 */
#include "view/shadows/ShadowTools.h"

#include "engine/math/Rotation.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Shader.h"

namespace brelm {

std::string_view ShadowTools::ShaderName(const Ptr<Material>& material) {
  return material && material->shader() ? std::string_view(material->shader()->name()) : std::string_view();
}

int ShadowTools::FindMaterial(const List<Ptr<Material>>& materials, std::span<const std::string_view> shaders) {
  for (int i = 0; i < materials.count(); ++i) {
    // A missing material yields an empty name, so it is passed over unless the caller lists an
    // empty name too.
    if (std::ranges::find(shaders, ShaderName(materials[i])) != shaders.end()) return i;
  }
  return -1;
}

bool ShadowTools::Casts(const Renderer& renderer) { return renderer.shadowMode != Renderer::ShadowMode::Off; }
bool ShadowTools::CastsOrReceives(const Renderer& renderer) { return Casts(renderer) || renderer.receivesShadows; }

Matrix4 ShadowTools::GetLookAtMatrix(const Vector3& eye, const Vector3& direction) {
  return Matrix4::placement(eye, Rotation::look(direction));
}

Matrix4 ShadowTools::PictureToTexture() {
  // Halves first and then shifts: -1 becomes -0.5 + 0.5 = 0, and 1 becomes 1. Depth stays as it
  // is.
  return Matrix4::placement({0.5f, 0.5f, 0}, Rotation::identity, {0.5f, 0.5f, 1});
}

}  // namespace brelm
