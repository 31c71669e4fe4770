#include "battle/display/ShowActorBaseRule.h"
#include "actors/containers/BaseActorTypeContainer.h"
#include "battle/Fight.h"
#include "battle/display/ShowOptimizeSys.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"
#include "view/camera/follow/FollowCamera.h"

namespace brelm {

namespace {

constexpr int kSectorAngle = 2000161, kHeightAngle = 2000163;

/// True when the walk has done enough for this frame.
bool prefetchIfNear(BaseSceneActor& actor, const Vector3& viewer, float period, const ActorManagePolicy& policy) {
  if (actor.IsInSight() || actor.m_isHero() || !actor.m_NeedRefreshScene) return false;
  float& waited = actor.m_LastRefreshSceneTime;
  waited += Clock::delta();
  if (waited <= period) return false;
  waited = period > 0 ? std::fmod(waited, period) : 0;
  actor.RefreshDistSign(viewer);
  bool needsNextFrame = false;
  return actor.m_DistHeroSq < policy.m_AssetPrepareRadiusSQ &&
         (actor.PrefetchResource(needsNextFrame) || needsNextFrame);
}

}  // namespace

void ShowActorBaseRule::InitParams() {
  m_heightViewAngle = ConstantsData::GetValue(kHeightAngle);
  InitHeightParam();
  InitSectorViewRadius();
  m_sectorViewAngle = ConstantsData::GetValue(kSectorAngle);
  UpdateQualitySetHandle();
}

void ShowActorBaseRule::UpdateQualitySetHandle() {
  m_maxShowActorNum = ShowOptimizeSys::Shared().MaxShowActorNum;
  m_sectorViewRadiusInCurrentScene = m_sectorViewRadius * ShowOptimizeSys::Instance()->SightRadiusScale;
}

void ShowActorBaseRule::Init(ActorViewLists& inView, ActorViewLists& ready, ActorViewLists& viewTyped,
                             const ActorPolicies& policies, ActorViewLists& temporary,
                             const DestroyOnlyGameObjectDelegate& destroyDisplay) {
  ShowActorRuleInterface::Init(inView, ready, viewTyped, policies, temporary, destroyDisplay);
  m_readyViewActors = &ready;
  m_Policies = &policies;
  m_DestroyOnlyDisplayObject = destroyDisplay;
}

void ShowActorBaseRule::Clear() {
  ShowActorRuleInterface::Clear();
  m_readyViewActors = nullptr;
  m_Policies = nullptr;
  m_DestroyOnlyDisplayObject = nullptr;
  m_monsterViewTypedStart = m_monsterReadyStart = m_LastTraversEnumIndex = 0;
  m_LastCurTypeActorIndex = -1;
}

// ---- The lists

bool ShowActorBaseRule::ReadyViewActorsAdd(EnumActorViewType type, BaseSceneActor* actor) {
  if (actor->ActorIsInReadyList()) return false;
  actor->AddInReadyFlag();
  (*m_readyViewActors)[type].add(actor);
  return true;
}

bool ShowActorBaseRule::ReadyViewActorsRemove(EnumActorViewType type, BaseSceneActor* actor) {
  if (!actor->ActorIsInReadyList()) return false;
  actor->RemoveInReadyFlag();
  return (*m_readyViewActors)[type].remove(actor);
}

bool ShowActorBaseRule::AddActorToInViewActorsAndRemoveFromReady(EnumActorViewType type, BaseSceneActor* actor) {
  const bool isAdded = InViewActorsAdd(type, actor);
  ReadyViewActorsRemove(type, actor);
  return isAdded;
}

bool ShowActorBaseRule::RemoveActorFromInViewAndReady(EnumActorViewType type, BaseSceneActor* actor) {
  const bool wasInView = RemoveActorFromInViewActors(type, actor);
  return ReadyViewActorsRemove(type, actor) || wasInView;
}

void ShowActorBaseRule::ActorAddToViewAndInSight(EnumActorViewType type, BaseSceneActor* actor) {
  AddActorToInViewActorsAndRemoveFromReady(type, actor);
  actor->NotifyInSight();
}

bool ShowActorBaseRule::ActorRemoveFromViewAndDestory(EnumActorViewType type, BaseSceneActor* actor) {
  if (!RemoveActorFromInViewActors(type, actor)) return false;
  actor->NotifyOutSight();
  m_DestroyOnlyDisplayObject(actor);
  return true;
}

ShowActorBaseRule::Actors ShowActorBaseRule::NextWindow(const Actors& actors, int& start, int size) {
  const int first = std::min(start, actors.count()), last = std::min(start + size, actors.count());
  start = start + size <= actors.count() ? start + size : 0;
  return {actors.begin() + first, actors.begin() + last};
}

// ---- The camera

void ShowActorBaseRule::SetCameraQua() {
  const Ptr<Transform>& camera = FollowCamera::Shared().m_currentTrans;
  if (!camera) return;
  m_tempCameraQua = camera->rotation();
  m_tempCameraVec = camera->position();
}

float ShowActorBaseRule::AllowedViewAngle(float distanceSq) const {
  const float half = (m_sectorLargeViewAngle - m_sectorViewAngle) * 0.5f;
  const auto narrowed = [&](float from, float to) {
    return half * std::clamp((distanceSq - from) / (to - from), 0.f, 1.f);
  };
  return m_sectorLargeViewAngle - narrowed(m_sectorMinDis, m_sectorMiddleDis) -
         narrowed(m_sectorMiddleDis, m_sectorMaxDis);
}

ActorViewType ShowActorBaseRule::CheckViewAngleInSight(const BaseSceneActor& actor, const Vector3& viewer) const {
  const Vector3 offset = actor.GetViewPosition() - viewer;
  if (offset == Vector3::zero) return ActorViewType::InView;
  const float angle = AngleFromCamera(offset);
  if (actor.m_DistHeroSq > m_sectorMinDis && angle > AllowedViewAngle(actor.m_DistHeroSq))
    return ActorViewType::InSightButNotInView;
  return CheckViewHeightAngle(offset.y, angle);
}

ActorViewType ShowActorBaseRule::CheckViewHeightAngle(float height, float angle) const {
  return !CheckHeightDifference(height) || angle < m_heightViewAngle ? ActorViewType::InView
                                                                     : ActorViewType::InSightButNotInView;
}

// ---- A step

bool ShowActorBaseRule::IsInAction(const BaseSceneActor& actor) {
  const auto* one = dynamic_cast<const SceneActor*>(&actor);
  return one && (one->StateType & (ActorStateType::Skill | ActorStateType::Damage | ActorStateType::Dead));
}

void ShowActorBaseRule::UpdateInViewActors() {
  const int count = GetInViewActorsNum();
  if (count > m_maxShowActorNum) return HandleMoreViewActor(count);
  SetCameraQua();
  UpdateInViewActorsHandle(count);
}

void ShowActorBaseRule::UpdateActorShowStateHandle(BaseSceneActor& actor, const Vector3& viewer) {
  if (actor.m_isMyCard || actor.IsShowInBack()) return;
  const ActorViewType seen =
      actor.viewType == ActorViewType::InSight ? CheckViewAngleInSight(actor, viewer) : actor.viewType;
  seen == ActorViewType::InView ? actor.SetActorHide(true) : SetActorHide(actor);
}

void ShowActorBaseRule::PrefetchResource() {
  const SharedLogic::ForTheView onlyLoaded;
  const Vector3 viewer = Fight::Actors().GetControlActorViewPos();
  for (int& kind = m_LastTraversEnumIndex; kind < static_cast<int>(ActorType::Count); ++kind) {
    const BaseActorTypeContainer& container = *Fight::Actors().GetActorTypeContainer(static_cast<ActorType>(kind));
    const Actors& actors = container.GetActorList();
    while (++m_LastCurTypeActorIndex < actors.count()) {
      if (prefetchIfNear(*actors[m_LastCurTypeActorIndex], viewer, container.ActorUpdateTime, *(*m_Policies)[kind]))
        return;
    }
    m_LastCurTypeActorIndex = -1;
  }
  m_LastTraversEnumIndex = 0;
}

}  // namespace brelm
