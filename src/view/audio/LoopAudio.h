#pragma once
#include <string>

#include "Ground.h"
#include "engine/base/ProcessState.h"
#include "engine/media/AudioSource.h"

namespace brelm {

/// Lets a source that does not loop by itself sound again every few seconds.
class LoopAudio : public Component {
 public:
  struct State {
    /// Hears of every one that is enabled, also of one that has nothing to play.
    Delegate<void(const Ptr<LoopAudio>&, const Ptr<AudioSource>&, const std::string& groupName)> callBack;
  };
  static State& Shared() { return processState<State>(); }

  void onEnable() override;
  void onFrame() override;

  /// That of the object unless set.
  Ptr<AudioSource> audioSource;
  float loopTime = 10;
  std::string groupName = "bgm";

 private:
  float currentTime = 0;
};

}  // namespace brelm
