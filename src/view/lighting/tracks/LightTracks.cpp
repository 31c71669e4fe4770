/*
 * Mixes the clips of two timeline tracks into the light each track is bound to. The first onMix
 * with a light records its present state in m_default, and ClipBlend then weighs the clips against
 * that in every frame. Both mixers keep the bound light in m_TrackBinding, which tells a first
 * frame from later ones and tells onDestroy what to restore.
 */
#include "view/lighting/tracks/LightTracks.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "view/lighting/ClipBlend.h"
#include "view/lighting/props/LightProps.h"

namespace brelm {

void LightControlMixerBehaviour::onMix(std::span<const Input> inputs, const Ptr<Object>& bound) {
  const auto light = as<Light>(bound);
  if (!light) return;
  if (light != m_TrackBinding) Capture(light);
  Show(inputs);
}

void LightControlMixerBehaviour::onDestroy() {
  // Without inputs the blend has just the captured default to go by, so the same path that shows
  // clips also restores the light.
  if (m_TrackBinding) Show({});
  m_TrackBinding = nullptr;
}

void LightControlMixerBehaviour::Capture(const Ptr<Light>& light) {
  m_TrackBinding = light;
  // Null for a light that trails nothing; its offset is then neither captured nor written.
  m_followTargetLight = light->object()->component<FollowTargetLight>();
  m_default.lightType = light->type;
  m_default.color = light->color;
  m_default.intensity = light->intensity;
  m_default.range = light->range;
  m_default.spotAngle = light->spotAngle;
  m_default.rotation = light->transform()->localEulerAngles();
  if (m_followTargetLight) m_default.posOffset = m_followTargetLight->m_followOffset;
}

void LightControlMixerBehaviour::Show(std::span<const Input> inputs) const {
  using Clip = LightControlBehaviour;
  const ClipBlend<Clip> clips(inputs, m_default);
  Light& light = *m_TrackBinding;
  // A type has no values in between, so it comes from the dominant clip while the numbers are
  // blended.
  light.type = clips.Dominant().lightType;
  light.color = clips.Of(&Clip::color);
  light.intensity = clips.Of(&Clip::intensity);
  light.range = clips.Of(&Clip::range);
  light.spotAngle = clips.Of(&Clip::spotAngle);
  light.transform()->setLocalEulerAngles(clips.Of(&Clip::rotation));
  if (m_followTargetLight) m_followTargetLight->m_followOffset = clips.Of(&Clip::posOffset);
}

void LightFollowMixerBehaviour::onMix(std::span<const Input> inputs, const Ptr<Object>& bound) {
  const auto light = as<FollowTargetLight>(bound);
  if (!light) return;
  if (std::exchange(m_TrackBinding, light) != light) {
    m_DefaultLightPosition = light->transform()->position();
    m_default.followSpeed = light->m_followSpeed;
    // A fresh behaviour has this set to true. Cleared, it keeps DoTracing from being called where
    // the default outweighs the clips.
    m_default.enableFollowTarget = false;
  }
  const ClipBlend<LightFollowBehaviour> clips(inputs, m_default);
  if (clips.Dominant().enableFollowTarget) light->DoTracing();
  light->m_followSpeed = clips.Of(&LightFollowBehaviour::followSpeed);
}

void LightFollowMixerBehaviour::onDestroy() {
  // Emptying the binding first makes a second call do nothing.
  const auto light = std::exchange(m_TrackBinding, nullptr);
  if (!light) return;
  light->transform()->setPosition(m_DefaultLightPosition);
  light->m_followSpeed = m_default.followSpeed;
}

}  // namespace brelm
