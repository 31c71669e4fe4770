#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/data/MonsterData.h"
#include "actors/equipment/WeaponGameInstance.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorMountComponent.h"
#include "actors/presentation/ActorWeaponControllerComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/effects/ActorEffectController.h"
#include "actors/presentation/effects/ActorFxComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "actors/presentation/model/ActorShaderControllerComponent.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/agent/BrBehaviorTree.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "core/settings/Constants.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/Transform.h"
#include "view/audio/AudioSys.h"
#include "view/lighting/CWeatherSys.h"
#include "view/materials/ShaderControllerDLL.h"
#include "view/quality/QualitySys.h"

namespace brelm {

// The display component's layers, shadows and lights.

namespace {

enum class HighLightKind { Hit = 0, Defend = 1, Violent = 2, CombineSkill = 3, Block = 4 };
constexpr int kNormalHit = 0, kFatalHit = 1, kFatalLightPriority = 100;

ActorShaderControllerComponent::HitLight lightOfHit(int hitType) {
  const Constants& tuning = Constants::Shared();
  if (hitType == kFatalHit)
    return {kFatalLightPriority, tuning.m_fatalHitLightColor, tuning.m_fatalHitLightStrenth,
            tuning.m_fatalLightFadeTimeScale};
  if (hitType == kNormalHit)
    return {0, tuning.m_normalHitLightColor, tuning.m_normalHitLightStrenth, tuning.m_normalLightFadeTimeScale};
  return {0, tuning.m_hitColor, tuning.m_hitPower, 0.5f};
}

/// None unless he is to be seen.
ActorShaderControllerComponent* lightsOfAttacker(const HighLightEvent& evt) {
  const SceneActor* attacker = evt.m_attacker.get();
  return attacker && attacker->m_isInView() && attacker->viewComponent
             ? attacker->viewComponent->m_shaderComponent.get()
             : nullptr;
}

/// The projector follows the hero alone.
bool wantsPlaneShadow(bool isHero) {
  const ShadowCondition condition = QualitySys::GetShadowCondition();
  return condition == ShadowCondition::PlaneShadow || (condition == ShadowCondition::ProjectorShadow && !isHero);
}

}  // namespace

// ---- Layers

int ActorDisplayComponent::GetHideLayer() { return LayerConstants::HideActor(); }

int ActorDisplayComponent::layer() {
  if (m_ActorTransform) m_layer = m_ActorTransform->object()->layer();
  return m_layer;
}

void ActorDisplayComponent::SetLayer(int layer) {
  // Also when it is the one from before: the model may be another by now.
  m_layer = layer;
  for (const auto& node : {m_mainModelTransform, m_mountTransform}) {
    if (node && layer >= 0) node->object()->setLayer(layer);
  }
}

int ActorDisplayComponent::GetDisplayLayer() { return layer() == GetHideLayer() ? m_DefaultLayer : m_layer; }

void ActorDisplayComponent::RevertDefaultLayer() {
  const SharedLogic::ForTheView onlySeen;
  SetLayer(m_OwnerActor->m_isInView() || m_OwnerActor->m_isMyCard ? m_DefaultLayer : GetHideLayer());
}

void ActorDisplayComponent::ApplyDefaultLayer() {
  if (const auto& monster = m_OwnerActor->GetMonsterData();
      monster && monster->m_type != MonsterTypeEnum::TriggerDamage)
    RevertDefaultLayer();
}

void ActorDisplayComponent::HandleChangeLayer(int64_t serialID, int replaceLayer, bool isDefault, bool isRevert) {
  if (isRevert && serialID != m_lastChangeLayerSerialID) return;
  m_lastChangeLayerSerialID = serialID;
  isDefault ? RevertDefaultLayer() : SetLayer(replaceLayer);
}

int ActorDisplayComponent::rendererLayer() const { return m_mainModelComponent->rendererLayer(); }

void ActorDisplayComponent::SetRendererLayer(int layer) {
  m_mainModelComponent->SetRendererLayer(layer);
  if (_isOnMount && m_mountComponent) m_mountComponent->SetRendererLayer(layer);
}

void ActorDisplayComponent::SetActorLayerToDefault() {
  const SharedLogic::ForTheView onlySeen;
  SetActorLayers(m_OwnerActor->m_isHero() ? LayerConstants::SafeArea() : m_DefaultLayer, m_DefaultLayer, true);
}

void ActorDisplayComponent::SetActorLayerToHide() { SetActorLayers(GetHideLayer(), GetHideLayer(), false); }

void ActorDisplayComponent::SetActorLayers(int rendererLayer, int shadowLayer, bool isShown) {
  m_mainModelComponent->SetActorLayer(rendererLayer, shadowLayer);
  if (_isOnMount && m_mountComponent) m_mountComponent->SetActorLayer(rendererLayer, shadowLayer);
  m_mainModelComponent->SetSpringBoneShowState(isShown);
}

// ---- Showing

void ActorDisplayComponent::HideActor(bool show) {
  const SharedLogic::ForTheView onlySeen;
  const SceneActor& actor = *GetOwner();
  m_shaderComponent->SetShaderCtrlPause(!show);
  HideActorByLayer(show);
  if (show) {
    HideActorShadow(true);
    m_forceHide ? SetActorLayerToHide() : HideMountRender(true);
    m_shaderComponent->ResetCharactorNormalShader();
  }

  const auto& monster = actor.GetMonsterData();
  if (monster) {
    const BrBehaviorTree* mind = actor.behaviorComponent ? actor.behaviorComponent->AIAgent() : nullptr;
    m_fxComponent->ShowWarnRange(show && monster->m_slinkMonster && !(mind && mind->m_activated));
    if (!actor.m_isHero() && monster->m_quality < Constants::ELITE_MIN_QULITY)
      AudioSys::Instance()->RemoveStateVoice(GetOwner());
  }
  m_animationComponent->SetAnimatorEnable(show, monster ? static_cast<int>(monster->m_type) : -1);
}

void ActorDisplayComponent::HideActorByLayer(bool show) {
  (m_isShow = show) ? SetActorLayerToDefault() : SetActorLayerToHide();
}

void ActorDisplayComponent::ShowRender(bool show) {
  m_mainModelComponent->HideRenderHandle(show);
  if (m_weaponComponent) m_weaponComponent->GetCurrentWeaponGameInstance()->ShowRenderers(show);
  HideMountRender(show);
}

void ActorDisplayComponent::AppearHandle(bool show) {
  ShowRender(show);
  m_animationComponent->SetAnimation();
  ReloadShadow();
}

void ActorDisplayComponent::HideMountRender(bool active) {
  if (_isOnMount && m_mountComponent) m_mountComponent->HideMountRender(active, rendererLayer());
}

void ActorDisplayComponent::SetActive(bool active) {
  BrelmTools::SetActive(m_ActorTransform, active);
  if (const auto& behavior = GetOwner()->behaviorComponent) behavior->HandleViewActive(active);
}

void ActorDisplayComponent::ForceHideSetActive(bool forceHide) { SetActive(!(m_forceHide = forceHide)); }

void ActorDisplayComponent::UpdateModelSpringBoneShowState() { m_mainModelComponent->UpdateModelSpringBoneShowState(); }

// ---- Shadows

void ActorDisplayComponent::SetPlaneShadow(bool show) {
  m_mainModelComponent->SetPlaneShadow(show && !_isOnMount);
  if (_isOnMount && m_mountComponent) m_mountComponent->SetPlaneShadow(show);
}

void ActorDisplayComponent::ReloadShadow() {
  const SharedLogic::ForTheView onlySeen;
  const bool isHero = m_OwnerActor->m_isHero();
  if (!isHero && !m_OwnerActor->m_isInView()) return;
  HideActorShadow(true);
  if (isHero) CWeatherSys::Instance()->SetProjectorShadowQuality(true);
}

void ActorDisplayComponent::HideActorShadow(bool show) {
  const SharedLogic::ForTheView onlySeen;
  SetPlaneShadow(show && wantsPlaneShadow(m_OwnerActor->m_isHero()));
}

void ActorDisplayComponent::OnProjectorShadow(const Ptr<Object>&, const Ptr<Object>&) {
  if (m_OwnerActor->m_isHero()) HideActorShadow(true);
}

void ActorDisplayComponent::SetShadowPositionAndReload() {
  m_mainModelComponent->SetShadowLocalPosition();
  ReloadShadow();
}

void ActorDisplayComponent::HideShadow(bool hidePlane) {
  if (hidePlane) return m_mainModelComponent->SetPlaneShadow(false);
  SetRendererLayer(LayerConstants::Fx());
  ShowWeaponShadow(rendererLayer());
}

void ActorDisplayComponent::ShowShadow() {
  const SharedLogic::ForTheView onlySeen;
  SetShadowPositionAndReload();
  const bool isNpc = m_OwnerActor->GetSceneActorType() == ActorType::NPC;
  SetRendererLayer(m_OwnerActor->m_isHero() ? LayerConstants::SafeArea()
                   : isNpc                  ? LayerConstants::Enemy()
                                            : LayerConstants::Player());
  ShowWeaponShadow(rendererLayer());
}

void ActorDisplayComponent::ShowWeaponShadow(int layer) {
  if (m_weaponComponent) m_weaponComponent->SetWeaponLayer(layer);
}

// ---- Lights and trails

void ActorDisplayComponent::HandleHightLightEvent(const HighLightEvent& evt) {
  const bool body = evt.m_target & HighLightEvent::Body, weapon = evt.m_target & HighLightEvent::Weapon;
  if (!m_shaderComponent->m_mainShaderController || (!body && !weapon)) return;
  switch (static_cast<HighLightKind>(evt.m_type)) {
    case HighLightKind::Hit:
      return HandleHitLight(evt, body, weapon);
    case HighLightKind::Defend:
      m_shaderComponent->DefendEffectControlHandle(evt, body, weapon);
      if (weapon) m_fxComponent->UpdateGhostWeaponRimLight(evt.m_time);
      return;
    case HighLightKind::Violent:
      return m_shaderComponent->ViolentEffectControlHandle(evt, body);
    case HighLightKind::CombineSkill:
      return m_shaderComponent->CombineSkillEffectControlHandle(evt, body, weapon);
    case HighLightKind::Block:
      return HandleBlockLight(evt, body, weapon);
  }
}

void ActorDisplayComponent::HandleHitLight(const HighLightEvent& evt, bool body, bool weapon) {
  if (!SceneActorShowCtrlSys::Instance()->CheckEnableFXPlayType(m_OwnerActor, FXPlayType::HitWhiteEffect)) return;
  Vector3 hitPoint, attackerPoint;
  const bool isNear = m_shaderComponent->CalcHitLightPos(evt.m_attacker.get(), hitPoint, attackerPoint);
  const auto light = lightOfHit(evt.m_hitType);
  if (auto* attacker = lightsOfAttacker(evt)) attacker->AttackHitEffectControlHandle(evt, isNear, attackerPoint, light);
  m_shaderComponent->HitEffectControlHandle(evt, evt.m_attacker && LockStepRoles::IsHeroHere(evt.m_attacker), body,
                                            weapon, hitPoint, light);
}

void ActorDisplayComponent::HandleBlockLight(const HighLightEvent& evt, bool body, bool weapon) {
  Vector3 hitPoint, attackerPoint;
  const bool isNear = m_shaderComponent->CalcHitLightPos(evt.m_attacker.get(), hitPoint, attackerPoint);
  if (auto* attacker = lightsOfAttacker(evt)) attacker->AttackBlockEffectControlHandle(evt, isNear, attackerPoint);
  m_shaderComponent->BlockEffectControlHandle(evt, body, weapon, hitPoint);
}

void ActorDisplayComponent::HandleRemoveHighLightEvent(int causeType, int bodyPartMask, int causeBuffId) {
  const bool isByBuff = causeType == static_cast<int>(RemoveHighLightEvent::RemoveHighLightCauseType::Buff);
  if (isByBuff && !m_shaderComponent->NeedRemoveHighLight(bodyPartMask, causeBuffId)) return;
  m_shaderComponent->RemoveHighLight(isByBuff ? bodyPartMask : HighLightEvent::Body | HighLightEvent::Weapon);
  const auto model = m_OwnerActor->gameObject();
  if (const auto effect = model ? model->component<ActorEffectController>() : nullptr) effect->PauseFX();
}

void ActorDisplayComponent::HandleShowGhost(bool enable, int ghostType, float duration, float flowSpeed) {
  if (!m_fxComponent->ShowGhost(enable, ghostType, duration, flowSpeed)) return;
  if (const float left = m_shaderComponent->GetWeaponRimLightEffectTime(); left > 0)
    m_fxComponent->UpdateGhostWeaponRimLight(left);
}

void ActorDisplayComponent::HandleHideGhostByLayer(bool hide) { m_fxComponent->HideGhostByLayer(hide); }

}  // namespace brelm
