#pragma once
#include <string>
#include <vector>

#include "engine/animation/AnimationClip.h"

namespace engine {

/// Which objects some clips move, by their paths below the model. To gather that takes much longer than to find the
/// objects, so models with the same controller share it. Inner part of this folder.
class ClipPaths : public Object {
 public:
  explicit ClipPaths(const List<Ptr<AnimationClip>>& clips);

  struct Binding {
    const BoneMotion* motion;
    size_t path;
  };

  /// Keeps the motions and paths that the others point to.
  const List<Ptr<AnimationClip>> clips;
  std::vector<const std::string*> paths;
  /// For each clip.
  std::vector<std::vector<Binding>> bindings;
};

}  // namespace engine
