#pragma once
#include "view/post/PostEffectsProfile.h"

namespace brelm {

/// Blurs the scene behind windows, at once or fading.
class DummyBlurComponent : public Object {
 public:
  struct State {
    /// How often a fade halves the picture at its end.
    float m_DownsampleMax = 2;
  };
  static State& Shared() { return processState<State>(); }

  DummyBlurComponent(const Ptr<PostEffectContext>& context, const Ptr<DummyBlurModel>& model)
      : model(model), m_context(context) {}

  /// The last blurred picture; none until the effect has drawn, and again once it is off.
  const Ptr<RenderTexture>& BlurRT() const { return m_blurred; }
  /// The source blurred, or itself while the effect is off.
  Ptr<RenderTexture> Render(const Ptr<RenderTexture>& source);
  void Release();

  const Ptr<DummyBlurModel> model;

 private:
  void Fade();

  Ptr<PostEffectContext> m_context;
  Ptr<RenderTexture> m_blurred;
};

}  // namespace brelm
