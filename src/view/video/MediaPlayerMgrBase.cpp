/*
 * Holds what the back ends for videos share: the widget, the render texture shown on it, and the
 * sound source. InitTexture prepares the widget before playing, SetAudio adds the source, and
 * Release gives up texture and source but keeps the widget for the next video.
 */
#include "view/video/MediaPlayerMgrBase.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/base/Log.h"
#include "engine/media/AudioSource.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/ui/widgets/UiRoot.h"
#include "engine/ui/widgets/UiTexture.h"
#include "view/audio/AudioSys.h"
#include "view/audio/playback/AudioConfigMgr.h"
#include "view/video/VideoParts.h"

namespace brelm {

// The height is multiplied before dividing: at a design width of 1280, a texture of 1920 by 1080
// becomes 1280 by 720. A width of zero gives height zero instead of a division by zero. The
// collider is sized last, from the final values.
void MediaPlayerMgrBase::InitMoviePlay(const Ptr<UiTexture>& ui_texture, const Ptr<BoxCollider>& boxCollider) {
  ui_texture->makePixelPerfect();
  const Ptr<UiRoot> root = VideoParts::WindowRoot();
  if (!root) return;
  const int width = ui_texture->width();
  ui_texture->setSize(root->designWidth(), width == 0 ? 0 : root->designWidth() * ui_texture->height() / width);
  boxCollider->size = {static_cast<float>(ui_texture->width()), static_cast<float>(ui_texture->height()), 0};
}

bool MediaPlayerMgrBase::InitTexture() {
  if (!m_texture) m_texture = object()->component<UiTexture>();
  if (!m_texture) return false;
  m_texture->setMaterial(nullptr);
  m_texture->setShader(nullptr);
  FitWidget();
  VideoParts::ShowTarget(*m_texture, m_renderTexture, "Video Player Mgr");
  return true;
}

void MediaPlayerMgrBase::FitWidget() { InitMoviePlay(m_texture, BrelmTools::GetOrAddComponent<BoxCollider>(object())); }

float MediaPlayerMgrBase::SetAudio() {
  const Ptr<AudioSys>& audio = AudioSys::InstanceIfExists();
  if (!audio) Log::error("AudioSys.Instance is nil");
  m_audio = BrelmTools::GetOrAddComponent<AudioSource>(object());
  // The setting is in percent, so 80 gives 0.8. Without an audio system the volume is full.
  return m_audio->volume = audio ? audio->GetAudioSettingVal(AudioConfigMgr::kIsVideoVal) / 100 : 1;
}

void MediaPlayerMgrBase::Release() {
  VideoParts::ReleaseTarget(m_texture, m_renderTexture);
  destroy(std::exchange(m_audio, nullptr));
}

void MediaPlayerMgrBase::Destroy() {
  Release();
  destroy(this);
}

// After Destroy this releases a second time, so every override of Release has to bear being
// repeated.
void MediaPlayerMgrBase::onDestroy() {
  Release();
  ForgetCallBacks();
}

}  // namespace brelm
