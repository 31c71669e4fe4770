#pragma once
#include <span>

#include "actors/components/IActorComponentEvent.h"
#include "combat/buffs/BuffKinds.h"

namespace brelm {

class Buff;
class SceneActor;

/// Something has happened to an actor that its buffs may be waiting for. Good during the dispatch only.
///
///   Hit                    the victim's shape and faction, skill sequence, group, repeat index; with the victim
///   Crit                   skill sequence, group, repeat index; with the victim
///   Shape-, Army-, SpeciesAttacked   that of the attacker
///   KillType               the shape of the killed
///   EnterState             BuffWatchedState::BlockSuccess
///   DurationDamageValue    the damage taken
struct BuffTriggerEvent : IActorComponentEvent {
  BuffTriggerEvent(TriggerBuffType type, std::span<const int> conditions, SceneActor* other)
      : m_type(type), m_conditions(conditions), m_param1(other) {}

  /// Of that type, with at least so many parameters.
  bool Is(TriggerBuffType type, size_t parameters = 0) const {
    return m_type == type && m_conditions.size() >= parameters;
  }

  TriggerBuffType m_type;
  std::span<const int> m_conditions;
  SceneActor* m_param1;
};

/// The actor has got a buff. It may go back to its pool right afterwards, if it was merged into a standing one.
struct ActorGetBuffTriggerEvent : IActorComponentEvent {
  explicit ActorGetBuffTriggerEvent(const Buff& buff) : m_getBuff(buff) {}

  const Buff& m_getBuff;
};

}  // namespace brelm
