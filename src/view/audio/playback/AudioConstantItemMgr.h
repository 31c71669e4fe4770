#pragma once
#include "view/audio/playback/AudioClipPool.h"

namespace brelm {

class SceneActor;

/// The six items that sit on the listener for as long as the audio system lives, each playing one thing at a time: the
/// hero's attacks, the scene's music, a view's music, a unique skill, the plot's voice and the noise of a battle.
class AudioConstantItemMgr {
 public:
  explicit AudioConstantItemMgr(AudioManagers& audio) : m_audio(audio) {}
  void Init(const Ptr<Transform>& listener);

  // ---- Music
  /// What plays fades out first; from silence the new piece fades in. The current piece is not begun again, even when
  /// it is paused. A view's music hides the city's ambience.
  void PlayMusic(const std::string& sound, bool viewBgm);
  /// The same, but here it is the scene's music that brings the ambience back.
  void PlayMusic(int soundId, bool viewBgm);
  void PauseMusic();
  void FadePauseMusic();
  void ResumeMusic();
  void ResumeBgm();
  void StopMusic();
  /// Leaves the stage to the view's music.
  void PauseMainCitySound();
  bool IsPlayingMusic() const;
  /// A piece that is resumed is the current one.
  void UpdatePreviousBgm(const AudioPlayItem& item);

  // ---- The game's pause. The sources run on.
  void GamePauseSound(bool turnDownBgm);
  /// What that turned down fades to the volume of the game's start.
  void GameResumeSound();

  // ---- Effects
  void PlayUniqueEffectSet(const std::string& group, const std::string& sound, bool isLoop);
  void StopUniqueEffect(float fade);
  void PauseUniqueEffect();
  void UnPauseUniqueEffect();
  /// From its beginning.
  void PlayAtmosphere(const std::string& sound, float fade, float startVolume, float targetVolume);
  /// The own hero's attacks and the atmosphere have their items; all else gets one of the pool.
  void PlayEffectOfPlayerSet(const std::string& sound, const AudioTemplateChoice& choice, const Vector3& pos, float vol,
                             const Delegate<void()>& callback, const SceneActor* actor, float delay = 0);

  // ---- The recovery of weakened groups
  /// The setting that the group's recovery moves, or nullptr.
  float* SettingOf(const std::string& group);
  /// The volume to recover to, and a note that the group is on its way; -1 when it is to be left alone.
  float GetGroupFadeTargetVolume(const std::string& group);
  void ChangeChangingFalseByGroup(const std::string& group) { m_recovering.remove(group); }
  bool IsBgMusicChangingFalse() const;

  /// The current music; empty when there is none.
  std::string previousBgm;
  bool IsViewBgm = false;
  /// The names of the music items are those of the groups whose templates they do not have: `m_sysBgmItem` plays the
  /// scene's music, `m_sceneBgmPlayItem` that of views.
  Ptr<AudioPlayItem> m_playerItem, m_sysBgmItem, m_sceneBgmPlayItem, m_uniquePlayItem, m_plotvoiceItem, m_atmosItem;

 private:
  /// An item that the game's pause may turn down.
  struct Pausable {
    Ptr<AudioPlayItem> item;
    float afterVoice;
    bool isMarked = false;
  };

  void SwitchMusic(const std::string& sound, bool viewBgm);
  void PlaySceneBgmFunction(const std::string& sound, const Ptr<AudioPlayItem>& item);
  void SetAudioClipAndPlay(const std::string& sound, const Ptr<AudioPlayItem>& item, float fade);
  void PauseIfSounding(const Ptr<AudioPlayItem>& item, float fade = 0);
  void ResumeAtMusicVolume(const Ptr<AudioPlayItem>& item);

  AudioManagers& m_audio;
  List<Pausable> m_pausables;
  OrderedSet<std::string> m_recovering;
  float bgmPauseVoice = 0, bgmPauseFadeTime = 0, bgmFadeTime = 0;
};

}  // namespace brelm
