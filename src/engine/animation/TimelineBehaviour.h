#pragma once
#include <span>

#include "engine/base/Ptr.h"

namespace engine {

/// What happens on a timeline while it plays: what one clip does, or how a track mixes its clips into the thing that it
/// is bound to. Made anew each time the timeline begins.
class TimelineBehaviour : public Object {
 public:
  /// One clip of a track, as its mixer sees it. The weight is 0 outside the clip, 1 inside, and in between in blends.
  struct Input {
    Ptr<TimelineBehaviour> behaviour;
    float weight;
  };

  /// Of a clip: the playhead has entered it, or left it.
  virtual void onPlay() {}
  virtual void onPause() {}
  /// Of a mixer: each frame, with all clips of the track in their order and the bound object or none.
  virtual void onMix(std::span<const Input> inputs, const Ptr<Object>& bound);
  /// The timeline has ended: puts back what was changed.
  virtual void onDestroy() {}
};

}  // namespace engine
