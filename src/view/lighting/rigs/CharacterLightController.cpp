#include "view/lighting/rigs/CharacterLightController.h"

#include <cmath>

#include "engine/base/Log.h"
#include "engine/render/lights/Light.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "view/shaders/ShaderPropertyIDs.h"

namespace brelm {

namespace {

Color shineOf(const Ptr<Light>& light) { return light ? light->color * light->intensity : Color::black; }
Vector4 towards(const Light& light) { return Vector4(-light.transform()->forward(), 0); }
Vector4 placeOf(const Light& light) { return Vector4(light.transform()->position(), 1); }

}  // namespace

CharacterLightController::State& CharacterLightController::Shared() { return processState<State>(); }

void CharacterLightController::InitController() {
  SetTarget(object());
  InitLightType();
}

void CharacterLightController::onDestroy() {
  for (const auto& [material, owner] : Shared().m_matLightDic) {
    if (!owner) Shared().m_matLightDic.remove(material);
  }
  ClearTarget();
}

// ---- Whose materials

void CharacterLightController::SetTarget(const Ptr<SceneObject>& target) {
  List<Ptr<Renderer>> renderers;
  if (target) {
    for (const auto& stiff : target->componentsInChildren<MeshRenderer>()) renderers.add(stiff);
    for (const auto& skinned : target->componentsInChildren<SkinnedRenderer>(true)) renderers.add(skinned);
  }
  if (renderers.empty()) return ClearTarget();

  List<Ptr<Material>> materials;
  for (const Ptr<Renderer>& renderer : renderers) {
    if (!m_matchLayer || !m_mainLight || m_mainLight->cullingMask >> renderer->object()->layer() & 1)
      materials.addRange(renderer->materials());
  }
  materials.removeIf([](const Ptr<Material>& material) { return !material; });
  TakeOver(materials);
  WriteLights();
}

void CharacterLightController::TakeOver(const List<Ptr<Material>>& materials) {
  auto& owners = Shared().m_matLightDic;
  for (const auto& [material, owner] : owners) {
    const bool isLost = !material || materials.contains(material);
    if (owner && isLost) owner->ClearTarget();
    // What this one had before is let go too: nothing else would, as long as it lives.
    if (!owner || isLost || owner == this) owners.remove(material);
  }
  for (const Ptr<Material>& material : materials) owners[material] = this;
  m_MaterialInstances = materials;
}

// ---- Their values

void CharacterLightController::ApplyLightParams() { m_MaterialInstances ? WriteLights() : SetTarget(object()); }

void CharacterLightController::WriteLights() {
  if (!m_mainLight) return;
  InitLightType();
  const float scale = m_needSuitScale ? transform()->scale().x / M_DEFAULT_SCALE : 1;
  for (const Ptr<Material>& material : *m_MaterialInstances) {
    if (!material) continue;
    material->setColor(ShaderPropertyIDs::PlayerLightColorID, shineOf(m_mainLight));
    material->setVector(ShaderPropertyIDs::WorldSpaceLightDir, towards(*m_mainLight));
    WriteSecondLight(*material, scale);
    WriteThirdLight(*material, scale);
    material->setKeyword("USE_DPS_LIGHT_GROUP", m_currentType != EnumLightGroupType::ELGT_DDS);
  }
}

void CharacterLightController::WriteSecondLight(Material& material, float scale) const {
  material.setColor(ShaderPropertyIDs::secPlayerLightColorID, shineOf(m_secLight));
  if (!m_secLight) return;
  if (m_secLight->type == Light::Type::Directional)
    return material.setVector(ShaderPropertyIDs::secPlayerLightDir, towards(*m_secLight));
  if (m_secLight->type != Light::Type::Point) return Log::error("UI材质第二盏灯不支持该光源类型!!");
  material.setVector(ShaderPropertyIDs::SecPlayerLightPosID, placeOf(*m_secLight));
  material.setFloat(ShaderPropertyIDs::SecPlayerLightAttenFactor, 1 / (scale * m_secLight->range));
}

void CharacterLightController::WriteThirdLight(Material& material, float scale) const {
  if (m_thirdLight && m_thirdLight->type != Light::Type::Spot) return Log::error("UI材质第三盏灯不支持该光源类型!!");
  material.setColor(ShaderPropertyIDs::ThirdPlayerLightColorID, shineOf(m_thirdLight));
  if (!m_thirdLight) return;
  material.setVector(ShaderPropertyIDs::ThirdPlayerLightPosID, placeOf(*m_thirdLight));
  material.setVector(ShaderPropertyIDs::ThirdPlayerLightDir, Vector4(m_thirdLight->transform()->forward(), 0));
  material.setFloat(ShaderPropertyIDs::ThirdPlayerLightAttenFactor, 1 / (scale * m_thirdLight->range));
  material.setFloat(ShaderPropertyIDs::ThirdPlayerLightCutoff,
                    std::cos(m_thirdLight->spotAngle / 2 * kDegreesToRadians));
}

void CharacterLightController::InitLightType() {
  if (m_secLight) {
    if (m_secLight->type == Light::Type::Directional) {
      m_currentType = EnumLightGroupType::ELGT_DDS;
    } else if (m_secLight->type == Light::Type::Point) {
      m_currentType = EnumLightGroupType::ELGT_DPS;
    } else {
      Log::warning("sec light 必须是方向灯或者点灯");
    }
    m_secLight->setEnabled(false);
  }
  if (m_thirdLight) {
    if (m_thirdLight->type != Light::Type::Spot) Log::warning("third light 必须是聚光灯");
    m_thirdLight->setEnabled(false);
  }
}

}  // namespace brelm
