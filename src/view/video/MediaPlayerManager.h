#pragma once
#include "view/video/MediaPlayerMgrBase.h"

namespace brelm {

class MediaCaptionTools;

/// What a script puts on a window to play a video there. The table of videos chooses the back end; a window with "Flag"
/// and "CaptionPanel/CaptionLabel" gets captions, and only then hears of the start.
///
/// Callbacks are read when their event comes, so they may be set before or after `SetMovie`.
class MediaPlayerManager : public Component {
 public:
  using CallBack = MediaPlayerMgrBase::CallBack;
  struct State {
    /// A video is on the screen.
    bool isVideoFrame = false;
  };
  static State& Shared();

  /// Without a transform it fails at once; a video that the table lacks does nothing at all.
  void SetMovie(const std::string& videoName, const Ptr<Transform>& texture);
  void Pause();
  void Play();
  void RewindVideo();
  /// In percent.
  void SetAudioVolume(float volume);
  /// In seconds.
  float MediaPlayerTime() const;
  /// Another video may follow.
  void Stop();
  /// Removes the back end and itself.
  void Dispose();

  void OnMediaPlayerStarted(const std::string&, const CallBack& callBack) { startCallBack = callBack; }
  void OnMediaPlayerFinished(const std::string&, const CallBack& callBack) { endCallBack = callBack; }
  void OnMediaPlayerError(const CallBack& callBack) { m_errorCallBack = callBack; }
  void ClearCallBack() { endCallBack = nullptr; }

  // ---- Scripts call these; there is one quality, and it is never waited for
  void Resample(bool) {}
  void SwhichSharpness(const std::string&) {}
  bool CheckNetWorkStream() const { return false; }

  // ---- Downloads and the device, as MediaExpandTools has them
  void StopDownLoadTask(const std::string& key);
  void ReStartDownLoadTask(const std::string& key);
  bool GetSystemRemainingMemory(int size) const;
  bool GetNetWorkState() const;
  /// Kind 1 is the path in the cache, 0 that in the package.
  static std::string GetFileInfoPath(int kind, const std::string& file);

  void onFrame() override;
  void onDestroy() override;

 private:
  static Ptr<MediaPlayerMgrBase> GetMediaTypeObject(const std::string& videoName, const Ptr<Transform>& texture);

  CallBack endCallBack, startCallBack, m_errorCallBack;
  Ptr<MediaCaptionTools> caption;
  Ptr<MediaPlayerMgrBase> mediaBaseMgr;
};

}  // namespace brelm
