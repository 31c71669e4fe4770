#pragma once
#include <optional>
#include <string>

#include "core/systems/TCoreSystem.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Routine.h"

namespace engine {
class SceneObject;
class Transform;
}  // namespace engine

namespace brelm_resource {
struct ResSoundControlItem;
struct SoundSpecialItem;
}  // namespace brelm_resource

namespace brelm {

class AudioPlayItem;
class MoveState;
class PlayerVoices;
class SceneActor;
class SoundHold;
struct AudioManagers;

/// Chooses the group of a sound whose name has none.
enum class AudioTemplateTypeEnum { COMMON = 0, BUFF = 1 };

/// Plays music, sounds and voices: decides whether a request may sound at all, and hands it to the manager of its kind.
///
/// A sound is named by its path below the sound folder, "hit/blade"; what stands before the slash is its mixer group. A
/// name of digits stands for a row of random voices, a number for a row of special sounds. A position of zero is the
/// hero's. While a loading window is open music waits and all else is dropped (see SoundHold).
///
/// A completion runs when its sound has ended, could not be loaded or was refused; not when the sound was dropped,
/// replaced or stopped together with all others. Main thread only.
class AudioSys : public TCoreSystem<AudioSys> {
 public:
  using Completion = Delegate<void()>;
  using SpecialSound = brelm_resource::SoundSpecialItem;
  enum class SystemState { NotReady = 0, Initializing = 1, Ready = 2 };
  /// Of the object below which all sounds stand.
  static constexpr char kRootName[] = "AudioSysRoot";

  AudioSys();

  // ---- Effects. The spatial blend is always the template's.
  void PlayEffect(const std::string& sound, const Vector3& pos, float vol = 1, const Completion& cb = nullptr,
                  float spatialBlend = 1, AudioTemplateTypeEnum templateType = AudioTemplateTypeEnum::COMMON);
  void PlayEffect(int soundId, const Vector3& pos, float vol = 1, const Completion& cb = nullptr,
                  float spatialBlend = 1, AudioTemplateTypeEnum templateType = AudioTemplateTypeEnum::COMMON);
  void PlayBuffEffect(const std::string& sound, AudioTemplateTypeEnum templateType);
  /// Where the actor is, if it is in view or the player's own, and no window with a top bar covers the scene.
  void PlayActorEffect(SceneActor* actor, const std::string& sound, float vol = 1);
  void PlaySoundInterrupt(const std::string& sound, const Vector3& pos, float volume = 1);
  /// A sound of the player's own side. Of his attacks one sounds at a time.
  void PlayEffectOfPlayer(const std::string& sound, const Vector3& pos, float vol = 1,
                          const Completion& callback = nullptr, SceneActor* actor = nullptr);
  void PlayEffectOfPlayer(int soundId, const Vector3& pos, float vol = 1, const Completion& callback = nullptr,
                          SceneActor* actor = nullptr);
  /// Asked in every frame of a battle.
  void PlayBattleNoisy();

  // ---- Unique effects: one plot voice and one other at a time, also while loading
  void PlayUniqueEffect(const std::string& sound, bool isLoop = false);
  void PlayUniqueEffect(int soundId, bool isLoop = false);
  void StopUniqueEffect() { StopUniqueEffectFade(0); }
  void StopUniqueEffectFade(float fade);
  void PauseUniqueEffect();
  void UnPauseUniqueEffect();

  // ---- The interface
  void PlayUIAudio(const std::string& sound);
  void PlayUIAudio(int soundId);
  /// By its id in the table of the interface's sounds.
  void PlayEffectWithUIAudioId(int aid);
  void StopUIAudio(const std::string& sound);
  /// Plays what the control's PlayAudio names.
  void OnClickUi(const Ptr<SceneObject>& control);

  // ---- Music: that of the scene, and that of a view, which pauses the other
  void PlayMusic(const std::string& sound, bool viewBgm = false);
  void PlayMusic(int soundId, bool viewBgm = false);
  void PauseMusic();
  void FadePauseMusic();
  void ResumeMusic();
  /// The view's music ends, the scene's goes on.
  void ResumeBgm();
  void StopMusic();
  bool IsPlayingMusic() const;
  std::string GetCurrentMusic() const;
  /// The map changes: everything fades out.
  void ClearPlayingMusic();

