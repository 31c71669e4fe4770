#pragma once
#include "Ground.h"

namespace brelm {

class ActorMoveComponent;

/// The victims that an attack has hit already, by their move components. Attacks that exclude each other share one.
class HitSet : public Object {
 public:
  bool Contains(const ActorMoveComponent* victim) const;
  void Add(ActorMoveComponent* victim);
  void AddAll(const HitSet& other) {
    if (&other == this) return;
    for (const auto& victim : other.m_victims) {
      if (!m_victims.contains(victim)) m_victims.add(victim);
    }
  }
  void Clear() { m_victims.clear(); }
  int Count() const { return m_victims.count(); }

 private:
  /// A component that serves another actor by now has not been hit.
  List<LifePtr<ActorMoveComponent>> m_victims;
};

}  // namespace brelm
