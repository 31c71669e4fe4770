#pragma once
#include <vector>

#include "engine/animation/ClipPaths.h"
#include "engine/scene/Transform.h"

namespace engine {

/// The objects below a root that its clips move. Several clips can be mixed before the result is shown. Inner part of
/// this folder.
class Pose {
 public:
  /// Finds the objects that the clips name; what is missing is left out. As they are now is how they rest. With a
  /// filter only those count that it lets through.
  void bind(const Ptr<Transform>& root, const Ptr<const ClipPaths>& clips,
            const Delegate<bool(const Transform&)>& filter = nullptr);
  /// None before the first time.
  const Ptr<const ClipPaths>& clips() const noexcept { return clips_; }

  /// Lays the clip over what was mixed so far: at weight 1 it alone counts.
  void mix(int clip, float seconds, float weight);
  /// Moves the objects. What the clips moved before and don't any more goes back to rest once.
  void show();

 private:
  enum Channel : uint8_t { Position = 1, Rotates = 2, Scale = 4 };
  struct Place {
    Vector3 position;
    Rotation rotation;
    Vector3 scale;
  };
  struct Joint {
    /// None while nothing is there.
    Ptr<Transform> transform;
    Place rest, mixed;
    /// Channels, in the present mixture and in the one before.
    uint8_t moves = 0, moved = 0;
  };

  Ptr<const ClipPaths> clips_;
  /// For each path.
  std::vector<Joint> joints_;
};

}  // namespace engine
