#pragma once
#include "core/systems/TCoreSystem.h"
#include "engine/math/Vector3.h"

namespace brelm {

class AudioPlayItem;

/// What the main city sounds like: loops at fixed places, each paused while the hero is too far away to hear it, and
/// all hidden while other music has the stage.
class MainCitySoundManager : public TCoreSystem<MainCitySoundManager>, public IUpdateable {
 public:
  /// Starts the sounds of the current map, in place of any others.
  void InitSound();
  void ReleaseSounds();
  void HidePlayingSound();
  /// Starts just those again that were hidden.
  void ResumeHideSound();

  void Init() override {}
  void Update() override;
  void Release() override { ReleaseSounds(); }

 private:
  struct MainCitySoundItem {
    bool OutOfPlayerFix(const Vector3& heroPosition) const;
    void PauseAudioItem() const;
    void PlayAudioItem() const;

    Ptr<AudioPlayItem> audioPlayItem;
    bool m_isHide = false;
  };

  List<MainCitySoundItem> m_sounds;
  bool m_isHideState = false;
};

}  // namespace brelm
