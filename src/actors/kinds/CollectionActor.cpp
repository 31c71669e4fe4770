#include "actors/kinds/CollectionActor.h"

#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/components/collision/EffectContact.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/CollectionData.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "combat/damage/specials/ActorCollectComponent.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/settings/LayerConstants.h"
#include "core/time/GameTime.h"
#include "resources/models/CollectionModelLoader.h"
#include "schema/tables/items.h"

namespace brelm {

void CollectionActor::InitOthersParam() { m_modelLoader = make<CollectionModelLoader>(this); }

void CollectionActor::AllSceneDisplayAddActorComponent() {
  moveComponent = AddDisplay<ActorMoveComponent>();
  viewComponent = AddDisplay<ActorDisplayComponent>();
  actorCheckCollisionHeroComponent = AddDisplay<ActorCheckCollisionHeroComponent>();
  m_collectComponent = AddDisplay<ActorCollectComponent>();
}

// ---- Life

void CollectionActor::ResetLife() {
  SceneActor::ResetLife();
  m_collectionID = 0;
  m_collection = nullptr;
  m_lastCheckTime = 0;
  m_attrCompCamp = CampType::GreenCamp;
}

void CollectionActor::Dismantle() {
  SceneActor::Dismantle();
  m_collectComponent = nullptr;
}

void CollectionActor::PreInitData(const Ptr<CreateActorParam>& param) {
  if (const auto collection = as<CreateCollectionParam>(param)) {
    name = collection->m_name;
    canRemoveFromView = collection->m_collectionType != CollectionType::GuidePosition;
  }
  SceneActor::PreInitData(param);
}

void CollectionActor::DisplayInitData(const Ptr<CreateActorParam>& param) {
  SceneActor::DisplayInitData(param);
  InitViewLayer(LayerConstants::Building());
}

void CollectionActor::StoreDisplayActorComponentHandle() {
  SceneActor::StoreDisplayActorComponentHandle();
  m_collectComponent = nullptr;
}

void CollectionActor::NotifyDestory() {
  EventSys::RemoveHander(this);
  SceneActor::NotifyDestory();
}

void CollectionActor::Update(float fTime) {
  SceneActor::Update(fTime);
  HandleNeedChangeModel();
}

void CollectionActor::HandleNeedChangeModel() {
  const double now = GameTime::Shared().m_gameTime;
  if (!m_collection || now - m_lastCheckTime < 1) return;
  m_lastCheckTime = now;
  if (as<CollectionModelLoader>(m_modelLoader)->CheckNeedChangeModel(m_collection))
    GameActorMgrHelper::Instance()->RecreateLater(this);
}

// ---- What it is

void CollectionActor::SetAttrCompCamp(CampType camp) {
  GameActorMgr::Instance()->ChangeActorCamp(this, m_attrCompCamp, camp);
  m_attrCompCamp = camp;
}

const Ptr<CollectionData>& CollectionActor::RefreshCollecttionData(int collectionID, bool isPvp) {
  m_collectionID = collectionID;
  if (m_collection) {
    m_collection->RefreshCollecttionData(collectionID, isPvp);
  } else {
    m_collection = make<CollectionData>(collectionID, isPvp);
  }
  return m_collection;
}

std::string CollectionActor::CollectionName() const {
  return m_collection && m_collection->m_collectionTable ? m_collection->m_collectionTable->name.str() : std::string();
}

Ptr<SceneActorPrefabInfo> CollectionActor::GetCurrentSceneActorPrefabInfo() const {
  return GetCurrentSceneActorPrefabInfoInQualtiySet();
}

void CollectionActor::OnCollideActors(const List<SceneActor*>& collideActors) {
  if (m_collectComponent) m_collectComponent->HandleCollideActors(collideActors);
}

// ---- The hero and it

VInt CollectionActor::GetOpenGuideActiveDistance() const {
  const GameActorMgr& actors = *GameActorMgr::Instance();
  const SceneActor* hero = actors.GetHero();
  if (!hero) return VInt::MaxValue;
  VInt3 way = GetLogicPosition() - hero->GetLogicPosition();
  if (!actors.CheckHeightDifference(way.y)) way.y = VInt::zero;
  return way.magnitude() - (hero->GetViewRadius() + GetViewRadius());
}

bool CollectionActor::JudgeOpenGuideActiveDistance() const {
  const float region =
      static_cast<float>(ConstantsData::GetIntValue(EnumConstants::Fight_LockDistance)) * Constants::VALUE_RATIO;
  return GetOpenGuideActiveDistance() < VInt(2 * region);
}

bool CollectionActor::JudgeOpenGuideActiveAngel() const {
  constexpr float kCosineOf60 = 0.5f;
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  return hero &&
         Vector3::dot((GetPosition() - hero->GetPosition()).normalized(), hero->GetViewForward()) >= kCosineOf60;
}

}  // namespace brelm
