#include "view/lighting/SceneFogController.h"

#include "engine/device/DeviceFacts.h"
#include "engine/physics/Collider.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {
namespace {

bool mayChangeFog(const Ptr<SceneObject>& visitor) {
  if (const auto& test = SceneFogController::Shared().checkFogAreaActive; test && test(visitor)) return true;
  // What artists walk about with.
  const Ptr<Transform>& parent = visitor->transform()->parent();
  return DeviceFacts::current().isEditor() && parent &&
         (parent->object()->name() == "ArtPlayerController" || parent->object()->name() == "ArtPlayerController_Test");
}

/// The zones in which the hero stands, the latest last.
List<SceneFogController*>& enteredZones() {
  struct Zones {
    List<SceneFogController*> all;
  };
  return processState<Zones>().all;
}

}  // namespace

void SceneFogController::onTriggerEnter(const Ptr<Collider>& other) {
  // With the hero inside, the fog that is there is the zone's own.
  if (needSetDefaultVal && !m_IsFogUpdating && !triggerObj) {
    needSetDefaultVal = false;
    m_fogged = &Environment::current();
    m_default = FogSettings::Of(*m_fogged);
  }
  const Handler& handler = Shared().enterFogArea;
  handler ? handler(this, other->object()) : SelfEnterFogArea(other->object());
}

void SceneFogController::onTriggerExit(const Ptr<Collider>& other) {
  if (!other) return;
  const Handler& handler = Shared().leaveFogArea;
  handler ? handler(this, other->object()) : SelfLeaveFogArea(other->object());
}

void SceneFogController::SelfEnterFogArea(const Ptr<SceneObject>& visitor) {
  if (!visitor || !mayChangeFog(visitor)) return;
  triggerObj = visitor;
  auto& zones = enteredZones();
  zones.remove(this);
  // The fog outside is what the first of them has found.
  if (!zones.empty()) m_default = zones.front()->m_default, zones.back()->m_IsFogUpdating = false;
  zones.add(this);
  OnFogChanged(targetColor, targetDensity, targetStartDistance, targetEndDistance, targetMode, colorChangeSpeed,
               densityChangeSpeed);
  OnSkyboxParamChanged(TargetSkyBox, skyboxMulColor, skyboxItensityScale);
}

void SceneFogController::SelfLeaveFogArea(const Ptr<SceneObject>& visitor) {
  needSetDefaultVal = true;
  if (visitor && !mayChangeFog(visitor)) return;
  triggerObj = nullptr;
  auto& zones = enteredZones();
  const bool wasShown = zones.empty() || zones.back() == this;
  zones.remove(this);
  if (!zones.empty()) {
    // The hero is still in another, whose fog this one leaves alone or brings back.
    m_IsFogUpdating = false;
    if (wasShown) zones.back()->SelfEnterFogArea(zones.back()->triggerObj);
    return;
  }
  OnSkyboxParamChanged(TargetSkyBox, Color::white, 1);
  // A zone that nobody has entered knows no fog to go back to.
  if (!m_fogged) return;
  if (visitor) {
    return OnFogChanged(m_default.fogColor, m_default.fogDensity, m_default.fogStartDistance, m_default.fogEndDistance,
                        m_default.fogMode, colorChangeSpeed, densityChangeSpeed);
  }
  m_default.fog = m_fogged->fog;
  m_default.ApplyTo(*m_fogged);
  m_IsFogUpdating = false;
}

void SceneFogController::OnFogChanged(const Color& color, float density, float startDistance, float endDistance,
                                      Environment::FogMode mode, float colorSpeed, float densitySpeed) {
  Environment& scene = Fogged();
  m_keepsMode = std::exchange(scene.fogMode, mode) == mode;
  m_color.Start(scene.fogColor, color, colorSpeed);
  m_density.Start(scene.fogDensity, density, densitySpeed);
  m_start.Start(scene.fogStart, startDistance, densitySpeed);
  m_end.Start(scene.fogEnd, endDistance, densitySpeed);
  m_IsFogUpdating = true;
}

void SceneFogController::onFrame() {
  if (!m_IsFogUpdating) return;
  Environment& scene = Fogged();
  m_IsFogUpdating = m_color.Update(scene.fogColor);
  const auto step = [&](Interpolator<float>& blend, float& value) {
    if (m_keepsMode) {
      m_IsFogUpdating |= blend.Update(value);
    } else {
      value = blend.m_DestValue;
    }
  };
  if (scene.fogMode != Environment::FogMode::Linear) return step(m_density, scene.fogDensity);
  step(m_start, scene.fogStart);
  step(m_end, scene.fogEnd);
}

void SceneFogController::OnSkyboxParamChanged(const Ptr<Transform>& sky, const Color& tint, float intensityScale) {
  if (!sky) return;
  if (const auto renderer = m_skyboxMat ? nullptr : sky->object()->componentInChildren<Renderer>())
    m_skyboxMat = renderer->material();
  if (m_skyboxMat) m_skyboxMat->setVector("_MulColor", {tint.r, tint.g, tint.b, intensityScale});
}

void SceneFogController::onDisable() {
  // Also for a hero who has gone before the zone.
  if (triggerObj.raw()) SelfLeaveFogArea(nullptr);
}

void SceneFogController::onDestroy() {
  if (const Handler& handler = Shared().leaveFogArea) handler(this, nullptr);
}

}  // namespace brelm
