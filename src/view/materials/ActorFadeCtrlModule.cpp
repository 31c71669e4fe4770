#include "view/materials/ActorFadeCtrlModule.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "core/events/EventSys.h"
#include "core/tools/BrelmTools/Diagnostics.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinnedRenderer.h"

namespace brelm {

namespace {

constexpr char kFadeableShader[] = "trvn/CharactorStandardRoughness";
constexpr float kFadeDataCacheTime = 300;

float fadeClock() { return GameActorMgr::m_fActorTime().scalar(); }

/// Values and keywords stay with the material. The variants call one light by two names, so both are set alike.
void swapShader(Material& material, const Ptr<Shader>& shader) {
  const bool isLit = material.isKeywordEnabled("_HITLIGHT_ON2") || material.isKeywordEnabled("_RIMLIGHT_ON");
  material.setShader(shader);
  material.setKeyword("_HITLIGHT_ON2", isLit);
  material.setKeyword("_RIMLIGHT_ON", isLit);
}

}  // namespace

void ActorFadeCtrlModule::ActorFadeData::SetAlpha(float alpha) const {
  for (const Swap& swap : swaps) {
    if (swap.material) swap.material->setFloat("_AlphaValue", alpha);
  }
}

void ActorFadeCtrlModule::ActorFadeData::ResumeShader() const {
  for (const Swap& swap : swaps) {
    if (swap.material && swap.material->shader() == swap.transparent) swapShader(*swap.material, swap.own);
  }
}

void ActorFadeCtrlModule::Init() {
  m_fadeShaderDic.clear();
  if (const Ptr<Shader> variant = BrelmTools::FindShader(concat(kFadeableShader, "Alpha")))
    m_fadeShaderDic[kFadeableShader] = variant;
  EventSys::AddHandler(EEventType::ActorDestroy, weakly(this, &ActorFadeCtrlModule::OnActorDestroy));
}

void ActorFadeCtrlModule::Reset() {
  for (const auto& [serialID, data] : m_actorFadeDic) data.ResumeShader();
  m_actorFadeDic.clear();
}

void ActorFadeCtrlModule::Release() {
  Reset();
  m_fadeShaderDic.clear();
  EventSys::RemoveHander(this);
}

void ActorFadeCtrlModule::FadeActor(SceneActor* actor, bool fadeIn, float fadeTime) {
  if (!actor) return;
  ActorFadeData& data = ReplaceShader(*actor);
  if (data.swaps.empty()) return Drop(actor->m_SerialID);
  data.m_phase = ActorFadePhase::Fade;
  data.m_isFadeIn = fadeIn;
  data.m_fadeStartTime = fadeClock();
  data.m_fadeTime = fadeTime;
  data.SetAlpha(data.m_alphaVal.value_or(fadeIn ? 0 : 1));
}

void ActorFadeCtrlModule::TransparentActor(SceneActor* actor, float alphaVal) {
  constexpr float kAsGoodAsOpaque = 1e-6f;
  if (!actor) return;
  if (std::abs(alphaVal - 1) < kAsGoodAsOpaque) {
    if (const ActorFadeData* data = m_actorFadeDic.get(actor->m_SerialID); data && data->m_alphaVal)
      Drop(actor->m_SerialID);
    return;
  }
  ActorFadeData& data = ReplaceShader(*actor);
  data.m_phase = ActorFadePhase::Cache;
  data.m_alphaVal = alphaVal;
  data.SetAlpha(alphaVal);
}

void ActorFadeCtrlModule::Update() {
  const float now = fadeClock();
  List<int64_t> expired;
  for (auto& [serialID, data] : m_actorFadeDic) {
    if (data.m_alphaVal) continue;
    if (data.m_phase == ActorFadePhase::Cache) {
      if (now >= data.m_cacheEndTime) expired.add(serialID);
      continue;
    }
    const float done = data.m_fadeTime > 0 ? std::clamp((now - data.m_fadeStartTime) / data.m_fadeTime, 0.f, 1.f) : 1;
    data.SetAlpha(data.m_isFadeIn ? done : 1 - done);
    if (done < 1) continue;
    data.m_phase = ActorFadePhase::Cache;
    data.m_cacheEndTime = now + kFadeDataCacheTime;
    data.ResumeShader();
  }
  for (const int64_t serialID : expired) Drop(serialID);
}

ActorFadeCtrlModule::ActorFadeData& ActorFadeCtrlModule::ReplaceShader(const SceneActor& actor) {
  ActorFadeData& data = m_actorFadeDic[actor.m_SerialID];
  if (data.swaps.empty()) data.swaps = FindSwaps(actor);
  for (const Swap& swap : data.swaps) {
    if (swap.material) swapShader(*swap.material, swap.transparent);
  }
  return data;
}

List<ActorFadeCtrlModule::Swap> ActorFadeCtrlModule::FindSwaps(const SceneActor& actor) const {
  const Ptr<Transform> root = actor.viewComponent ? actor.viewComponent->ActorTransform() : nullptr;
  if (!root || m_fadeShaderDic.empty()) return {};
  List<Swap> swaps;
  for (const Ptr<Renderer>& renderer : root->object()->componentsInChildren<Renderer>()) {
    if (!as<MeshRenderer>(renderer) && !as<SkinnedRenderer>(renderer)) continue;
    for (const Ptr<Material>& material : renderer->materials()) {
      const Ptr<Shader> own = material ? material->shader() : nullptr;
      if (const Ptr<Shader>* transparent = own ? m_fadeShaderDic.get(own->name()) : nullptr)
        swaps.add({material, own, *transparent});
    }
  }
  return swaps;
}

// Models are pooled: one that kept the transparent shader would come back half seen, and could never fade again.
void ActorFadeCtrlModule::Drop(int64_t serialID) {
  if (const ActorFadeData* data = m_actorFadeDic.get(serialID)) data->ResumeShader();
  m_actorFadeDic.remove(serialID);
}

void ActorFadeCtrlModule::OnActorDestroy(const Ptr<Object>& actor, const Ptr<Object>&) {
  if (const auto* gone = dynamic_cast<const BaseSceneActor*>(actor.get())) Drop(gone->m_SerialID);
}

}  // namespace brelm
