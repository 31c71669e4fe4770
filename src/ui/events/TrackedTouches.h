#pragma once
#include <optional>

#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/math/Vector3.h"

namespace engine {
class UiTouch;
}

namespace brelm {

/// The first two fingers that are down on an area, for panning and pinching.
class TrackedTouches {
 public:
  /// The way of a finger in this frame, in the world.
  struct Stroke {
    Vector3 before, now;
  };

  /// From the area's press callback: follows the touch that is being told of, or lets it go.
  void OnPress(bool pressed);
  void Clear() { m_trackingTouches.clear(); }
  /// Of those that are still down, in the order in which they came.
  List<Stroke> Strokes();

  /// By how much two fingers have spread: the largest number when they left one point, none while they rest on one.
  static std::optional<float> PinchRatio(const Stroke& a, const Stroke& b);

 private:
  OrderedMap<int, Ptr<UiTouch>> m_trackingTouches;
};

}  // namespace brelm
