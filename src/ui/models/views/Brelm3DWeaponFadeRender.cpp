/*
 * Fades a weapon by giving its materials transparent shader variants and moving their alpha over
 * time. StartFade swaps the shaders and notes time and direction, onFrame derives the alpha from
 * the time gone by, and StopFade restores full alpha and the original shaders. The map of original
 * shaders links these steps: alpha is written only to materials recorded there. A fade that has
 * run out keeps its variants until StopFade.
 */
#include "ui/models/views/Brelm3DWeaponFadeRender.h"

#include "core/time/ActorClock.h"
#include "core/tools/M2Util.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "view/shaders/ShaderConstant.h"
#include "view/shaders/ShaderKeywords.h"
#include "view/shaders/ShaderPropertyIDs.h"

namespace brelm {

namespace {

constexpr char kAlphaValue[] = "_AlphaValue";
// Pairs a shader's name with its transparent variant. Materials whose shader is not listed are
// left alone and do not fade.
constexpr std::pair<const char*, const char*> kAlphaVariants[] = {
    {ShaderConstant::CharactorRoughnessShader, "trvn/CharactorStandardRoughnessAlpha"},
    {ShaderConstant::UICharactorRoughnessShader, "trvn/CharactorStandardRoughnessAlpha"},
    {"Morva2/Character_Low_Quality", "Morva2/Character_Low_Quality_Alpha"},
};

}  // namespace

void Brelm3DWeaponFadeRender::InitShader() {
  for (const auto& [name, variant] : kAlphaVariants) {
    // A variant that is not found gets no entry, so its materials keep their shader. The search is
    // made once, even if some are missing.
    if (const Ptr<Shader> shader = M2Util::FindShader(variant)) m_fadeShaderDic[name] = shader;
  }
  m_shaderLoaded = true;
}

Ptr<Shader> Brelm3DWeaponFadeRender::ShaderOf(const Ptr<Material>& material) {
  return material ? material->shader() : nullptr;
}

template <class Kind>
void Brelm3DWeaponFadeRender::ReplaceShader(const Ptr<Transform>& root) {
  for (const Ptr<Kind>& renderer : root->object()->componentsInChildren<Kind>(true)) {
    for (const Ptr<Material>& material : renderer->materials()) {
      const Ptr<Shader> own = ShaderOf(material);
      const Ptr<Shader> variant = own ? m_fadeShaderDic.valueOr(own->name(), nullptr) : nullptr;
      if (!variant) continue;
      // Has to come before the swap, while the material still has its original shader.
      AddShaderData(material);
      ReplaceShader(*material, variant);
      material->setFloat(kAlphaValue, m_isFadeIn ? 0 : 1);
    }
  }
}

// Reads rim keywords and colour before the swap and writes them back after it. Either HitLight_On2
// or Rimlight_ON turns both on; Rimlight_ON2 alone leaves both off but still keeps the colour. The
// default colour applies when the old shader has no such property.
void Brelm3DWeaponFadeRender::ReplaceShader(Material& material, const Ptr<Shader>& shader) {
  const PropertyId rimColor = ShaderPropertyIDs::RimlightColor;
  const bool hasRim =
      material.isKeywordEnabled(ShaderKeywords::HitLight_On2) || material.isKeywordEnabled(ShaderKeywords::Rimlight_ON);
  const bool isLit = hasRim || material.isKeywordEnabled(ShaderKeywords::Rimlight_ON2);
  const Color color = material.hasProperty(rimColor) ? material.getColor(rimColor) : Color(1, 1, 1, 3);
  // All other keywords stay by themselves.
  material.setShader(shader);
  material.setKeyword(ShaderKeywords::HitLight_On2, hasRim);
  material.setKeyword(ShaderKeywords::Rimlight_ON, hasRim);
  if (isLit && material.hasProperty(rimColor)) material.setColor(rimColor, color);
}

void Brelm3DWeaponFadeRender::StartFade(bool isFadeIn, float fadeTime) {
  if (!m_shaderLoaded) InitShader();
  // Still with the direction of the fade before; the first frame puts that right.
  ReplaceShader<MeshRenderer>(transform());
  ReplaceShader<SkinnedRenderer>(transform());
  m_isFadeIn = isFadeIn;
  m_fadeStartTime = ActorClock::Now();
  m_fadeTime = fadeTime;
  m_isFading = true;
}

void Brelm3DWeaponFadeRender::onFrame() {
  if (!m_isFading) return;
  // With a fade time of 2 and 0.5 gone, progress is 0.25, so alpha is 0.25 fading in and 0.75
  // fading out. A time of 0 or less finishes in the first frame.
  const float progress = m_fadeTime > 0 ? (ActorClock::Now() - m_fadeStartTime).scalar() / m_fadeTime : 1;
  SetAlpha(clamp01(m_isFadeIn ? progress : 1 - progress));
  // Checked after the alpha is set, so the last frame still writes the exact end value, 1 or 0.
  if (progress >= 1) m_isFading = false;
}

void Brelm3DWeaponFadeRender::StopFade() {
  // Alpha is set while the variants, which use it, are still on the materials.
  SetAlpha(1);
  ResumeShader();
  m_isFading = false;
}

void Brelm3DWeaponFadeRender::SetAlpha(float alpha) const {
  for (const auto& [material, shader] : m_originalShaderDic) {
    if (material) material->setFloat(kAlphaValue, alpha);
  }
}

void Brelm3DWeaponFadeRender::ResumeShader() const {
  for (const auto& [material, shader] : m_originalShaderDic) {
    if (material) ReplaceShader(*material, shader);
  }
}

}  // namespace brelm
