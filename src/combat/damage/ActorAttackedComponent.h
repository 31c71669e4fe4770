#pragma once
#include "actors/components/SceneActorComponent.h"
#include "combat/damage/HitFeedback.h"
#include "math/VInt.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResDamage;
}  // namespace brelm_resource

namespace brelm {

class CAttackedInfo;
class HurtInfo;
class SceneActor;
struct Blow;
struct CreateActorParam;

/// Where blows arrive. Attackers only queue them; the victim works through its queue in its own logic update: damage,
/// guard, shields, health, reaction, buffs, and what the player sees and hears of it.
///
/// An error in one blow is logged and costs that blow alone.
class ActorAttackedComponent : public SceneActorComponent {
 public:
  void PushHurt(const Ptr<HurtInfo>& hurt);
  /// A hurt that knows only the entry and where its attacker stands.
  static Ptr<HurtInfo> GetHurtInfo(const Ptr<CAttackedInfo>& info);

  /// Who took the last health; until then, who struck last.
  SceneActor* Killer() const;
  void SetKiller(SceneActor* killer);
  /// The victim takes no damage from this attacker.
  static bool CanExemptDamge(SceneActor* attacker, SceneActor* victim);

  // For the damage state.
  void playHitAndVoice(bool playHitShout, const Ptr<ResDamage>& damage);
  void PlayFloatingAudio();

  void Initialize() override;
  void UnInitialize() override;
  void InitData(const Ptr<CreateActorParam>& data) override;
  void UpdateLogic(VInt deltaTime) override;

 private:
  /// How the victim stood when it turned to its queue.
  struct Batch {
    int64_t startHP;
    bool canReceiveHard, isCaught, isInvincible;
  };

  void HandleDamage(const Ptr<HurtInfo>& hurt, const Batch& batch);
  void ComputeDamage(Blow& blow, const Batch& batch);
  bool ShowsEffects(const Blow& blow, const Batch& batch) const;
  void HandleGuardAndShield(const Blow& blow);
  void HandleDamageValue(const Blow& blow);
  void HandleDeathBlow(const Blow& blow);
  void NoteReturnToLife();
  void HandleDamageEffects(const Blow& blow, bool needHard);
  void UpdateHardByType(const Blow& blow);
  void HandleTriggerBuff(const Blow& blow) const;

  List<Ptr<HurtInfo>> m_readyHurtList, m_hurtList;
  LifePtr<SceneActor> m_lastAttaker, m_killer;
  /// This death has been counted; the killing blow is among those of this update.
  bool m_hasCountKillComb = false, m_isKillDamage = false;
  /// The death has hidden the weapon.
  bool m_hasDroppedWeapon = false;
  HitFeedback m_feedback;
};

}  // namespace brelm
