#include "actors/GameActorMgrHelper.h"

#include "actors/GameActorMgr.h"
#include "actors/containers/ActorMonsterContainer.h"
#include "actors/containers/ActorViewSightContainer.h"
#include "actors/containers/CacheActorContainer.h"
#include "actors/containers/CommonActorContainer.h"
#include "actors/containers/ControlActorContainer.h"
#include "actors/containers/LockStepActorContainer.h"
#include "actors/containers/NPCActorContainer.h"
#include "actors/containers/TypedActorContainers.h"
#include "actors/creation/ActorCreators.h"
#include "actors/creation/CardCreateHelper.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/CollectionActor.h"
#include "actors/kinds/DropActor.h"
#include "actors/presentation/animation/AnimFrameEvent.h"
#include "actors/presentation/model/ActorInstanceCallbackParam.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "core/events/EventSys.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapDatas.h"
#include "map/MapTools.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "resources/models/SceneActorPrefabInfo.h"
#include "schema/map/map_file.h"
#include "sdk/account/CAccMgr.h"

// What the creation and the destruction of all actors share. The helper's entries for each kind of actor stand beside
// the creator of that kind, in creation/.

namespace brelm {
namespace {

GameActorMgr& registry() { return *GameActorMgr::Instance(); }

bool isToBeShown(const BaseSceneActor& actor) {
  const auto monster = as<CreateMonsterParam>(actor.GetCreateActorParamData());
  return !monster || monster->m_isShow;
}

}  // namespace

void GameActorMgrHelper::Init() {
  EventSys::AddHandler(EEventType::EnableCard, bind(this, &GameActorMgrHelper::OnEnableCard));
  EventSys::AddHandler(EEventType::CardDriveVehicle, bind(this, &GameActorMgrHelper::OnCardDriveVehicle));
  for (const EEventType event : {EEventType::WeaponQianghuaSuccess, EEventType::WeaponSkin_Update}) {
    EventSys::AddHandler(event, bind(this, &GameActorMgrHelper::OnChangeWeaponEffect));
  }
}

void GameActorMgrHelper::Release() {
  EnableStreamLoading = false;
  m_willDestroyList.clear();
  Clear();
  EventSys::RemoveHander(this);
}

void GameActorMgrHelper::Clear() {
  m_waves.clear();
  m_refreshIndex = 0;
  m_currentReqMap = nullptr;
  m_willRecreateList.clear();
}

// ---- Creation

BaseSceneActor* GameActorMgrHelper::FetchFromPool(ActorType actorType, const CreateActorParam& param,
                                                  const Delegate<void(BaseSceneActor*)>& onModel) {
  BaseActorTypeContainer* container = registry().GetActorTypeContainer(actorType);
  if (!container) throw InvalidOperation("No actor can be made while the registry is not running");
  BaseSceneActor* actor = container->GetActorFromPool();
  actor->m_SerialID = param.m_SerialID;
  actor->m_parentRoot = container->GetActorRoot();
  actor->SetLoaderCallBack(onModel, &CreateActorInstanceCallback, &CreateInstanceFailCallBack);
  return actor;
}

bool GameActorMgrHelper::OnCreate(BaseSceneActor* actor, const Ptr<CreateActorParam>& param) {
  const LifePtr<BaseSceneActor> alive = actor;
  if (actor->m_SerialID != 0) registry().commonActorContainer->AddDictActors(actor->m_SerialID, actor);
  registry().lockStepActorContainer->AddFrameActor(actor);
  const bool hasData = guard([&] {
    actor->InitializeActorComponents();
    actor->PreInitData(param);
  });
  if (!hasData) {
    // It goes the way of every actor, but it was nobody: no death is counted.
    actor->UpdateData(nullptr);
    actor->SetState(EnumActorState::EAS_PrepareDestory);
    OnActorDestroy(actor);
    return false;
  }
  actor->NotifyCreate();
  if (alive) File(actor);
  return static_cast<bool>(alive);
}

BaseSceneActor* GameActorMgrHelper::Reinitialize(ActorType actorType, const Ptr<CreateActorParam>& param) {
  const LifePtr<BaseSceneActor> actor = registry().GetActorByID(param->m_SerialID);
  if (!actor || actor->GetSceneActorType() != actorType) return nullptr;
  // A player may leave and come back within one frame.
  std::erase(m_willDestroyList, actor->m_SerialID);
  actor->SetState(actor->gameObject() ? EnumActorState::EAS_CreateGameObject : EnumActorState::EAS_CreateInstance);

  const EnumActorViewType viewType = actor->ActorViewEnumType();
  const bool wasShown = isToBeShown(*actor);
  actor->InitData(param);
  if (!actor) return nullptr;
  registry().monsterActorContainer->KeepSerialID(static_cast<int>(param->m_PrefabID), actor->m_SerialID);
  if (actor->ActorViewEnumType() != viewType || isToBeShown(*actor) != wasShown) {
    Unfile(actor, viewType);
    File(actor);
    if (actor->IsInSight()) registry().actorViewSightContainer->DynamicInitOnCreate(actor, false, isToBeShown(*actor));
  }
  return actor;
}

void GameActorMgrHelper::File(BaseSceneActor* actor) {
  if (!isToBeShown(*actor)) return;
  registry().GetActorTypeContainer(actor->GetSceneActorType())->AddActor(actor);
  registry().actorViewSightContainer->AddViewTypeActor(actor);
}

void GameActorMgrHelper::Unfile(BaseSceneActor* actor, EnumActorViewType viewType) {
  registry().actorViewSightContainer->RemoveViewTypeActor(viewType, actor);
  registry().GetActorTypeContainer(actor->GetSceneActorType())->RemoveActor(actor);
}

// ---- Waves

void GameActorMgrHelper::InitNewMonster(int pass, int batch) {
  m_currentReqMap = MapDatas::Instance()->GetCurrentReqMap();
  m_waves.push_back({pass, batch});
  if (CacheLuaVariable::Shared().m_isForceInView) RefreshNewMonster(INT32_MAX);
}

void GameActorMgrHelper::RefreshNewMonster(int refreshNumPerFrame) {
  // Whatever a new monster sets off may ask for waves or clear them: nothing is remembered across its creation.
  for (int created = 0; created < refreshNumPerFrame && !m_waves.empty();) {
    if (!m_currentReqMap || m_refreshIndex >= m_currentReqMap->m_mapItemList.count()) {
      m_waves.pop_front();
      m_refreshIndex = 0;
      return;
    }
    const Ptr<ReqMapItem> item = m_currentReqMap->m_mapItemList[m_refreshIndex++];
    if (!MonsterCreator::IsOfWave(*item, m_waves.front().pass, m_waves.front().batch)) continue;
    guard([&] { MonsterCreator::InitNewMonster(item); });
    ++created;
  }
}

// ---- Models

void GameActorMgrHelper::DynamicLoadModelCompleteHandle(int64_t serialID, int loaderUniqueID, bool isEarly) {
  (isEarly ? m_loadedFrameShowActorEarlyList : m_loadedFrameShowActorList).add({serialID, loaderUniqueID});
}

void GameActorMgrHelper::ShowLoadCompleteActor() {
  for (int showCount = 0; showCount < SHOW_ACTOR_PER_FRAME;) {
    auto& stack =
        m_loadedFrameShowActorEarlyList.empty() ? m_loadedFrameShowActorList : m_loadedFrameShowActorEarlyList;
    if (stack.empty()) return;
    const LoadModelCompleteParam load = stack.back();
    stack.pop_back();
    // One that nobody waits for any more costs nothing, and does not count.
    if (BaseSceneActor* actor = registry().GetActorByID(load.m_actorSerialID))
      guard([&] { showCount += actor->InitializeInstanceCompleteHandle(load.m_loaderUniqueID, false); });
  }
}

void GameActorMgrHelper::CreateActorInstanceCallback(const Ptr<InstanceObject>& instanceObject,
                                                     const Ptr<Object>& param) {
  const SharedLogic::ForTheView onlySeen;
  const auto load = as<ActorInstanceCallbackParam>(param);
  if (!load || !instanceObject) return;
  const Ptr<InstanceObject> instance = instanceObject;
  const LifePtr<BaseSceneActor> actor = registry().GetActorByID(load->m_ActorSerialID);
  if (!actor || !instance->m_GameObject) return DestroyInstance(instance);
  if (actor->m_ActorInstance) {
    actor->NotifyUnInst();
    ReleaseModel(actor);
  }
  if (!actor->IsDynamicInitComplete()) return DestroyInstance(instance);
  if (!registry().actorViewSightContainer->RefreshCreateSight(actor, *load, instance)) return;

  if (actor && load->m_IsChangePrefab) actor->NotifyAfterChangePrefab();
  if (actor && load->m_createInstanceEndCallBack) load->m_createInstanceEndCallBack(actor);
  const Ptr<SceneObject> model = actor ? actor->gameObject() : nullptr;
  if (!model) return;
  AnimFrameEvent::AddAnimFrameEventeComponent(model, actor);
  // The dust of a hero's steps hangs there.
  if (actor->GetSceneActorType() == ActorType::Player &&
      !ActorTransformCacher::GetTrans(model->transform(), "fxRunRoot"))
    SceneObject::create("fxRunRoot", model->transform());
}

void GameActorMgrHelper::CreateInstanceFailCallBack(const std::string&, const Ptr<Object>& param) {
  const auto load = as<ActorInstanceCallbackParam>(param);
  if (!load) return;
  if (!load->m_prefabInfo) return CreateActorInstanceFailCallback({}, param);
  ResourceMgr::CreateInstanceAsync(load->m_prefabInfo->m_ResourcePath,
                                   InitializeInstanceCallback(&CreateActorInstanceCallback), param,
                                   &CreateActorInstanceFailCallback);
}

void GameActorMgrHelper::CreateActorInstanceFailCallback(const std::string& error, const Ptr<Object>& param) {
  const auto load = as<ActorInstanceCallbackParam>(param);
  const BaseSceneActor* actor = load ? registry().GetActorByID(load->m_ActorSerialID) : nullptr;
  if (!actor) return;
  Log::error(concat(actor->GameObjectName(), " is destroyed: its model cannot be loaded. ", error));
  Instance()->Destroy(actor->m_SerialID);
}

void GameActorMgrHelper::ReleaseModel(BaseSceneActor* actor) {
  const Ptr<InstanceObject> instance = std::exchange(actor->m_ActorInstance, nullptr);
  actor->m_LoadedPrefabID = 0;
  if (!instance) return;
  registry().commonActorContainer->RemoveObjToActorMap(instance->m_GameObject);
  DestroyInstance(instance);
}

void GameActorMgrHelper::DestroyInstance(const Ptr<InstanceObject>& instanceObject) {
  ResourceMgr::DestroyInstance(instanceObject);
}

// ---- Destruction

void GameActorMgrHelper::Destroy(int64_t ID, bool isImmediate) {
  BaseSceneActor* actor = registry().GetActorByID(ID);
  if (!actor) return;
  if (isImmediate) return OnActorDestroy(actor);
  actor->SetState(EnumActorState::EAS_PrepareDestory);
  m_willDestroyList.add(ID);
}

void GameActorMgrHelper::DestroyControlActor() { OnActorDestroy(registry().GetHero()); }

void GameActorMgrHelper::OnActorDestroy(BaseSceneActor* actor) {
  if (!actor || actor->GetState() == EnumActorState::EAS_HasDestory || m_beingDestroyed.contains(actor)) return;
  GameActorMgr& actors = registry();
  auto* fighter = dynamic_cast<SceneActor*>(actor);
  const int64_t serialID = actor->m_SerialID;
  m_beingDestroyed.add(actor);
  actor->SetState(EnumActorState::EAS_PrepareDestory);

  actors.actorViewSightContainer->RemoveViewTypeActor(actor->ActorViewEnumType(), actor);
  actors.dropActorContainer->RemoveDropActorList(fighter);
  actors.lockStepActorContainer->RemoveFrameActor(actor);
  if (actors.GetActorByID(serialID) == actor) {
    actors.commonActorContainer->RemoveActorByID(serialID);
    // The id may be somebody else's before the update ends.
    std::erase(m_willDestroyList, serialID);
  }
  actors.commonActorContainer->AddDeadActor(actor);
  guard([&] { actor->NotifyDestory(); });

  if (const SharedLogic::ForTheView onlyHere; actors.GetHero() == actor) actors.ClearActor();
  actors.RemoveCurrentBossList(fighter);
  actors.cacheActorContainer->RemoveCacheActorBySerialID(serialID);
  guard([&] { ReleaseModel(actor); });
  BaseActorTypeContainer& container = *actors.GetActorTypeContainer(actor->GetSceneActorType());
  container.RemoveActor(actor);
  container.StoreActor(actor);
  m_beingDestroyed.remove(actor);
}

void GameActorMgrHelper::RecreateLater(CollectionActor* collection) { m_willRecreateList.add(collection); }

void GameActorMgrHelper::ClearWillDestroyActorList() {
  while (!m_willDestroyList.empty()) {
    const int64_t serialID = m_willDestroyList.front();
    m_willDestroyList.removeAt(0);
    Destroy(serialID, true);
  }
  if (m_willRecreateList.empty()) return;
  for (const LifePtr<CollectionActor>& collection : std::exchange(m_willRecreateList, {})) {
    const auto param = collection ? as<CreateCollectionParam>(collection->GetCreateActorParamData()) : nullptr;
    if (!param) continue;
    OnActorDestroy(collection);
    guard([&] { CollectionCreator::CreateCollection(param, true); });
  }
}

// ---- Cards that come and go in a battle

void GameActorMgrHelper::ControllActorEnter(SceneActor* actor, bool isPlay) {
  registry().controlActorContainer->ControllActorEnter(actor, isPlay);
}

bool GameActorMgrHelper::CheckIsHeroCard(int64_t lgRID) { return lgRID == CAccMgr::Instance()->RID; }

void GameActorMgrHelper::InitAssistNPC() { registry().npcActorContainer->InitAssistNPC(); }

void GameActorMgrHelper::OnEnableCard(const Ptr<Object>& card, const Ptr<Object>& enable) {
  const auto actor = as<SceneActor>(card);
  if (!actor || !enable || actor->GetState() == EnumActorState::EAS_HasDestory) return;
  const bool isOn = toInt64(enable) != 0;
  if (isOn && !actor->IsInSight()) {
    actor->NotifyInSight();
    actor->SetAcotrForceHide(false);
  } else if (!isOn && actor->IsInSight()) {
    actor->SetAcotrForceHide(true);
    actor->NotifyOutSight();
  }
  if (const auto hero = as<CardActor>(actor)) hero->ActorEnter(isOn);
  if (!isOn && actor != registry().GetHero()) actor->SetPosition(CardCreateHelper::GetInactiveCardPos());
}

void GameActorMgrHelper::OnCardDriveVehicle(const Ptr<Object>& card, const Ptr<Object>& isDriving) {
  if (const auto actor = as<BaseSceneActor>(card); actor && isDriving)
    actor->SetAcotrForceHide(toInt64(isDriving) != 0);
}

void GameActorMgrHelper::OnChangeWeaponEffect(const Ptr<Object>&, const Ptr<Object>&) {
  MapTools::UpdateMainPlayModel();
}

}  // namespace brelm
