/*
 * Drives the grey of a profile's colour adjustment from timeline clips. The first mix remembers
 * the grey it finds, each mix blends the clips over it and writes the result to the model, and
 * destruction writes the remembered grey back.
 */
#include "view/post/PostEffectControlTrack.h"

#include "view/lighting/ClipBlend.h"
#include "view/post/PostEffectsBehaviour.h"

namespace brelm {

void PostEffectControlMixerBehaviour::onMix(std::span<const Input> inputs, const Ptr<Object>& bound) {
  using Gray = PostEffectControlBehaviour;
  const auto driver = as<PostEffectsBehaviour>(bound);
  if (!driver) return;
  if (!m_model) {
    if (!driver->profile) return Log::error("PostEffectsBehaviour has no profile", driver);
    m_model = driver->profile->colorAdjust;
    m_default = make<Gray>();
    // Both switches must be on to count as grey, since Show writes a single flag to both.
    m_default->enableGray = m_model->isEnabled && m_model->settings.setGray;
    m_default->grayColor = m_model->settings.grayColor;
    m_default->grayIntensity = m_model->settings.grayItensity;
  }
  const ClipBlend<Gray> clips(inputs, *m_default);
  Gray mixed;
  // A flag cannot be blended, so the dominant clip decides it.
  mixed.enableGray = clips.Dominant().enableGray;
  mixed.grayColor = clips.Of(&Gray::grayColor);
  mixed.grayIntensity = clips.Of(&Gray::grayIntensity);
  Show(mixed);
}

void PostEffectControlMixerBehaviour::onDestroy() {
  // Without a model no mix got through, and there is no default to show either.
  if (m_model) Show(*m_default);
  m_model = nullptr;
}

void PostEffectControlMixerBehaviour::Show(const PostEffectControlBehaviour& gray) const {
  m_model->isEnabled = gray.enableGray;
  m_model->settings = {false, 0, 0, 0, gray.enableGray, gray.grayColor, gray.grayIntensity};
}

}  // namespace brelm
