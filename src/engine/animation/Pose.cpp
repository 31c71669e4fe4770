#include "engine/animation/Pose.h"

namespace engine {

void Pose::bind(const Ptr<Transform>& root, const List<Ptr<AnimationClip>>& clips,
                const Delegate<bool(const Transform&)>& filter) {
  // Who binds anew rests where the first binding found it, not in the middle of a movement.
  std::vector<Joint> before = std::move(joints_);
  joints_.clear();
  bindings_.clear();
  clips_ = clips;
  for (const Ptr<AnimationClip>& clip : clips_) {
    std::vector<Binding>& bindings = bindings_.emplace_back();
    if (!clip.raw()) continue;
    for (const auto& [path, motion] : clip.raw()->bones) {
      const Ptr<Transform> found = path == "." ? root : root->find(path);
      if (found && (!filter || filter(*found))) bindings.push_back({&motion, jointOf(found)});
    }
  }
  for (Joint& joint : joints_) {
    for (const Joint& old : before) {
      if (old.transform.raw() != joint.transform.raw()) continue;
      joint.rest = old.rest;
      joint.moved = old.moved;
    }
  }
}

size_t Pose::jointOf(const Ptr<Transform>& transform) {
  for (size_t i = 0; i < joints_.size(); ++i) {
    if (joints_[i].transform.raw() == transform.raw()) return i;
  }
  const Place rest{transform->localPosition(), transform->localRotation(), transform->localScale()};
  joints_.push_back({transform, rest, rest});
  return joints_.size() - 1;
}

void Pose::mix(int clip, float seconds, float weight) {
  if (clip < 0 || weight <= 0) return;
  const auto lay = [&](Joint& joint, Channel channel, const auto& track, auto Place::*part, auto between) {
    if (track.keyCount() == 0) return;
    const auto value = track.at(seconds);
    const auto& below = joint.moves & channel ? joint.mixed.*part : joint.rest.*part;
    joint.mixed.*part = weight >= 1 ? value : between(below, value, weight);
    joint.moves |= channel;
  };
  for (const Binding& binding : bindings_[static_cast<size_t>(clip)]) {
    Joint& joint = joints_[binding.joint];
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
