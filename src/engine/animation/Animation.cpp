#include "engine/animation/Animation.h"

#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/BakedPlayer.h"
#include "engine/animation/ClipAnimation.h"
#include "engine/animation/TimelineDirector.h"
#include "engine/assets/AssetKind.h"
#include "engine/assets/DataFile.h"
#include "engine/base/Log.h"
#include "engine/render/Active.h"
#include "engine/render/surfaces/ShaderValues.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

/// What its calls switch on waits for the next frame, also one that was off for a moment.
template <class T>
void passFrame() {
  for (const Ptr<T>& one : Active<T>::list()) {
    if (one && one->isActive()) guard([&] { one->passFrame(); }, one->object());
  }
}

void registerClips() {
  TypeBuilder<AnimationEvent>("AnimationEvent")
      .field("time", &AnimationEvent::time)
      .field("method", &AnimationEvent::method)
      .field("text", &AnimationEvent::text);
  TypeBuilder<BoneMotion>("BoneMotion")
      .field("pos", &BoneMotion::position)
      .field("rot", &BoneMotion::rotation)
      .field("scale", &BoneMotion::scale);
  TypeBuilder<AnimationClip>("AnimationClip")
      .property("name", &AnimationClip::name)
      .field("length", &AnimationClip::length)
      .field("loop", &AnimationClip::loops)
      .field("rate", &AnimationClip::frameRate)
      .field("move", &AnimationClip::move)
      .field("bones", &AnimationClip::bones)
      .property("events", &AnimationClip::events, &AnimationClip::setEvents);
  AssetKind::add<AnimationClip>({"clip"});
  registerComponent<ClipAnimation>("ClipAnimation")
      .field("clips", &ClipAnimation::clips)
      .method("clip", &ClipAnimation::clip)
      .method("play", &ClipAnimation::play)
      .method("stop", &ClipAnimation::stop)
      .property("isPlaying", &ClipAnimation::isPlaying)
      .property("normalizedTime", &ClipAnimation::normalizedTime, &ClipAnimation::setNormalizedTime);
}

void registerAnimator() {
  TypeBuilder<AnimatorState>("AnimatorState")
      .field("clip", &AnimatorState::clip)
      .field("loop", &AnimatorState::loop)
      .field("speed", &AnimatorState::speed)
      .field("speedBy", &AnimatorState::speedBy)
      .field("next", &AnimatorState::next)
      .field("fade", &AnimatorState::fade)
      .field("when", &AnimatorState::when);
  TypeBuilder<AnimatorLayer>("AnimatorLayer")
      .field("name", &AnimatorLayer::name)
      .field("weight", &AnimatorLayer::weight)
      .field("states", &AnimatorLayer::states);
  TypeBuilder<AnimatorController>("AnimatorController")
      .property("name", &AnimatorController::name)
      .field("parameters", &AnimatorController::parameters)
      .field("states", &AnimatorController::states)
      .field("layers", &AnimatorController::layers)
      .property("base", &AnimatorController::base, &AnimatorController::setBase)
      .field("clips", &AnimatorController::exchangedClips)
      .method("allClips", &AnimatorController::clips);
  AssetKind::add<AnimatorController>({"controller"});

  TypeBuilder<AnimatorStateInfo>("AnimatorStateInfo")
      .field("nameHash", &AnimatorStateInfo::nameHash)
      .field("pathHash", &AnimatorStateInfo::pathHash)
      .field("normalizedTime", &AnimatorStateInfo::normalizedTime)
      .field("length", &AnimatorStateInfo::length)
      .field("loop", &AnimatorStateInfo::loop)
      .field("clip", &AnimatorStateInfo::clip)
      .method("isName", &AnimatorStateInfo::isName);
  registerEnum<CullingMode>("CullingMode", {"AlwaysAnimate", "CullUpdateTransforms", "CullCompletely"});
  registerEnum<Animator::UpdateMode>("AnimatorUpdateMode", {"Normal", "Unscaled"});
  registerComponent<Animator>("Animator")
      .property("controller", &Animator::controller, &Animator::setController)
      .field("speed", &Animator::speed)
      .field("updateMode", &Animator::updateMode)
      .field("cullingMode", &Animator::cullingMode)
      .field("rootMotion", &Animator::rootMotion)
      .property("deltaPosition", &Animator::deltaPosition)
      .property("layerCount", &Animator::layerCount)
      .method("play", &Animator::play, 0, 0.0)
      .method("crossFade", &Animator::crossFade, 0, 0.0)
      .method("update", &Animator::update)
      .method("rebind", &Animator::rebind)
      .method("hasState", &Animator::hasState, 0)
      .method("currentState", &Animator::currentState, 0)
      .method("nextState", &Animator::nextState, 0)
      .method("isInTransition", &Animator::isInTransition, 0)
      .method("layerWeight", &Animator::layerWeight)
      .method("setLayerWeight", &Animator::setLayerWeight)
      .method("setBool", &Animator::setBool)
      .method("setInt", &Animator::setInt)
      .method("setFloat", &Animator::setFloat)
      .method("getBool", &Animator::getBool)
      .method("getInt", &Animator::getInt)
      .method("getFloat", &Animator::getFloat);
}

