/*
 * Switches an actor between two models with two flags: what is wanted and what is shown.
 * UpdateLodState sets the wanted one by distance and StartChange loads that model, or hands over a
 * coarse one already held. When a model arrives, UpdateIsNormalModel decides whether it still fits
 * and only then changes the shown flag. Since loads take time the two flags may differ for a
 * while, and a change of mind in between makes the arrival unwanted.
 */
#include "actors/presentation/model/ActorLodController.h"

#include "actors/BaseSceneActor.h"
#include "actors/equipment/WeaponAttach.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "resources/instances/InstanceObject.h"
#include "resources/models/ModelWeaponLoader.h"
#include "resources/models/SceneActorPrefabInfo.h"
#include "view/quality/QualitySys.h"

namespace brelm {

void ActorLodController::UpdateIsEnableCSM() {
  Shared().m_isEnableCSM = CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY) &&
                           QualitySys::GetQualityLevelByType(QualityType::PlayerQuality) != QualityLevel::Low;
}

// Reads the shared setting once, so a later UpdateIsEnableCSM does not reach this actor until Init
// runs again. The low shadow depends on the coarse model and cannot be on without it.
void ActorLodController::Init(bool enable, bool enableLowShadow) {
  m_enableLod = enable && IsEnableCSM();
  m_enableLowShadow = m_enableLod && enableLowShadow;
}

// ---- The two models

Ptr<SceneObject> ActorLodController::GetLowQualityModel() const {
  return m_lowQualityInstanceObject ? m_lowQualityInstanceObject->m_GameObject : nullptr;
}

// Taken from the last prefab at the first call that finds one, then kept until Clear; before that
// it is empty and is tried again.
const std::string& ActorLodController::NormalResPath() {
  if (const auto& prefab = m_actor->ModelLoader()->LastPrefab(); m_normalResPath.empty() && prefab)
    m_normalResPath = prefab->m_ResourcePath;
  return m_normalResPath;
}

const std::string& ActorLodController::LowResPath() {
  if (const auto& prefab = m_actor->ModelLoader()->LastPrefab(); m_lowResPath.empty() && prefab)
    m_lowResPath = concat(prefab->m_srcPath, QualitySys::GetQualitySuffix(QualityLevel::Low), ".prefab");
  return m_lowResPath;
}

bool ActorLodController::StartLoadLodModel(bool isSync) {
  // Equal paths mean that the actor's model is the coarse one already, so there is nothing to
  // load.
  if (LowResPath() == NormalResPath()) return false;
  m_actor->ModelLoader()->StartLoadLodModel(LowResPath(), /*isNormal=*/false, isSync, /*isBeforeInst=*/true);
  return true;
}

void ActorLodController::SetLodLowModel(const Ptr<InstanceObject>& instance) {
  m_lowQualityInstanceObject = instance;
  if (!instance) m_enableLod = m_enableLowShadow = false;
}

// ---- Changing

void ActorLodController::UpdateLodState() {
  if (!m_enableLod || !m_actor->m_isInView() || m_isPauseChange) return;
  // The limit is 15 m squared: at 14 m (196) the fine model is wanted, at 16 m (256) the coarse
  // one.
  const bool wantsNormal = m_actor->m_DistHeroSq <= LOD_DISTANCE_SQ;
  // The change to coarse waits until the actor is shown, while the change to fine does not.
  if (wantsNormal != m_isNormalState && (wantsNormal || m_actor->viewComponent->m_isShow)) {
    m_isNormalState = wantsNormal;
    StartChange();
  }
  // While the fine model is shown, a coarse one that is held copies its pose, so that the shadow
  // falls in the right place.
  const Ptr<SceneObject> low = GetLowQualityModel(), model = m_actor->gameObject();
  if (!m_isNormalModel || !low || !model) return;
  low->transform()->setPosition(model->transform()->position());
  low->transform()->setRotation(model->transform()->rotation());
}

