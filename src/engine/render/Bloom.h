#pragma once
#include "engine/render/PostEffectStack.h"

namespace engine {

class BloomModel : public PostEffectModel {
 public:
  struct Settings {
    float intensity = 0.5f;
    /// What is brighter than this glows; the knee makes the beginning soft.
    float threshold = 1.1f, softKnee = 0.5f;
    /// How far it glows, 1 to 7.
    float radius = 4;
    bool antiFlicker = false;
  } settings;
};

/// Lets bright things glow. The bright parts are drawn smaller and smaller, then added up again on the way back; the
/// combined material gets the result as "_BloomTex" and the keyword "BLOOM".
class Bloom : public PostEffect {
 public:
  void prepare(const Ptr<Texture>& source, const Ptr<Material>& combined) override;
};

}  // namespace engine
