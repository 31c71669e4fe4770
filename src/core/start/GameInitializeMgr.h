#pragma once
#include "core/systems/TCoreSystem.h"

namespace engine {
class SceneObject;
}

namespace brelm {

/// Sets up what the game's logic is built on, and clears what players see of a game that is over.
class GameInitializeMgr : public TCoreSystem<GameInitializeMgr> {
 public:
  void Init() override;
  void Release() override;
  /// Called by the actors' registry in every frame.
  void Update() {}
  /// All actors are gone.
  void Clear();
  /// Only the hero changes the fog by entering an area.
  static bool CheckFogAreaActive(const Ptr<SceneObject>& go);

 private:
  static void SetUpBehaviorWorkspace();
};

}  // namespace brelm