void ActorLodController::StartChange() {
  if (m_isNormalState == m_isNormalModel) return;
  // A coarse model at hand needs no load and goes straight to the actor. The fine one is not kept
  // here, so the way back always loads.
  if (!m_isNormalState && m_lowQualityInstanceObject)
    return m_actor->NotifyLodChange(m_lowQualityInstanceObject, false);
  if (m_isNormalState || LowResPath() != NormalResPath())
    m_actor->ModelLoader()->StartLoadLodModel(m_isNormalState ? NormalResPath() : LowResPath(), m_isNormalState,
                                              /*isSync=*/false, /*isBeforeInst=*/false);
}

bool ActorLodController::UpdateIsNormalModel(const Ptr<InstanceObject>& instance, bool isNormal) {
  // Refuses a model when the actor is out of view, when the shown one is already what is wanted,
  // or when the arrival would change nothing. Say the hero goes to 16 m, a coarse load starts, and
  // he is back at 14 m before it ends: wanted and shown are both fine again, and the coarse one is
  // refused.
  if (!m_actor->m_isInView() || m_isNormalModel == m_isNormalState || isNormal == m_isNormalModel) {
    if (isNormal && instance) instance->Recycle();
    if (isNormal) m_actor->ModelLoader()->ClearLod();
    return false;
  }
  m_isNormalModel = isNormal;
  // Unless it stays for the shadow, the actor now gives the coarse one back.
  if (isNormal && !m_enableLowShadow) m_lowQualityInstanceObject = nullptr;
  UpdateLowAnimatorCullingMode();
  return true;
}

void ActorLodController::UpdateLowAnimatorCullingMode() {
  if (m_enableLowShadow && m_lowQualityInstanceObject) KeepLowModelAnimated(m_isNormalModel);
}

/// No camera sees the one that only casts the shadow.
void ActorLodController::KeepLowModelAnimated(bool keep) {
  keep ? m_lowQualityInstanceObject->SetAnimatorCullingModeToAlways()
       : m_lowQualityInstanceObject->RevertAnimatorCullingMode();
  m_actor->ModelLoader()->SetLowModelRendererUpdateWhenOffscreen(keep);
  // Weapons have animators of their own, which must keep running with the body or the shadow's
  // weapon would stand still.
  const auto loader = as<ModelWeaponLoader>(m_actor->ModelLoader());
  if (!loader || !loader->LodWeaponAttach()) return;
  for (const auto& animator : loader->LodWeaponAttach()->m_weaponAnimatorList) {
    if (animator) animator->cullingMode = keep ? CullingMode::AlwaysAnimate : CullingMode::CullUpdateTransforms;
  }
}

void ActorLodController::StopAndPauseLodChange() {
  m_isPauseChange = true;
  if (!m_isNormalModel) m_actor->ModelLoader()->ClearLodLoader();
  // Wanted and shown now agree, so UpdateIsNormalModel turns down a model that still arrives from
  // an earlier load.
  m_isNormalState = m_isNormalModel;
}

// ---- The end

void ActorLodController::OnUnInst() {
  // The one that is shown is the actor's to give back.
  if (m_isNormalModel && m_lowQualityInstanceObject) {
    // Culling goes back to normal before the instance does, so its next user does not get one that
    // animates unseen.
    if (m_enableLowShadow) KeepLowModelAnimated(false);
    m_lowQualityInstanceObject->Recycle();
  }
  m_lowQualityInstanceObject = nullptr;
  // The next model starts out as the fine one, with both flags equal and no change pending.
  m_isNormalModel = m_isNormalState = true;
  m_isPauseChange = false;
}

void ActorLodController::OnDestory() {
  // Runs before the flags are cleared, because it needs the low shadow flag to know whether
  // culling must be reverted.
  OnUnInst();
  m_enableLod = m_enableLowShadow = false;
  Clear();
}

void ActorLodController::Clear() {
  m_normalResPath.clear();
  m_lowResPath.clear();
}

}  // namespace brelm
