#pragma once
#include "core/systems/TSingleton.h"

namespace brelm {

/// Runs the behaviour trees of all actors, not all of them in every frame.
class BehaviorUpdateManager : public TSingleton<BehaviorUpdateManager> {
 public:
  /// Frames between two runs of a tree.
  static int& UPDATE_FRAME_INTERVAL() { return processState<Interval>().frames; }

  void Init();
  void OnRelease();
  /// Empties the pools of trees.
  void LeaveScene();

 private:
  struct Interval {
    int frames = 2;
  };
};

}  // namespace brelm
