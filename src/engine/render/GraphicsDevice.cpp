/*
 * Keeps one device description in the process state, with a list of the pixel formats it lacks.
 */
#include "engine/render/GraphicsDevice.h"

#include "engine/base/ProcessState.h"

namespace engine {

GraphicsDevice& GraphicsDevice::current() { return processState<GraphicsDevice>(); }

void GraphicsDevice::setSupported(PixelFormat format, bool supported) {
  // Removing first keeps a format from being listed twice.
  missing_.remove(format);
  if (!supported) missing_.add(format);
}

}  // namespace engine
