/*
 * Moves a camera's output from the screen to a pair of temporary textures and back. Fit replaces
 * the pair when the wanted size changes, while Drop detaches it and puts it into a queue with the
 * current frame number. That queue is shared by the whole process, so textures return to the pool
 * through ReleaseDropped and not through the target that made them.
 */
#include "view/post/SceneTarget.h"

#include "engine/render/Camera.h"
#include "engine/render/CommandBuffer.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "view/camera/Scene3DUICamera.h"

namespace brelm {
namespace {

struct DroppedTargets {
  struct Pair {
    Ptr<SceneColorDepthRT> textures;
    int frame;
  };
  List<Pair> pairs;
};

}  // namespace

void SceneTarget::Fit(const Ptr<Camera>& camera, int width, int height) {
  if (!m_textures || m_textures->gammaRT->width() != width || m_textures->gammaRT->height() != height) {
    Drop(camera);
    m_textures = make<SceneColorDepthRT>();
    camera->target = m_textures->gammaRT = RenderTexture::temporary(width, height);
    camera->depthTarget = m_textures->depthRT = RenderTexture::temporary(width, height, 24, PixelFormat::Depth);

    m_presenter = SceneObject::create("SceneTargetPresenter", camera->transform());
    const auto presenter = m_presenter->addComponent<Camera>();
    presenter->clearMode = Camera::ClearMode::Nothing;
    // The presenter draws no objects and clears nothing; its work is the blit below.
    presenter->cullingMask = 0;
    const auto commands = make<CommandBuffer>("Scene to screen");
    commands->blit(m_textures->gammaRT, Ptr<RenderTexture>());
    presenter->addBuffer(Camera::Event::AfterTransparent, commands);
  }
  // The names in the scene are drawn one deeper than the scene.
  const auto presenter = m_presenter->component<Camera>();
  presenter->depth = camera->depth + 1.5f;
  presenter->setEnabled(camera->enabled());
}

void SceneTarget::Drop(const Ptr<Camera>& camera) {
  if (!m_textures) return;
  // The camera may have been given another target since, and that one must stay.
  if (camera && camera->target == m_textures->gammaRT) camera->target = camera->depthTarget = nullptr;
  destroy(std::exchange(m_presenter, nullptr));
  processState<DroppedTargets>().pairs.add({std::exchange(m_textures, nullptr), Clock::frameCount()});
}

void SceneTarget::ReleaseDropped(bool youngOnesToo) {
  constexpr int kFramesKept = 3;
  processState<DroppedTargets>().pairs.removeIf([&](const DroppedTargets::Pair& pair) {
    // A pair dropped in frame 10 is kept in frames 11 and 12 and goes back from frame 13 on,
    // unless the young ones are asked for too.
    if (!youngOnesToo && Clock::frameCount() - pair.frame < kFramesKept) return false;
    RenderTexture::giveBack(pair.textures->gammaRT);
    RenderTexture::giveBack(pair.textures->depthRT);
    return true;
  });
}

}  // namespace brelm
