#include "view/lighting/EnviorenmentSettings.h"

namespace brelm {

FogSettings FogSettings::Of(const Environment& environment) {
  return {environment.fog,     environment.fogColor, environment.fogDensity,
          environment.fogMode, environment.fogStart, environment.fogEnd};
}

void FogSettings::ApplyTo(Environment& environment) const {
  environment.fog = fog;
  environment.fogColor = fogColor;
  environment.fogDensity = fogDensity;
  environment.fogMode = fogMode;
  environment.fogStart = fogStartDistance;
  environment.fogEnd = fogEndDistance;
}

EnvSettings EnvSettings::Of(const Environment& environment) {
  return {environment.ambientMode, environment.ambientSky, environment.ambientEquator, environment.ambientGround};
}

void EnvSettings::ApplyTo(Environment& environment) const {
  environment.ambientMode = ambientMode;
  environment.ambientSky = ambientSkyColor;
  environment.ambientEquator = ambientEquatorColor;
  environment.ambientGround = ambientGroundColor;
}

void EnviorenmentSettings::onEnable() {
  m_changed = &Environment::current();
  m_oldFogSetting = FogSettings::Of(*m_changed);
  m_oldEnvSetting = EnvSettings::Of(*m_changed);
  m_fogSetting.ApplyTo(*m_changed);
  m_envSetting.ApplyTo(*m_changed);
}

void EnviorenmentSettings::onDisable() {
  m_oldFogSetting.ApplyTo(*m_changed);
  m_oldEnvSetting.ApplyTo(*m_changed);
  m_changed = nullptr;
}

}  // namespace brelm
