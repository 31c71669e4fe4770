#pragma once
#include "view/shadows/ShadowRender.h"

namespace brelm {

/// The shadow of a model in a window.
class UIModelShadowRender : public ProjectedShadowTexture {
 public:
  void SetDarkness(float darkness);
  void SetAlpha(float alpha);
  void SetBlurRadius(float radius);

  void onEnable() override;

  float shadowDarkness = 0.35f, shadowAlpha = 0.75f, blurRadius = 1.4f;

 private:
  void TellProjector(const char* property, float value) const;
};

}  // namespace brelm
