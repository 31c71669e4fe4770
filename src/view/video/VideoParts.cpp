/*
 * Holds the steps that several video players share: choosing a shader by platform, giving a widget
 * a temporary texture to show and taking it back, and setting up or tearing down a Plugin.
 * ShowTarget and ReleaseTarget work on a pointer that the caller owns, and its being null or not
 * tells whether a texture is held.
 */
#include "view/video/VideoParts.h"

#include "core/settings/BrApplication.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/scene/Transform.h"
#include "engine/ui/widgets/UiRoot.h"
#include "engine/ui/widgets/UiTexture.h"
#include "resources/loaders/MaterialLoadManager.h"
#include "ui/BrelmWindowMgr.h"

namespace brelm::VideoParts {

Ptr<Shader> EngineShader() {
  return BrApplication::platform() == Platform::WindowsEditor ? Shader::find("Editor/VideoPlayerShader") : nullptr;
}

Ptr<Shader> PluginShader() {
  const Platform platform = BrApplication::platform();
  const bool needsOne = platform == Platform::Android || platform == Platform::WindowsEditor;
  return needsOne ? MaterialLoadManager::Instance()->FindShader("trvn/PluginVideo") : nullptr;
}

Ptr<UiRoot> WindowRoot() {
  const Ptr<Transform>& root = BrelmWindowMgr::Instance()->m_uiRootTrans;
  return root ? root->object()->component<UiRoot>() : nullptr;
}

void ShowTarget(UiTexture& widget, Ptr<RenderTexture>& target, const std::string& name) {
  if (!target) {
    // A widget without width or height still gets a texture of at least one pixel.
    target = RenderTexture::temporary(std::max(widget.width(), 1), std::max(widget.height(), 1));
    target->setName(name);
  }
  widget.setMainTexture(target);
}

void ReleaseTarget(const Ptr<UiTexture>& widget, Ptr<RenderTexture>& target) {
  // The widget lets go first, since a texture given back may be handed to another user.
  if (widget) widget->setMainTexture(nullptr);
  if (target) RenderTexture::giveBack(std::exchange(target, nullptr));
}

void Plugin::Attach(const Ptr<SceneObject>& object, const Ptr<UiTexture>& widget, const MediaPlayer::Listener& listener,
                    const decltype(MediaTexture::fit)& fit) {
  // Components already on the object are taken over, so attaching again sets them up anew instead
  // of adding a second pair.
  player = BrelmTools::GetOrAddComponent<MediaPlayer>(object);
  player->listener = listener;
  player->loop = false;
  player->resamples = true;
  apply = BrelmTools::GetOrAddComponent<MediaTexture>(object);
  apply->player = player;
  apply->widget = widget;
  apply->fit = fit;
}

void Plugin::Destroy() {
  if (player) {
    player->stop();
    player->releasePicture();
  }
  // Both pointers are cleared, so PlayTime gives 0 from here on and callers can test `player`.
  destroy(std::exchange(player, nullptr));
  destroy(std::exchange(apply, nullptr));
}

}  // namespace brelm::VideoParts
