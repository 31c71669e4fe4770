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
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "engine/math/Vector3.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "schema/tables/monsters.h"
#include "view/camera/follow/FollowCamera.h"

namespace brelm {

// Which blows enter the damage state, and what may take the actor out of it.

void DamageState::Create() {
  using Type = ActorStateType;
  const auto guardOf = [this](bool (DamageState::*test)(const IStateEvent&)) {
    return [this, test](BaseState*, const IStateEvent& event) { return (this->*test)(event); };
  };
  StateEnterTransit(Type::Idle | Type::Move | Type::Skill | Type::Damage | Type::UnControl | Type::Block,
                    [this](BaseState* preState, const IStateEvent& event) { return CanEnterDamage(preState, event); });
  StateLeaveTransit(Type::Idle | Type::Move | Type::Block, guardOf(&DamageState::CanLeaveToOther));
  StateLeaveTransit(Type::Skill, guardOf(&DamageState::CanCastSkill));
  StateLeaveTransit(Type::Dead, guardOf(&DamageState::CanLeaveToDeath));
  StateLeaveTransit(Type::RollUp, guardOf(&DamageState::CanCastRollUp));
}

bool DamageState::CanEnterDamage(BaseState* preState, const IStateEvent& event) {
  const auto& damage = dynamic_cast<const DamageEvent&>(event);
  const SceneActor* owner = m_Owner();
  if (Fighter::IsInvincible(owner)) return IsCaught();
  if (!owner->GetMonsterData()) return false;
  if (Fighter::Health(owner) < 1 && preState != this)
    return !Fighter::IsOfType(owner, {MonsterTypeEnum::TiggerChariot});
  if (owner->isNotNeedHard() || Fighter::IsOfType(owner, {MonsterTypeEnum::TiggerChariot, MonsterTypeEnum::Ballista})) {
    DamageShake();
    return false;
  }
  if (damage.m_directHard) return damage.m_directHard->m_hardType() != HitType::HT_None;
  return damage.m_hurtInfo && damage.m_hurtInfo->m_attacker && BreaksThrough(*damage.m_hurtInfo);
}

bool DamageState::BreaksThrough(const HurtInfo& hurt) {
  SceneActor* owner = m_Owner();
  const CDamageInfo& damage = *hurt.m_damageInfo();
  const HitType type = GetDamageHard(damage)->m_hardType();
  if (type == HitType::HT_None || (IsCatchHard(type) && owner->GetMonsterData()->m_ignoreCatchHard)) return false;
  if (Fighter::IsRiding(owner) && !damage.m_canRideOff) return false;
  if (IsCaught()) return true;
  if (Fighter::ArmourHolds(hurt.m_attacker, damage, owner)) {
    ShrugOff(hurt);
    return false;
  }
  if (Fighter::IsUnder(owner, EActorControllState::C_Frozen)) return false;
  if (Fighter::AsNpc(owner) && Fighter::IsOfType(owner, {MonsterTypeEnum::Item})) return false;
  m_isCastingWeakSkill = owner->fightLogicComponent && owner->fightLogicComponent->IsCastingWeakSkill();
  return true;
}

void DamageState::ShrugOff(const HurtInfo& hurt) const {
  SceneActor* owner = m_Owner();
  const Ptr<ResMonsterBattle>& battle = owner->GetMonsterData()->resMonsterBattleData;
  if (battle && battle->LocalHit == 1 && owner->comboComponent && owner->comboComponent->CheckIsInParitcalHitTime()) {
    DamgeParticialHit(CaculateBeHitDir(&hurt, hurt.m_damageInfo()->m_skillDir, HitType::HT_None,
                                       owner->attributeComponent->m_ignoreSideHit()));
  }
  DamageShake();
  HandleAudio(false);
}

void DamageState::DamageShake() const {
  const Ptr<Camera>& camera = FollowCamera::Shared().m_Camera;
  if (!camera || !m_Owner()->GetMonsterData()->canShake) return;
  const Vector3 forward = camera->transform()->forward();
  m_Owner()->OnActorHitShake({-forward.z, 0, forward.x});
}

bool DamageState::CanLeaveToOther(const IStateEvent&) {
  if (auto* floating = dynamic_cast<HitFloating*>(m_effect.get())) floating->CheckEndFullGround();
  return false;
}

bool DamageState::CanCastSkill(const IStateEvent& event) {
  if (IsFloating() || IsCaught()) return CanLeaveToOther(event);
  const auto& skill = dynamic_cast<const SkillEvent&>(event);
  return skill.m_bForce || (skill.m_Combo() && skill.m_Combo()->m_triggerKey == SkillKey::Peerless);
}

bool DamageState::CanLeaveToDeath(const IStateEvent& event) {
  if (dynamic_cast<const DeadEvent&>(event).m_isForce) {
    if (const auto caught = as<HitFollowTransform>(m_effect)) caught->Interrupt();
    return true;
  }
  const bool isPlaying = m_hardProcess == EHardProcess::H_PrePlay || m_hardProcess == EHardProcess::H_Playing;
  return !isPlaying || !m_effect || !m_effect->IsDuringEffect();
}

bool DamageState::CanCastRollUp(const IStateEvent&) {
  const auto* floating = dynamic_cast<HitFloating*>(m_effect.get());
  return floating && floating->CanRollUp();
}

}  // namespace brelm
