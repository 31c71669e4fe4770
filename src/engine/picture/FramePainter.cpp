/*
 * Replays the last frame on the calling thread and lets the worker finish the queued painting.
 */
#include "engine/picture/FramePainter.h"

#include "engine/picture/FrameReplay.h"

namespace engine {

void FramePainter::begin() {
  screen_ = &FrameReplay(studio_).image(nullptr);
  // Set before the worker starts, which could otherwise clear it first and leave it set for good.
  isBusy_ = true;
  thread_.run([this] {
    studio_.queue.finish();
    isBusy_ = false;
  });
}

}  // namespace engine
