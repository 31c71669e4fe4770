#pragma once
#include <string>

#include "Ground.h"
#include "actors/states/ActorStateType.h"
#include "actors/states/machines/ActorState.h"
#include "combat/damage/reactions/DamageAnimType.h"
#include "combat/damage/records/DamageKinds.h"
#include "math/VInt.h"

namespace brelm {

class BaseHitEffect;
class BaseState;
class CDamageInfo;
class CHard;
class HitFloating;
class HurtInfo;
class SceneActor;
struct DamageEvent;
struct IStateEvent;

/// An actor reacts to a blow. The state chooses the stagger that fits the victim and plays the hit effect of its type;
/// a further blow enters the state again and is offered to that effect, which takes it in or makes way. Super armour
/// keeps blows from entering at all.
///
/// The slain stay here until the death state takes them, which waits for the end of the reaction. For a moment further
/// blows still make them twitch or throw them about. Then they fall and die, whoever strikes on.
class DamageState : public ActorState {
 public:
  enum class EHardProcess { H_None = 0, H_PrePlay = 1, H_Playing = 2, H_ReCovering = 3 };

  /// The actor's active state, if it is this one. All three take none.
  static DamageState* Of(const SceneActor* actor);
  /// What plays while the actor is in this state.
  static BaseHitEffect* EffectOf(const SceneActor* actor);
  static HitFloating* FloatingOf(const SceneActor* actor);
  static bool IsCaught(const SceneActor* actor);

  const Ptr<BaseHitEffect>& m_currentHitEffect() const { return m_effect; }
  EHardProcess m_process() const { return m_hardProcess; }
  DamageAnimType m_damageAnimType() const;
  bool IsFloating() const;
  bool IsCaught() const;
  bool IsBeatenDown() const;
  static bool IsCatchHard(HitType type) { return type == HitType::SP_Catch; }
  /// Battle time of the first blow of this stint.
  VInt EnterStateTime() const { return m_enterStateTime; }
  /// The blow that entered last, and the state that it found.
  const Ptr<HurtInfo>& m_hurtInfo() const { return m_hurt; }
  int m_preStateType() const { return m_previousType; }
  SceneActor* m_sceneActor() const;

  /// The record that fits the victim as it is now, with its own type.
  Ptr<CHard> GetDamageHard(const CDamageInfo& damage) const;
  BeHitPos CaculateBeHitDir(const HurtInfo* hurt, SkillDir skillDir, HitType hitType, bool ignoreSide) const;
  /// The eighth of the circle around the victim, 1 to 8 from its front to the right, in which the attacker stands. Near
  /// the diagonals the number decides between two.
  static int CaculateBearing(VInt forwardDot, VInt rightDot, int frameRandom);

  void PlayDamageAnim(DamageAnimType type, BeHitPos side, float startProcess, float speed, float fade) const;
  static const std::string& GetDamageAniString(DamageAnimType type, BeHitPos side);
  /// The sound of landing, for the animations that land.
  void PlayFloatingAudio(DamageAnimType type) const;
  static bool CheckPlayFloatingAudio(DamageAnimType type);
  /// A twitch on top of whatever the actor does.
  void DamgeParticialHit(BeHitPos side) const;

  /// Whoever has caught the actor loses him.
  void BreakGrip();

  void Create() override;
  void Init() override;
  void OnAccepted(BaseState* preState, const IStateEvent& event) override;
  void OnRefused(BaseState* preState, const IStateEvent& event) override;
  void OnHeld(BaseState* nextState, const IStateEvent& event) override;
  void EnterState(BaseState* preState, const IStateEvent& event) override;
  void LeaveState(BaseState* nextState) override;
  bool IsStateEnded(VInt deltaTime) override;
  void Update(float deltaTime) override;
  void UpdateLogic(VInt deltaTime) override;
  int GetStateType() const override { return ActorStateType::Damage; }

 private:
  // The guards; DamageStateGuards.cpp
  /// How the actor takes a blow. Who gives way does so whatever he was doing; who staggers was open to it.
  enum class Answer { Ignores, Shakes, ShrugsOff, GivesWay, Staggers };
  Answer AnswerTo(const BaseState* preState, const DamageEvent& damage) const;
  Answer AnswerTo(const HurtInfo& hurt) const;
  bool CanCastSkill(const IStateEvent& event) const;
  bool CanLeaveToDeath(const IStateEvent& event) const;
  bool CanCastRollUp() const;
  void ShrugOff(const HurtInfo& hurt) const;
  void DamageShake() const;

  void OverrideForVictim(CHard& hard) const;
  /// False when the effect cannot be played.
  bool OfferEffect(const Ptr<CHard>& hard);
  void OnEffectEntered();
  void DropEffect();
  void HandleAudio(const HurtInfo& hurt, bool shout) const;
  void LateUpdate();

  Ptr<BaseHitEffect> m_effect;
  Ptr<HurtInfo> m_hurt;
  EHardProcess m_hardProcess = EHardProcess::H_None;
  VInt m_enterStateTime;
  /// How long the actor has been without health in this state.
  VInt m_slainTime;
  int m_previousType = 0;
  bool m_isCastingWeakSkill = false, m_preCollapse = false, m_lateUpdateRun = false;
};

}  // namespace brelm
