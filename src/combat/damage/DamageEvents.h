#pragma once
#include "actors/components/IActorComponentEvent.h"
#include "actors/states/ActorStateType.h"
#include "actors/states/StateEvents.h"
#include "actors/states/machines/IStateEvent.h"
#include "combat/damage/records/DamageKinds.h"
#include "math/VInt.h"

namespace brelm {

class CDamageInfo;
class CHard;
class HurtInfo;
class SceneActor;

/// Asks an actor to react to a blow.
struct DamageEvent : ActorStateEvent<DamageEvent, ActorStateType::Damage>, StateEventInterface {
  DamageEvent() = default;
  explicit DamageEvent(const Ptr<HurtInfo>& hurtInfo, const Ptr<CHard>& directHard = nullptr)
      : m_directHard(directHard), m_hurtInfo(hurtInfo) {}
  void ResetValue() override { *this = DamageEvent(); }

  BeHitPos m_hitPos = BeHitPos::F;
  /// In place of the stagger that the blow has for this victim.
  Ptr<CHard> m_directHard;
  float m_anidSpeed = 1;
  Ptr<HurtInfo> m_hurtInfo;
};

/// A blow has landed and was not guarded. The attacker's components hear it first, then the victim's.
struct HitEvent : IActorComponentEvent {
  /// The listener is the attacker.
  bool isHitOrHited = false;
  VInt damageValue;
  bool isCrit = false;
  int damageId = 0;
  /// The other one of the two.
  SceneActor* sceneActor = nullptr;
  Ptr<CDamageInfo> dmgInfo;
};

/// Health and super armour after a blow, for who wants to pass them on.
struct DamageValueEvent : IActorComponentEvent {
  SceneActor* m_Attacker = nullptr;
  int64_t m_DamageValue = 0;
  float m_PAValueChanged = 0;
  int m_DamageID = 0;
  bool m_IsCrit = false;
  int64_t m_CurrentHp = 0;
  int m_CurrentPaValue = 0;
};

}  // namespace brelm
