#include "view/materials/ModelFadeModule.h"

#include "actors/SceneActor.h"
#include "core/events/EventSys.h"
#include "core/time/ActorClock.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "resources/loaders/MaterialLoadManager.h"
#include "view/shaders/ShaderKeywords.h"

namespace brelm {

namespace {

constexpr float kFadeDataCacheTime = 300;

double fadeClock() { return ActorClock::Now().scalarD(); }

/// Values and keywords stay with the material. The variants call one light by two names, so both are set alike.
void swapShader(Material& material, const Ptr<Shader>& shader) {
  const bool isLit =
      material.isKeywordEnabled(ShaderKeywords::HitLight_On2) || material.isKeywordEnabled(ShaderKeywords::Rimlight_ON);
  material.setShader(shader);
  material.setKeyword(ShaderKeywords::HitLight_On2, isLit);
  material.setKeyword(ShaderKeywords::Rimlight_ON, isLit);
}

}  // namespace

void ModelFadeModule::FadeData::SetAlpha(float alpha) const {
  for (const Swap& swap : swaps) {
    if (swap.material) swap.material->setFloat("_AlphaValue", alpha);
  }
}

void ModelFadeModule::FadeData::ResumeShader() const {
  for (const Swap& swap : swaps) {
    if (swap.material && swap.material->shader() == swap.transparent) swapShader(*swap.material, swap.own);
  }
}

void ModelFadeModule::Init() {
  m_fadeShaderDic.clear();
  for (const auto& [own, transparent] : FadeableShaders()) {
    if (const Ptr<Shader> variant = MaterialLoadManager::Instance()->FindShader(transparent))
      m_fadeShaderDic[own] = variant;
  }
  // With the actor's model go the materials that are known of it.
  for (const EEventType end : {EEventType::ActorOutSight, EEventType::ActorDestroy})
    EventSys::AddHandler(end, weakly(this, &ModelFadeModule::OnActorGone));
}

void ModelFadeModule::Reset() {
  for (const auto& [serialID, data] : m_fadeDic) data.ResumeShader();
  m_fadeDic.clear();
}

void ModelFadeModule::Release() {
  Reset();
  m_fadeShaderDic.clear();
  EventSys::RemoveHander(this);
}

void ModelFadeModule::Fade(const SceneActor& actor, bool fadeIn, float fadeTime) {
  FadeData& data = ReplaceShader(actor);
  if (data.swaps.empty()) return Drop(actor.m_SerialID);
  data.m_phase = FadePhase::Fade;
  data.m_isFadeIn = fadeIn;
  data.m_fadeStartTime = fadeClock();
  data.m_fadeTime = fadeTime;
  data.SetAlpha(data.m_alphaVal.value_or(fadeIn ? 0 : 1));
}

void ModelFadeModule::HoldAlpha(const SceneActor& actor, float alphaVal) {
  constexpr float kAsGoodAsOpaque = 1e-6f;
  if (std::abs(alphaVal - 1) < kAsGoodAsOpaque) {
    if (const FadeData* data = m_fadeDic.get(actor.m_SerialID); data && data->m_alphaVal) Drop(actor.m_SerialID);
    return;
  }
  FadeData& data = ReplaceShader(actor);
  data.m_phase = FadePhase::Cache;
  data.m_alphaVal = alphaVal;
  data.SetAlpha(alphaVal);
}

void ModelFadeModule::StopFade(const SceneActor& actor) {
  const FadeData* data = m_fadeDic.get(actor.m_SerialID);
  if (!data || data->m_phase != FadePhase::Fade) return;
  data->SetAlpha(1);
  Drop(actor.m_SerialID);
}

void ModelFadeModule::Update() {
  const double now = fadeClock();
  List<int64_t> expired;
  for (auto& [serialID, data] : m_fadeDic) {
    if (data.m_alphaVal) continue;
    if (data.m_phase == FadePhase::Cache) {
      if (now >= data.m_cacheEndTime) expired.add(serialID);
      continue;
    }
    const float done = data.m_fadeTime > 0 ? clamp01(static_cast<float>(now - data.m_fadeStartTime) / data.m_fadeTime) : 1;
    data.SetAlpha(data.m_isFadeIn ? done : 1 - done);
    if (done < 1) continue;
    data.m_phase = FadePhase::Cache;
    data.m_cacheEndTime = now + kFadeDataCacheTime;
    data.ResumeShader();
  }
  for (const int64_t serialID : expired) Drop(serialID);
}

ModelFadeModule::FadeData& ModelFadeModule::ReplaceShader(const SceneActor& actor) {
  FadeData& data = m_fadeDic[actor.m_SerialID];
  if (data.swaps.empty()) data.swaps = FindSwaps(actor);
  for (const Swap& swap : data.swaps) {
    if (swap.material) swapShader(*swap.material, swap.transparent);
  }
  return data;
}

List<ModelFadeModule::Swap> ModelFadeModule::FindSwaps(const SceneActor& actor) const {
  if (m_fadeShaderDic.empty()) return {};
  List<Swap> swaps;
  for (const Ptr<Renderer>& renderer : RenderersOf(actor)) {
    if (!as<MeshRenderer>(renderer) && !as<SkinnedRenderer>(renderer)) continue;
    for (const Ptr<Material>& material : renderer->materials()) {
      const Ptr<Shader> own = material ? material->shader() : nullptr;
      if (const Ptr<Shader>* transparent = own ? m_fadeShaderDic.get(own->name()) : nullptr)
        swaps.add({material, own, *transparent});
    }
  }
  return swaps;
}

void ModelFadeModule::Drop(int64_t serialID) {
  if (const FadeData* data = m_fadeDic.get(serialID)) data->ResumeShader();
  m_fadeDic.remove(serialID);
}

void ModelFadeModule::OnActorGone(const Ptr<Object>& actor, const Ptr<Object>&) {
  if (const auto* gone = dynamic_cast<const BaseSceneActor*>(actor.get())) Drop(gone->m_SerialID);
}

}  // namespace brelm
