/*
 * Packs a few lights into three parallel vector arrays in every frame and hands them to shaders,
 * with keywords that switch the matching shader code on or off. UpdateLightParams drives it: the
 * count goes back to zero, recorded or live lights pass through Pack, and SetMultiLights publishes
 * the result or withdraws it when nothing was packed. In global mode the values go to the shader
 * globals and the engine's shadow settings are changed too; otherwise they go to the materials of
 * the renderers below. Disabling withdraws the keywords and puts saved shadow settings back.
 */
#include "view/lighting/rigs/MultiLightsController.h"

#include <cmath>

#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "view/shaders/ShaderKeywords.h"

namespace brelm {

MultiLightsController::State& MultiLightsController::Shared() { return processState<State>(); }

float MultiLightsController::EncodeLightType(Light::Type type) {
  return type == Light::Type::Directional ? 0 : type == Light::Type::Point ? 0.5f : 0.9f;
}

void MultiLightsController::UpdateLightParams() {
  if (m_globalMultiLights) {
    UpdateShadows();
  } else if (!m_renderers) {
    // Gathered once and then kept, so a renderer added below later is not in the list.
    m_renderers = object()->componentsInChildren<Renderer>();
  }
  m_lightNum = 0;
  m_lightingData ? UpdateLightingData() : UpdateMultiLights();
  SetMultiLights(m_lightNum > 0);
}

void MultiLightsController::UpdateShadows() {
  QualitySettings& quality = QualitySettings::current();
  const bool castsShadows = Shared().EnableShaodws && m_enableShadows;
  quality.shadows = castsShadows ? QualitySettings::Shadows::HardOnly : QualitySettings::Shadows::Off;
  if (!castsShadows) return;
  // Saved only while nothing is saved yet; a second frame would otherwise store the cheap values
  // over the original ones.
  if (!m_oldShadows) m_oldShadows = {quality.shadowDistance, quality.shadowResolution, quality.shadowCascades};
  quality.shadowDistance = 10;
  quality.shadowResolution = QualitySettings::ShadowResolution::Low;
  quality.shadowCascades = 2;
}

void MultiLightsController::ResetMultiLightSetting() {
  SetMultiLights(false);
  // Nothing was saved if the cheap shadows were never in force. The shadow mode itself is not part
  // of what is saved, so it ends as Off.
  if (!m_oldShadows) return;
  QualitySettings& quality = QualitySettings::current();
  quality.shadows = QualitySettings::Shadows::Off;
  quality.shadowDistance = m_oldShadows->distance;
  quality.shadowResolution = m_oldShadows->resolution;
  quality.shadowCascades = m_oldShadows->cascades;
  m_oldShadows.reset();
}

// ---- Packing

void MultiLightsController::UpdateMultiLights() {
  for (const Ptr<Light>& light : m_lights) {
    if (!light || light->type == Light::Type::Area || !light->object()->isActive()) continue;
    const LightData data{light->type, light->color, light->intensity, light->range, light->spotAngle};
    if (!Pack(data, light->transform()->position(), light->transform()->forward())) return;
    // The engine must not light with it a second time. The test above asks whether the object is
    // active, not whether the light is enabled, so a light switched off here is still packed in
    // the next frame.
    light->setEnabled(false);
  }
}

void MultiLightsController::UpdateLightingData() {
  for (const LightingRecord& record : m_lightingData->m_lightingRecs) {
    // Only the position follows the controller; the recorded direction is used as it stands,
    // whatever the controller's rotation.
    if (!Pack(record.light, record.lightPos + transform()->position(), record.lightForward)) return;
  }
}

bool MultiLightsController::Pack(const LightData& light, const Vector3& position, const Vector3& forward) {
  const bool isPoint = light.type == Light::Type::Point, isSpot = light.type == Light::Type::Spot;
  if (m_lightNum == MaxLightNum || (m_lightNum == 0 && isPoint)) return false;
  // The intensity is raised to 2.2 before it scales the color: 0.5 gives about 0.22 and 2 about
  // 4.6. The color's alpha is dropped, and its place carries the type code.
  const Color color = light.color * std::pow(light.intensity, 2.2f);
  m_lightColorArray[m_lightNum] = {color.r, color.g, color.b, EncodeLightType(light.type)};
  // The fourth number is the reciprocal of the range, 0.1 for a range of 10, and 0 for a
  // directional light.
  m_lightPosArray[m_lightNum] = Vector4(position, isPoint || isSpot ? 1 / light.range : 0);
  // The fourth number is the cosine of half the cone: a spot angle of 60 gives cos 30, about 0.87.
  m_lightDirArray[m_lightNum] = Vector4(forward, isSpot ? std::cos(light.spotAngle / 2 * kDegreesToRadians) : 0);
  ++m_lightNum;
  return true;
}

// ---- Publishing

void MultiLightsController::Publish(ShaderValues& values) const {
  // Slots from this count on may still hold lights of an earlier frame, so a reader of the arrays
  // has to stop at it.
  values.setInt("_MultiLightNum", m_lightNum);
  values.setVectors("_MultiLightColorArray", m_lightColorArray);
  values.setVectors("_MultiLightPosArray", m_lightPosArray);
  values.setVectors("_MultiLightDirArray", m_lightDirArray);
}

void MultiLightsController::SetMultiLights(bool enable) {
  if (m_globalMultiLights) {
    if (enable) Publish(Shader::globals());
    return Shader::setKeyword(ShaderKeywords::EnableGlobalMultiLight, enable);
  }
  // Unset if the component is disabled before its first update, and then no material has been
  // touched.
  if (!m_renderers) return;
  for (const Ptr<Renderer>& renderer : *m_renderers) {
    if (!renderer) continue;
    for (const Ptr<Material>& material : renderer->materials()) {
      if (!material) continue;
      if (enable) Publish(*material);
      material->setKeyword(ShaderKeywords::EnableMatMultiLight, enable);
      material->setKeyword(ShaderKeywords::EnableGlobalMultiLight, enable);
    }
  }
}

}  // namespace brelm
