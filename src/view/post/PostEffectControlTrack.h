#pragma once
#include <span>

#include "engine/animation/Timeline.h"
#include "engine/animation/TimelineBehaviour.h"
#include "view/post/PostEffectsProfile.h"

namespace brelm {

/// What one clip wants of the grey.
class PostEffectControlBehaviour : public TimelineBehaviour {
 public:
  bool enableGray = false;
  Color grayColor = Color::green;
  float grayIntensity = 0;
};

using PostEffectControlClip = TimelineClipOf<PostEffectControlBehaviour>;

/// Blends the clips with the grey that it has found in its first frame, and puts that back at the end. It clears the
/// colour correction meanwhile, and for good.
class PostEffectControlMixerBehaviour : public TimelineBehaviour {
 public:
  void onMix(std::span<const Input> inputs, const Ptr<Object>& bound) override;
  void onDestroy() override;

 private:
  void Show(const PostEffectControlBehaviour& gray) const;

  /// None before the first frame.
  Ptr<ColorAdjustModel> m_model;
  Ptr<PostEffectControlBehaviour> m_default;
};

/// Greys the picture of the `PostEffectsBehaviour` that it is bound to.
class PostEffectControlTrack : public TimelineTrack {
 public:
  Ptr<TimelineBehaviour> createMixer() override { return make<PostEffectControlMixerBehaviour>(); }
};

}  // namespace brelm
