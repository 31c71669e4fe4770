#include "net/lockstep/CFrameData.h"

#include "core/start/GameRoot.h"
#include "net/lockstep/LockStep.h"
#include "net/lockstep/LockStepNetMsgLogic.h"

namespace brelm {

int frameDataKey(bool isLockStep) {
  return isLockStep && LockStep::IsOn() ? LockStepNetMsgLogic::GetCurServerFrame() : GameRoot::Time().m_frameCount;
}

}  // namespace brelm
