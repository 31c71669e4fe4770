#include "view/lighting/SceneFogController.h"

#include "engine/device/DeviceFacts.h"
#include "engine/physics/Collider.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "view/lighting/HeroZones.h"
#include "view/lighting/SceneShaderController.h"

namespace brelm {
namespace {

using FogZones = HeroZones<SceneFogController>;

}  // namespace

bool SceneFogController::IsForHero(const Ptr<SceneObject>& visitor) {
  if (const auto& test = Shared().checkFogAreaActive; test && test(visitor)) return true;
  // What artists walk about with.
  const Ptr<Transform>& parent = visitor->transform()->parent();
  return DeviceFacts::current().isEditor() && parent &&
         (parent->object()->name() == "ArtPlayerController" || parent->object()->name() == "ArtPlayerController_Test");
}

void SceneFogController::onTriggerEnter(const Ptr<Collider>& other) {
  const Handler& handler = Shared().enterFogArea;
  handler ? handler(this, other->object()) : SelfEnterFogArea(other->object());
}

void SceneFogController::onTriggerExit(const Ptr<Collider>& other) {
  if (!other) return;
  const Handler& handler = Shared().leaveFogArea;
  handler ? handler(this, other->object()) : SelfLeaveFogArea(other->object());
}

void SceneFogController::SelfEnterFogArea(const Ptr<SceneObject>& visitor) {
  if (!visitor || !IsForHero(visitor)) return;
  auto& [environment, settings] = Shared().outside;
  // Else the fog that is there is a zone's, or on its way back from one.
  if (!FogZones::Shared().Latest() && !FogZones::Shared().blending) {
    environment = &Environment::current();
    settings = FogSettings::Of(*environment);
    if (const auto& scene = SceneShaderController::Instance()) settings.fogEndDistance = scene->FogEndInFullLight();
  }
  FogZones::Shared().Enter(this);
  ShowFog();
}

void SceneFogController::ShowFog() {
  OnFogChanged(targetColor, targetDensity, targetStartDistance, targetEndDistance, targetMode, colorChangeSpeed,
               densityChangeSpeed);
  OnSkyboxParamChanged(TargetSkyBox, skyboxMulColor, skyboxItensityScale);
}

void SceneFogController::SelfLeaveFogArea(const Ptr<SceneObject>& visitor) {
  if (visitor && !IsForHero(visitor)) return;
  if (!FogZones::Shared().entered.remove(this)) return;
  OnSkyboxParamChanged(TargetSkyBox, Color::white, 1);
  if (SceneFogController* other = FogZones::Shared().Latest()) return other->ShowFog();
  if (!visitor) return ClearFog();
  const FogSettings& fog = Shared().outside.settings;
  OnFogChanged(fog.fogColor, fog.fogDensity, fog.fogStartDistance, fog.fogEndDistance, fog.fogMode, colorChangeSpeed,
               densityChangeSpeed);
}

void SceneFogController::ClearFog() {
  auto& [environment, settings] = Shared().outside;
  settings.fog = environment->fog;
  settings.ApplyTo(*environment);
  FogZones::Shared().blending = nullptr;
}

void SceneFogController::OnFogChanged(const Color& color, float density, float startDistance, float endDistance,
                                      Environment::FogMode mode, float colorSpeed, float densitySpeed) {
  Environment& scene = Fogged();
  FogZones::Shared().blending = this;
  m_keepsMode = std::exchange(scene.fogMode, mode) == mode;
  m_color.Start(scene.fogColor, color, colorSpeed);
  m_density.Start(scene.fogDensity, density, densitySpeed);
  m_start.Start(scene.fogStart, startDistance, densitySpeed);
  m_end.Start(scene.fogEnd, endDistance, densitySpeed);
}

void SceneFogController::onFrame() {
  if (FogZones::Shared().blending != this) return;
  Environment& scene = Fogged();
  bool isOnItsWay = m_color.Update(scene.fogColor);
  const auto step = [&](Interpolator<float>& blend, float& value) {
    if (m_keepsMode) {
      isOnItsWay |= blend.Update(value);
    } else {
      value = blend.m_DestValue;
    }
  };
  if (scene.fogMode == Environment::FogMode::Linear) {
    step(m_start, scene.fogStart);
    step(m_end, scene.fogEnd);
  } else {
    step(m_density, scene.fogDensity);
  }
  if (!isOnItsWay) FogZones::Shared().blending = nullptr;
}

void SceneFogController::OnSkyboxParamChanged(const Ptr<Transform>& sky, const Color& tint, float intensityScale) {
  if (!sky) return;
  if (const auto renderer = m_skyboxMat ? nullptr : sky->object()->componentInChildren<Renderer>())
    m_skyboxMat = renderer->material();
  if (m_skyboxMat) m_skyboxMat->setVector("_MulColor", {tint.r, tint.g, tint.b, intensityScale});
}

void SceneFogController::onDisable() {
  SelfLeaveFogArea(nullptr);
  // The hero has left, and nobody else would end the way back.
  if (FogZones::Shared().blending == this) ClearFog();
}

void SceneFogController::onDestroy() {
  if (const Handler& handler = Shared().leaveFogArea) handler(this, nullptr);
}

}  // namespace brelm
