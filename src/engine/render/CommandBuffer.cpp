/*
 * Records drawing work as closures over a Painter instead of doing it. The recording methods
 * append lambdas to commands_, and Painter, a friend, later runs the list with itself as the
 * argument. The lambdas capture by copy, so the caller's matrices, colours and value sets may
 * change or end right after the call, while whatever a Ptr leads to is still read as it is at run
 * time. Temporary textures are captured only by name and looked up during the run, so the command
 * that takes one has to be recorded before those that use it.
 */
#include "engine/render/CommandBuffer.h"

#include "engine/render/Painter.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"

namespace engine {

void CommandBuffer::clear() { commands_.clear(); }
int CommandBuffer::count() const noexcept { return static_cast<int>(commands_.size()); }

// ---- Targets

void CommandBuffer::setTarget(const Ptr<RenderTexture>& target, int layer) {
  commands_.push_back([=](Painter& painter) { painter.setTarget(target, layer); });
}
void CommandBuffer::setTargets(const List<Ptr<RenderTexture>>& colors, const Ptr<RenderTexture>& depth, int layer) {
  commands_.push_back([=](Painter& painter) { painter.setTargets(colors, depth, layer); });
}
void CommandBuffer::setTarget(PropertyId temporary) {
  // The lookup stands inside the lambda because the temporary is taken by an earlier command of
  // the same run and does not exist while recording.
  commands_.push_back([=](Painter& painter) { painter.setTarget(painter.temporary(temporary)); });
}
void CommandBuffer::setView(const Matrix4& worldToCamera, const Matrix4& projection) {
  commands_.push_back([=](Painter& painter) { painter.setView(worldToCamera, projection); });
}
void CommandBuffer::clearTarget(bool depth, bool color, const Color& background) {
  commands_.push_back([=](Painter& painter) { painter.clear(depth, color, background); });
}
void CommandBuffer::takeTemporary(PropertyId name, int width, int height, int depthBits, PixelFormat format) {
  commands_.push_back([=](Painter& painter) { painter.takeTemporary(name, width, height, depthBits, format); });
}
void CommandBuffer::giveBackTemporary(PropertyId name) {
  commands_.push_back([=](Painter& painter) { painter.giveBackTemporary(name); });
}

// ---- What shaders read

void CommandBuffer::setGlobals(const ShaderValues& values) {
  // The values are copied now but reach the globals only when this command runs, so draws recorded
  // before it do not see them.
  commands_.push_back([=](Painter&) { Shader::globals().setAll(values); });
}
void CommandBuffer::setGlobalTexture(PropertyId id, PropertyId temporary) {
  commands_.push_back([=](Painter& painter) { Shader::globals().setTexture(id, painter.temporary(temporary)); });
}

// ---- Draws

void CommandBuffer::draw(const Ptr<Mesh>& mesh, const Matrix4& place, const Ptr<Material>& material, int submesh,
                         int pass, const Ptr<PropertyBlock>& block) {
  // A single draw is a list of one place, so the block is copied and the work is filled in at one
  // spot only.
  drawCopies(mesh, {place}, material, submesh, pass, block);
}

void CommandBuffer::drawCopies(const Ptr<Mesh>& mesh, const std::vector<Matrix4>& places, const Ptr<Material>& material,
                               int submesh, int pass, const Ptr<PropertyBlock>& block) {
  // Without places nothing is recorded and count() stays the same; this also guards places[0]
  // below.
  if (places.empty()) return;
  Painter::Work work{.mesh = mesh, .submesh = submesh, .material = material, .pass = pass, .place = places[0]};
  // The block is often filled anew for the next draw.
  if (block) work.block = make<PropertyBlock>(*block);
  // Three places give place = places[0] and copies with all three, the first included. One place
  // leaves copies empty, which marks a single draw.
  if (places.size() > 1) work.copies = places;
  commands_.push_back([work](Painter& painter) { painter.draw(work); });
}

void CommandBuffer::draw(const Ptr<Renderer>& renderer, const Ptr<Material>& material, int submesh, int pass) {
  // Unlike the draw of a mesh, this one reads mesh, placement and property block during the run,
  // so each run shows the renderer as it is by then. The test for none belongs inside for the same
  // reason: the renderer may be gone when the buffer is run again.
  commands_.push_back([=](Painter& painter) {
    if (!renderer) return;
    painter.draw({.renderer = renderer,
                  .mesh = renderer->drawnMesh(),
                  .submesh = submesh,
                  .material = material,
                  .pass = pass,
                  .place = renderer->placement(),
                  .block = renderer->propertyBlock()});
  });
}

// ---- Blits

void CommandBuffer::blit(const Ptr<Texture>& source, const Ptr<RenderTexture>& destination,
                         const Ptr<Material>& material, int pass) {
  // painter.home() is known only during the run, so a missing source is replaced inside the
  // lambda.
  commands_.push_back(
      [=](Painter& painter) { painter.blit(source ? source : painter.home(), destination, material, pass); });
}
void CommandBuffer::blit(const Ptr<Texture>& source, const Ptr<RenderTexture>& destination, const Vector2& scale,
                         const Vector2& offset) {
  commands_.push_back([=](Painter& painter) {
    // No material and pass -1 make this a plain copy that is only scaled and shifted.
    painter.blit(source ? source : painter.home(), destination, nullptr, -1, scale, offset);
  });
}
void CommandBuffer::blit(const Ptr<Texture>& source, PropertyId temporary, const Ptr<Material>& material, int pass) {
  commands_.push_back([=](Painter& painter) {
    painter.blit(source ? source : painter.home(), painter.temporary(temporary), material, pass);
  });
}
void CommandBuffer::blit(PropertyId temporary, const Ptr<RenderTexture>& destination, const Ptr<Material>& material,
                         int pass) {
  commands_.push_back(
      [=](Painter& painter) { painter.blit(painter.temporary(temporary), destination, material, pass); });
}

}  // namespace engine
