#pragma once
#include "math/VInt.h"

namespace brelm {

/// Takes the server's frames into the logic of a lockstep battle.
class LockStepNetMsgLogic {
 public:
  /// The length of a logic frame in seconds.
  static constexpr VInt m_fLockStepTime = VInt::Raw(333);
  /// The number of the frame taken last.
  static int GetCurServerFrame();
};

}  // namespace brelm
