#include "actors/kinds/DropActor.h"

#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/equipment/DropLook.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "ai/ActorBehaviorComponent.h"
#include "core/settings/LayerConstants.h"
#include "resources/models/DropModelLoader.h"

namespace brelm {

void DropActor::InitOthersParam() { m_modelLoader = make<DropModelLoader>(this); }

void DropActor::AllSceneDisplayAddActorComponent() {
  moveComponent = AddDisplay<ActorMoveComponent>();
  viewComponent = AddDisplay<ActorDisplayComponent>();
  behaviorComponent = AddDisplay<ActorBehaviorComponent>();
}

void DropActor::ResetLife() {
  SceneActor::ResetLife();
  m_dropFromID = 0;
  m_camp = CampType::RedCamp;
  m_look = nullptr;
}

void DropActor::PreInitData(const Ptr<CreateActorParam>& param) {
  m_pointType = param->m_pointType;
  if (param->m_creatureData) name = param->m_creatureData->m_name;
  if (const auto drop = as<CreateMonsterParam>(param)) m_IsAuthorizedActor = drop->m_IsAuthorizedActor;
  SceneActor::PreInitData(param);
  canRemoveFromView = false;
}

void DropActor::InitActorComponentData(const Ptr<CreateActorParam>& param) {
  SceneActor::InitActorComponentData(param);
  if (const auto drop = as<CreateMonsterParam>(param)) m_camp = drop->m_campType;
}

void DropActor::DisplayInitData(const Ptr<CreateActorParam>& param) {
  SceneActor::DisplayInitData(param);
  InitViewLayer(LayerConstants::Enemy());
}

void DropActor::CreateDropFx() {
  if (m_look) m_look->Clear();
  const auto look = m_look = make<DropLook>(this);
  if (m_monsterData) look->Show(*m_monsterData);
  SetViewRotation(Rotation::euler(GetViewEulerAngel()));
}

void DropActor::NotifyUnInst() {
  if (m_look) std::exchange(m_look, nullptr)->Clear();
  SceneActor::NotifyUnInst();
}

}  // namespace brelm
