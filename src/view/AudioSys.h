#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// Plays music, sounds and voices.
class AudioSys : public TCoreSystem<AudioSys> {
 public:
  void GamePauseSound(bool turnDownMusic);
  void GameResumeSound();

  void Init() override;
};

}  // namespace brelm
