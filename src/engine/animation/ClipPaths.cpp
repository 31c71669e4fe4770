/*
 * Collects the paths that a list of clips moves, each path once, and ties every motion to its
 * path's index.
 */
#include "engine/animation/ClipPaths.h"

#include <string_view>
#include <unordered_map>

namespace engine {

ClipPaths::ClipPaths(const List<Ptr<AnimationClip>>& clips) : clips(clips) {
  std::unordered_map<std::string_view, size_t> pathAt;
  for (const Ptr<AnimationClip>& clip : clips) {
    std::vector<Binding>& moved = bindings.emplace_back();
    // An empty place keeps its empty list, so bindings and clips share their indices.
    if (!clip.raw()) continue;
    for (const auto& [path, motion] : clip.raw()->bones) {
      const auto [place, isNew] = pathAt.emplace(path, paths.size());
      if (isNew) paths.push_back(&path);
      moved.push_back({&motion, place->second});
    }
  }
}

}  // namespace engine
