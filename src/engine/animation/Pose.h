#pragma once
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/scene/Transform.h"

namespace engine {

/// The objects below a root that its clips move. Several clips can be mixed before the result is shown. Inner part of
/// this folder.
class Pose {
 public:
  /// Finds the objects that the clips name; what is missing is left out. As they are now is how they rest. With a
  /// filter only those count that it lets through. The same clips once more cost little: models do it whenever they are
  /// switched on.
  void bind(const Ptr<Transform>& root, const List<Ptr<AnimationClip>>& clips,
            const Delegate<bool(const Transform&)>& filter = nullptr);
  const List<Ptr<AnimationClip>>& clips() const noexcept { return clips_; }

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
    const std::string* path;
    /// None while nothing is there.
    Ptr<Transform> transform;
    Place rest, mixed;
    /// Channels, in the present mixture and in the one before.
    uint8_t moves = 0, moved = 0;
  };
  struct Binding {
    const BoneMotion* motion;
    size_t joint;
  };
  void setClips(const List<Ptr<AnimationClip>>& clips);

  std::vector<Joint> joints_;
  /// For each clip.
  std::vector<std::vector<Binding>> bindings_;
  /// Keeps the motions and paths that the others point to.
  List<Ptr<AnimationClip>> clips_;
};

}  // namespace engine
