#include "actors/kinds/EffectActor.h"

#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/collision/EffectContact.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/states/machines/ActorStateMachineComponent.h"
#include "ai/ActorBehaviorComponent.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/settings/LayerConstants.h"
#include "core/time/LockStep.h"
#include "resources/models/EffectModelLoader.h"

namespace brelm {

void EffectActor::InitAddActorComponent() { attributeComponent = AddStanding<ActorAttributeComponent>(); }

void EffectActor::InitOthersParam() { m_modelLoader = make<EffectModelLoader>(this); }

void EffectActor::AllSceneDisplayAddActorComponent() {
  moveComponent = AddDisplay<ActorMoveComponent>();
  viewComponent = AddDisplay<ActorDisplayComponent>();
  StateMachineComponent = AddDisplay<ActorStateMachineComponent>();
  behaviorComponent = AddDisplay<ActorBehaviorComponent>();
}

void EffectActor::FightDisplayAddActorComponent() {
  fightLogicComponent = AddDisplay<ActorFightLogicComponent>();
  comboComponent = AddDisplay<ActorComboComponent>();
  AddDisplay<ActorEffectComponent>();
}

void EffectActor::PreInitData(const Ptr<CreateActorParam>& param) {
  const auto effect = as<CreateEffectParam>(param);
  const auto monster = as<MonsterData>(param->m_creatureData);
  m_effecttype = effect ? effect->m_effectType : EffectActorType::None;
  if (monster) name = monster->m_name;
  canRemoveFromView = false;
  const bool isFriend = monster && monster->m_team == 1 && !LockStep::IsOn();
  m_ActorViewEnumType = isFriend ? EnumActorViewType::Friend : EnumActorViewType::Effect;
  SceneActor::PreInitData(param);
}

void EffectActor::InitActorComponentData(const Ptr<CreateActorParam>& param) {
  SceneActor::InitActorComponentData(param);
  // Blue attacks both sides, and nobody attacks it.
  SetAttrCompCamp(CampType::BlueCamp);
}

void EffectActor::DisplayInitData(const Ptr<CreateActorParam>& param) {
  SceneActor::DisplayInitData(param);
  m_NeedRefreshScene = canRemoveFromView;
  InitViewLayer(LayerConstants::Fx());
}

}  // namespace brelm
