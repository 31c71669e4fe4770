#pragma once
#include <optional>

#include "battle/triggers/BaseSceneTrigger.h"

namespace brelm {

// Triggers of plots, sound and slow motion. The text, where they have one, names what they play.

/// Pauses the level until the dialogue is over. Number: the plot.
class ScenePlotTrigger : public BaseSceneTrigger {
  bool Execute() override;
  void HandleFinishPlot(EventArg plot, EventArg);
};

/// The boss's music plays near him. That of the scene comes back after three seconds away, or when he is gone.
/// Numbers: the boss and the radius.
class PlayFightBossAudio : public BaseSceneTrigger {
 public:
  /// At once, or after a boss who is heard.
  static void PlaySceneMusic(const std::string& name);

 private:
  /// Whose boss is heard, and what the scene plays after him.
  struct State {
    const PlayFightBossAudio* boss = nullptr;
    std::string sceneMusic;
  };
  static State& Shared() { return processState<State>(); }

  bool Execute() override { return true; }
  void Update(VInt deltaTime) override;
  void Dispose() override;
  bool CanRemove() override { return false; }
  void TakeOver();
  static void GiveBack();

  bool m_hasCome = false, m_hasGone = false;
  /// Since the hero was near last.
  VInt m_timeAway;
};

/// Not in lockstep battles. Numbers: milliseconds of real time, and the time scale in thousandths.
class BulletTimeTrigger : public BaseSceneTrigger {
  bool Execute() override;
  void Update(VInt deltaTime) override;
  void EndExecute() override;

  std::optional<float> m_startTime;
};

/// Number: 1 to loop.
class PlayAudioEffectTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
class StopAudioEffectTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
class PlayBgMusicTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
class PlayMovieTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Number: the volume.
class PlayVoiceTrigger : public BaseSceneTrigger {
  bool Execute() override;
};

}  // namespace brelm
