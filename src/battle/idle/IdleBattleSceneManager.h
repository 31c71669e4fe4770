#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// The battle that goes on in the main city while the player does something else.
class IdleBattleSceneManager : public TCoreSystem<IdleBattleSceneManager> {
 public:
  void OnSceneRelease();

  void Init() override;
};

}  // namespace brelm
