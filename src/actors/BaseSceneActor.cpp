#include "actors/BaseSceneActor.h"

#include <functional>

#include "actors/GameActorMgr.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/states/machines/ActorStateMachineComponent.h"
#include "core/events/EventSys.h"
#include "core/time/LockStep.h"
#include "lua/CacheLuaVariable.h"
#include "resources/models/BaseModelLoader.h"

// An actor's life, from its parameters to its destruction.

namespace brelm {
namespace {

/// Actors that are made together begin with different amounts of time on their hands: 0.1 seconds, 0.2, and so on.
struct FrameScatter {
  static constexpr int m_updateRate = 50;
  VInt Next() { return VInt(static_cast<float>(++m_framScatter % m_updateRate) * 0.1f); }

  int m_framScatter = 0;
};

}  // namespace

BaseSceneActor::BaseSceneActor() = default;
BaseSceneActor::~BaseSceneActor() = default;

// ---- Identity and data

bool BaseSceneActor::IsRobot() const { return _actorParam && _actorParam->m_isRobot; }

const std::string& BaseSceneActor::GameObjectName() const {
  if (m_gameObjectName.empty()) m_gameObjectName = concat(name, "_", m_SerialID);
  return m_gameObjectName;
}

void BaseSceneActor::UpdateData(const Ptr<CreateActorParam>& param) {
  m_creatureData = param ? param->m_creatureData : nullptr;
  m_monsterData = as<MonsterData>(m_creatureData);
  _actorParam = param;
}

void BaseSceneActor::SetData(const Ptr<CreateActorParam>& param) {
  UpdateData(param);
  m_modelLoader->m_data = param;
}

int32_t BaseSceneActor::GetFrameRandom() const {
  const auto id = static_cast<int32_t>(m_uniqueID);
  return GameActorMgr::Instance()->m_gameFrame + (m_uniqueID >= 1 ? id : -id);
}

bool BaseSceneActor::IsInFightScene() { return !CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY); }

// ---- Telling the components

template <class Operation>
void BaseSceneActor::Tell(const Components& list, Operation operation) {
  const uint32_t life = lifeNumber();
  for (const Ptr<ActorComponent>& component : walk(list)) {
    if (lifeNumber() != life) return;
    std::invoke(operation, *component);
  }
}

void BaseSceneActor::TellOfEnd(const Components& list, void (ActorComponent::*operation)()) {
  Tell(list, [&](ActorComponent& component) { guard([&] { (component.*operation)(); }); });
}

void BaseSceneActor::ClearAllActorComponentEvents() { m_ActorComponentEventRouter.Clear(false); }
void BaseSceneActor::ClearAllActorComponentDynamicEvents() { m_ActorComponentEventRouter.Clear(true); }

void BaseSceneActor::NotifyAfterChangePrefab() {
  Tell(m_ActorComponentList, &ActorComponent::OnAfterChangePrefab);
  Tell(m_displayActorComponentList, &ActorComponent::OnAfterChangePrefab);
}

void BaseSceneActor::OnChangeCamp(int oldCamp) {
  const auto change = [oldCamp](ActorComponent& component) { component.OnChangeCamp(oldCamp); };
  Tell(m_ActorComponentList, change);
  Tell(m_displayActorComponentList, change);
}

// ---- Creation

void BaseSceneActor::Init() {
  InitAddActorComponent();
  InitOthersParam();
}

void BaseSceneActor::ResetLife() { static_cast<ActorLife&>(*this) = ActorLife(); }

void BaseSceneActor::InitializeActorComponents() { Tell(m_ActorComponentList, &ActorComponent::Initialize); }

void BaseSceneActor::PreInitData(const Ptr<CreateActorParam>& param) {
  m_SerialID = param->m_SerialID;
  m_modelLoader->m_CurrentPrefabID = param->m_PrefabID;
  SetData(param);
  const VInt headStart = processState<FrameScatter>().Next();
  if (!LockStep::IsOn()) m_LowFreqCurrentTime = headStart;
  m_needRefreshView = param->m_isShow;
  InitActorComponentData(param);
}

void BaseSceneActor::InitActorComponentData(const Ptr<CreateActorParam>& param) {
  Tell(m_ActorComponentList, [&](ActorComponent& component) { component.InitData(param); });
  Tell(m_ActorComponentList, &ActorComponent::OnStartLogic);
}

void BaseSceneActor::NotifyCreate() {
  m_state = EnumActorState::EAS_CreateInstance;
  EventSys::AddEventNow(EEventType::ActorCreate, this);
}

void BaseSceneActor::InitData(const Ptr<CreateActorParam>& param) {
  const LifePtr<BaseSceneActor> alive = this;
  EventSys::AddEventNow(EEventType::ActorDestroy, this);
  if (!alive) return;
  PreInitData(param);
  EventSys::AddEventNow(EEventType::ActorCreate, this);
}

// ---- The display side

void BaseSceneActor::DynamicInit(bool isDynamic) {
  const Ptr<CreateActorParam> param = _actorParam;
  if (!param) return;
  if (!std::exchange(m_isDynamicInitComplete, true)) {
    AllSceneDisplayAddActorComponent();
    if (IsInFightScene()) FightDisplayAddActorComponent();
    AddDisplayActorComponentWithData();
    if (LockStep::IsOn()) m_timeBeforeDisplay = m_LogicLowFreqCurrentTime;
    Tell(m_displayActorComponentList, &ActorComponent::Initialize);
    DisplayInitData(param);
  }
  if (m_isDynamicInitComplete && !std::exchange(m_isLoadedModel, true)) StartLoadModel(isDynamic);
}