  // ---- Voices
  /// In a group that can be interrupted, an actor does not begin a voice that he is still speaking.
  void OnPlayVoiceRefresh(int64_t uid, const std::string& sound, const Vector3& pos, float vol = 1,
                          const Completion& cb = nullptr, bool isPlayer = false);
  void OnPlayVoiceRefresh(int64_t uid, int soundId, const Vector3& pos, float vol = 1, const Completion& cb = nullptr,
                          bool isPlayer = false);
  /// Tells whether the actor was not speaking it yet.
  bool AddVoiceElement(const std::string& voiceName, int64_t uid);
  bool AddVoiceElement(int soundId, int64_t uid);
  void RemoveVoiceElement(const std::string& voiceName, int64_t uid);
  void RemoveVoiceElement(int soundId, int64_t uid);
  void ClearPlayerVoice();

  /// Steps, at these parts of the animation's cycle, whenever the actor moves.
  void AddMoveStateVoice(SceneActor* actor, MoveState* moveState, const List<float>& intervalTimes,
                         const std::string& sound, float vol);
  void AddFloatingStateVoice(SceneActor* actor, const List<float>& intervalTimes, const std::string& sound, float vol);
  void RemoveStateVoice(SceneActor* actor);
  bool CheckMoveStateVoiceOutLimit() const;
  bool CheckFloatingStateVoiceOutLimit() const;
  /// Whether the hero hears somebody who floats there.
  bool GetFloatingStateVoiceLimit(const Vector3& position) const;

  // ---- Pauses
  void GamePauseSound(bool turnDownBgm = true);
  void GameResumeSound();
  void PauseAllSound(bool includeMusic);
  void RecoveryAllSound();
  void ResetGroupsVolume() {}

  // ---- The player's settings, in percent, by their keys among the preferences
  float GetAudioSettingVal(const std::string& key) const;
  void SetAudioSettingVal(const std::string& key, float val);
  /// For this run only.
  void SetBgmMusicValue(float value);
  void ReSetBgMusicVal(float bgMusicVal);
  /// The control row of the sound's group, or none.
  Ptr<brelm_resource::ResSoundControlItem> GetAudioGroupConfig(const std::string& sound) const;

  // ---- Loading
  /// Calls back in any case.
  void PreLoadAudio(const std::string& sound, int count = 1,
                    const Delegate<void(const std::string&)>& callBack = nullptr, bool isSync = false);
  /// Fills the pool of sound items for the map that is being entered.
  void PreWarmAudioPlayItem();
  /// In seconds; 0 when there is no such clip.
  float GetAudioLength(const std::string& sound);
  /// Replays what a loading window has held back.
  void PlayingLoadingCacheSound();
  bool BanPlaySound() const;
  /// The loads of clips have been cancelled: whoever waits for one hears that it has failed.
  void CancelLoadingRes();
  /// Stops all sounds and lets go of their clips.
  void Clear();

  // ---- Sounds that stand in a scene, on items that their owner keeps
  Ptr<AudioPlayItem> InitScenSoundItem();
  void PlayScenSoundItem(const Ptr<AudioPlayItem>& playItem, const Vector3& pos, const Ptr<SpecialSound>& soundData);
  void RecycleSoundItem(const Ptr<AudioPlayItem>& playItem);

  // ---- Called by the system manager
  void Init() override;
  void Release() override;
  void Dispose() override {}

  SystemState m_state = SystemState::NotReady;
  /// None before `Init` and after `Release`. For this folder and for tests.
  const Ptr<AudioManagers>& Managers() const { return m_managers; }

 private:
  Routine InitRoutine();
  void Update();
  bool IsMuted() const;
  SoundHold& Hold() const;
  void OnWindowOpenClose(const Ptr<Object>& isOpen, const Ptr<Object>& windowName);
  /// The completion to play the voice with; nothing when the actor is speaking it already.
  std::optional<Completion> ClaimVoice(int64_t uid, const std::string& voice, const std::string& group,
                                       const Completion& cb);

  Ptr<AudioManagers> m_managers;
  Ptr<Transform> m_rootNode, m_listenerTrans;
  Ptr<PlayerVoices> _playerVoice;
  Routine m_initRoutine;
};

}  // namespace brelm
