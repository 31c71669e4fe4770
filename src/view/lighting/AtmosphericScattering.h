#pragma once
#include "Ground.h"
#include "engine/math/Color.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Tells the scene's shaders how the air scatters light, over the whole world and in a layer near the ground. There is
/// to be one at a time.
class AtmosphericScattering : public Component {
 public:
  struct State {
    Ptr<AtmosphericScattering> instance;
  };
  static State& Shared() { return processState<State>(); }

  static void UpdateKeywords(bool enable);
  /// Settings count from the next enabling, or from this.
  void UpdateStaticUniforms() const;

  void onEnable() override;
  void onFrame() override;
  void onDisable() override;

  Color worldRayleighColor = Color::white;
  float worldRayleighDensity = 10, worldRayleighExtinctionFactor = 1.1f;
  float worldMieDensity = 0, worldMieExtinctionFactor = 0, worldMiePhaseAnisotropy = 0.9f;
  float worldNearScatterPush = 0, worldNormalDistance = 1000, worldScaleExponent = 1;

  Color heightRayleighColor = Color::white;
  float heightRayleighIntensity = 1, heightRayleighDensity = 10, heightMieDensity = 0;
  float heightSeaLevel = 0, heightDistance = 50, heightExtinctionFactor = 1.1f;
  Vector3 heightPlaneShift;
  float heightNearScatterPush = 0, heightNormalDistance = 1000;
};

}  // namespace brelm
