/*
 * Poses objects in three steps. Binding finds an object for each path and notes its rest, mixing
 * lays clips over each other without touching the objects, and showing writes the result and
 * begins an empty mixture. The order of the mix calls matters, as each one covers what came before
 * it.
 */
#include "engine/animation/Pose.h"

namespace engine {

void Pose::bind(const Ptr<Transform>& root, const Ptr<const ClipPaths>& clips,
                const Delegate<bool(const Transform&)>& filter) {
  // Copied because the assignment below wipes the joints, while their rests are still needed.
  const std::vector<Joint> before = joints_;
  // Other paths mean other indices. With the same ones, joints whose object is unchanged keep
  // their state.
  if (clips.raw() != clips_.raw()) joints_.assign(clips->paths.size(), {});
  clips_ = clips;
  for (size_t i = 0; i < joints_.size(); ++i) {
    Joint& joint = joints_[i];
    const std::string& path = *clips_.raw()->paths[i];
    Ptr<Transform> found = path == "." ? root : root->find(path);
    if (found && filter && !filter(*found)) found = nullptr;
    if (found.raw() == joint.transform.raw()) continue;
    joint.transform = found;
    if (!found) continue;
    // Who binds anew rests where the first binding found it, not in the middle of a movement.
    const auto old = std::find_if(before.begin(), before.end(),
                                  [&](const Joint& one) { return one.transform.raw() == found.raw(); });
    joint.rest = old == before.end() ? Place{found->localPosition(), found->localRotation(), found->localScale()}
                                     : old->rest;
    // Carried over so that the next show returns channels to rest that the new clips leave alone.
    joint.moved = old == before.end() ? 0 : old->moved;
  }
}

void Pose::mix(int clip, float seconds, float weight) {
  // A clip of -1 turns into a huge number here and is ignored as well.
  if (!clips_.raw() || static_cast<size_t>(clip) >= clips_.raw()->bindings.size() || weight <= 0) return;
  const auto lay = [&](Joint& joint, Channel channel, const auto& track, auto Place::*part, auto between) {
    if (track.keyCount() == 0) return;
    const auto value = track.at(seconds);
    // The first clip of a mixture lies over the rest. From rest 0, value 10 at weight 0.25 gives
    // 2.5; a second clip with 4.5 at weight 0.5 then gives 3.5.
    const auto& below = joint.moves & channel ? joint.mixed.*part : joint.rest.*part;
    joint.mixed.*part = weight >= 1 ? value : between(below, value, weight);
    joint.moves |= channel;
  };
  for (const ClipPaths::Binding& binding : clips_.raw()->bindings[static_cast<size_t>(clip)]) {
    Joint& joint = joints_[binding.path];
    if (!joint.transform.raw()) continue;
    lay(joint, Position, binding.motion->position, &Place::position, &Vector3::lerp);
    lay(joint, Rotates, binding.motion->rotation, &Place::rotation, &Rotation::slerp);
    lay(joint, Scale, binding.motion->scale, &Place::scale, &Vector3::lerp);
  }
}

void Pose::show() {
  for (Joint& joint : joints_) {
    // If position and rotation moved last time (3) and now position alone (1), both are written,
    // the rotation from its rest. Next time just the position is, and the rotation is free for
    // others to set.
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