void registerBakedPlayer() {
  registerEnum<BakedPlayer::WrapMode>("BakedWrapMode", {"Once", "Loop"});
  registerEnum<BakedPlayer::Effect>("BakedEffect", {"None", "HitLight", "RimLight", "Frozen", "Ghost"});
  registerComponent<BakedPlayer>("BakedPlayer")
      .field("clips", &BakedPlayer::clips)
      .field("texture", &BakedPlayer::texture)
      .field("speed", &BakedPlayer::speed)
      .field("cullingMode", &BakedPlayer::cullingMode)
      .field("isVisible", &BakedPlayer::isVisible)
      .field("effect", &BakedPlayer::effect)
      .field("isTransparent", &BakedPlayer::isTransparent)
      .property("playingState", &BakedPlayer::playingState)
      .property("normalizedTime", &BakedPlayer::normalizedTime)
      .property("length", &BakedPlayer::length)
      .property("wrapMode", &BakedPlayer::wrapMode)
      .method("play", &BakedPlayer::play, 0, 0.0)
      .method("crossFade", &BakedPlayer::crossFade, 0, 0.0)
      .method("hasState", &BakedPlayer::hasState)
      .method("useJoint", &BakedPlayer::useJoint);
}

void registerTimeline() {
  TypeBuilder<TimelineClip>("TimelineClip")
      .field("start", &TimelineClip::start)
      .field("length", &TimelineClip::length)
      .field("blendIn", &TimelineClip::blendIn)
      .field("blendOut", &TimelineClip::blendOut);
  TypeBuilder<TimelineTrack>("TimelineTrack").field("name", &TimelineTrack::name);
  TypeBuilder<Timeline>("Timeline")
      .property("name", &Timeline::name)
      .field("hold", &Timeline::holds)
      .property("duration", &Timeline::duration, &Timeline::setDuration);
  AssetKind::add<Timeline>({"timeline"});
  registerComponent<TimelineDirector>("TimelineDirector")
      .field("timeline", &TimelineDirector::timeline)
      .field("bindings", &TimelineDirector::bindings)
      .field("speed", &TimelineDirector::speed)
      .property("time", &TimelineDirector::time, &TimelineDirector::setTime)
      .property("duration", &TimelineDirector::duration)
      .property("isPlaying", &TimelineDirector::isPlaying)
      .method("play", &TimelineDirector::play)
      .method("pause", &TimelineDirector::pause)
      .method("stop", &TimelineDirector::stop)
      .method("evaluate", &TimelineDirector::evaluate);
}

}  // namespace

void registerAnimation() {
  registerClips();
  registerAnimator();
  registerBakedPlayer();
  registerTimeline();
  FrameLoop::add(FrameStep::Animation, [] {
    passFrame<Animator>();
    passFrame<ClipAnimation>();
    passFrame<BakedPlayer>();
    passFrame<TimelineDirector>();
  });
}

}  // namespace engine
