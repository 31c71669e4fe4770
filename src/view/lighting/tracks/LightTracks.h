#pragma once
#include <span>

#include "Ground.h"
#include "engine/animation/Timeline.h"
#include "engine/animation/TimelineBehaviour.h"
#include "engine/math/Vector3.h"
#include "engine/render/lights/Light.h"

namespace brelm {

class FollowTargetLight;

// Tracks of scripted scenes that are bound to a light. Each takes the light as it is in its first frame for what holds
// outside the clips, and puts that back at the end.

class LightControlBehaviour : public TimelineBehaviour {
 public:
  Light::Type lightType = Light::Type::Directional;
  float range = 10, spotAngle = 30, intensity = 1;
  Color color = Color::white;
  /// Euler angles, and the offset of a light that trails a target.
  Vector3 rotation, posOffset;
};
using LightControlClip = TimelineClipOf<LightControlBehaviour>;

class LightControlMixerBehaviour : public TimelineBehaviour {
 public:
  void onMix(std::span<const Input> inputs, const Ptr<Object>& bound) override;
  void onDestroy() override;

 private:
  void Capture(const Ptr<Light>& light);
  void Show(std::span<const Input> inputs) const;

  Ptr<Light> m_TrackBinding;
  Ptr<FollowTargetLight> m_followTargetLight;
  LightControlBehaviour m_default;
};

/// Bound to a `Light`.
class LightControlTrack : public TimelineTrack {
 public:
  Ptr<TimelineBehaviour> createMixer() override { return make<LightControlMixerBehaviour>(); }
};

class LightFollowBehaviour : public TimelineBehaviour {
 public:
  bool enableFollowTarget = true;
  float followSpeed = 20;
};
using LightFollowClip = TimelineClipOf<LightFollowBehaviour>;

class LightFollowMixerBehaviour : public TimelineBehaviour {
 public:
  void onMix(std::span<const Input> inputs, const Ptr<Object>& bound) override;
  void onDestroy() override;

 private:
  Ptr<FollowTargetLight> m_TrackBinding;
  Vector3 m_DefaultLightPosition;
  LightFollowBehaviour m_default;
};

/// Bound to a `FollowTargetLight`.
class LightFollowTrack : public TimelineTrack {
 public:
  Ptr<TimelineBehaviour> createMixer() override { return make<LightFollowMixerBehaviour>(); }
};

}  // namespace brelm
