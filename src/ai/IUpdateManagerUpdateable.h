#pragma once
#include "math/VInt.h"

namespace brelm {

/// How often a tree is ticked; the intervals stand in BehaviorUpdateManager.cpp.
enum class BehaviorUpdateType { EveryFrame = 0, High = 1, Low = 2, OutView = 3, OutSide = 4, Num = 5 };

/// What the BehaviorUpdateManager drives.
class IUpdateManagerUpdateable {
 public:
  /// One tick of the tree, when it is this one's turn.
  virtual bool UpdateManagerUpdate(VInt deltaTime) = 0;
  /// In every pass.
  virtual void UpdateFrameLogic(VInt deltaTime, VInt gameTime) = 0;

 protected:
  ~IUpdateManagerUpdateable() = default;
};

}  // namespace brelm
