#include "combat/buffs/effects/BuffFactory.h"

#include <utility>

#include "combat/buffs/Buff.h"
#include "combat/buffs/effects/AttributeEffects.h"
#include "combat/buffs/effects/BaseBuff.h"
#include "combat/buffs/effects/BuffChangingEffects.h"
#include "combat/buffs/effects/HealthEffects.h"
#include "combat/buffs/effects/HoldingEffects.h"
#include "combat/buffs/effects/SkillEffects.h"
#include "schema/enums/BuffEffectType.h"
#include "schema/tables/buffs.h"
#include "tables/TableHelper.h"

namespace brelm {
namespace {

template <class T>
Ptr<BaseBuff> makeEffect() {
  return make<T>();
}

}  // namespace

Ptr<BaseBuff> BuffFactory::GetBuffByType(Buff& ownBuff, int effectId) {
  using enum BuffEffectType;
  static constexpr std::pair<BuffEffectType, Ptr<BaseBuff> (*)()> kClasses[] = {
      {BUF_Flag, makeEffect<BaseBuff>},
      {BUF_ReliveBuff, makeEffect<BuffActorRelive>},
      {BUF_Dizziness, makeEffect<BuffDizziness>},
      {BUF_Frozen, makeEffect<BuffFrozen>},
      {BUF_ChangeShield, makeEffect<BuffChangeShield>},
      {BUF_SuperArmor, makeEffect<BuffSuperArmor>},
      {BUF_Immune, makeEffect<BuffImmune>},
      {BUF_DefenseBreak, makeEffect<BuffDefenseBreak>},
      {BUF_AttackRange, makeEffect<BuffAttackRange>},
      {BUF_Clear, makeEffect<BuffClear>},
      {BUF_NearDeath, makeEffect<BuffNearDeath>},
      {BUF_Hurt, makeEffect<BuffHurtAttack>},
      {BUF_Silence, makeEffect<BuffSilence>},
      {BUF_AddBuff, makeEffect<BuffAddBuff>},
      {BUF_Freezing, makeEffect<BuffFreezing>},
      {BUF_Chaos, makeEffect<BuffChaos>},
      {BUF_Random, makeEffect<BuffRandom>},
      {BUF_Zoom, makeEffect<BuffZoom>},
      {BUF_Invincible, makeEffect<BuffInvincible>},
      {BUF_Wild, makeEffect<BuffWild>},
      {BUF_Explode, makeEffect<BuffExplode>},
      {BUF_Skill, makeEffect<BuffCastSkill>},
      {BUF_StackCountChange, makeEffect<BuffStackCountChange>},
      {BUF_SkillCastAddBuff, makeEffect<BuffSkillCastAddBuff>},
      {BUF_AttackedBuffDamageAdd, makeEffect<BuffAddDamageByBuffAttack>},
      {BUF_AttackedBuffAdd, makeEffect<BuffAddBuffByAttacked>},
      {BUF_AddTime, makeEffect<BuffAddTime>},
      {BUF_SkillAdjust, makeEffect<BuffSkillAdjust>},
      {BUF_ChangeFeature, makeEffect<BuffChangeFeature>},
      {BUF_Threat, makeEffect<BuffChangeThreat>},
      {BUF_AttributeChangeByType, makeEffect<BuffAttributeChangeByType>},
      {Buf_ConditionalAttributeChange, makeEffect<BuffConditionalAttributeChange>},
      {BUF_ScreenGrayEffect, makeEffect<BuffScreenEffect>},
      {BUF_Healing, makeEffect<BuffHealing>},
      {BUF_CoolingReduction, makeEffect<BuffCoolingReduction>},
      {BUF_DamageAndHard, makeEffect<BuffDamageAndHard>},
      {BUF_SkillCDReduce, makeEffect<BuffSkillCDReduce>},
      {BUF_ChangeRideAttribute, makeEffect<BuffChangeRideAttribute>},
      {BUF_ChangeSuperWeapon, makeEffect<BuffChangeSuperWeapon>},
      {BUF_WeaponFadeOut, makeEffect<BuffWeaponFadeOut>},
  };
  const Ptr<ResBuffEffect> row = TableHelper::GetResBuffEffect(effectId);
  for (const auto& [kind, create] : kClasses) {
    if (!row || static_cast<int>(kind) != row->effectKind) continue;
    const Ptr<BaseBuff> effect = create();
    effect->InitBuffRes(ownBuff, row);
    return effect;
  }
  return nullptr;
}

}  // namespace brelm
