#pragma once
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Matrix4.h"
#include "engine/math/Vector2.h"

namespace engine {

class CommandBuffer;
class Material;
class Mesh;
class RenderTexture;
class Texture;

/// Drawing at once, outside of what cameras do by themselves, into the active target (RenderTexture::setActive).
class Graphics {
 public:
  /// Lays the source over the whole destination (none: the screen) with one pass of the material, whose "_MainTex" it
  /// becomes; without a material it is copied. -1 draws all passes. Pixels are really copied when both are readable.
  static void blit(const Ptr<Texture>& source, const Ptr<RenderTexture>& destination,
                   const Ptr<Material>& material = nullptr, int pass = -1);
  static void blit(const Ptr<Texture>& source, const Ptr<RenderTexture>& destination, const Vector2& scale,
                   const Vector2& offset);

  /// With one pass of the material, in the view of the current camera.
  static void draw(const Ptr<Mesh>& mesh, const Matrix4& place, const Ptr<Material>& material, int pass = 0,
                   int submesh = 0);
  static void clear(bool depth, bool color, const Color& background);
  static void execute(const CommandBuffer& buffer);

  /// Copies a layer, all levels, as it is. Throws InvalidArgument when size or format differ.
  static void copyTexture(const Ptr<Texture>& source, int sourceLayer, const Ptr<Texture>& destination,
                          int destinationLayer);

  /// Whether triangles are seen from their other side, as a mirror needs it.
  static bool invertsCulling();
  static void setInvertsCulling(bool inverts);
};

}  // namespace engine
