#include "view/lighting/AtmosphericScattering.h"

#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

void AtmosphericScattering::UpdateKeywords(bool enable) { Shader::setKeyword("ATMOSPHERICS_FOG", enable); }

void AtmosphericScattering::UpdateStaticUniforms() const {
  constexpr float kDensityUnit = -100000;
  const auto push = [&](float distance) {
    return -std::pow(std::abs(distance), worldScaleExponent) * (distance < 0 ? -1.0f : 1.0f);
  };
  const std::pair<const char*, float> numbers[] = {
      {"u_WorldRayleighDensity", worldRayleighDensity / kDensityUnit},
      {"u_RayleighExtinctionFactor", worldRayleighExtinctionFactor},
      {"u_WorldMieDensity", worldMieDensity / kDensityUnit},
      {"u_MieExtinctionFactor", worldMieExtinctionFactor},
      {"u_MiePhaseAnisotropy", worldMiePhaseAnisotropy},
      {"u_WorldNearScatterPush", push(worldNearScatterPush)},
      {"u_WorldNormalDistanceRcp", 1 / worldNormalDistance},
      {"u_WorldScaleExponent", worldScaleExponent},
      {"u_HeightRayleighDensity", heightRayleighDensity / kDensityUnit},
      {"u_HeightMieDensity", heightMieDensity / kDensityUnit},
      {"u_HeightSeaLevel", heightSeaLevel},
      {"u_HeightDistanceRcp", 1 / heightDistance},
      {"u_HeightExtinctionFactor", heightExtinctionFactor},
      {"u_HeightNearScatterPush", push(heightNearScatterPush)},
      {"u_HeightNormalDistanceRcp", 1 / heightNormalDistance},
  };
  ShaderValues& globals = Shader::globals();
  for (const auto& [name, number] : numbers) globals.setFloat(name, number);
  globals.setColor("u_RayleighColor", worldRayleighColor);
  globals.setColor("u_HeightRayleighColor", heightRayleighColor * heightRayleighIntensity);
  globals.setVector("u_HeightPlaneShift", Vector4(heightPlaneShift));
}

void AtmosphericScattering::onEnable() {
  UpdateKeywords(true);
  UpdateStaticUniforms();
  if (const auto other = std::exchange(Shared().instance, this); other && other != this) {
    Log::error(concat("Unexpected: AtmosphericScattering.instance already set (to: ", other->object()->name(),
                      "). Still overriding with: ", object()->name(), "."));
  }
}

void AtmosphericScattering::onFrame() {
  const Ptr<Camera> camera = Camera::main();
  if (!camera) return;
  const Matrix4 viewProjection = Graphics::deviceProjection(camera->projection(), true) * camera->worldToCamera();
  Shader::globals().setMatrix("u_InvVPMatrix", viewProjection.inverse());
}

void AtmosphericScattering::onDisable() {
  UpdateKeywords(false);
  Ptr<AtmosphericScattering>& instance = Shared().instance;
  if (instance.raw() == this) instance = nullptr;
  if (!instance) return;
  Log::error(concat("Unexpected: AtmosphericScattering.instance set to: ", instance->object()->name(),
                    ", not to: ", object()->name(), ". Leaving alone."));
}

}  // namespace brelm
