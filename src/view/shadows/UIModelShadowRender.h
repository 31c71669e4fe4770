#pragma once
#include "view/shadows/ShadowRender.h"

namespace brelm {

/// The shadow of a model in a window.
class UIModelShadowRender : public ProjectedShadowTexture {
 public:
  void SetDarkness(float darkness);
  void SetAlpha(float alpha);
  void SetBlurRadius(float radius);
  /// The three fields as they were at waking; the projector's material follows with the next setter.
  void ResetShadow();

  void onWake() override;
  void onEnable() override;

  float shadowDarkness = 0.35f, shadowAlpha = 0.75f, blurRadius = 1.4f;

 private:
  void TellProjector(const char* property, float value) const;

  float ori_shadowDarkness = 0, ori_shadowAlpha = 0, ori_blurRadius = 0;
};

}  // namespace brelm
