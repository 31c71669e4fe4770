#include "Ground.h"
#include "net/LockStepNetMsgLogic.h"

namespace brelm {

int LockStepNetMsgLogic::GetCurServerFrame() {
  pending("LockStepNetMsgLogic::GetCurServerFrame");
  return 0;
}

}  // namespace brelm
