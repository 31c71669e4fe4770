#include <optional>
#include <typeindex>
#include <unordered_map>

#include "actors/BaseSceneActor.h"
#include "actors/components/collision/ActorColliderComponent.h"
#include "actors/components/collision/ActorShoveComponent.h"
#include "actors/components/collision/EffectContact.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/presentation/ActorBubbleComponent.h"
#include "actors/presentation/ActorClickComponent.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorMountComponent.h"
#include "actors/presentation/ActorTaskGuideComponet.h"
#include "actors/presentation/ActorWeaponControllerComponent.h"
#include "actors/states/machines/ActorStateMachineComponent.h"
#include "ai/ActorBehaviorComponent.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/ActorAttackedComponent.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "combat/damage/specials/ActorSpecialAttrComponent.h"
#include "combat/damage/state/ActorBossComponent.h"
#include "combat/damage/state/ActorDealForHeroComponent.h"
#include "combat/damage/state/ActorNPCComponent.h"
#include "combat/damage/state/ActorRageComponent.h"
#include "combat/damage/state/ActorShieldComponent.h"
#include "combat/skills/combos/ActorAutoCastComboComponent.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/pools/ObjectPool.h"

// Where an actor's components come from, and their places in its lists.

namespace brelm {
namespace {

/// A pool is filled when its class is first asked for, so that a battle then makes no components while it lasts.
struct ComponentPools {
  static constexpr int kCrowd = 130, kExpansionLimit = 130;

  struct Pool {
    int capacity;
    std::optional<ObjectPool<ActorComponent>> units = {};
  };

  std::unordered_map<std::type_index, Pool> byClass = {
      {typeid(ActorDriveComponent), {5}},
      {typeid(ActorDealForHeroComponent), {5}},
      {typeid(ActorTaskGuideComponet), {5}},
      {typeid(ActorAutoCastComboComponent), {5}},
      {typeid(ActorMountComponent), {10}},
      {typeid(ActorBossComponent), {20}},
      {typeid(ActorWeaponControllerComponent), {20}},
      {typeid(ActorCheckCollisionHeroComponent), {20}},
      {typeid(ActorClickComponent), {20}},
      {typeid(ActorNPCComponent), {kCrowd}},
      {typeid(ActorComboComponent), {kCrowd}},
      {typeid(ActorStateMachineComponent), {kCrowd}},
      {typeid(ActorColliderComponent), {kCrowd}},
      {typeid(ActorShoveComponent), {kCrowd}},
      {typeid(ActorDisplayComponent), {kCrowd}},
      {typeid(ActorMoveComponent), {kCrowd}},
      {typeid(ActorFightLogicComponent), {kCrowd}},
      {typeid(ActorBehaviorComponent), {kCrowd}},
      {typeid(ActorAttackedComponent), {kCrowd}},
      {typeid(ActorBubbleComponent), {kCrowd}},
      {typeid(ActorBuffComponent), {kCrowd}},
      {typeid(ActorRageComponent), {kCrowd}},
      {typeid(ActorColliderEffectComponent), {kCrowd}},
      {typeid(ActorSpecialAttrComponent), {kCrowd}},
      {typeid(ActorShieldComponent), {kCrowd}},
  };

  static Pool* Of(const std::type_info& type) {
    auto& pools = processState<ComponentPools>().byClass;
    const auto found = pools.find(type);
    return found == pools.end() ? nullptr : &found->second;
  }
};

}  // namespace

Ptr<ActorComponent> BaseSceneActor::FetchComponent(const std::type_info& type, Ptr<ActorComponent> (*create)()) {
  ComponentPools::Pool* pool = ComponentPools::Of(type);
  if (!pool) return create();
  if (!pool->units) pool->units.emplace(pool->capacity, ComponentPools::kExpansionLimit, create);
  return pool->units->Fetch();
}

void BaseSceneActor::StoreActorComponent(const Ptr<ActorComponent>& component) {
  ComponentPools::Pool* pool = ComponentPools::Of(typeid(*component.raw()));
  if (!pool || !pool->units) return component->endLife();
  guard([&] { component->PreStore(); });
  pool->units->Store(component);
}

void BaseSceneActor::AddActorComponent(const Ptr<ActorComponent>& component) {
  AddSorted(m_ActorComponentList, component);
}

void BaseSceneActor::AddDispayActorComponent(const Ptr<ActorComponent>& component) {
  AddSorted(m_displayActorComponentList, component);
}

void BaseSceneActor::AddSorted(Components& list, const Ptr<ActorComponent>& component) {
  component->SetBaseOwner(this);
  const auto priorityOf = [](const Ptr<ActorComponent>& one) { return one->UpdatePriority(); };
  list.insert(std::ranges::upper_bound(list, priorityOf(component), {}, priorityOf), component);
}

Ptr<ActorComponent> BaseSceneActor::RemoveComponentWhere(bool (*isWanted)(ActorComponent*)) {
  for (Components* list : {&m_ActorComponentList, &m_displayActorComponentList}) {
    for (int i = list->count() - 1; i >= 0; --i) {
      const Ptr<ActorComponent> component = (*list)[i];
      if (!isWanted(component.raw())) continue;
      list->removeAt(i);
      return component;
    }
  }
  return nullptr;
}

}  // namespace brelm
