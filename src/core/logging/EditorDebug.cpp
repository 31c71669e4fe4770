/*
 * Passes messages to the engine's log in the editor alone; errors carry the lockstep frame number
 * in front, and elsewhere both calls do nothing.
 */
#include "core/logging/EditorDebug.h"

#include "core/time/LockStep.h"
#include "engine/device/DeviceFacts.h"

namespace brelm {

void EditorDebug::Log(std::string_view message) {
  if (DeviceFacts::current().isEditor()) engine::Log::plain(message);
}

void EditorDebug::LogError(std::string_view message) {
  if (!DeviceFacts::current().isEditor()) return;
  engine::Log::error(concat(LockStep::Frame(), "   --------   ", message));
}

}  // namespace brelm
