#include "engine/animation/Pose.h"

#include <unordered_map>

namespace engine {

void Pose::bind(const Ptr<Transform>& root, const List<Ptr<AnimationClip>>& clips,
                const Delegate<bool(const Transform&)>& filter) {
  const std::vector<Joint> before = joints_;
  if (clips != clips_) setClips(clips);
  for (Joint& joint : joints_) {
    Ptr<Transform> found = *joint.path == "." ? root : root->find(*joint.path);
    if (found && filter && !filter(*found)) found = nullptr;
    if (found.raw() == joint.transform.raw()) continue;
    joint.transform = found;
    if (!found) continue;
    // Who binds anew rests where the first binding found it, not in the middle of a movement.
    const auto old = std::find_if(before.begin(), before.end(),
                                  [&](const Joint& one) { return one.transform.raw() == found.raw(); });
    joint.rest = old == before.end() ? Place{found->localPosition(), found->localRotation(), found->localScale()}
                                     : old->rest;
    joint.moved = old == before.end() ? 0 : old->moved;
  }
}

void Pose::setClips(const List<Ptr<AnimationClip>>& clips) {
  clips_ = clips;
  joints_.clear();
  bindings_.clear();
  std::unordered_map<std::string_view, size_t> jointAt;
  for (const Ptr<AnimationClip>& clip : clips_) {
    std::vector<Binding>& bindings = bindings_.emplace_back();
    if (!clip.raw()) continue;
    for (const auto& [path, motion] : clip.raw()->bones) {
      const auto [joint, isNew] = jointAt.emplace(path, joints_.size());
      if (isNew) joints_.push_back({&path, {}, {}, {}});
      bindings.push_back({&motion, joint->second});
    }
  }
}

void Pose::mix(int clip, float seconds, float weight) {
  if (static_cast<size_t>(clip) >= bindings_.size() || weight <= 0) return;
  const auto lay = [&](Joint& joint, Channel channel, const auto& track, auto Place::*part, auto between) {
    if (track.keyCount() == 0) return;
    const auto value = track.at(seconds);
    const auto& below = joint.moves & channel ? joint.mixed.*part : joint.rest.*part;
    joint.mixed.*part = weight >= 1 ? value : between(below, value, weight);
    joint.moves |= channel;
  };
  for (const Binding& binding : bindings_[static_cast<size_t>(clip)]) {
    Joint& joint = joints_[binding.joint];
    if (!joint.transform.raw()) continue;
    lay(joint, Position, binding.motion->position, &Place::position, &Vector3::lerp);
    lay(joint, Rotates, binding.motion->rotation, &Place::rotation, &Rotation::slerp);
    lay(joint, Scale, binding.motion->scale, &Place::scale, &Vector3::lerp);
  }
}

void Pose::show() {
  for (Joint& joint : joints_) {
    const uint8_t changed = joint.moves | joint.moved;
    if (changed && joint.transform) {
      Transform& transform = *joint.transform.raw();
      const auto place = [&](Channel channel) -> const Place& {
        return joint.moves & channel ? joint.mixed : joint.rest;
      };
      if (changed & Position) transform.setLocalPosition(place(Position).position);
      if (changed & Rotates) transform.setLocalRotation(place(Rotates).rotation);
      if (changed & Scale) transform.setLocalScale(place(Scale).scale);
    }
    joint.moved = joint.moves;
    joint.moves = 0;
  }
}

}  // namespace engine
