#include "view/lighting/props/LightProps.h"

#include "engine/render/Camera.h"
#include "engine/render/lights/Light.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "view/shaders/ShaderKeywords.h"
#include "view/shaders/ShaderPropertyIDs.h"

namespace brelm {

// ---- WaterReflectLight

void WaterReflectLight::onStart() {
  if (!m_MeshRenderer) return Log::error("NullException: m_MeshRenderer is null", object());
  m_Material = m_MeshRenderer->sharedMaterial();
}

void WaterReflectLight::onFrame() {
  const Ptr<Camera> camera = Camera::main();
  if (!camera || !m_Material) return;
  // Mirroring in the water leaves the heading as it is, and the pitch is given.
  transform()->setForward(-camera->transform()->forward());
  transform()->setEulerAngles({m_Pitch, transform()->eulerAngles().y, 0});
  m_Material->setVector("_LightVector", Vector4(-transform()->forward()));
}

// ---- WeatherSpotLight

void WeatherSpotLight::onEnable() {
  if (!m_light) m_light = object()->component<Light>();
  if (m_light) m_light->intensity = m_startIntensity;
}

void WeatherSpotLight::onFrame() {
  if (!m_light) return;
  constexpr float kNearEnough = 0.1f;
  float& intensity = m_light->intensity;
  intensity = m_duration > 0 && std::abs(intensity - m_endIntensity) > kNearEnough
                  ? moveTowards(intensity, m_endIntensity,
                                std::abs(m_endIntensity - m_startIntensity) / m_duration * Clock::delta())
                  : m_endIntensity;
}

// ---- SceneSecLightController

void SceneSecLightController::onEnable() {
  if (const auto renderer = object()->componentInChildren<Renderer>()) m_mats = renderer->materials();
  m_mats.removeIf([](const Ptr<Material>& material) { return !material; });
  UpdateSecLight();
}

void SceneSecLightController::UpdateSecLight() const {
  if (!m_secLight) return;
  const bool isSun = m_secLight->type == Light::Type::Directional;
  for (const Ptr<Material>& material : m_mats) {
    material->enableKeyword(ShaderKeywords::RecvSecLight_On);
    material->setColor(ShaderPropertyIDs::SceneSecLightColor,
                       isSun ? m_secLight->color * m_secLight->intensity : Color::black);
    material->setVector(ShaderPropertyIDs::SceneSecLightDir,
                        Vector4(isSun ? -m_secLight->transform()->forward() : Vector3::one));
  }
}

void SceneSecLightController::onDisable() {
  for (const Ptr<Material>& material : std::exchange(m_mats, {})) {
    if (material) material->disableKeyword(ShaderKeywords::RecvSecLight_On);
  }
}

// ---- LoginLighting

void LoginLighting::onStart() {
  Ptr<Renderer> renderer = object()->component<SkinnedRenderer>();
  if (!renderer) renderer = object()->component<MeshRenderer>();
  if (renderer) mat = renderer->material();
}

void LoginLighting::onFrame() {
  if (!mat) return Log::error("No Character Material Found...", object());
  for (int number = 0; const Ptr<Light>& light : {mainlight, light1, light2}) {
    if (light) {
      mat->setVector(concat("_LoginSceneLightDir", number), Vector4(-light->transform()->forward()));
      mat->setColor(concat("_LoginSceneLightColor", number), light->color * light->intensity);
    }
    ++number;
  }
}

// ---- FollowTargetLight

void FollowTargetLight::DoTracing() {
  if (!m_followTarget || !object()->component<Light>()) return;
  const Vector3 goal = m_followTarget->position() - m_followOffset;
  transform()->setPosition(Vector3::lerp(transform()->position(), goal, Clock::delta() * m_followSpeed));
}

}  // namespace brelm
