/*
 * Plays a video through a plugin player and turns its events into the caller's three callbacks.
 * PlayVideo stores the callbacks, resets the retry count and the wait, then hands over to Play,
 * which opens the file. From there events and frames drive it: an error sets a timer that rebuilds
 * the player, while onFrame may report the end before the video is over. The end can thus come
 * from two sides, and m_hasEndedEarly keeps it from being told twice.
 */
#include "view/video/BrelmPluginMediaMgr.h"

#include "core/time/TimerSys.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/widgets/UiTexture.h"
#include "schema/tables/audio.h"
#include "tables/TableLoader.h"
#include "view/video/MediaExpandTools.h"

namespace brelm {

// The old timer is removed before the count is set to zero, so that a retry left from the previous
// video cannot restart this one. Without a widget it returns before any callback is stored, and
// none of the new ones runs.
void BrelmPluginMediaMgr::PlayVideo(const std::string& videoName, const CallBack& end, const CallBack& prepared,
                                    const CallBack& error) {
  playMp4Str = MediaExpandTools::AssemblyQualityPath(videoName);
  if (!InitTexture()) return;
  endCallBack = end;
  startCallBack = prepared;
  errorCallBack = error;
  OnRemoveTimer();
  m_connectedCount = 0;
  SetWaitTime(videoName);
  object()->setActive(true);
  Play();
}

// PlayVideo and ReLoadPlay both call InitTexture first. That clears the widget's shader, so the
// plugin's has to be set here, after it.
void BrelmPluginMediaMgr::Play() {
  m_texture->setShader(VideoParts::PluginShader());
  m_plugin.Attach(object(), m_texture, weakly(this, &BrelmPluginMediaMgr::OnMediaPlayerEvent),
                  weakly(this, [this](const auto&, const auto&) { FitWidget(); }));
  int location = 0;
  const std::string path = MediaExpandTools::GetFilePath(playMp4Str, location);
  // The cast relies on the place numbers in MediaExpandTools being those of MediaPlayer::Location.
  m_plugin.player->open(static_cast<MediaPlayer::Location>(location), path, false);
  m_plugin.player->volume = SetAudio();
  m_plugin.player->play();
}

// Takes the first row of that name with a positive time. The table has milliseconds and the
// integer division drops the rest: 2500 gives 2 seconds, and 999 gives 0, which ends the wait on
// the first frame that has a player.
void BrelmPluginMediaMgr::SetWaitTime(const std::string& videoName) {
  m_waitTime.reset();
  m_playingTime = 0;
  m_hasEndedEarly = false;
  for (const auto& row : TableLoader::Instance()->GetTable<ResVideoList>()) {
    if (m_waitTime || row->videoName != videoName || row->waitTime <= 0) continue;
    const int wholeSeconds = row->waitTime / 1000;
    m_waitTime = static_cast<float>(wholeSeconds);
  }
}

void BrelmPluginMediaMgr::onFrame() {
  // The time is added in the last condition, so it grows only while there is both a player and a
  // wait.
  if (!m_plugin.player || !m_waitTime || (m_playingTime += Clock::delta()) < *m_waitTime) return;
  m_waitTime.reset();
  m_hasEndedEarly = true;
  VideoParts::RunIfSet(endCallBack);
}

void BrelmPluginMediaMgr::OnMediaPlayerEvent(const Ptr<MediaPlayer>&, MediaPlayer::Event event, int) {
  if (event == MediaPlayer::Event::Ready) return VideoParts::RunIfSet(startCallBack);
  if (event == MediaPlayer::Event::Ended) {
    m_waitTime.reset();
    // After an early end the flag swallows one Ended event and is cleared by it.
    if (!std::exchange(m_hasEndedEarly, false)) VideoParts::RunIfSet(endCallBack);
  } else if (m_connectedCount >= m_limitCount) {
    VideoParts::RunIfSet(errorCallBack);
  } else {
    OnRemoveTimer();
    m_reLoadPlayTimerSeq =
        TimerSys::Instance()->AddTimerEventByLeftTime(weakly(this, [this](int) { ReLoadPlay(); }), 1, true);
  }
}

void BrelmPluginMediaMgr::ReLoadPlay() {
  m_reLoadPlayTimerSeq = 0;
  ++m_connectedCount;
  if (!m_plugin.player) return;
  // The base's Release is called by name because this class's own would also drop m_waitTime, and
  // the early end would be lost after a retry.
  MediaPlayerMgrBase::Release();
  m_plugin.Destroy();
  if (InitTexture()) Play();
}

void BrelmPluginMediaMgr::OnRemoveTimer() {
  const int timer = std::exchange(m_reLoadPlayTimerSeq, 0);
  if (const auto& timers = TimerSys::InstanceIfExists(); timers && timer > 0) timers->RemoveTimerEvt(timer);
}

// The callbacks stay; ForgetCallBacks drops them when the component is destroyed.
void BrelmPluginMediaMgr::Release() {
  MediaPlayerMgrBase::Release();
  OnRemoveTimer();
  m_plugin.Destroy();
  m_waitTime.reset();
}

// ---- While it plays

void BrelmPluginMediaMgr::Pause() {
  if (m_plugin.player) m_plugin.player->pause();
}

void BrelmPluginMediaMgr::ContinuePlay() {
  if (m_plugin.player) m_plugin.player->play();
}

void BrelmPluginMediaMgr::SetAudioVolume(float volume) {
  if (m_plugin.player) m_plugin.player->volume = volume / 100;
}

void BrelmPluginMediaMgr::Resample(bool resamples) {
  if (m_plugin.player) m_plugin.player->resamples = resamples;
}

void BrelmPluginMediaMgr::RewindVideo() {
  if (!m_plugin.player) return;
  m_plugin.player->rewind();
  // Lets the end of the replay be reported. If the wait had already run out it is not set again,
  // so the replay lasts until the video's own end.
  m_hasEndedEarly = false;
  VideoParts::RunIfSet(startCallBack);
}

// An empty text matches even when there is no player, so such callbacks can be set before the
// video is opened.
bool BrelmPluginMediaMgr::PathContains(const std::string& part) const {
  return part.empty() || (m_plugin.player && m_plugin.player->path().find(part) != std::string::npos);
}

void BrelmPluginMediaMgr::OnMediaPlayerStarted(const std::string& pathPart, const CallBack& callBack) {
  if (PathContains(pathPart)) startCallBack = callBack;
}

void BrelmPluginMediaMgr::OnMediaPlayerFinished(const std::string& pathPart, const CallBack& callBack) {
  if (PathContains(pathPart)) endCallBack = callBack;
}

// ---- Downloads and the device

void BrelmPluginMediaMgr::VideoLookAndDown(const std::string& videoName) {
  const std::string fileName = MediaExpandTools::AssemblyQualityPath(videoName);
  if (MediaExpandTools::VideoLocalExists(fileName)) return;
  MediaExpandTools::AddDownLoadTask(fileName);
  MediaExpandTools::StartDownLoad();
}

void BrelmPluginMediaMgr::StopDownLoadTask(const std::string& key) { MediaExpandTools::ChangeLoadTask(key, false); }
void BrelmPluginMediaMgr::ReStartDownLoadTask(const std::string& key) { MediaExpandTools::ChangeLoadTask(key, true); }
bool BrelmPluginMediaMgr::GetSystemRemainingMemory(int size) {
  return MediaExpandTools::GetSystemRemainingMemory(size);
}
bool BrelmPluginMediaMgr::GetNetWorkState() { return MediaExpandTools::GetNetWorkState(); }

}  // namespace brelm
