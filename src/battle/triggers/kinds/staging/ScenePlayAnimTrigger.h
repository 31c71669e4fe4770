#pragma once
#include "battle/triggers/BaseSceneTrigger.h"

namespace engine {
class Animator;
}

namespace brelm {

/// Plays an animation on a tagged object of the scene. When a gate has opened or closed, its door and its colliders
/// follow. Texts: the state, the child, the tag. A first number of 1 jumps to the end.
class ScenePlayAnimTrigger : public BaseSceneTrigger {
 public:
  struct State {
    /// For the map to put back to rest when the gates are reset.
    List<Ptr<Animator>> m_playedAnimators;
  };
  static State& Shared() { return processState<State>(); }

  bool Execute() override;
  void Update(VInt deltaTime) override;
  void EndExecute() override;

 private:
  void JudgePlayDoor() const;

  Ptr<Animator> m_aimator;
  /// Counted in shared battles, where the animator, which runs by rendered frames, is for the eye.
  VInt m_leftTime;
};

}  // namespace brelm
