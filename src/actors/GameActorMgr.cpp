#include "actors/GameActorMgr.h"

#include "actors/GameActorMgrHelper.h"
#include "actors/containers/ActorCampStrategyContainer.h"
#include "actors/containers/ActorMonsterContainer.h"
#include "actors/containers/ActorViewSightContainer.h"
#include "actors/containers/CacheActorContainer.h"
#include "actors/containers/CommonActorContainer.h"
#include "actors/containers/ControlActorContainer.h"
#include "actors/containers/LockStepActorContainer.h"
#include "actors/containers/NPCActorContainer.h"
#include "actors/containers/TypedActorContainers.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CollectionActor.h"
#include "actors/presentation/animation/AnimationClipManager.h"
#include "ai/BehaviorUpdateManager.h"
#include "battle/teams/BattleContextMgr.h"
#include "battle/teams/BattleTeamMgr.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/start/GameInitializeMgr.h"
#include "core/time/GameTime.h"
#include "core/time/LockStep.h"
#include "engine/scene/Clock.h"
#include "lua/CSCallLua.h"
#include "lua/CacheLuaVariable.h"
#include "map/SceneDataCenter.h"
#include "net/lockstep/LockStepBattleField.h"
#include "net/lockstep/LockStepManager.h"
#include "schema/tables/npcs.h"
#include "schema/tables/shared_records.h"
#include "tables/TableLoader.h"
#include "ui/hud/HeadObjectSys.h"
#include "view/effects/LooseEffects.h"

// The registry's own life: its containers, its frame and its clock. Its questions are in GameActorMgrQueries.cpp, the
// hero in GameActorMgrHero.cpp.

