#pragma once
#include <string>

#include "core/systems/TCoreSystem.h"
#include "engine/math/Vector3.h"

namespace brelm {

class MoveState;
class SceneActor;

enum class AudioTemplateTypeEnum { COMMON = 0, BUFF = 1 };

/// Plays music, sounds and voices.
class AudioSys : public TCoreSystem<AudioSys> {
 public:
  void GamePauseSound(bool turnDownMusic);
  void GameResumeSound();
  void ResetGroupsVolume();
  void ClearPlayingMusic();
  void PlayMusic(const std::string& sound, bool viewBgm);
  std::string GetCurrentMusic() const;
  /// One of these plays at a time.
  void PlayUniqueEffect(const std::string& sound, bool isLoop);
  void StopUniqueEffect();

  // ---- Effects
  void PlayEffect(const std::string& sound, const Vector3& pos, float vol = 1, const Delegate<void()>& cb = nullptr,
                  float spatialBlend = 1, AudioTemplateTypeEnum templateType = AudioTemplateTypeEnum::COMMON);
  /// By its id in the table of special sounds.
  void PlayEffect(int soundId, const Vector3& pos, float vol = 1, const Delegate<void()>& cb = nullptr,
                  float spatialBlend = 1, AudioTemplateTypeEnum templateType = AudioTemplateTypeEnum::COMMON);
  /// A sound of the player's own side.
  void PlayEffectOfPlayer(const std::string& sound, const Vector3& pos, float vol = 1,
                          const Delegate<void()>& callback = nullptr, SceneActor* actor = nullptr);
  /// Where the actor is, if it is in view or the player's own.
  void PlayActorEffect(SceneActor* actor, const std::string& sound, float vol = 1);
  void PlayBattleNoisy();
  void PreLoadAudio(const std::string& path, int count, const Delegate<void(const std::string&)>& callBack = nullptr,
                    bool isSync = false);
  /// Fills the pool of playing sounds for the map that is being entered.
  void PreWarmAudioPlayItem();
  /// Stops all sounds and lets go of their clips.
  void Clear();

  // ---- Voices
  void OnPlayVoiceRefresh(int64_t uid, const std::string& sound, const Vector3& pos, float vol = 1,
                          const Delegate<void()>& cb = nullptr, bool isPlayer = false);
  /// Steps, at these parts of the animation's cycle, while the actor stays in the state.
  void AddMoveStateVoice(SceneActor* actor, MoveState* moveState, const List<float>& intervalTimes,
                         const std::string& sound, float vol);
  bool CheckMoveStateVoiceOutLimit() const;
  void RemoveStateVoice(SceneActor* actor);

  void Init() override;
};

}  // namespace brelm
