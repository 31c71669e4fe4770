#include "core/logging/EditorDebug.h"

#include "engine/device/DeviceFacts.h"
#include "engine/scene/Clock.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepNetMsgLogic.h"

namespace brelm {

void EditorDebug::Log(std::string_view message) {
  if (DeviceFacts::current().isEditor()) engine::Log::plain(message);
}

void EditorDebug::LogError(std::string_view message) {
  if (!DeviceFacts::current().isEditor()) return;
  const int frame =
      LockStepManager::isLockStepServer() ? LockStepNetMsgLogic::GetCurServerFrame() : Clock::frameCount();
  engine::Log::error(concat(frame, "   --------   ", message));
}

}  // namespace brelm
