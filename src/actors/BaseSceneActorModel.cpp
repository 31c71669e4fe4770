/*
 * Carries out what concerns an actor's look by passing work to three helpers: the model loader,
 * which is used without a check and so must exist first; the LOD controller, which may be absent;
 * and the display component, which is there only while the display side is. StartLoadModel sets
 * the loader going, SetActorInstanceByInst stores the instance that results, and NotifyLodChange
 * later swaps that instance between the fine and the coarse model. SetIsInView keeps the flag that
 * most of the effect and material forwards consult before they reach the display. A second flag,
 * m_forceHide, is shared by the hiding methods and overrides SetActorHide.
 */
#include "actors/BaseSceneActor.h"
#include "actors/GameActorMgr.h"
#include "actors/LockStepRoles.h"
#include "actors/containers/CommonActorContainer.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/kinds/NPCActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/effects/ActorFxComponent.h"
#include "actors/presentation/model/ActorLodController.h"
#include "actors/presentation/model/ActorShaderControllerComponent.h"
#include "core/settings/LayerConstants.h"
#include "core/time/LockStep.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/BakedPlayer.h"
#include "engine/base/SharedLogic.h"
#include "resources/instances/InstanceObject.h"
#include "resources/models/BaseModelLoader.h"

// What is seen of an actor: its fine and its coarse model, their hiding, and the way to the display's children.

