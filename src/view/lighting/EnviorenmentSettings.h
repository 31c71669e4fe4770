#pragma once
#include "Ground.h"
#include "engine/render/lights/Environment.h"
#include "engine/scene/Component.h"

namespace brelm {

struct FogSettings {
  static FogSettings Of(const Environment& environment);
  void ApplyTo(Environment& environment) const;

  bool fog = true;
  Color fogColor = Color::white;
  float fogDensity = 1;
  Environment::FogMode fogMode = Environment::FogMode::Linear;
  float fogStartDistance = 0, fogEndDistance = 0;
};

/// Ambient light.
struct EnvSettings {
  static EnvSettings Of(const Environment& environment);
  void ApplyTo(Environment& environment) const;

  Environment::AmbientMode ambientMode = Environment::AmbientMode::Gradient;
  Color ambientSkyColor{0.427f, 0.427f, 0.427f}, ambientEquatorColor{0.537f, 0.537f, 0.537f},
      ambientGroundColor{0.631f, 0.631f, 0.631f};
};

/// Fog and ambient light of its own for as long as it is enabled; then those that it has found come back.
class EnviorenmentSettings : public Component {
 public:
  void onEnable() override;
  void onDisable() override;

  FogSettings m_fogSetting;
  EnvSettings m_envSetting;

 private:
  /// Another scene may be the active one by the end.
  Ptr<Environment> m_changed;
  FogSettings m_oldFogSetting;
  EnvSettings m_oldEnvSetting;
};

}  // namespace brelm
