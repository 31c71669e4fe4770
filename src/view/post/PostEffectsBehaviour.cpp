#include "view/post/PostEffectsBehaviour.h"

#include "engine/scene/Transform.h"

namespace brelm {

Ptr<PostEffectsBehaviour>& PostEffectsBehaviour::Current() { return processState<Ptr<PostEffectsBehaviour>>(); }

void PostEffectsBehaviour::onEnable() { Current() = this; }

void PostEffectsBehaviour::onDisable() {
  if (Current().raw() == this) Current() = nullptr;
}

bool PostEffectsBehaviour::SwithPostEffects(const PostEffectsProfile::Switches& switches) {
  if (IsLoaded()) Current()->profile->switches = switches;
  return IsLoaded();
}

void PostEffectsBehaviour::HandleDOF(bool enable, float aperture, bool useCameraFov,
                                     DepthOfFieldModel::KernelSize kernelSize, float focusDistance) {
  if (!IsLoaded()) return;
  DepthOfFieldModel& model = *Current()->profile->depthOfField;
  model.isEnabled = enable;
  model.aperture = aperture;
  model.useCameraFov = useCameraFov;
  model.kernelSize = kernelSize;
  model.focusDistance = focusDistance;
}

void PostEffectsBehaviour::HandleRadialBlur(RadialBlurType type, float maxBlurDist, float rampUpTime,
                                            float rampDownTime, float strength, const Ptr<Transform>& centre) {
  if (!IsLoaded()) return;
  RadialBlurModel& model = *Current()->profile->radialBlur;
  model.isEnabled = true;
  model.type = type;
  model.maxBlurDist = maxBlurDist;
  model.rampUpTime = rampUpTime;
  model.rampDownTime = rampDownTime;
  model.strength = strength;
  model.centre = centre;
}

void PostEffectsBehaviour::HandleScreenGray(bool gray) {
  if (!IsLoaded()) return;
  ColorAdjustModel& model = *Current()->profile->colorAdjust;
  model.settings.setGray = gray;
  model.isEnabled = gray || model.settings.setColorCorrect;
}

}  // namespace brelm
