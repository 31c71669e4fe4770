#pragma once
#include "view/audio/playback/AudioClipPool.h"

namespace brelm {

/// The one place where an item is started, faded, paused, stopped and given back. It steps all fades, and watches the
/// sounds that end by themselves; one that is paused counts as ended.
///
/// Clips come late. An item plays only the one that it asked for last, and only if it was not stopped since.
class AudioPlayHelper {
 public:
  using Completion = Delegate<void()>;

  explicit AudioPlayHelper(AudioManagers& audio) : m_audio(audio) {}

  /// The fades first, then the watch.
  void Update();

  // ---- Beginning
  /// Once, on an item of the pool. The delay is in milliseconds.
  void PlayEffect(const std::string& sound, const AudioTemplateChoice& choice, const Vector3& pos, float vol,
                  const Completion& cb, float delay = 0);
  /// On the kept item that the parameter names.
  void AttachConstantAndPlaySound(const std::string& sound, bool isLoop, AudioClipLoadParam how);
  /// In a loop. A row without a sound lets the item fade out.
  void PlayScenSoundItem(const Ptr<AudioPlayItem>& item, const Vector3& pos, const SoundSpecialItem& row);
  /// The pool's answer; none when the clip cannot be loaded.
  void OnClipLoaded(const Ptr<AudioClip>& clip, const AudioClipLoadParam& param);
  /// An item that has its clip, where it was told to stand.
  void PlaySound(const Ptr<AudioPlayItem>& item);
  void StartDisableAudioSound(const Ptr<AudioPlayItem>& item, const Completion& completion);

  // ---- Meanwhile
  /// In place of a fade that is running, whose completion is dropped.
  void ExecuteFade(float start, float target, float duration, const Ptr<AudioPlayItem>& item,
                   AudioFadeType type = AudioFadeType::None, const Completion& completion = nullptr);
  /// The same; without a duration the volume is the target at once.
  void FadeCoroutineHandle(float start, float target, float duration, const Ptr<AudioPlayItem>& item);
  void PauseSound(const Ptr<AudioPlayItem>& item, float fade = 0);
  void ResumeSound(const Ptr<AudioPlayItem>& item, float fade, float volume);

  // ---- Ending
  /// Only an item that its group lists is stored, so none is stored twice. This completion runs, not the sound's own.
  void StopSound(const Ptr<AudioPlayItem>& item, float fade = 0, const Completion& completion = nullptr);
  void StoreAction(const Ptr<AudioPlayItem>& item, const Completion& completion = nullptr);
  /// With the completion for which it is watched.
  void CancelAndStoreAction(const Ptr<AudioPlayItem>& item);
  /// Ends the item's fade and its watch without a word.
  void CheckAndRemoveCoroutine(AudioPlayItem& item);
  /// The same for all.
  void ClearFadeItems();

  int WatchedItems() const { return m_watched.count(); }

 private:
  void UpdateFades();
  void UpdateWatch();
  void Start(const AudioClipLoadParam& param);
  void FaceCompleteCallBack(const Ptr<AudioPlayItem>& item, const AudioFadeItem& fade);
  void RemoveFadeItem(AudioPlayItem& item);
  Completion RemoveDisableAudio(AudioPlayItem& item);
  static void SetAudioPlayItemPause(AudioPlayItem& item);

  AudioManagers& m_audio;
  List<Ptr<AudioPlayItem>> m_fading, m_watched;
  /// Those that one pass has found ended.
  List<Ptr<AudioPlayItem>> m_deleteFadeList;
};

}  // namespace brelm
