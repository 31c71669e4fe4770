/*
 * Keeps one set of facts per state of the process.
 */
#include "engine/device/DeviceFacts.h"

#include "engine/base/ProcessState.h"

namespace engine {

DeviceFacts& DeviceFacts::current() { return processState<DeviceFacts>(); }

}  // namespace engine
