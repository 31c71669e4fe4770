/*
 * Registers the post effect components, their settings and the timeline types under fixed names,
 * with the members that can be reached by name. Components go through registerComponent and plain
 * data through TypeBuilder. Nothing is created here; the function only describes types.
 */
#include "view/post/PostEffects.h"

#include "engine/render/Camera.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Transform.h"
#include "view/post/GammaToLinear.h"
#include "view/post/PostEffectControlTrack.h"
#include "view/post/PostEffectsBehaviour.h"
#include "view/post/UICameraPostEffects.h"

namespace brelm {

void registerPostEffects() {
  using Driver = PostEffectsBehaviour;
  // The strings stand apart from the C++ names, so renaming a member here need not change the
  // registered name. The scene sizes are static because they ask for the active driver rather than
  // one object.
  registerComponent<Driver>("PostEffectsBehaviour")
      .method("SetNeedSceneRT", &Driver::SetNeedSceneRT)
      .method("GetRenderRT", &Driver::GetRenderRT)
      .staticProperty("SceneRTWidth", &Driver::SceneRTWidth)
      .staticProperty("SceneRTHeight", &Driver::SceneRTHeight);

  TypeBuilder<BloomModel::Settings>("BloomSettings")
      .field("intensity", &BloomModel::Settings::intensity)
      .field("threshold", &BloomModel::Settings::threshold)
      .field("softKnee", &BloomModel::Settings::softKnee)
      .field("radius", &BloomModel::Settings::radius)
      .field("antiFlicker", &BloomModel::Settings::antiFlicker);
  using Ui = UICameraPostEffects;
  // The four switches are properties, so setting one runs its setter. The fields below are written
  // straight to the member, and no code of the class notices the change.
  registerComponent<Ui>("UICameraPostEffects")
      .needs<Camera>()
      .property("EnableUISkin", &Ui::EnableUISkin, &Ui::SetEnableUISkin)
      .property("EnableUIBloom", &Ui::EnableUIBloom, &Ui::SetEnableUIBloom)
      .property("EnableUITonemapping", &Ui::EnableUITonemapping, &Ui::SetEnableUITonemapping)
      .property("EnableUIMotionBlur", &Ui::EnableUIMotionBlur, &Ui::SetEnableUIMotionBlur)
      .field("skinWidth", &Ui::skinWidth)
      .field("skinLightDir", &Ui::skinLightDir)
      .field("bloomSettings", &Ui::bloomSettings)
      .field("tonemappingWhite", &Ui::tonemappingWhite)
      .field("tonemappingBias", &Ui::tonemappingBias)
      .method("EnableMotionBlur", &Ui::EnableMotionBlur);
  registerComponent<GammaToLinear>("GammaToLinear");
  // Each of the two conversions has its own entry; their common base has none.
  registerComponent<GammaToLinearCreateUI>("GammaToLinearCreateUI");

  using Gray = PostEffectControlBehaviour;
  TypeBuilder<Gray>("PostEffectControlBehaviour")
      .field("enableGray", &Gray::enableGray)
      .field("grayColor", &Gray::grayColor)
      .field("grayIntensity", &Gray::grayIntensity);
  // The registered name is a keyword in C++, so the member behind it has to be called otherwise.
  TypeBuilder<PostEffectControlClip>("PostEffectControlClip")
      .base<TimelineClip>()
      .field("template", &PostEffectControlClip::original);
  // The track has no fields of its own. Its mixer needs no entry, as createMixer makes it
  // directly.
  TypeBuilder<PostEffectControlTrack>("PostEffectControlTrack").base<TimelineTrack>();
}

}  // namespace brelm
