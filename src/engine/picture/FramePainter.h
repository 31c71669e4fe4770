#pragma once
#include <atomic>

#include "engine/base/Threads.h"
#include "engine/picture/Studio.h"

namespace engine {

/// Paints frames beside the game, which runs the next ones meanwhile.
class FramePainter {
 public:
  /// Whether a picture is in the making.
  bool isBusy() const noexcept { return isBusy_; }
  /// Begins with the picture of the last frame, once the one before is done.
  void begin();
  /// The last picture, until the next is begun; none before the first.
  const Image* picture() const noexcept { return screen_; }

 private:
  Studio studio_;
  const Image* screen_ = nullptr;
  std::atomic<bool> isBusy_ = false;
  /// Last: it ends with the picture that it is painting.
  WorkerPool thread_{1};
};

}  // namespace engine
