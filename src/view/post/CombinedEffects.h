#pragma once
#include "Ground.h"
#include "engine/render/PostEffectStack.h"

namespace brelm {

// The effects that are no more than keywords and values of the stack's combined material, each with the model of its
// name.

class ColorAdjustComponent : public PostEffect {
 public:
  void prepare(const Ptr<Texture>& source, const Ptr<Material>& combined) override;
};

class ToneMappingComponent : public PostEffect {
 public:
  void prepare(const Ptr<Texture>& source, const Ptr<Material>& combined) override;
};

class DepthOfFieldComponent : public PostEffect {
 public:
  void prepare(const Ptr<Texture>& source, const Ptr<Material>& combined) override;
};

/// Smears the sky around the sun into a small picture, which the combined material adds.
class SunShaftComponent : public PostEffect {
 public:
  /// Only while the sun is in the picture.
  bool isActive() const override;
  void prepare(const Ptr<Texture>& source, const Ptr<Material>& combined) override;
};

}  // namespace brelm