namespace brelm {

// ---- The model

Ptr<SceneObject> BaseSceneActor::gameObject() const {
  return m_ActorInstance ? m_ActorInstance->m_GameObject : nullptr;
}

uint32_t BaseSceneActor::m_CurrentPrefabID() const { return m_modelLoader->m_CurrentPrefabID; }

const List<Ptr<Renderer>>& BaseSceneActor::GetCSMRendererList() const { return m_modelLoader->rendererList; }

// Plain assignments: a second call replaces the callbacks of the first.
void BaseSceneActor::SetLoaderCallBack(const ActorCallback& onEnd, const InstanceCallback& onInstance,
                                       const InstanceFailCallback& onFail) {
  m_modelLoader->m_createInstanceEndCallBack = onEnd;
  m_modelLoader->m_initializeInstanceCallback = onInstance;
  m_modelLoader->m_initializeInstanceFailCallback = onFail;
}

void BaseSceneActor::StartLoadModel(bool isDynamic) {
  m_modelLoader->StartLoadModel(isDynamic, m_parentRoot, LockStepRoles::IsHeroHere(this));
}

bool BaseSceneActor::ChangeModel(const ActorCallback& onEnd, const Ptr<CreateActorParam>& param) {
  // The loader knows only the present id: it would give another card this one's body.
  if (!m_ActorInstance || param->m_PrefabID != m_CurrentPrefabID()) return false;
  // Set only after the id check, so a refused call leaves the loader's parameters as they were.
  // With model 10 in use, parameters for model 12 end above with false and nothing is changed.
  m_modelLoader->m_data = param;
  return m_modelLoader->ChangeCtrlAndWeapon(onEnd, LockStepRoles::IsHeroHere(this), m_lodController);
}

bool BaseSceneActor::PrefetchResource(bool& isGotoNextFrame) {
  return m_modelLoader->PrefetchResource(isGotoNextFrame);
}

Ptr<SceneActorPrefabInfo> BaseSceneActor::GetSceneActorPrefabInfo(uint32_t id, const Ptr<CreateActorParam>& data,
                                                                  bool needCheckQualtiySet, bool isHero) const {
  return m_modelLoader->GetSceneActorPrefabInfo(id, data, needCheckQualtiySet, isHero);
}

Ptr<SceneActorPrefabInfo> BaseSceneActor::GetCurrentSceneActorPrefabInfoInQualtiySet() const {
  return m_modelLoader->GetCurrentSceneActorPrefabInfoInQualtiySet();
}

bool BaseSceneActor::InitializeInstanceCompleteHandle(int loaderUniqueID, bool isSync) {
  return m_modelLoader->InitializeMainInstanceCompleteHandle(loaderUniqueID, isSync);
}

// The id comes from the loader's loading id, not its current one. ModelChangeInstHandle replaces
// the instance without coming through here, so a change between fine and coarse keeps
// m_LoadedPrefabID.
void BaseSceneActor::SetActorInstanceByInst(const Ptr<InstanceObject>& instance) {
  m_ActorInstance = instance;
  m_LoadedPrefabID = m_modelLoader->m_LoadingPrefabID;
}

// Needs a model, since gameObject() is used unchecked. The coarse model, if there is one, goes
// under the same parent.
void BaseSceneActor::SetActorGameObjectParent(const Ptr<Transform>& parentNode) {
  gameObject()->transform()->setParent(parentNode, false);
  InitLowQualityModel(parentNode);
}

void BaseSceneActor::SetIsInView(bool isInView) {
  // Marks how much of the waiting time is older than the display. If 0.3 s are waiting when the
  // model comes into view, 0.3 is noted. Only the step from false to true does this: a repeated
  // true would otherwise count time the display has already lived through as time before it.
  if (isInView && !_m_isInview && !LockStep::IsOn()) m_timeBeforeDisplay = m_LowFreqCurrentTime;
  _m_isInview = isInView;
  if (!viewComponent) return;
  if (const Ptr<BakedPlayer>& player = viewComponent->m_animationComponent->BakedAnimPlayer())
    player->isVisible = isInView;
}

// Needs m_ActorInstance to be set. The coarse model's animator is added only when that model stays
// to cast the shadow.
void BaseSceneActor::SetPlayerAnimationContext(AnimationContext& context) {
  context.SetAnimator(m_ActorInstance->GetAnimator(), m_ActorInstance->GetGPUSkinningPlayer(),
                      GetSceneActorType() == ActorType::Player, false, name);
  SetPlayerAnimationContextLowModelComponent(context);
}

// ---- The coarse model

bool BaseSceneActor::CheckNeedLodModel() const { return m_lodController && m_lodController->CheckNeedLodModel(); }

bool BaseSceneActor::CheckEnableLowModelShadow() const {
  return m_lodController && m_lodController->CheckEnableLowModelShadow();
}

// An actor without a controller counts as showing its normal model, whereas the two checks above
// answer false for it.
bool BaseSceneActor::IsNormalModel() const { return !m_lodController || m_lodController->IsNormalModel(); }

// Falls back to the normal model both without a controller and when the controller has no coarse
// model yet.
Ptr<SceneObject> BaseSceneActor::GetLowQualityModel() const {
  const Ptr<SceneObject> low = m_lodController ? m_lodController->GetLowQualityModel() : nullptr;
  return low ? low : gameObject();
}

// Falls back only when there is no controller. With one, its answer is passed on as it is and may
// be none, so callers have to check.
Ptr<InstanceObject> BaseSceneActor::GetLowQualityInstanceObject() const {
  return m_lodController ? m_lodController->GetLowQualityInstanceObject() : m_ActorInstance;
}

void BaseSceneActor::InitLowQualityModel(const Ptr<Transform>& parentNode) {
  // Asks the controller directly. GetLowQualityModel() of this class would fall back to the normal
  // model, and the next lines would then put that one on the hidden layer.
  const Ptr<SceneObject> low = m_lodController ? m_lodController->GetLowQualityModel() : nullptr;
  if (!low) return;
  BrelmTools::SetLayer(low, LayerConstants::HideActor(), true);
  low->transform()->setParent(parentNode, false);
}

void BaseSceneActor::SetPlayerAnimationContextLowModelComponent(AnimationContext& context) {
  if (!CheckEnableLowModelShadow()) return;
  if (const auto low = GetLowQualityInstanceObject())
    context.SetLowAnimator(low->GetAnimator(), low->GetGPUSkinningPlayer());
}

void BaseSceneActor::UpdateLowAnimatorCullingMode() {
  if (m_lodController) m_lodController->UpdateLowAnimatorCullingMode();
}

void BaseSceneActor::SetLodLowModel(const Ptr<InstanceObject>& instance) {
  if (m_lodController) m_lodController->SetLodLowModel(instance);
}

void BaseSceneActor::UpdateLod() {
  if (m_lodController) m_lodController->UpdateLodState();
}

bool BaseSceneActor::StartLoadLodModel(bool isSync) {
  return m_lodController && m_lodController->StartLoadLodModel(isSync);
}

// The controller decides first; if it refuses the change, nothing is touched. From there on the
// display component is used unchecked, so the display side must be present. The display is told
// before the swap, after the instance has changed, and once more when the appearance is restored.
void BaseSceneActor::NotifyLodChange(const Ptr<InstanceObject>& instance, bool isNormal) {
  if (!m_lodController || !m_lodController->UpdateIsNormalModel(instance, isNormal)) return;
  viewComponent->OnBeforeLodChange(isNormal);
  m_modelLoader->ExchangeLodModel();
  ModelChangeInstHandle(instance, isNormal);
  viewComponent->OnLodChangeInst(isNormal);
  const bool castsLowShadow = CheckEnableLowModelShadow();
  // Skipped in one case only: a change to the normal model with the coarse one casting the shadow.
  // That is the same case in which ModelChangeInstHandle keeps the old model instead of recycling
  // it.
  if (!castsLowShadow || !isNormal) m_modelLoader->ClearLod();
  // Has to follow ModelChangeInstHandle, because gameObject() is the new model only from then on.
  if (!castsLowShadow) m_modelLoader->CreateModelRendererListHandle(gameObject());
  m_modelLoader->ShowAppearanceByLodChange();
  ModelChangeInSightHandle();
  viewComponent->OnLodChangeInSight(isNormal);
}

void BaseSceneActor::ModelChangeInstHandle(const Ptr<InstanceObject>& instance, bool isNormal) {
  const Ptr<SceneObject> before = gameObject();
  const Transform& from = *before->transform();
  Transform& to = *instance->m_GameObject->transform();
  // The parent comes first, as the local position, rotation and scale copied below are relative to
  // it.
  to.setParent(from.parent(), false);
  to.setLocalPosition(from.localPosition());
  to.setLocalRotation(from.localRotation());
  to.setLocalScale(from.localScale());

  CommonActorContainer& models = *GameActorMgr::Instance()->commonActorContainer;
  // The map leads from a scene object back to its actor, so the entry must move to the new object
  // along with the model.
  models.RemoveObjToActorMap(before);
  models.AddObjToActorMap(instance->m_GameObject, this);
  if (isNormal && CheckEnableLowModelShadow()) {
    BrelmTools::SetLayer(before, LayerConstants::HideActor(), true);
    // The new model has already taken over the old parent above, so moving the kept one to the
    // scene root does not affect it.
    if (viewComponent->m_isOnMount()) before->transform()->setParent(m_parentRoot->transform());
  } else {
    // m_ActorInstance is still the old instance here. Assigning the new one before this point
    // would recycle the model that has just been put in place.
    m_ActorInstance->Recycle();
  }
  m_ActorInstance = instance;
}

// ---- Hiding

void BaseSceneActor::SetAcotrForceHide(bool forceHide) {
  // Acts only on a change and does not count: two calls to hide followed by one to show leave the
  // actor shown.
  if (std::exchange(m_forceHide, forceHide) != forceHide) SetActorForceHideHandle(forceHide);
}

void BaseSceneActor::SetActorForceHideHandle(bool forceHide) {
  // A portal is mostly effects, which no layer hides.
  if (const auto* npc = dynamic_cast<NPCActor*>(this); npc && npc->NpcType() == ENpcType::NPC_TRANSFER) {
    // Needs the display side but no model in view, unlike the path below.
    if (viewComponent) viewComponent->ForceHideSetActive(forceHide);
    return;
  }
  if (!_m_isInview) return;
  if (forceHide) {
    // The argument tells whether to show, so false hides.
    viewComponent->HideActorByLayer(false);
  } else if (!viewComponent->m_isShow) {
    viewComponent->HideActor(true);
  }
  DisableAnimator(forceHide);
}

void BaseSceneActor::DisplayForeHide(bool forceHide) {
  // Who has lost his model meanwhile comes back all the same.
  if (forceHide == m_forceHide || (forceHide && !viewComponent)) return;
  m_forceHide = forceHide;
  if (viewComponent) viewComponent->HideActorByLayer(!forceHide);
}

void BaseSceneActor::DisableAnimator(bool forceHide) {
  if (viewComponent) viewComponent->m_animationComponent->AnimatorEnableOnForceHideStateChange(!forceHide);
}

void BaseSceneActor::SetActorHide(bool isShow) {
  // A forced hide wins over the show rules: their request is dropped, not remembered.
  if (!_m_isInview || m_forceHide) return;
  // Without a change of visibility only the spring bones are brought up to date.
  if (viewComponent->m_isShow == isShow) return viewComponent->UpdateModelSpringBoneShowState();
  viewComponent->HideActorByLayer(isShow);
}

// ---- To the display

ActorDisplayComponent* BaseSceneActor::ShownDisplay() const { return _m_isInview ? viewComponent.get() : nullptr; }

// ShownDisplay() gives null without a model in view, so the event is dropped and not kept for
// later. The other forwards that use it behave the same way.
void BaseSceneActor::HandleAddFx(const AddFxEvent& event) {
  if (auto* display = ShownDisplay()) display->m_fxComponent->HandleAddFx(event);
}

void BaseSceneActor::HandleRemoveFx(const std::string& key) {
  if (auto* display = ShownDisplay()) display->m_fxComponent->HandleRemoveFx(key);
}

void BaseSceneActor::HandleAddHitFx(const AddHitFxEvent& event) {
  if (auto* display = ShownDisplay()) display->m_fxComponent->HandleAddHitFx(event);
}

void BaseSceneActor::HandleShowSkillFx(bool isShow) {
  if (auto* display = ShownDisplay()) display->m_fxComponent->ShowAntiSkillFx(isShow);
}

void BaseSceneActor::OnActorFadeEvent(bool isFadeIn, float fadeTime) {
  if (auto* display = ShownDisplay()) display->m_fxComponent->OnActorFadeEvent(isFadeIn, fadeTime);
}

// Asks only for the display component, so it reaches the effects even while the model is not in
// view. The stop below does the same.
void BaseSceneActor::OnWeaponFadeEvent(bool isFadeIn, float fadeTime) {
  if (viewComponent) viewComponent->m_fxComponent->OnWeaponFadeEvent(isFadeIn, fadeTime);
}

void BaseSceneActor::OnStopActorWeaponFadeEvent() {
  if (viewComponent) viewComponent->m_fxComponent->StopActorWeaponFadeEvent();
}

void BaseSceneActor::OnActorHitShake(const Vector3& direction) {
  if (auto* display = ShownDisplay()) display->m_fxComponent->OnActorHitShake(direction);
}

void BaseSceneActor::HandleHightLightEvent(const HighLightEvent& event) {
  if (auto* display = ShownDisplay()) display->HandleHightLightEvent(event);
}

void BaseSceneActor::HandleRemoveHighLightEvent(int causeType, int bodyPartMask, int causeBuffId) {
  if (auto* display = ShownDisplay()) display->HandleRemoveHighLightEvent(causeType, bodyPartMask, causeBuffId);
}

void BaseSceneActor::HandleShowGhost(bool enable, int ghostType, float duration, float flowSpeed) {
  // Lives to the end of the function and so covers the read of m_isMyCard, whose value depends on
  // which player is local.
  const SharedLogic::ForTheView onlySeen;
  if (auto* display = ShownDisplay(); display && m_isMyCard)
    display->HandleShowGhost(enable, ghostType, duration, flowSpeed);
}

void BaseSceneActor::HanleHideGhostByLayer(bool hide) {
  const SharedLogic::ForTheView onlySeen;
  if (auto* display = ShownDisplay(); display && m_isMyCard) display->HandleHideGhostByLayer(hide);
}

void BaseSceneActor::SetFrozenEffect(bool enable) {
  if (auto* display = ShownDisplay()) display->m_shaderComponent->SetFrozenEffect(enable);
}

void BaseSceneActor::SetGhostLightEffect(bool enable) {
  if (auto* display = ShownDisplay()) display->m_shaderComponent->SetGhostLightEffect(enable);
}

void BaseSceneActor::OnCustomMaterialEvent(const CustomMaterialEvent& event) {
  if (auto* display = ShownDisplay()) display->m_shaderComponent->OnCustomMaterialEvent(event);
}

void BaseSceneActor::OnActorParticialHit(float weight, float speed, int hitPos) {
  // Tests sight, not view: the show rules may have admitted the actor before its model is there.
  if (viewComponent && m_isInSight) viewComponent->m_animationComponent->OnActorParticialHit(weight, speed, hitPos);
}

void BaseSceneActor::ChangeDisplayDriveState(bool isDriving) {
  if (auto* display = ShownDisplay()) display->HandleDrive(isDriving);
}

void BaseSceneActor::AppearHandle(bool isShow) {
  if (auto* display = ShownDisplay()) display->AppearHandle(isShow);
}

}  // namespace brelm
