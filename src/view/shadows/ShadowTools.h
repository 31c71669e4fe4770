#pragma once
#include <span>

#include "Ground.h"
#include "engine/math/Matrix4.h"

namespace engine {
class Material;
class Renderer;
}  // namespace engine

namespace brelm {

/// What cascades and self-shadows both ask.
struct ShadowTools {
  /// Empty for no material, and for one without a shader.
  static std::string_view ShaderName(const Ptr<Material>& material);
  /// The first material that has one of these shaders, or -1.
  static int FindMaterial(const List<Ptr<Material>>& materials, std::span<const std::string_view> shaders);
  static bool Casts(const Renderer& renderer);
  static bool CastsOrReceives(const Renderer& renderer);
  /// From the space of a light that stands there and shines along z, to the world.
  static Matrix4 GetLookAtMatrix(const Vector3& eye, const Vector3& direction);
  /// Takes x and y from -1..1 to 0..1.
  static Matrix4 PictureToTexture();
};

}  // namespace brelm
