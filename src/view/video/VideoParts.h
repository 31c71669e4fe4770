#pragma once
#include "Ground.h"
#include "engine/media/MediaPlayer.h"
#include "engine/media/MediaTexture.h"

namespace engine {
class RenderTexture;
class Shader;
class UiRoot;
}  // namespace engine

/// What the splash players and the back ends of in-game videos both need.
namespace brelm::VideoParts {

/// None on the platforms that do without.
Ptr<Shader> EngineShader();
Ptr<Shader> PluginShader();

/// That of the windows, or none.
Ptr<UiRoot> WindowRoot();

/// Lets the widget show a temporary texture of its own size; one that is there already is kept.
void ShowTarget(UiTexture& widget, Ptr<RenderTexture>& target, const std::string& name);
void ReleaseTarget(const Ptr<UiTexture>& widget, Ptr<RenderTexture>& target);

/// The second kind of player, with the component that brings its pictures to a widget.
struct Plugin {
  void Attach(const Ptr<SceneObject>& object, const Ptr<UiTexture>& widget, const MediaPlayer::Listener& listener,
              const decltype(MediaTexture::fit)& fit);
  void Destroy();
  /// In seconds.
  float PlayTime() const { return player ? player->time() : 0; }

  Ptr<MediaPlayer> player;
  Ptr<MediaTexture> apply;
};

inline void RunIfSet(const Delegate<void()>& action) {
  if (action) action();
}

}  // namespace brelm::VideoParts
