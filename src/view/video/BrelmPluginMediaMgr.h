#pragma once
#include <optional>

#include "view/video/MediaPlayerMgrBase.h"
#include "view/video/VideoParts.h"

namespace brelm {

/// The back end that can pause and rewind. The video's row may end it early. A second after an error its player is
/// built anew.
class BrelmPluginMediaMgr : public MediaPlayerMgrBase {
 public:
  void PlayVideo(const std::string& videoName, const CallBack& end, const CallBack& prepared,
                 const CallBack& error) override;
  float GetPlayTime() const override { return m_plugin.PlayTime(); }
  void Pause() override;
  void ContinuePlay() override;
  void SetAudioVolume(float volume) override;
  void Release() override;

  /// The start callback runs again.
  void RewindVideo();
  void Resample(bool resamples);
  /// True while it cannot play yet.
  bool CheckNetWorkStream() const { return !m_plugin.player || !m_plugin.player->canPlay(); }

  // ---- Other callbacks, if the path of the video contains the text
  void OnMediaPlayerStarted(const std::string& pathPart, const CallBack& callBack);
  void OnMediaPlayerFinished(const std::string& pathPart, const CallBack& callBack);
  void ClearCallBack() { startCallBack = endCallBack = nullptr; }

  // ---- Downloads and the device, as MediaExpandTools has them
  /// Fetches the video unless it is there.
  static void VideoLookAndDown(const std::string& videoName);
  static void StopDownLoadTask(const std::string& key);
  static void ReStartDownLoadTask(const std::string& key);
  static bool GetSystemRemainingMemory(int size);
  static bool GetNetWorkState();

  void onFrame() override;

 private:
  void ForgetCallBacks() override { startCallBack = endCallBack = errorCallBack = nullptr; }
  void Play();
  void SetWaitTime(const std::string& videoName);
  void ReLoadPlay();
  void OnMediaPlayerEvent(const Ptr<MediaPlayer>& player, MediaPlayer::Event event, int errorCode);
  void OnRemoveTimer();
  bool PathContains(const std::string& part) const;

  VideoParts::Plugin m_plugin;
  CallBack endCallBack, startCallBack, errorCallBack;
  int m_connectedCount = 0, m_reLoadPlayTimerSeq = 0;
  /// Whole seconds after which the video counts as ended, while they are waited for.
  std::optional<float> m_waitTime;
  float m_playingTime = 0;
  /// Those have passed: the video's own end is no news.
  bool m_hasEndedEarly = false;
};

}  // namespace brelm
