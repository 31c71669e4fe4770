#include "actors/ActorType.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/EActorControllState.h"
#include "actors/data/MonsterData.h"
#include "actors/data/MonsterTypeEnum.h"
#include "actors/states/ActorStateType.h"
#include "actors/states/StateEvents.h"
#include "actors/states/machines/BaseState.h"
#include "actors/states/machines/IStateEvent.h"
#include "combat/damage/DamageEvents.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/reactions/DamageState.h"
#include "combat/damage/reactions/HitFloating.h"
#include "combat/damage/reactions/HitFollowTransform.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/CHard.h"
#include "combat/damage/records/DamageKinds.h"
#include "combat/damage/records/HurtInfo.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/SkillKey.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/plays/SkillEvent.h"
#include "combat/skills/plays/SkillState.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "engine/math/Vector3.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "math/VInt.h"
#include "schema/tables/monsters.h"
#include "view/camera/follow/FollowCamera.h"

namespace brelm {
namespace {

/// For so long blows still move the slain.
constexpr VInt kTwitchTime = VInt::One;

}  // namespace

// Which blows enter the damage state, and what may take the actor out of it.

void DamageState::Create() {
  using Type = ActorStateType;
  StateEnterTransit(Type::Idle | Type::Move | Type::Skill | Type::Damage | Type::UnControl | Type::Block,
                    [this](BaseState* preState, const IStateEvent& event) {
                      return AnswerTo(preState, dynamic_cast<const DamageEvent&>(event)) >= Answer::GivesWay;
                    });
  StateLeaveTransit(Type::Idle | Type::Move | Type::Block, &Never);
  StateLeaveTransit(Type::Skill, [this](BaseState*, const IStateEvent& event) { return CanCastSkill(event); });
  StateLeaveTransit(Type::Dead, [this](BaseState*, const IStateEvent& event) { return CanLeaveToDeath(event); });
  StateLeaveTransit(Type::RollUp, [this](BaseState*, const IStateEvent&) { return CanCastRollUp(); });
}

// ---- In

DamageState::Answer DamageState::AnswerTo(const BaseState* preState, const DamageEvent& damage) const {
  const SceneActor* owner = m_Owner();
  const auto givesWay = [](bool does) { return does ? Answer::GivesWay : Answer::Ignores; };
  if (Fighter::IsInvincible(owner)) return givesWay(IsCaught());
  if (!owner->GetMonsterData()) return Answer::Ignores;
  if (Fighter::Health(owner) < 1) {
    // A card that staggers as it steps out is gone before it can die.
    if (SkillState::IsSteppingOut(owner)) return Answer::Ignores;
    if (preState != this) return givesWay(!Fighter::IsOfType(owner, {MonsterTypeEnum::TiggerChariot}));
    // Only who has caught one of the slain may still let go of him.
    if (m_slainTime >= kTwitchTime && !IsCaught()) return Answer::Ignores;
  }
  if (owner->isNotNeedHard() || Fighter::IsOfType(owner, {MonsterTypeEnum::TiggerChariot, MonsterTypeEnum::Ballista}))
    return Answer::Shakes;
  if (damage.m_directHard) return givesWay(damage.m_directHard->m_hardType() != HitType::HT_None);
  return damage.m_hurtInfo && damage.m_hurtInfo->m_attacker ? AnswerTo(*damage.m_hurtInfo) : Answer::Ignores;
}

DamageState::Answer DamageState::AnswerTo(const HurtInfo& hurt) const {
  const SceneActor* owner = m_Owner();
  const CDamageInfo& damage = *hurt.m_damageInfo();
  const HitType type = GetDamageHard(damage)->m_hardType();
  if (type == HitType::HT_None || (IsCatchHard(type) && owner->GetMonsterData()->m_ignoreCatchHard))
    return Answer::Ignores;
  if (Fighter::IsRiding(owner) && !damage.m_canRideOff) return Answer::Ignores;
  if (IsCaught()) return Answer::GivesWay;
  if (Fighter::ArmourHolds(hurt.m_attacker, damage, owner)) return Answer::ShrugsOff;
  const bool isThing =
      Fighter::IsOfType(owner, {MonsterTypeEnum::Item}) && owner->GetSceneActorType() == ActorType::NPC;
  return isThing || Fighter::IsUnder(owner, EActorControllState::C_Frozen) ? Answer::Ignores : Answer::Staggers;
}

void DamageState::OnAccepted(BaseState* preState, const IStateEvent& event) {
  const SceneActor* owner = m_Owner();
  if (AnswerTo(preState, dynamic_cast<const DamageEvent&>(event)) == Answer::Staggers)
    m_isCastingWeakSkill = owner->fightLogicComponent && owner->fightLogicComponent->IsCastingWeakSkill();
}

void DamageState::OnRefused(BaseState* preState, const IStateEvent& event) {
  const auto& damage = dynamic_cast<const DamageEvent&>(event);
  const Answer answer = AnswerTo(preState, damage);
  if (answer == Answer::ShrugsOff) ShrugOff(*damage.m_hurtInfo);
  if (answer == Answer::Shakes) DamageShake();
}

void DamageState::ShrugOff(const HurtInfo& hurt) const {
  SceneActor* owner = m_Owner();
  const Ptr<ResMonsterBattle>& battle = owner->GetMonsterData()->resMonsterBattleData;
  if (battle && battle->LocalHit == 1 && owner->comboComponent && owner->comboComponent->CheckIsInParitcalHitTime()) {
    DamgeParticialHit(CaculateBeHitDir(&hurt, hurt.m_damageInfo()->m_skillDir, HitType::HT_None,
                                       owner->attributeComponent->m_ignoreSideHit()));
  }
  DamageShake();
  HandleAudio(hurt, /*shout=*/false);
}

void DamageState::DamageShake() const {
  const Ptr<Camera>& camera = FollowCamera::Shared().m_Camera;
  if (!camera || !m_Owner()->GetMonsterData()->canShake) return;
  const Vector3 forward = camera->transform()->forward();
  m_Owner()->OnActorHitShake({-forward.z, 0, forward.x});
}

// ---- Out

bool DamageState::CanCastSkill(const IStateEvent& event) const {
  if (IsFloating() || IsCaught()) return false;
  const auto& skill = dynamic_cast<const SkillEvent&>(event);
  return skill.m_bForce || (skill.m_Combo() && skill.m_Combo()->m_triggerKey == SkillKey::Peerless);
}

bool DamageState::CanLeaveToDeath(const IStateEvent& event) const {
  const bool isPlaying = m_hardProcess == EHardProcess::H_PrePlay || m_hardProcess == EHardProcess::H_Playing;
  return dynamic_cast<const DeadEvent&>(event).m_isForce || !isPlaying || !m_effect || !m_effect->IsDuringEffect();
}

bool DamageState::CanCastRollUp() const {
  const auto* floating = dynamic_cast<HitFloating*>(m_effect.get());
  return floating && floating->CanRollUp();
}

void DamageState::OnHeld(BaseState* nextState, const IStateEvent&) {
  constexpr int kActing = ActorStateType::Idle | ActorStateType::Move | ActorStateType::Block | ActorStateType::Skill;
  if (auto* floating = dynamic_cast<HitFloating*>(m_effect.get()); floating && (nextState->GetStateType() & kActing))
    floating->CheckEndFullGround();
}

void DamageState::BreakGrip() {
  if (const auto caught = as<HitFollowTransform>(m_effect)) caught->Interrupt();
}

}  // namespace brelm
