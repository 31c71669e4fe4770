/*
 * Finds victims by comparing component pointers one after another, and checks before adding, so
 * that hitting the same victim again leaves the count unchanged.
 */
#include "combat/damage/records/HitSet.h"

#include <algorithm>

#include "actors/components/movement/ActorMoveComponent.h"

namespace brelm {

bool HitSet::Contains(const ActorMoveComponent* victim) const {
  return std::ranges::any_of(m_victims,
                             [victim](const LifePtr<ActorMoveComponent>& one) { return one.get() == victim; });
}

void HitSet::Add(ActorMoveComponent* victim) {
  if (!Contains(victim)) m_victims.add(victim);
}

}  // namespace brelm
