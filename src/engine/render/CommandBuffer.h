#pragma once
#include <string>
#include <vector>

#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"
#include "engine/math/Color.h"
#include "engine/math/Matrix4.h"
#include "engine/math/Rect.h"
#include "engine/render/surfaces/PixelFormat.h"
#include "engine/render/surfaces/ShaderValues.h"

namespace engine {

class Material;
class Mesh;
class Painter;
class Renderer;
class RenderTexture;

/// A list of drawing commands, kept to be run again and again: by the cameras that it is added to, or at once by
/// Graphics::execute. Commands take their materials and renderers as they are when they run.
class CommandBuffer : public Object {
 public:
  explicit CommandBuffer(std::string name = "") : name(std::move(name)) {}

  std::string name;

  void clear();
  /// The buffer is no longer needed: it is emptied.
  void release() { clear(); }
  int count() const noexcept;

  // ---- Targets. None is the camera's own, or the screen outside of cameras.
  void setTarget(const Ptr<RenderTexture>& target, int layer = 0);
  /// Several at once, with the depth of the last one; layer -1 is all layers.
  void setTargets(const List<Ptr<RenderTexture>>& colors, const Ptr<RenderTexture>& depth, int layer = 0);
  void clearTarget(bool depth, bool color, const Color& background);
  void setView(const Matrix4& worldToCamera, const Matrix4& projection);

  /// A temporary texture that later commands know by this name, as shaders do. Size 0 is that of the camera.
  void takeTemporary(PropertyId name, int width, int height, int depthBits = 0,
                     PixelFormat format = PixelFormat::Rgba32);
  void giveBackTemporary(PropertyId name);
  void setTarget(PropertyId temporary);

  // ---- What shaders read
  /// Sets these values for all shaders.
  void setGlobals(const ShaderValues& values);
  void setGlobalTexture(PropertyId id, PropertyId temporary);

  // ---- Draws; pass -1 is all passes
  void draw(const Ptr<Mesh>& mesh, const Matrix4& place, const Ptr<Material>& material, int submesh = 0, int pass = -1,
            const Ptr<PropertyBlock>& block = nullptr);
  void draw(const Ptr<Renderer>& renderer, const Ptr<Material>& material, int submesh = 0, int pass = -1);
  void drawCopies(const Ptr<Mesh>& mesh, const std::vector<Matrix4>& places, const Ptr<Material>& material,
                  int submesh = 0, int pass = -1, const Ptr<PropertyBlock>& block = nullptr);
  /// Source none is what the camera has drawn so far, destination none its target.
  void blit(const Ptr<Texture>& source, const Ptr<RenderTexture>& destination, const Ptr<Material>& material = nullptr,
            int pass = -1);
  void blit(const Ptr<Texture>& source, const Ptr<RenderTexture>& destination, const Vector2& scale,
            const Vector2& offset);
  void blit(const Ptr<Texture>& source, PropertyId temporary, const Ptr<Material>& material = nullptr, int pass = -1);
  void blit(PropertyId temporary, const Ptr<RenderTexture>& destination, const Ptr<Material>& material = nullptr,
            int pass = -1);

 private:
  friend class Painter;
  using Command = Delegate<void(Painter&)>;
  std::vector<Command> commands_;
};

}  // namespace engine
