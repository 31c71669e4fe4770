#pragma once

namespace brelm {

/// Takes the server's frames into the logic of a lockstep battle.
class LockStepNetMsgLogic {
 public:
  /// The number of the frame taken last.
  static int GetCurServerFrame();
};

}  // namespace brelm
