#include "view/materials/ShaderControllerDLL.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "core/settings/LayerConstants.h"
#include "core/tools/M2Util.h"
#include "engine/animation/BakedPlayer.h"
#include "engine/base/Text.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "view/lighting/SceneShaderController.h"
#include "view/shaders/ShaderConstant.h"
#include "view/shaders/ShaderKeywords.h"
#include "view/shaders/ShaderPropertyIDs.h"

namespace brelm {
namespace {

constexpr int kFrozenPriority = 400, kGhostPriority = 500, kGrayPriority = 500;
constexpr float kShortestHitLight = 0.2f, kGhostFadeSeconds = 1;

struct CharacterShader {
  const char *inScene, *inWindows;
};
constexpr CharacterShader kCharacterShaders[] = {
    {ShaderConstant::CharactorRoughnessShader, ShaderConstant::UICharactorRoughnessShader},
    {"trvn/CharactorUnite", "trvn/UICharactorUnite"},
};

Vector4 numbersOf(const Color& color) { return {color.r, color.g, color.b, color.a}; }

void setShaderByName(Material& material, const std::string& name) {
  if (const Ptr<Shader> shader = M2Util::FindShader(name)) material.setShader(shader);
}

}  // namespace

// ---- What it works on

const Ptr<Renderer>& ShaderControllerDLL::CacheRenderer() {
  // A model whose stage is switched off already must still get rid of its glow.
  if (!m_renderer && object()) m_renderer = object()->componentInChildren<Renderer>(!object()->isActive());
  return m_renderer;
}

const List<Ptr<Material>>& ShaderControllerDLL::CacheMaterials() {
  if (m_materials.empty() && CacheRenderer()) m_materials = m_renderer->materials();
  return m_materials;
}

const Ptr<PropertyBlock>& ShaderControllerDLL::MPB() {
  if (m_mpb || !CacheRenderer()) return m_mpb;
  m_mpb = make<PropertyBlock>();
  if (m_renderer->propertyBlock()) m_mpb->setAll(*m_renderer->propertyBlock());
  return m_mpb;
}

void ShaderControllerDLL::SetSkinningPlayer(const Ptr<BakedPlayer>& player) {
  m_skinningPlayer = player;
  m_mpb = player ? player->propertyBlock() : nullptr;
}

template <class Use>
void ShaderControllerDLL::ForMaterials(Use use) {
  for (const Ptr<Material>& material : CacheMaterials()) {
    if (material) use(*material);
  }
}

void ShaderControllerDLL::Write(PropertyId id, const Vector4& value) {
  if (!m_skinningPlayer) return ForMaterials([&](Material& material) { material.setVector(id, value); });
  m_mpb->setVector(id, value);
  m_matPropChanged = true;
}

// ---- Which of them holds the model

int ShaderControllerDLL::LookPriority() const {
  return m_bEnableGhost ? kGhostPriority : isGrayOn ? kGrayPriority : isFrozonOn ? kFrozenPriority : 0;
}

int ShaderControllerDLL::Priority() const { return std::max(LookPriority(), isHighLightOn ? m_lightPriority : 0); }

void ShaderControllerDLL::ShowOnSkinnedModel() {
  using enum BakedPlayer::Effect;
  if (!m_skinningPlayer) return;
  const bool isLit = isHighLightOn && m_lightPriority >= LookPriority();
  m_skinningPlayer->effect = isLit            ? (m_isGlow ? RimLight : HitLight)
                             : m_bEnableGhost ? Ghost
                             : isFrozonOn     ? Frozen
                                              : None;
}

void ShaderControllerDLL::EnableOnMaterials(std::initializer_list<const char*> keywords, bool isOn) {
  if (m_skinningPlayer) return;
  for (const char* keyword : keywords) EnableKeyword(keyword, isOn);
}

// ---- Hit and rim light

bool ShaderControllerDLL::HitLightOn(int priority, bool useLight, bool /*useHit*/, const Color& color, float scale,
                                     float power, float time, float glowScale, const Vector3& hitLightPos,
                                     float fadeTimeScale, float hitLightRange, float attenLimit) {
  if (Priority() > priority) return false;
  if (Priority() == priority && !useLight && isHighLightOn && time != kUntilSwitchedOff) {
    if (m_effectTime < time) m_effectTime = std::max(time, kShortestHitLight);
    return true;
  }
  if (!useLight) {
    m_outshoneGlow = {};
  } else if (isHighLightOn && m_isGlow) {
    m_outshoneGlow = {m_lightPriority, m_effectTime};
  }
  m_lightPriority = priority;
  m_isGlow = !useLight;
  m_curHitLightStrenth = power;

  if (useLight) {
    EnableOnMaterials({ShaderKeywords::HitLight_On}, true);
    m_curHitColor = color;
    m_curHitlightParam.x = 1 / hitLightRange;
    m_curHitlightParam.y = attenLimit;
    WriteHitColor();
    Write(ShaderPropertyIDs::HitlightPos, Vector4(hitLightPos));
  } else {
    // The light of a blow would stand still as long as the glow lasts.
    EnableOnMaterials({ShaderKeywords::HitLight_On}, false);
    EnableOnMaterials({ShaderKeywords::HitLight_On2, ShaderKeywords::Rimlight_ON}, true);
    m_curRimlightColor = color;
    m_curHitlightParam.z = glowScale;
    SetRimlightParam(scale, power);
  }
  Write(ShaderPropertyIDs::HitlightParam, m_curHitlightParam);

  isHighLightOn = true;
  m_effectTime = time == kUntilSwitchedOff ? std::numeric_limits<float>::max() : std::max(time, kShortestHitLight);
  m_startHitFadeTime = (1 - fadeTimeScale) * m_effectTime;
  m_hitFadeSpeed = m_startHitFadeTime > 0 ? m_curHitLightStrenth / m_startHitFadeTime : 0;
  ShowOnSkinnedModel();
  return true;
}

void ShaderControllerDLL::WriteHitColor() {
  Write(ShaderPropertyIDs::HitlightColor, numbersOf(m_curHitColor * m_curHitLightStrenth));
}

void ShaderControllerDLL::WriteRimColor() {
  const Color rim = m_curRimlightColor * m_curRimlightScale;
  Write(ShaderPropertyIDs::RimlightColor, {rim.r, rim.g, rim.b, m_curRimlightPower});
}

void ShaderControllerDLL::UpdateHitFade() {
  if (m_effectTime > m_startHitFadeTime) return;
  m_curHitLightStrenth = std::max(m_curHitLightStrenth - m_hitFadeSpeed * Clock::delta(), 0.f);
  WriteHitColor();
}

void ShaderControllerDLL::HitLightOff() {
  if (!std::exchange(isHighLightOn, false)) return;
  m_outshoneGlow = {};
  m_curHitlightParam.z = 1;
  Write(ShaderPropertyIDs::HitlightParam, m_curHitlightParam);
  EnableOnMaterials({ShaderKeywords::HitLight_On, ShaderKeywords::HitLight_On2, ShaderKeywords::Rimlight_ON}, false);
  ShowOnSkinnedModel();
}

void ShaderControllerDLL::ReturnToGlow() {
  const Glow glow = std::exchange(m_outshoneGlow, {});
  m_lightPriority = glow.priority;
  m_effectTime = glow.time;
  m_isGlow = true;
  m_startHitFadeTime = 0;
  EnableOnMaterials({ShaderKeywords::HitLight_On}, false);
  ShowOnSkinnedModel();
}

void ShaderControllerDLL::EnableRimlight(bool bEnable) {
  if (!m_skinningPlayer) return EnableKeyword(ShaderKeywords::Rimlight_ON, bEnable);
  m_mpb->setFloat(ShaderPropertyIDs::Rimlight_On, bEnable ? 1 : 0);
  m_matPropChanged = true;
}

void ShaderControllerDLL::SetRimlightParam(float rimScale, float rimPower) {
  m_curRimlightScale = rimScale;
  m_curRimlightPower = rimPower;
  WriteRimColor();
}

// ---- Lasting looks

void ShaderControllerDLL::EnableFrozon(bool bEnable) {
  if (std::exchange(isFrozonOn, bEnable) == bEnable) return;
  EnableOnMaterials({ShaderKeywords::Frozen_On}, bEnable);
  ShowOnSkinnedModel();
}

void ShaderControllerDLL::EnableGhostLight(bool bEnable, bool bToggleTransparent, bool bFading) {
  const State& ghost = Shared();
  if (!m_bEnableGhost && (!bEnable || ghost.EnableGhostDebug)) return;
  m_bEnableGhost = bEnable;
  // A fade that still ran would take the new ghost off when it ends.
  m_bGhostFading = !bEnable && !m_skinningPlayer;
  m_leftGhostFadingTime = bFading ? kGhostFadeSeconds : 0;

  if (m_skinningPlayer) {
    m_skinningPlayer->isTransparent = bEnable;
    ShowOnSkinnedModel();
  } else {
    ToggleTransparentShader(bToggleTransparent && bEnable);
    if (!bEnable) return;
    EnableKeyword(ShaderKeywords::Ghost_On, true);
    ForMaterials([](Material& material) { material.setFloat("_enableGhost", 1); });
  }
  m_curGhostLightParam = {m_skinningPlayer ? ghost.ghostLightIntensity : 1, ghost.ghostLightContrast,
                          ghost.ghostAlphaValue, 1};
  Write(ShaderPropertyIDs::GhostLightColor, numbersOf(ghost.ghostLightColor));
  Write(ShaderPropertyIDs::GhostLightParam, m_curGhostLightParam);
}

void ShaderControllerDLL::UpdateGhostFading() {
  if (!m_bGhostFading) return;
  m_leftGhostFadingTime -= Clock::delta();
  if (m_leftGhostFadingTime > 0) {
    m_curGhostLightParam.x -= Clock::delta();
    return Write(ShaderPropertyIDs::GhostLightParam, m_curGhostLightParam);
  }
  m_bGhostFading = false;
  // Only materials fade, also when a skinning player has come meanwhile.
  EnableKeyword(ShaderKeywords::Ghost_On, false);
  ForMaterials([](Material& material) { material.setFloat("_enableGhost", 0); });
}

void ShaderControllerDLL::EnableGray(bool bEnable) {
  if (isGrayOn == bEnable || m_skinningPlayer || CacheMaterials().empty()) return;
  const int layer = m_renderer ? m_renderer->object()->layer() : 0;
  const bool isShown = bEnable && layer != LayerConstants::SafeArea() && layer != LayerConstants::Player();
  EnableKeyword(ShaderKeywords::Gray_On, isShown);
  Shader::globals().setFloat("_enableGray", isShown ? 1 : 0);
  isGrayOn = bEnable;
}

void ShaderControllerDLL::ClearEffects() {
  HitLightOff();
  EnableRimlight(false);
  EnableFrozon(false);
  EnableGhostLight(false, false, /*bFading=*/false);
  m_leftGhostFadingTime = 0;
  UpdateGhostFading();
  EnableGray(false);
}

// ---- The materials themselves

void ShaderControllerDLL::ToggleTransparentShader(bool bTransparent) {
  ForMaterials([&](Material& material) {
    if (!material.shader()) return;
    const std::string name = material.shader()->name();
    if ((name.find(ShaderConstant::AlphaMatSuffix) != name.npos) == bTransparent) return;
    setShaderByName(material, bTransparent ? name + ShaderConstant::AlphaMatSuffix
                                           : replaceText(name, ShaderConstant::AlphaMatSuffix, ""));
  });
}

bool ShaderControllerDLL::ToggleCharactorUIShader(bool isUI) {
  if (IsToggledUIShader == isUI || CacheMaterials().empty()) return false;
  ForMaterials([&](Material& material) {
    for (const auto& [inScene, inWindows] : kCharacterShaders) {
      if (material.shader() && material.shader()->name() == (isUI ? inScene : inWindows))
        return setShaderByName(material, isUI ? inWindows : inScene);
    }
  });
  IsToggledUIShader = isUI;
  return true;
}

void ShaderControllerDLL::SetRenderQueue(int queue) {
  ForMaterials([&](Material& material) { material.setQueue(queue); });
}

void ShaderControllerDLL::SetCombineSkillLightStrength(float ls) {
  ForMaterials([&](Material& material) { material.setFloat(ShaderPropertyIDs::CombineLightStrength, ls); });
}

void ShaderControllerDLL::EnableKeyword(const std::string& keyword, bool bEnable) {
  ForMaterials([&](Material& material) { material.setKeyword(keyword, bEnable); });
}

void ShaderControllerDLL::SetProperty(const Ptr<Renderer>& renderer, PropertyId id, float value) {
  if (!renderer) return;
  const auto block = make<PropertyBlock>();
  if (renderer->propertyBlock()) block->setAll(*renderer->propertyBlock());
  block->setFloat(id, value);
  renderer->setPropertyBlock(block);
}

// ---- Life

void ShaderControllerDLL::onFrame() {
  if (m_isPause) return;
  if (isHighLightOn) {
    UpdateHitFade();
    if (m_effectTime <= 0) m_outshoneGlow.time > 0 ? ReturnToGlow() : HitLightOff();
    m_effectTime -= Clock::delta();
    m_outshoneGlow.time -= Clock::delta();
  }
  FollowSceneSwitches();
  UpdateGhostFading();
  ApplyBlock();
}

void ShaderControllerDLL::FollowSceneSwitches() {
  const auto follow = [this](bool& isOn, bool isWanted, const char* keyword) {
    if (isOn == isWanted || CacheMaterials().empty()) return;
    isOn = isWanted;
    EnableKeyword(keyword, isOn);
  };
  const auto& scene = SceneShaderController::Shared();
  EnableGray(scene.EnableSceneGray);
  follow(m_bEnableSkin, scene.EnableCharacterSkin, ShaderKeywords::SSSS_On);
  follow(m_bEnableHair, scene.EnableCharacterHair, ShaderKeywords::Hair_On);
  follow(m_bEnableAO, scene.EnableCharacterAO, ShaderKeywords::AO_On);
}

void ShaderControllerDLL::ApplyBlock() {
  if (std::exchange(m_matPropChanged, false) && m_skinningPlayer) m_skinningPlayer->materialChanged();
}

void ShaderControllerDLL::onDisable() {
  if (m_isPause) return;
  ClearEffects();
  ApplyBlock();
  SetSkinningPlayer(nullptr);
  m_renderer = nullptr;
  m_materials.clear();
  m_boneBaked = false;
}

}  // namespace brelm
