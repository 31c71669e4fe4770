#pragma once
#include "view/audio/playback/AudioPlayItem.h"

namespace brelm {

class SceneActor;
struct AudioManagers;

/// Sounds that cannot be played when they are asked for: those with a delay, which passes on the actors' clock, and the
/// steps and cries that wait for a part of an actor's animation, in each of its cycles.
class AudioSpecialPlayMgr {
 public:
  explicit AudioSpecialPlayMgr(AudioManagers& audio) : m_audio(audio) {}
  void Init();
  void Update();

  void AddItemToDelayList(const Ptr<AudioPlayItem>& item, const Delegate<void()>& completion);
  /// An actor who has one keeps it.
  void AddMoveStateVoice(SceneActor& actor, const List<float>& phases, const std::string& sound, float vol);
  /// It goes when it has been heard once. That of an actor who has one is armed again.
  void AddFloatingStateVoice(SceneActor& actor, const List<float>& phases, const std::string& sound, float vol);
  void RemoveStateVoice(SceneActor* actor);

  bool CheckMoveStateVoiceOutLimit() const { return intervalMoveVoiceDic.count() >= RemoveStateVoiceCount; }
  bool CheckFloatingStateVoiceOutLimit() const { return m_floatingVoices.count() >= FloatingStateVoiceCount; }
  bool GetFloatingStateVoiceLimit(const Vector3& position) const;

  /// Drops all that waits, with its completions.
  void ClearPlayingMusic();

 private:
  struct Delayed {
    Ptr<AudioPlayItem> item;
    Delegate<void()> completion;
  };
  struct StateVoice {
    List<float> intervalTimes;
    std::string sound;
    float vol;
    List<int> intervalPlayed = List<int>(intervalTimes.size());
    float lastPhase = 0;
  };
  using StateVoices = OrderedMap<LifePtr<SceneActor>, StateVoice>;

  void UpdatePlayDelaySound();
  void IntervalStateVoices(StateVoices& voices, bool areFloating);

  AudioManagers& m_audio;
  List<Delayed> m_playDelaySoundList;
  StateVoices intervalMoveVoiceDic, m_floatingVoices;
  List<LifePtr<SceneActor>> floatingSoundDeleteListCache;
  int RemoveStateVoiceCount = 0, FloatingStateVoiceCount = 0;
  float FloatingStateVoiceLimit = 0;
};

}  // namespace brelm
