#pragma once
#include <vector>

#include "engine/base/Delegate.h"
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
  /// becomes; without a material it is copied. -1 draws all passes.
  static void blit(const Ptr<Texture>& source, const Ptr<RenderTexture>& destination,
                   const Ptr<Material>& material = nullptr, int pass = -1);
  static void blit(const Ptr<Texture>& source, const Ptr<RenderTexture>& destination, const Vector2& scale,
                   const Vector2& offset);

  /// With one pass of the material, in the view of the camera that is drawing.
  static void draw(const Ptr<Mesh>& mesh, const Matrix4& place, const Ptr<Material>& material, int pass = 0,
                   int submesh = 0);
  static void clear(bool depth, bool color, const Color& background);
  static void execute(const CommandBuffer& buffer);

  /// How long the device has been busy with all draws so far: GraphicsDevice::millisecondsPerDraw for each. What a
  /// stopwatch shows on a real device.
  static double busyMilliseconds();

  /// A projection as the device wants it: with its own range of depth, and upside down for textures where it begins
  /// them at the top.
  static Matrix4 deviceProjection(const Matrix4& projection, bool intoTexture);

  /// Whether triangles are seen from their other side, as a mirror needs it.
  static bool invertsCulling();
  static void setInvertsCulling(bool inverts);

  /// What the active target shows now. Nobody has painted it unless a painter is installed: it then is as empty as a
  /// new texture.
  static Ptr<Texture> targetContent();
  using PictureSource = Delegate<Ptr<Texture>(const Ptr<RenderTexture>& target)>;
  static void setPictureSource(const PictureSource& source);
};

}  // namespace engine
