/*
 * Puts a video on a window by choosing a back end from the table and passing commands on to it.
 * SetMovie adds the back end to the widget's object, prepares captions if the window has the
 * labels for them, and starts playing. The back end's events come back through weak bindings to
 * the callbacks stored here, and onFrame moves the captions on. Stop ends the video but keeps the
 * back end, while Dispose removes both it and this component.
 */
#include "view/video/MediaPlayerManager.h"

#include "core/settings/BrApplication.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/text/UiLabel.h"
#include "schema/tables/audio.h"
#include "tables/TableLoader.h"
#include "view/video/BrelmPluginMediaMgr.h"
#include "view/video/MediaExpandTools.h"
#include "view/video/VideoPlayerMgr.h"
#include "view/video/captions/MediaCaptionTools.h"

namespace brelm {

MediaPlayerManager::State& MediaPlayerManager::Shared() { return processState<State>(); }

// A row of the right name with another player number is passed over, and the search goes on to
// later rows. The component is reused if the object already has one.
Ptr<MediaPlayerMgrBase> MediaPlayerManager::GetMediaTypeObject(const std::string& videoName,
                                                               const Ptr<Transform>& texture) {
  constexpr int kEngine = 1, kPlugin = 2;
  for (const auto& row : TableLoader::Instance()->GetTable<ResVideoList>()) {
    if (row->videoName != videoName) continue;
    if (row->mediaPlayer == kEngine) return BrelmTools::GetOrAddComponent<VideoPlayerMgr>(texture->object());
    if (row->mediaPlayer == kPlugin) return BrelmTools::GetOrAddComponent<BrelmPluginMediaMgr>(texture->object());
  }
  return nullptr;
}

void MediaPlayerManager::SetMovie(const std::string& videoName, const Ptr<Transform>& texture) {
  if (!texture) return VideoParts::RunIfSet(m_errorCallBack);
  const Ptr<MediaPlayerMgrBase> backEnd = GetMediaTypeObject(videoName, texture);
  // Returns before anything is changed, so a video that is already playing goes on.
  if (!backEnd) return;
  // Nobody could stop it any more.
  if (mediaBaseMgr && mediaBaseMgr != backEnd) mediaBaseMgr->Release();
  mediaBaseMgr = backEnd;

  const Ptr<Transform> nameCard = transform()->find("Flag"), line = transform()->find("CaptionPanel/CaptionLabel");
  if (const Ptr<UiLabel> label = nameCard && line ? line->object()->component<UiLabel>() : nullptr)
    caption = make<MediaCaptionTools>(backEnd, label, nameCard, transform()->find("FlagRoot"));

  Shared().isVideoFrame = true;
  const auto prepared = [this, videoName] {
    if (!caption) return;
    // The start callback may call SetMovie and so replace the member. The local pointer keeps this
    // video's captions alive and makes sure that it is they that are played, not those of the next
    // video.
    const Ptr<MediaCaptionTools> ofThisVideo = caption;
    VideoParts::RunIfSet(startCallBack);
    ofThisVideo->Play(videoName);
  };
  backEnd->PlayVideo(videoName, weakly(this, [this] { VideoParts::RunIfSet(endCallBack); }), weakly(this, prepared),
                     weakly(this, [this] { VideoParts::RunIfSet(m_errorCallBack); }));
}

void MediaPlayerManager::Pause() {
  if (mediaBaseMgr) mediaBaseMgr->Pause();
}

void MediaPlayerManager::Play() {
  if (mediaBaseMgr) mediaBaseMgr->ContinuePlay();
}

void MediaPlayerManager::RewindVideo() {
  // Only the plugin can rewind; with the engine's back end the cast gives null and nothing
  // happens.
  if (const auto plugin = as<BrelmPluginMediaMgr>(mediaBaseMgr)) plugin->RewindVideo();
}

void MediaPlayerManager::SetAudioVolume(float volume) {
  if (mediaBaseMgr) mediaBaseMgr->SetAudioVolume(volume);
}

float MediaPlayerManager::MediaPlayerTime() const { return mediaBaseMgr ? mediaBaseMgr->GetPlayTime() : 0; }

void MediaPlayerManager::Stop() {
  if (caption) caption->Dispose();
  if (mediaBaseMgr) mediaBaseMgr->Release();
  Shared().isVideoFrame = false;
}

// The back end is released by Stop before it is destroyed. Clearing the pointer afterwards tells
// onDestroy that there is nothing left to stop.
void MediaPlayerManager::Dispose() {
  Stop();
  ClearCallBack();
  if (mediaBaseMgr) mediaBaseMgr->Destroy();
  mediaBaseMgr = nullptr;
  destroy(this);
}

void MediaPlayerManager::onFrame() {
  if (caption) caption->Update();
}

void MediaPlayerManager::onDestroy() {
  // Stop also clears isVideoFrame, which all managers share. One that never had a back end must
  // leave it alone, or it would clear the flag while another window is playing.
  if (mediaBaseMgr.identity()) Stop();
  endCallBack = startCallBack = m_errorCallBack = nullptr;
  caption = nullptr;
  mediaBaseMgr = nullptr;
}

void MediaPlayerManager::StopDownLoadTask(const std::string& key) { MediaExpandTools::ChangeLoadTask(key, false); }
void MediaPlayerManager::ReStartDownLoadTask(const std::string& key) { MediaExpandTools::ChangeLoadTask(key, true); }
bool MediaPlayerManager::GetNetWorkState() const { return MediaExpandTools::GetNetWorkState(); }

bool MediaPlayerManager::GetSystemRemainingMemory(int size) const {
  return MediaExpandTools::GetSystemRemainingMemory(size);
}

std::string MediaPlayerManager::GetFileInfoPath(int kind, const std::string& file) {
  // Kind 0 yields only a path inside the package, such as "/video/intro_H.mp4", so the package's
  // root is put before it. Other kinds are passed on unchanged.
  return (kind == 0 ? BrApplication::streamingAssetsPath() : "") + MediaExpandTools::GetFileInfoPath(kind, file);
}

}  // namespace brelm