namespace brelm {

// The hero is asked for even before `Init`.
GameActorMgr::GameActorMgr()
    : sceneDataCenter(make<SceneDataCenter>()), controlActorContainer(make<ControlActorContainer>()) {}
GameActorMgr::~GameActorMgr() = default;

void GameActorMgr::Init() {
  if (std::exchange(m_IsInited, true)) return;
  const auto add = [this]<class Container>(Ptr<Container>& container) {
    container = make<Container>();
    m_containers.add(container);
    if constexpr (std::is_base_of_v<BaseActorTypeContainer, Container>)
      m_TypeActorContainers[container->ActorContainerType] = container;
  };
  // The typed ones first: when they are cleared they destroy their actors, which all others must still be there for.
  add(playerActorContainer);
  add(npcActorContainer);
  add(dropActorContainer);
  add(collectionActorContainer);
  add(effectActorContainer);
  add(actorCampStrategyContainer);
  add(monsterActorContainer);
  add(actorViewSightContainer);
  add(commonActorContainer);
  add(controlActorContainer);
  add(lockStepActorContainer);
  add(cardCompeteCampStrategyContainer);
  add(cacheActorContainer);
  for (const Ptr<BaseActorContainer>& container : m_containers) container->Init();

  EventSys::AddHandler(EEventType::SimpleSwitchCard, bind(this, &GameActorMgr::OnSimpleSwitchCard));
  EventSys::AddHandler(EEventType::SwitchCardSuccess, bind(this, &GameActorMgr::OnSwitchCardSuccess));
  EventSys::AddHandler(EEventType::ActorCreate, bind(this, &GameActorMgr::RegisterSceneActor));
  EventSys::AddHandler(EEventType::ActorDestroy, bind(this, &GameActorMgr::UnregisterSceneActor));
}

void GameActorMgr::Release() {
  if (m_IsInited) {
    DestroyHero();
    // The end of a vehicle makes its driver the hero, who must not be spared.
    ClearActor();
  }
  for (const Ptr<BaseActorContainer>& container : m_containers) container->Clear();
  EventSys::RemoveHander(this);
  for (const Ptr<BaseActorContainer>& container : std::exchange(m_containers, {})) container->Dispose();
  // The fields keep the empty containers, so that late questions find nobody instead of failing.
  m_TypeActorContainers = {};
  m_IsInited = false;
}

// ---- Clocks

VInt GameActorMgr::m_fActorBattleTime() {
  return LockStep::IsOn() ? LockStepManager::Instance()->m_battleField->BattleRealPassTime() : m_fActorTime();
}

// ---- The frame

void GameActorMgr::Update() {
  const VInt time(Clock::delta());
  if (LockStep::IsOn()) {
    UpdateActor(kUpdateView, time);
  } else {
    GameActorMgrHelper::Instance()->RefreshNewMonster(GameActorMgrHelper::kMonstersPerStep);
    GameActorMgrHelper::Instance()->ShowLoadCompleteActor();
    m_gameFrame = Clock::frameCount();
    ActorClock::Set(GameTime::ToLogic(GameTime::Shared().m_gameTime));
    UpdateActor(kUpdateView | kUpdateLogic, time);
    BehaviorUpdateManager::Instance()->Update(time);
  }
  BrelmTools::MoveUpdate();
}

void GameActorMgr::UpdateActorLogic(VInt fTime, int frame) {
  GameActorMgrHelper& helper = *GameActorMgrHelper::Instance();
  m_gameFrame = frame;
  ActorClock::Set(m_fActorTime() + fTime);
  if (m_IsInited) {
    helper.RefreshNewMonster(GameActorMgrHelper::kMonstersPerStep);
    helper.ShowLoadCompleteActor();
    UpdateActor(kUpdateLogic, fTime);
  }
  guard([&] { BehaviorUpdateManager::Instance()->Update(fTime); });
  helper.ClearWillDestroyActorList();
}

void GameActorMgr::UpdateActor(uint32_t updateFlag, VInt time) {
  if (!m_IsInited) return;
  actorViewSightContainer->UpdateActor(updateFlag, time);
  if (!LockStep::IsOn()) GameActorMgrHelper::Instance()->ClearWillDestroyActorList();
}

int64_t GameActorMgr::GetFrameHashCode() const {
  int64_t hash = 0;
  for (const List<BaseSceneActor*>& actors : GetInViewActors()) {
    for (const BaseSceneActor* actor : actors) {
      if (!actor->GetCreatureData()) continue;
      hash = hash * 6151 + actor->GetCreatureData()->m_currentHP();
      const VInt3 position = actor->GetLogicPosition();
      for (const VInt coordinate : {position.x, position.y, position.z}) hash = hash * 6161 + coordinate.i;
    }
  }
  return hash;
}

// ---- Filing

void GameActorMgr::RegisterSceneActor(const Ptr<Object>& actor, const Ptr<Object>&) {
  const auto fighter = as<SceneActor>(actor);
  // An observer who has heard of it before may have destroyed it.
  if (!fighter || fighter->GetState() == EnumActorState::EAS_HasDestory) return;
  if (const auto collection = as<CollectionActor>(actor)) {
    collectionActorContainer->AddCollectionActor(collection.get());
  } else {
    actorCampStrategyContainer->AddCampSceneActor(fighter.get());
    monsterActorContainer->AddMonsterActor(fighter.get());
  }
}

void GameActorMgr::UnregisterSceneActor(const Ptr<Object>& actor, const Ptr<Object>&) {
  const auto fighter = as<SceneActor>(actor);
  if (!fighter) return;
  // A collection gets into a camp's lists when somebody gives it a camp.
  actorCampStrategyContainer->RemoveCampSceneActor(fighter.get());
  monsterActorContainer->RemoveMonsterActor(fighter.get());
  if (const auto collection = as<CollectionActor>(actor)) {
    if (const auto& param = collection->GetCreateActorParamData())
      monsterActorContainer->RemoveSerialByID(static_cast<int>(param->m_PrefabID), collection->m_SerialID);
    collectionActorContainer->RemoveCollectionActor(collection.get());
  }
}

void GameActorMgr::ActorChangeCtrlAndWeapon(SceneActor* actor, const Ptr<CreateActorParam>& data) {
  const Ptr<MonsterData> before = actor->GetMonsterData();
  actor->UpdateData(data);
  const Ptr<MonsterData>& after = actor->GetMonsterData();
  if (before && after && before->m_ID == after->m_ID) return;
  if (before) monsterActorContainer->RemoveActorFromMonsterActors(before->m_ID, actor);
  if (after) monsterActorContainer->InsertActorToMonsterActors(after->m_ID, actor);
}

// ---- Scenes

void GameActorMgr::PreLoadInit() {
  CacheLuaVariable::EndCreateSceneInit();
  actorViewSightContainer->SetRadius();
  HeadObjectSys::Instance()->PreLoadHeadNames();
  ActorViewSightContainer::Shared().m_pauseRefreshView = false;
}

void GameActorMgr::ClearAll(bool includeHero) {
  if (!m_IsInited) return;
  GameActorMgrHelper& helper = *GameActorMgrHelper::Instance();
  helper.ClearWillDestroyActorList();
  if (includeHero) {
    EventSys::AddEventNow(EEventType::MSG_ChangeCameraFollowTarget);
    DestroyHero();
    ClearActor();
  }
  for (const Ptr<BaseActorTypeContainer>& container : m_TypeActorContainers) container->Clear();
  monsterActorContainer->Clear();
  actorViewSightContainer->Clear();
  actorCampStrategyContainer->Clear();
  if (SceneActor* hero = GetHero()) {
    hero->m_inViewListFlag = SceneActor::INIT_IN_VIEW_FLAG;
    actorViewSightContainer->AddViewTypeActor(hero);
    if (hero->IsInSight()) actorViewSightContainer->DynamicInitOnCreate(hero, false, true);
  }

  helper.Clear();
  GameInitializeMgr::Instance()->Clear();
  BattleTeamMgr::Instance()->Clear();
  BattleContextMgr::Instance()->Clear();
  LockStepManager::Instance()->ClearNeedServerList();
  AnimationClipManager::Instance()->Clear();
  commonActorContainer->Clear();
  sceneDataCenter->Clear();
}

void GameActorMgr::SetLastHeroMainCityPos(const Vector3& position) {
  constexpr Vector3 kPastTheEntrance{0, 0, 3};
  m_hasLastHeroMainCityPos = true;
  const std::optional<Vector3> entrance = GetDungeonEntracePos();
  const bool isInEntrance =
      entrance && (position - *entrance).lengthSquared() <= ConstantsData::GetValue(EnumConstants::Near_NpcOrCityExit);
  m_lastHeroMainCityPos_ = isInEntrance ? *entrance + kPastTheEntrance : position;
}

std::optional<Vector3> GameActorMgr::GetDungeonEntracePos() {
  const Ptr<ResNPC> portal = TableLoader::Instance()->GetEntry<ResNPCList>(CSCallLua::GetMainCityTransfertID());
  if (!portal || portal->bornPos.empty()) return std::nullopt;
  const ResVector3& place = *portal->bornPos[0];
  return Vector3(place.x, place.y, place.z);
}

// ---- Containers

BaseActorTypeContainer* GameActorMgr::GetActorTypeContainer(ActorType actorType) const {
  return actorType > ActorType::None && actorType < ActorType::Count ? m_TypeActorContainers[actorType].get() : nullptr;
}

const List<BaseSceneActor*>& GameActorMgr::GetActorByType(ActorType actorType) const {
  static const List<BaseSceneActor*> kNobody;
  const BaseActorTypeContainer* container = GetActorTypeContainer(actorType);
  return container ? container->GetActorList() : kNobody;
}

const IActorBuilder* GameActorMgr::GetActorBuilderByActorType(ActorType actorType) const {
  const BaseActorTypeContainer* container = GetActorTypeContainer(actorType);
  return container ? container->Builder : nullptr;
}

Ptr<SceneObject> GameActorMgr::GetActorParentRootByType(ActorType actorType) const {
  const BaseActorTypeContainer* container = GetActorTypeContainer(actorType);
  return container ? container->GetActorRoot() : nullptr;
}

}  // namespace brelm
