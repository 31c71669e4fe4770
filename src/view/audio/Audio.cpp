/*
 * Enters three systems and describes the types of sound and vibration to scripts and templates.
 * registerAudio first enters the systems, then lets registerAudioSys describe the operations of
 * AudioSys, and last enters the components and the timeline types. The strings are the names by
 * which a member is known outside C++, so renaming a C++ member should leave its string alone.
 */
#include "view/audio/Audio.h"

#include "actors/SceneActor.h"
#include "core/systems/RegisterSystem.h"
#include "engine/scene/ComponentClass.h"
#include "view/audio/AudioPlayableTrack.h"
#include "view/audio/AudioSys.h"
#include "view/audio/BattleSoundCtrlSys.h"
#include "view/audio/LoopAudio.h"
#include "view/audio/PlayAudio.h"
#include "view/audio/VibrateComponent.h"
#include "view/audio/VibrateSys.h"

namespace brelm {

namespace {

/// The operations that take a sound by its name or by its number, in one of the two forms.
template <class Sound>
void registerPlays(TypeBuilder<AudioSys>& audio) {
  using T = AudioSys;
  using Done = const T::Completion&;
  // The casts choose one of two overloads, as the bare address of an overloaded method is
  // ambiguous. Values after the pointer are defaults for the last parameters: PlayEffect has five
  // of them for six parameters, so a script may pass the sound alone.
  audio.method("PlayUIAudio", static_cast<void (T::*)(Sound)>(&T::PlayUIAudio))
      .method("PlayMusic", static_cast<void (T::*)(Sound, bool)>(&T::PlayMusic), false)
      .method("PlayUniqueEffect", static_cast<void (T::*)(Sound, bool)>(&T::PlayUniqueEffect), false)
      .method(
          "PlayEffect",
          static_cast<void (T::*)(Sound, const Vector3&, float, Done, float, AudioTemplateTypeEnum)>(&T::PlayEffect),
          Vector3::zero, 1.f, nullptr, 1.f, AudioTemplateTypeEnum::COMMON)
      .method("PlayEffectOfPlayer",
              static_cast<void (T::*)(Sound, const Vector3&, float, Done, SceneActor*)>(&T::PlayEffectOfPlayer),
              Vector3::zero, 1.f, nullptr, nullptr);
}

void registerAudioSys() {
  using T = AudioSys;
  registerEnum<AudioTemplateTypeEnum>("AudioTemplateTypeEnum", {"COMMON", "BUFF"});
  TypeBuilder<T> audio("AudioSys");
  // Both calls enter the same five names, first with the text overloads and then with the number
  // overloads; an operation that AudioSys gains in both forms belongs in registerPlays.
  registerPlays<const std::string&>(audio);
  registerPlays<int>(audio);
  // The trailing values are defaults here too: PreLoadAudio takes count 1, no callback and an
  // asynchronous load, and GamePauseSound turns the music down unless told otherwise.
  audio.staticProperty("Instance", &T::Instance)
      .method("PlayActorEffect", &T::PlayActorEffect, 1.f)
      .method("StopUIAudio", &T::StopUIAudio)
      .method("StopUniqueEffect", &T::StopUniqueEffect)
      .method("StopUniqueEffectFade", &T::StopUniqueEffectFade)
      .method("PauseUniqueEffect", &T::PauseUniqueEffect)
      .method("UnPauseUniqueEffect", &T::UnPauseUniqueEffect)
      .method("PauseMusic", &T::PauseMusic)
      .method("ResumeMusic", &T::ResumeMusic)
      .method("ResumeBgm", &T::ResumeBgm)
      .method("StopMusic", &T::StopMusic)
      .method("GamePauseSound", &T::GamePauseSound, true)
      .method("GameResumeSound", &T::GameResumeSound)
      .method("PauseAllSound", &T::PauseAllSound)
      .method("RecoveryAllSound", &T::RecoveryAllSound)
      .method("GetAudioSettingVal", &T::GetAudioSettingVal)
      .method("SetAudioSettingVal", &T::SetAudioSettingVal)
      .method("SetBgmMusicValue", &T::SetBgmMusicValue)
      .method("ReSetBgMusicVal", &T::ReSetBgMusicVal)
      .method("PreLoadAudio", &T::PreLoadAudio, 1, nullptr, false)
      .method("GetAudioLength", &T::GetAudioLength)
      .method("PlayingLoadingCacheSound", &T::PlayingLoadingCacheSound);
}

}  // namespace

void registerAudio() {
  RegisterSystem<AudioSys>();
  RegisterSystem<BattleSoundCtrlSys>();
  RegisterSystem<VibrateSys>();
  registerAudioSys();

  // PlayAudio uses this enum for ClickType and the item type below for its Audios list, so both
  // are described ahead of the component.
  registerEnum<PlayAudio::AudioType>("PlayAudio.AudioType", {"UIButton", "UIView", "UIPress", "UIViewAudio", "None"});
  TypeBuilder<PlayAudio::AudioPlayItem>("PlayAudio.AudioPlayItem")
      .field("AudioName", &PlayAudio::AudioPlayItem::AudioName)
      .field("DelayTime", &PlayAudio::AudioPlayItem::DelayTime);
  registerComponent<PlayAudio>("m2.audio.PlayAudio")
      .field("audioId", &PlayAudio::audioId)
      .field("ClickType", &PlayAudio::ClickType)
      .field("Audios", &PlayAudio::Audios);
  registerComponent<LoopAudio>("LoopAudio")
      .field("audioSource", &LoopAudio::audioSource)
      .field("loopTime", &LoopAudio::loopTime)
      .field("groupName", &LoopAudio::groupName);
  registerComponent<VibrateComponent>("VibrateComponent")
      .method("Init", &VibrateComponent::Init)
      .method("SetNeedCheck", &VibrateComponent::SetNeedCheck)
      .method("ShakePhone", &VibrateComponent::ShakePhone);
  // The clip creates its own AudioPlayableBehaviour from audioId, so only the track and the clip
  // are entered.
  TypeBuilder<AudioPlayableTrack>("AudioPlayableTrack").base<TimelineTrack>();
  TypeBuilder<AudioPlayableAsset>("AudioPlayableAsset")
      .base<TimelineClip>()
      .field("audioId", &AudioPlayableAsset::audioId);
}

}  // namespace brelm
