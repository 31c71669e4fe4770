#pragma once
#include <array>

#include "Ground.h"
#include "actors/ActorType.h"

namespace brelm {

class BaseSceneActor;

/// How near to the hero actors of one type are prepared, get their model, and are in sight.
struct ActorManagePolicy {
  void Set(float sightR, float instR, float prepareR) {
    *this = {prepareR, instR, sightR, prepareR * prepareR, instR * instR, sightR * sightR};
  }

  float m_AssetPrepareRadius = 0, m_InstantiateRadius = 0, m_SightRadius = 0;
  float m_AssetPrepareRadiusSQ = 0, m_InstantiateRadiusSQ = 0, m_SightRadiusSQ = 0;
};

/// An array that is indexed by an enumeration, or by its number. Another index throws IndexOutOfRange.
template <class Index, class T, Index kCount>
struct ArrayBy : std::array<T, static_cast<size_t>(kCount)> {
  T& operator[](int index) {
    if (static_cast<size_t>(index) >= this->size()) throwIndexOutOfRange(index, this->size());
    return this->data()[index];
  }
  const T& operator[](int index) const { return const_cast<ArrayBy&>(*this)[index]; }
  T& operator[](Index index) { return (*this)[static_cast<int>(index)]; }
  const T& operator[](Index index) const { return (*this)[static_cast<int>(index)]; }
};

/// One list for each view type.
using ActorViewLists = ArrayBy<EnumActorViewType, List<BaseSceneActor*>, EnumActorViewType::NUM>;
/// The policies of the typed containers themselves.
using ActorPolicies = ArrayBy<ActorType, ActorManagePolicy*, ActorType::Count>;
/// Drops an actor's model and display side, and keeps the actor.
using DestroyOnlyGameObjectDelegate = Delegate<void(BaseSceneActor*)>;

}  // namespace brelm
