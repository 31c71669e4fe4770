#include "actors/containers/ActorViewSightContainer.h"

#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/LockStepRoles.h"
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/containers/BaseActorTypeContainer.h"
#include "actors/containers/CacheActorContainer.h"
#include "actors/containers/CommonActorContainer.h"
#include "actors/creation/ActorBuilders.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/model/ActorInstanceCallbackParam.h"
#include "battle/FightType.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "battle/display/ShowActorRuleInterface.h"
#include "core/systems/SystemManager.h"
#include "core/time/LockStep.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "resources/instances/InstanceObject.h"

namespace brelm {

ActorViewSightContainer::ActorViewSightContainer() = default;
ActorViewSightContainer::~ActorViewSightContainer() = default;

void ActorViewSightContainer::Init() {
  for (int type = 0; type < static_cast<int>(ActorType::Count); ++type) {
    BaseActorTypeContainer* container = GameActorMgr::Instance()->GetActorTypeContainer(static_cast<ActorType>(type));
    m_Policies[type] = container ? &container->GetTypePolicy() : nullptr;
  }
  using enum ShowActorRuleEnum;
  for (const auto kind : {MainCity, Single, SingleAllInSight, CommonLockStep, FivePlayer})
    m_showActorRuleDic[kind] = ShowActorRuleInterface::Create(kind);
  SetCurrentSceneShowActorRule();
  SystemManager::Instance()->RegisterLateUpdate(bind(this, &ActorViewSightContainer::SyncViewPositionAndRotation));
  SystemManager::Instance()->RegisterUpdateEnd(bind(this, &ActorViewSightContainer::UpdateEnd));
}

void ActorViewSightContainer::Clear() {
  for (ActorViewLists* lists : {&m_InViewActors, &m_readyViewActors, &m_ViewTypedActors}) {
    for (List<BaseSceneActor*>& actors : *lists) actors.clear();
  }
  // A pause that was meant for the last scene would differ between the clients of the next battle.
  m_viewStopUpdateTime = VInt::zero;
}

void ActorViewSightContainer::Dispose() {
  SystemManager::Instance()->UnRegisterLateUpdate(bind(this, &ActorViewSightContainer::SyncViewPositionAndRotation));
  SystemManager::Instance()->UnRegisterUpdateEnd(bind(this, &ActorViewSightContainer::UpdateEnd));
  if (m_showActorRule) m_showActorRule->Clear();
}

// ---- The rule

ShowActorRuleEnum ActorViewSightContainer::GetCurrentSceneShowActorRuleType() {
  const auto isOn = [](MapKind kind) { return CacheLuaVariable::GetMapTypeState(kind); };
  if (LockStep::IsOn())
    return isOn(MapKind::TEAMPVE_MJ) ? ShowActorRuleEnum::FivePlayer : ShowActorRuleEnum::CommonLockStep;
  if (isOn(MapKind::MAINCITY)) return ShowActorRuleEnum::MainCity;
  const bool seesAll = isOn(MapKind::BAIHUA) || isOn(MapKind::FREE_PRACTICE) || isOn(MapKind::ARENA);
  return seesAll ? ShowActorRuleEnum::SingleAllInSight : ShowActorRuleEnum::Single;
}

void ActorViewSightContainer::SetCurrentSceneShowActorRule() {
  if (m_showActorRule) m_showActorRule->Clear();
  m_showActorRule = m_showActorRuleDic[GetCurrentSceneShowActorRuleType()];
  m_showActorRule->Init(m_InViewActors, m_readyViewActors, m_ViewTypedActors, m_Policies, tempRemoveList,
                        &DestroyOnlyGameObject);
  m_showActorRule->UpdateQualitySet();
  m_isLockStep = LockStep::IsOn();
  m_isLockStepMultiPlayerGame = m_isLockStep && !CacheLuaVariable::Shared().m_isForceInView;
}

void ActorViewSightContainer::SetPolicy(ActorType type, float sightR, float instR, float prepareR) {
  if (type > ActorType::None && type < ActorType::Count && m_Policies[type])
    m_Policies[type]->Set(sightR, instR, prepareR);
}

void ActorViewSightContainer::SetScenePolicy(int fightType, bool isShow) {
  if (!isShow) return SetScenePolicy(25.f);
  if (fightType == static_cast<int>(FightType::TYPE_BaiHua)) SetPolicy(ActorType::NPC, 250, 350, 500);
}

void ActorViewSightContainer::SetScenePolicy(float sightValue) { SetPolicy(ActorType::NPC, sightValue, 35, 80); }

void ActorViewSightContainer::ShowSpecifiedActors(const List<SceneActor*>& showList, float time) {
  m_viewStopUpdateTime = VInt(time);
  for (const LifePtr<SceneActor>& actor : List<LifePtr<SceneActor>>(showList.begin(), showList.end())) {
    if (!actor || actor->IsInSight()) continue;
    // Listed first: a model that is there at once is only kept for an actor in the list.
    m_showActorRule->AddActorToInViewActorsAndRemoveFromReady(actor->ActorViewEnumType(), actor);
    actor->NotifyInSight();
  }
}

void ActorViewSightContainer::AddPlayer(CardActor* player) {
  if (m_showActorRule) m_showActorRule->AddPlayer(player);
}

float ActorViewSightContainer::SectorViewRadius() const { return m_showActorRule->SectorViewRadius(); }

bool ActorViewSightContainer::CheckHeightDifference(float dis) const {
  return m_showActorRule->CheckHeightDifference(dis);
}

// ---- The frame

template <class Visit>
void ActorViewSightContainer::Pass(const ActorViewLists& lists, Visit visit) {
  // Taken out of the field, in case an actor brings about another pass.
  auto walked = std::move(m_walked);
  for (const List<BaseSceneActor*>& actors : lists) {
    walked.clear();
    for (BaseSceneActor* actor : actors) walked.emplace_back(actor, actor->lifeNumber());
    for (const auto& entry : walked) {
      if (entry.first->lifeNumber() == entry.second) guard([&] { visit(*entry.first); });
    }
  }
  m_walked = std::move(walked);
}

void ActorViewSightContainer::UpdateActor(uint32_t updateFlag, VInt time) {
  const bool needUpdate = updateFlag & GameActorMgr::kUpdateView;
  const bool needUpdateLogic = updateFlag & GameActorMgr::kUpdateLogic;
  RefreshView(needUpdateLogic, time);
  Pass(m_ViewTypedActors, [&](BaseSceneActor& actor) {
    if (!m_isLockStep) {
      actor.UpdatSceneActor(needUpdate, needUpdateLogic, time);
    } else if (actor.IsInSight()) {
      actor.UpdateLockStepSceneActor(needUpdate, needUpdateLogic, time);
    }
  });
}

void ActorViewSightContainer::RefreshView(bool needUpdateLogic, VInt time) {
  if (m_viewStopUpdateTime > VInt::zero) {
    if (needUpdateLogic || !m_isLockStep) m_viewStopUpdateTime = std::max(m_viewStopUpdateTime - time, VInt::zero);
    return;
  }
  if (SceneActorShowCtrlSys::Instance()->GetIsBossComingState()) return;
  if (needUpdateLogic || !m_isLockStepMultiPlayerGame) guard([this] { m_showActorRule->Update(); });
}

void ActorViewSightContainer::SyncViewPositionAndRotation() {
  if (LockStepNetMsgLogic::IsInStartingPhase()) return;
  Pass(m_InViewActors, [](BaseSceneActor& actor) {
    if (!actor.moveComponent) return;
    if (actor.m_isInView() && (actor.m_isPendant || actor.GetSceneActorType() == ActorType::Drop)) {
      actor.moveComponent->SyncViewPositionAndRotation();
    } else {
      // A routine or a load may have placed it since the end of the update; that must not be forgotten unseen.
      if (actor.m_isInView()) actor.viewComponent->SyncTransformPositionAndRotation();
      actor.moveComponent->ResetPositionAndRotationChanged();
    }
    // Every class of actors is a SceneActor.
    if (const auto& controller = static_cast<SceneActor&>(actor).m_ActorController) controller->ApplyLateUpdate();
  });
}

void ActorViewSightContainer::UpdateEnd() {
  if (LockStepNetMsgLogic::IsInStartingPhase()) return;
  Pass(m_InViewActors, [](BaseSceneActor& actor) {
    if (actor.m_isInView()) actor.viewComponent->SyncTransformPositionAndRotation();
  });
}

// ---- Coming and going

void ActorViewSightContainer::AddViewTypeActor(BaseSceneActor* actor) {
  List<BaseSceneActor*>& actors = m_ViewTypedActors[actor->ActorViewEnumType()];
  if (!LockStep::IsOn()) return actors.add(actor);
  actors.insert(std::ranges::upper_bound(actors, actor->m_uniqueID, std::less(), &BaseSceneActor::m_uniqueID), actor);
}

void ActorViewSightContainer::RemoveViewTypeActor(EnumActorViewType type, BaseSceneActor* actor) {
  m_showActorRule->RemoveActorFromInViewAndReady(type, actor);
  m_ViewTypedActors[type].remove(actor);
}

void ActorViewSightContainer::DynamicInitOnCreate(BaseSceneActor* actor, bool isDynamic, bool isShow) {
  const LifePtr<BaseSceneActor> alive = actor;
  if (isShow) m_showActorRule->AddActorToInViewActors(actor->ActorViewEnumType(), actor);
  actor->DynamicInit(isDynamic);
  if (isShow && alive && !actor->IsInSight()) actor->NotifyInSight();
}

bool ActorViewSightContainer::RefreshCreateSight(BaseSceneActor* actor, const ActorInstanceCallbackParam& actorParam,
                                                 const Ptr<InstanceObject>& instanceObject) {
  const LifePtr<BaseSceneActor> alive = actor;
  if (actorParam.m_isShow && !LockStepRoles::IsHeroHere(actor) && !actor->ActorIsInViewList()) {
    actor->NotifyOutSight();
    if (alive) DestroyOnlyGameObject(actor);
    GameActorMgrHelper::DestroyInstance(instanceObject);
    return false;
  }
  actor->SetActorInstanceByInst(instanceObject);
  if (actorParam.m_ActorBuilder) actorParam.m_ActorBuilder->Build(actor);
  if (actorParam.m_createInstanceCallBack) actorParam.m_createInstanceCallBack(actor);
  if (!alive) return false;
  const Ptr<SceneObject>& root = actorParam.m_ActorRootGameObj;
  actor->SetActorGameObjectParent(root ? root->transform() : nullptr);
  GameActorMgr::Instance()->commonActorContainer->AddObjToActorMap(actor->gameObject(), actor);
  actor->NotifyInst();
  if (alive && !actorParam.m_isShow) actor->SetAcotrForceHide(true);
  return true;
}

void ActorViewSightContainer::DestroyOnlyGameObject(BaseSceneActor* actor) {
  actor->StoreDisplayActorComponent();
  GameActorMgrHelper::ReleaseModel(actor);
}

// ---- Questions

const List<BaseSceneActor*>& ActorViewSightContainer::GetSceneActorsByViewType(EnumActorViewType type) const {
  static const List<BaseSceneActor*> kNobody;
  return type >= EnumActorViewType::Boss && type < EnumActorViewType::NUM ? m_ViewTypedActors[type] : kNobody;
}

BaseSceneActor* ActorViewSightContainer::GetMonsterAround(float distance, const List<int>* idList,
                                                          const List<int>& typeList) const {
  for (int type = 0; type < static_cast<int>(EnumActorViewType::NUM); ++type) {
    if (!typeList.contains(type)) continue;
    if (auto* actor = GetViewActorByType(static_cast<EnumActorViewType>(type), distance, idList)) return actor;
  }
  return nullptr;
}

BaseSceneActor* ActorViewSightContainer::GetViewActorByType(EnumActorViewType viewType, float distance,
                                                            const List<int>* idList) const {
  for (BaseSceneActor* actor : m_InViewActors[viewType]) {
    const Ptr<MonsterData>& data = actor->GetMonsterData();
    if (!data || !actor->CanExecuteLogic() || (idList && !idList->contains(data->m_ID))) continue;
    // A distance of 0 has not been measured yet.
    if (actor->m_DistHeroSq > 0 && actor->m_DistHeroSq <= distance * distance) return actor;
  }
  return nullptr;
}

}  // namespace brelm
