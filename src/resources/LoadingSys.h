#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// Changes the main scene behind a loading screen.
class LoadingSys : public TCoreSystem<LoadingSys> {
 public:
  /// Lets the game state manager leave the old state on the way, and calls back when the new scene is there.
  void StartLoading(const std::string& sceneName, const Delegate<void()>& done);

  void Init() override;
};

}  // namespace brelm
