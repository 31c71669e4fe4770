/*
 * Draws immediately by building a short-lived Painter for each call and handing the work to it.
 * The active target, the culling switch and the busy time live in the shared DrawState, so they
 * outlast these painters. The picture source is kept apart in the process state.
 */
#include "engine/render/Graphics.h"

#include "engine/base/ProcessState.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/Painter.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/surfaces/Material.h"

namespace engine {
namespace {

struct Pictures {
  Graphics::PictureSource source;
};

}  // namespace

void Graphics::blit(const Ptr<Texture>& source, const Ptr<RenderTexture>& destination, const Ptr<Material>& material,
                    int pass) {
  Painter(Camera::current(), destination).blit(source, destination, material, pass);
}
void Graphics::blit(const Ptr<Texture>& source, const Ptr<RenderTexture>& destination, const Vector2& scale,
                    const Vector2& offset) {
  Painter(Camera::current(), destination).blit(source, destination, nullptr, -1, scale, offset);
}

void Graphics::draw(const Ptr<Mesh>& mesh, const Matrix4& place, const Ptr<Material>& material, int pass, int submesh) {
  Painter().draw({.mesh = mesh, .submesh = submesh, .material = material, .pass = pass, .place = place});
}
void Graphics::clear(bool depth, bool color, const Color& background) { Painter().clear(depth, color, background); }
void Graphics::execute(const CommandBuffer& buffer) { Painter().run(buffer); }

double Graphics::busyMilliseconds() { return DrawState::get().busyMilliseconds; }

Matrix4 Graphics::deviceProjection(const Matrix4& projection, bool intoTexture) {
  const auto& device = GraphicsDevice::current();
  using Type = GraphicsDevice::Type;
  // OpenGL projections pass unchanged, even for textures.
  if (device.type == Type::OpenGlCore || device.type == Type::OpenGlEs2 || device.type == Type::OpenGlEs3) {
    return projection;
  }
  Matrix4 result = projection;
  // Depth from 0 to 1, or from 1 to 0.
  const Vector4 depth = device.hasReversedDepth ? -projection.row(2) : projection.row(2);
  // Maps depth from -w..w to 0..w. With w = 1, near -1 becomes (-1 + 1) / 2 = 0 and far 1 becomes
  // 1; with reversed depth the row is negated first, so near gives 1 and far gives 0.
  result.setRow(2, (depth + projection.row(3)) / 2);
  // Negating the row of y turns the picture upside down.
  if (intoTexture) result.setRow(1, -projection.row(1));
  return result;
}

bool Graphics::invertsCulling() { return DrawState::get().invertsCulling; }
void Graphics::setInvertsCulling(bool inverts) { DrawState::get().invertsCulling = inverts; }

void Graphics::setPictureSource(const PictureSource& source) { processState<Pictures>().source = source; }

// An installed source is asked first, even when the target is none and so means the screen.
// Otherwise a target is returned itself, not a copy, and for the screen a painter is made just to
// learn the size of the new texture.
Ptr<Texture> Graphics::targetContent() {
  const Ptr<RenderTexture>& target = DrawState::get().target;
  if (const PictureSource& source = processState<Pictures>().source) return source(target);
  if (target) return target;
  Painter screen;
  return make<RenderTexture>(screen.view().width, screen.view().height);
}

}  // namespace engine
