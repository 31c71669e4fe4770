#pragma once
namespace brelm {

/// The shaders of the screen effects.
struct PostShaders {
  static constexpr char Combined[] = "Hidden/Post FX/Uber Shader", Bloom[] = "Hidden/Post FX/Bloom",
                        SunShaft[] = "Hidden/Post FX/Sun Shaft", Blur[] = "Hidden/Post FX/Blur",
                        RadialBlur[] = "Brelm/ImageEffects/RadialBlur", Skin[] = "trvn/SkinBlurShader";

  /// The stack finds shaders by their name alone, which only works for those that are loaded.
  static void Load();
};

}  // namespace brelm
