#pragma once
#include "actors/components/SceneActorComponent.h"

namespace brelm {

class CardActor;
class HurtInfo;
class MonsterData;
class SceneActor;
struct CreateActorParam;

/// Follows a creature's life: hears of every blow, and reports its death once.
class ActorCreatureComponent : public SceneActorComponent {
 public:
  void UpdateHurt(const Ptr<HurtInfo>& hurt);
  /// Buffs hurt only those who have health.
  void UpdateBuffHurt(SceneActor* attacker) {
    UpdateRevive();
    OnUpdateHurt(attacker, nullptr);
  }
  /// Called directly it reports without counting the kill. There may be no hurt.
  virtual void HandleCountKillMsg(SceneActor* killer, const Ptr<HurtInfo>& hurt);
  /// The creature has entered the death state.
  virtual void HandleDeath() {}
  /// It lives, perhaps again: its next death counts.
  void UpdateRevive() { m_hasCountKill = false; }

  void InitData(const Ptr<CreateActorParam>& data) override;

 protected:
  virtual void OnUpdateHurt(SceneActor* attacker, const Ptr<HurtInfo>& hurt);

  bool m_hasCountKill = false;
  Ptr<MonsterData> m_monsterData;

 private:
  void ReportPlayerKill(CardActor& killer, int skillNumber) const;
};

}  // namespace brelm
