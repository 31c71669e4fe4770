#pragma once
#include <string>

#include "core/systems/TCoreSystem.h"
#include "engine/math/Vector3.h"

namespace brelm {

/// Chooses which sounds of a battle are heard.
class BattleSoundCtrlSys : public TCoreSystem<BattleSoundCtrlSys> {
 public:
  /// False when the sound must not follow so soon on the caller's last one, played at that game time.
  bool Play(const std::string& clip, const Vector3& pos, float volume = 1, const Delegate<void()>& completion = nullptr,
            float lastPlayTime = 0);
  void Clear();

  void Init() override;
};

}  // namespace brelm
