/*
 * Picks the server's frame number if lockstep is asked for and on, otherwise GameTime's frame
 * count.
 */
#include "net/lockstep/CFrameData.h"

#include "core/time/GameTime.h"
#include "core/time/LockStep.h"

namespace brelm {

int frameDataKey(bool isLockStep) {
  return isLockStep && LockStep::IsOn() ? LockStep::ServerFrame() : GameTime::Shared().m_frameCount;
}

}  // namespace brelm
