#pragma once
#include "view/video/captions/CaptionConfig.h"

namespace engine {
class Transform;
class UiLabel;
class UiPanel;
}  // namespace engine

namespace brelm {

class MediaPlayerMgrBase;

/// What lies over one video, by its time of play: subtitles that slide into view, cards that introduce a person, and
/// flags with changing names. Of each kind one line shows at a time, and none comes again after a rewind.
class MediaCaptionTools : public Object {
 public:
  /// The card has "Name", "Desc" and "bg". The flag's root may be none.
  MediaCaptionTools(const Ptr<MediaPlayerMgrBase>& backEnd, const Ptr<UiLabel>& captionLabel,
                    const Ptr<Transform>& nameCard, const Ptr<Transform>& flagRoot);

  void Play(const std::string& videoName);
  /// Appends the video's lines to those that it has.
  void CaptionAssembly(const std::string& videoName);
  void Update();
  void Dispose();

 private:
  struct Track {
    /// The line to show at that time, or nullptr. Moves on by one when its line is over.
    CaptionConfig* At(float time);

    List<CaptionConfig> lines;
    int cursor = 0;
  };

  void CaptionLoop(float time);
  void CaptionNameShow(float time);
  void FlagShow(float time);
  void SetFlagTextTypeActive(FlagTextTypeEnum type);
  void FlagTextChange(const VideoFlagInfo& flag);

  Ptr<MediaPlayerMgrBase> m_backEnd;
  bool _videoState = false;
  Track Captions, HumanCaption, FlagCaption;

  Ptr<UiLabel> m_captionLabel;
  Ptr<UiPanel> maskPanel;
  /// Units in a frame, and where the panel's region has come to.
  float _captionSpeed, m_revealOffset = 0;

  Ptr<Transform> m_nameCard, m_flagRoot;
  Ptr<UiLabel> m_flagTip, _flagName1, _flagName2;
  float lastFlagChangeTime = 0;
  int lastFlagTextIndex = 0;
};

}  // namespace brelm