void BaseSceneActor::DisplayInitData(const Ptr<CreateActorParam>& param) {
  Tell(m_displayActorComponentList, [&](ActorComponent& component) { component.InitData(param); });
  if (!m_isDynamicInitComplete) return;
  BeforeOnStartLogicHandle(param);
  Tell(m_displayActorComponentList, &ActorComponent::OnStartLogic);
}

void BaseSceneActor::InitViewLayer(int defaultLayer) {
  if (!viewComponent) return;
  viewComponent->InitDefaultLayer(defaultLayer);
  viewComponent->SetLayer(ActorDisplayComponent::GetHideLayer());
}

void BaseSceneActor::NotifyInst() {
  // One who waits for his destruction is not reprieved by a model.
  if (m_state != EnumActorState::EAS_PrepareDestory) m_state = EnumActorState::EAS_CreateGameObject;
  viewComponent->OnActorInst();
  SetIsInView(true);
  viewComponent->OnActorAfterInst();
  EventSys::AddEventNow(EEventType::ActorInst, this);
  if (!m_isInView()) return;
  if (IsForceHide()) {
    SetActorForceHideHandle(true);
  } else {
    viewComponent->HideActor(true);
  }
}

void BaseSceneActor::NotifyUnInst() {
  SetIsInView(false);
  if (m_state != EnumActorState::EAS_PrepareDestory) m_state = EnumActorState::EAS_CreateInstance;
  if (viewComponent) {
    viewComponent->HideActor(false);
    viewComponent->OnActorUnInst();
  }
  m_modelLoader->NotifyUnInst();
}

void BaseSceneActor::StoreDisplayActorComponent() {
  if (_actorParam && moveComponent) {
    _actorParam->m_position = GetLogicPosition().vec3();
    _actorParam->m_rotation = GetLogicEulerAngel().vec3();
  }
  m_isLoadedModel = m_isDynamicInitComplete = false;
  // Whoever hears of it may destroy the actor; what follows would then befall the next one.
  const LifePtr<BaseSceneActor> alive = this;
  NotifyUnInst();
  if (!alive) return;
  m_LoadedPrefabID = 0;
  TellOfEnd(m_displayActorComponentList, &ActorComponent::OnActorDestory);
  if (!alive) return;
  ClearAllActorComponentDynamicEvents();
  TellOfEnd(m_displayActorComponentList, &ActorComponent::UnInitialize);
  if (alive) StoreDisplayActorComponentHandle();
}

void BaseSceneActor::StoreDisplayActorComponentHandle() {
  for (const Ptr<ActorComponent>& component : walk(m_displayActorComponentList)) StoreActorComponent(component);
  m_displayActorComponentList.clear();
  moveComponent = nullptr;
  viewComponent = nullptr;
  StateMachineComponent = nullptr;
}

// ---- Sight

void BaseSceneActor::NotifyInSight() {
  if (LockStep::IsLogging()) {
    const auto* card = dynamic_cast<const CardActor*>(this);
    LockStep::Log(m_uniqueID, " InSight ", name, card ? concat(" cardID:", card->m_cardID, " rid:", card->Rid()) : "");
  }
  m_isInSight = true;
  if (!gameObject()) DynamicInit(true);
  // A model that was there at once may have been refused, or its observers may have destroyed the actor.
  if (m_isInSight) BaseSceneActorInSightHandle();
}

void BaseSceneActor::BaseSceneActorInSightHandle() {
  const LifePtr<BaseSceneActor> alive = this;
  EventSys::AddEventNow(EEventType::ActorInSight, this);
  if (alive) OnActorInSight();
}

void BaseSceneActor::OnActorInSight() {
  Tell(m_ActorComponentList, &ActorComponent::OnActorInSight);
  Tell(m_displayActorComponentList, &ActorComponent::OnActorInSight);
}

void BaseSceneActor::NotifyOutSight() {
  m_isInSight = m_isPendant = false;
  OnActorOutSight();
  EventSys::AddEventNow(EEventType::ActorOutSight, this);
}

void BaseSceneActor::OnActorOutSight() {
  TellOfEnd(m_ActorComponentList, &ActorComponent::OnActorOutSight);
  TellOfEnd(m_displayActorComponentList, &ActorComponent::OnActorOutSight);
}

// ---- Destruction. Whatever fails on the way, the actor gets to the end of it.

void BaseSceneActor::NotifyDestory() {
  guard([this] { NotifyOutSight(); });
  guard([this] { NotifyUnInst(); });
  m_LoadedPrefabID = 0;
  m_modelLoader->NotifyDestory();

  const auto tellBoth = [this](void (ActorComponent::*operation)()) {
    TellOfEnd(m_ActorComponentList, operation);
    TellOfEnd(m_displayActorComponentList, operation);
  };
  tellBoth(&ActorComponent::OnActorDestory);
  ClearAllActorComponentEvents();
  tellBoth(&ActorComponent::UnInitialize);
  tellBoth(&ActorComponent::OnlyWhenActorDestory);
  StoreDisplayActorComponentHandle();
  // The standing components stay with the object, but their timers and loads are over.
  for (const Ptr<ActorComponent>& component : m_ActorComponentList) component->endLife();
  EventSys::AddEventNow(EEventType::ActorDestroy, this);

  m_state = EnumActorState::EAS_HasDestory;
  m_isLoadedModel = m_isDynamicInitComplete = false;
  m_parentRoot = nullptr;
  m_behaviorTree = nullptr;
  UpdateData(nullptr);
}

void BaseSceneActor::Dismantle() {
  ClearAllActorComponentEvents();
  ResetLife();
  m_ActorComponentList.clear();
  m_displayActorComponentList.clear();
  moveComponent = nullptr;
  viewComponent = nullptr;
  StateMachineComponent = nullptr;
  m_modelLoader = nullptr;
  m_lodController = nullptr;
}

}  // namespace brelm
