/*
 * Plays one baked clip at a time and moves the real objects of those joints that were asked for.
 * Starting a clip replaces the run; each frame moves it on, lays the clip on the bound joints and
 * sends the due events last.
 */
#include "engine/animation/BakedPlayer.h"

#include "engine/assets/DataFile.h"
#include "engine/render/Active.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/ShaderValues.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

struct Preloaded {
  OrderedMap<std::string, Ptr<DataFile>> textures;
};

}  // namespace

BakedPlayer::BakedPlayer() : block_(make<PropertyBlock>()) {}
BakedPlayer::~BakedPlayer() = default;

void BakedPlayer::onEnable() { Active<BakedPlayer>::add(this); }
void BakedPlayer::onDisable() { Active<BakedPlayer>::remove(this); }

int BakedPlayer::find(HashedName state) const {
  for (int i = 0; i < clips.count(); ++i) {
    if (clips[i] && state == HashedName(clips[i]->name())) return i;
  }
  return -1;
}

void BakedPlayer::play(HashedName state, int, float normalizedTime) {
  const int found = find(state);
  if (found < 0) return;
  run_ = ClipRun(clips[found], clips[found]->loops, static_cast<double>(normalizedTime));
}

void BakedPlayer::crossFade(HashedName state, float, int layer, float normalizedTime) {
  play(state, layer, normalizedTime);
}

std::string BakedPlayer::playingState() const { return run_.clip() ? run_.clip()->name() : ""; }

void BakedPlayer::useJoint(HashedName joint, bool use) {
  if (use ? joints_.add(joint.hash()) : joints_.remove(joint.hash())) bindJoints();
}

void BakedPlayer::bindJoints() {
  Ptr<const ClipPaths> paths = pose_.clips();
  // Gathering paths is slow, so the present ones are kept as long as they were made from an equal
  // list.
  if (!paths || paths->clips != clips) paths = make<ClipPaths>(clips);
  pose_.bind(transform(), paths,
             [this](const Transform& joint) { return joints_.contains(nameHash(joint.object()->name())); });
}

void BakedPlayer::passFrame() {
  // Here time itself stands still. With CullUpdateTransforms it goes on below, and just the joints
  // are left out.
  if (!run_.clip() || (cullingMode == CullingMode::CullCompletely && !isVisible)) return;
  std::vector<AnimationEvent> due;
  run_.advance(static_cast<double>(Clock::delta()) * static_cast<double>(speed), due);
  if (!joints_.empty() && (isVisible || cullingMode == CullingMode::AlwaysAnimate)) {
    // The first joint in use has already bound the pose, so there are paths here, but the list may
    // have changed since.
    if (pose_.clips()->clips != clips) bindJoints();
    // A clip that is no longer in the list has no valid index. Then mix does nothing and show
    // takes the joints back to rest.
    pose_.mix(clips.indexOf(run_.clip()), run_.seconds(), 1);
    pose_.show();
  }
  // Comes last, since a call may start another clip or end this object.
  ClipRun::send(due, object());
}

void BakedPlayer::materialChanged() {
  if (const Ptr<Renderer> renderer = object()->componentInChildren<Renderer>(true)) renderer->setPropertyBlock(block_);
}

void BakedPlayer::preload(const std::string& name, const Ptr<DataFile>& texture) {
  processState<Preloaded>().textures[name] = texture;
}

}  // namespace engine
