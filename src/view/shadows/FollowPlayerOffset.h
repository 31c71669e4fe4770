#pragma once
#include "view/shadows/ShadowRigFollower.h"

namespace brelm {

/// Keeps the shadow camera over the hero. It stands still while there is none.
class FollowPlayerOffset : public ShadowRigFollower {
 public:
  struct State {
    /// The hero's model.
    Ptr<SceneObject> target;
  };
  static State& Shared() { return processState<State>(); }

  void InitData() override;
  void onStart() override { startRoutine(SetUp()); }
  void onLateFrame() override;

  float yFollowSpeed = 1;

 private:
  Routine SetUp();
};

}  // namespace brelm
