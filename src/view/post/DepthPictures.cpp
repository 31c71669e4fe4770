/*
 * Lets up to four depth pictures follow the main camera, each drawn by a hidden camera with a
 * replacement shader and published under a global texture name. Render runs Update on each
 * picture, which makes, remakes or drops its camera and texture as its model's switch and the
 * screen size demand, then draws. Near actors are added afterwards to the custom picture alone.
 * Clear goes the same way with every picture unwanted.
 */
#include "view/post/DepthPictures.h"

#include "core/tools/M2Util.h"
#include "engine/render/CommandBuffer.h"
#include "engine/render/Graphics.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/scene/Layers.h"

namespace brelm {
namespace {

uint32_t standingLayers() {
  uint32_t mask = 0;
  for (const char* name : {"Ground", "Building", "Tree", "Default", "Ignore Raycast", "TransparentFX"}) {
    // A name without a layer gives a negative number and is left out, as a shift by it would be
    // undefined. Layer 8, for instance, adds 256 to the mask.
    if (const int layer = Layers::number(name); layer >= 0) mask |= 1u << layer;
  }
  return mask;
}

}  // namespace

template <class DepthCamera>
void DepthPictures::Picture<DepthCamera>::Update(const Ptr<Camera>& source, bool isWanted) {
  if (texture &&
      (!isWanted || texture->width() != source->pixelWidth() || texture->height() != source->pixelHeight())) {
    // The camera goes before the texture it draws into, and the global name is emptied before the
    // pool may lend the texture to someone else.
    std::exchange(camera, nullptr)->Clear();
    Shader::globals().setTexture(globalName, nullptr);
    RenderTexture::giveBack(std::exchange(texture, nullptr));
  }
  if (!isWanted) return;
  if (!texture) {
    // The camera for normals finds only a shader that is loaded.
    M2Util::FindShader(shader);
    texture = RenderTexture::temporary(source->pixelWidth(), source->pixelHeight(), 24);
    camera = make<DepthCamera>();
    camera->Init(source, texture, shader, "DepthReplaceTag", standingLayers(), false, source->depth - 1);
  }
  camera->RenderBeforeUse();
  Shader::globals().setTexture(globalName, texture);
}

void DepthPictures::Render() {
  m_depthNormals.Update(m_camera, m_profile->depthNormals->isEnabled);
  m_godRays.Update(m_camera, m_profile->godRays->isEnabled);
  m_occlusion.Update(m_camera, m_profile->directionalOcclusion->isEnabled);
  m_custom.Update(m_camera, m_profile->customDepth->isEnabled);
  if (m_custom.texture) DrawNearActors();
}

/// Their layers are not among the standing ones.
void DepthPictures::DrawNearActors() const {
  constexpr float kNear = 20;
  const auto& cull = M2Util::Shared().m_cullingWithCameraCb;
  const Ptr<Shader> shader = M2Util::FindShader(m_custom.shader);
  if (!cull || !shader) return;
  List<Ptr<Renderer>> standing, actors;
  cull(m_camera, standing, actors, kNear, /*cullStaticObjects=*/false);
  const auto material = make<Material>(shader);
  const auto commands = make<CommandBuffer>("Depth of actors");
  // No clear is recorded, so the actors join the standing scene that Update has just drawn.
  commands->setTarget(m_custom.texture);
  commands->setView(m_camera->worldToCamera(), m_camera->projection());
  for (const Ptr<Renderer>& actor : actors) commands->draw(actor, material, 0, 0);
  Graphics::execute(*commands);
}

void DepthPictures::Clear() {
  // This picture has another camera type than the other three, so it cannot share their loop.
  m_depthNormals.Update(m_camera, false);
  for (auto* picture : {&m_godRays, &m_occlusion, &m_custom}) picture->Update(m_camera, false);
}

}  // namespace brelm
