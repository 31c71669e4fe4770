/*
 * Draws a mesh that covers the active render target with one pass of a material. Both entry points
 * pick a shared mesh and the projection that suits its coordinates, then hand them to one helper
 * that records a command buffer and executes it at once. The target is the one active at the call,
 * so it has to be set beforehand.
 */
#include "view/shaders/Fullscreen.h"

#include "engine/render/CommandBuffer.h"
#include "engine/render/Graphics.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"

namespace brelm {
namespace {

struct Covers {
  Covers() {
    // The long edge passes through (1, 1), the far corner of the picture, where the texture
    // coordinates are just 1.
    triangle->setVertices({{-1, -1, 0.1f}, {3, -1, 0.1f}, {-1, 3, 0.1f}});
    triangle->setUv({{0, 0}, {2, 0}, {0, 2}});
    triangle->setTriangles({0, 2, 1});
    quad->setVertices({{0, 0, 0.1f}, {1, 0, 0.1f}, {1, 1, 0.1f}, {0, 1, 0.1f}});
    quad->setUv({{0, 0}, {1, 0}, {1, 1}, {0, 1}});
    quad->setTriangles({0, 3, 2, 2, 1, 0});
  }
  const Ptr<Mesh> triangle = make<Mesh>(), quad = make<Mesh>();
};

void cover(const Ptr<Mesh>& mesh, const Matrix4& projection, const Ptr<Material>& material, int pass, bool clearsColor,
           const Ptr<RenderTexture>& depth) {
  const auto commands = make<CommandBuffer>();
  commands->setTargets({RenderTexture::active()}, depth);
  // Depth is left as it is, so that the pass can still be tested against it.
  if (clearsColor) commands->clearTarget(false, true, Color::clear);
  commands->setView(Matrix4::identity, projection);
  commands->draw(mesh, Matrix4::identity, material, 0, pass);
  Graphics::execute(*commands);
}

}  // namespace

void Fullscreen::DrawTriangle(const Ptr<Material>& material, int pass, bool clearsColor) {
  cover(processState<Covers>().triangle, Matrix4::identity, material, pass, clearsColor, nullptr);
}

void Fullscreen::DrawQuad(const Ptr<Material>& material, int pass, bool clearsColor, const Ptr<RenderTexture>& depth) {
  cover(processState<Covers>().quad, Matrix4::orthographic(0, 1, 0, 1, -1, 1), material, pass, clearsColor, depth);
}

}  // namespace brelm
