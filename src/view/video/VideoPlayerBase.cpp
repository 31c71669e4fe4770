/*
 * Prepares the widget, the texture and the sound for a splash video and leaves the playing to a
 * subclass. Init must come first: it sets the shader, sizes the widget, gives it a render texture
 * and then lets the subclass make its player. The setters return the player, so calls can be
 * chained. Release undoes all this and destroys the component.
 */
#include "view/video/VideoPlayerBase.h"

#include <cmath>

#include "core/tools/BrelmTools/Scene.h"
#include "engine/device/DeviceFacts.h"
#include "engine/media/AudioSource.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/ui/widgets/UiRoot.h"
#include "engine/ui/widgets/UiTexture.h"
#include "view/video/VideoParts.h"

namespace brelm {

void VideoPlayerBase::Init(const std::string& name) {
  // First, because a subclass's InitVideoPlayer may need m_texture.
  InitTexture(name);
  InitVideoPlayer();
  InitAudioPlayer();
  m_hadInit = true;
}

bool VideoPlayerBase::InitTexture(const std::string& name) {
  if (!m_texture) m_texture = object()->component<UiTexture>();
  if (!m_texture) return false;
  m_texture->setMaterial(nullptr);
  m_texture->setShader(GetShader());
  // Sized before ShowTarget, which makes the texture as large as the widget is at that moment.
  FitScreen(nullptr, m_texture);
  VideoParts::ShowTarget(*m_texture, m_renderTexture, name);
  return true;
}

Ptr<Shader> VideoPlayerBase::GetShader() const { return nullptr; }

bool VideoPlayerBase::InitAudioPlayer() {
  m_audio = BrelmTools::GetOrAddComponent<AudioSource>(object());
  return true;
}

void VideoPlayerBase::Release() {
  VideoParts::ReleaseTarget(m_texture, m_renderTexture);
  destroy(std::exchange(m_audio, nullptr));
  m_hadInit = false;
  destroy(this);
}

// Being virtual, Release also frees what the subclass holds. It may run twice, and the cleared
// target keeps the texture from being given back again.
void VideoPlayerBase::onDestroy() { Release(); }

VideoPlayerBase& VideoPlayerBase::VideoPath(const std::string& path, int) {
  m_path = path;
  return *this;
}

VideoPlayerBase& VideoPlayerBase::SetFitScreenType(FitScreenType type) {
  // Only noted here; the widget changes when FitScreen runs next.
  m_fitScreenType = type;
  return *this;
}

VideoPlayerBase& VideoPlayerBase::Volume(float value) {
  // Needs the audio source, so it has an effect only after Init.
  if (m_audio) m_audio->volume = value / 100;
  return *this;
}

void VideoPlayerBase::FitScreen(const Ptr<Texture>&, const Ptr<UiTexture>& widget) {
  widget->makePixelPerfect();
  // The first splash comes before the window manager can be made: its root is the one above the widget.
  const Ptr<UiRoot> root = UiRoot::of(widget->transform());
  if (root && widget->height() > 0)
    Fit(*widget, *root, static_cast<float>(widget->width()) / static_cast<float>(widget->height()));
}

void VideoPlayerBase::Fit(UiTexture& widget, const UiRoot& root, float aspect) const {
  if (aspect <= 0) return;
  const DeviceFacts& screen = DeviceFacts::current();
  const auto height = static_cast<float>(root.activeHeight());
  if (m_fitScreenType == FitScreenType::Width) {
    // On a 1920 by 1080 screen with an active height of 720 the width is 1280; a video of aspect 2
    // is then 640 high.
    const float width =
        std::nearbyint(static_cast<float>(screen.screenWidth) / static_cast<float>(screen.screenHeight) * height);
    widget.setSize(truncateTo<int>(width), truncateTo<int>(width / aspect));
  } else if (m_fitScreenType == FitScreenType::Height) {
    // An aspect of 1.5 at a height of 720 gives a width of 1080. Center matches neither case and
    // keeps the size it had.
    widget.setSize(truncateTo<int>(aspect * height), root.activeHeight());
  }
}

}  // namespace brelm
