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
Ptr<BaseBuff> MakeEffect() {
  return make<T>();
}

}  // namespace

Ptr<BaseBuff> BuffFactory::GetBuffByType(Buff& ownBuff, int effectId) {
  using enum BuffEffectType;
  static constexpr std::pair<BuffEffectType, Ptr<BaseBuff> (*)()> kClasses[] = {
      {BUF_Flag, MakeEffect<BaseBuff>},
      {BUF_ReliveBuff, MakeEffect<BuffActorRelive>},
      {BUF_Dizziness, MakeEffect<BuffDizziness>},
      {BUF_Frozen, MakeEffect<BuffFrozen>},
      {BUF_ChangeShield, MakeEffect<BuffChangeShield>},
      {BUF_SuperArmor, MakeEffect<BuffSuperArmor>},
      {BUF_Immune, MakeEffect<BuffImmune>},
      {BUF_DefenseBreak, MakeEffect<BuffDefenseBreak>},
      {BUF_AttackRange, MakeEffect<BuffAttackRange>},
      {BUF_Clear, MakeEffect<BuffClear>},
      {BUF_NearDeath, MakeEffect<BuffNearDeath>},
      {BUF_Hurt, MakeEffect<BuffHurtAttack>},
      {BUF_Silence, MakeEffect<BuffSilence>},
      {BUF_AddBuff, MakeEffect<BuffAddBuff>},
      {BUF_Freezing, MakeEffect<BuffFreezing>},
      {BUF_Chaos, MakeEffect<BuffChaos>},
      {BUF_Random, MakeEffect<BuffRandom>},
      {BUF_Zoom, MakeEffect<BuffZoom>},
      {BUF_Invincible, MakeEffect<BuffInvincible>},
      {BUF_Wild, MakeEffect<BuffWild>},
      {BUF_Explode, MakeEffect<BuffExplode>},
      {BUF_Skill, MakeEffect<BuffCastSkill>},
      {BUF_StackCountChange, MakeEffect<BuffStackCountChange>},
      {BUF_SkillCastAddBuff, MakeEffect<BuffSkillCastAddBuff>},
      {BUF_AttackedBuffDamageAdd, MakeEffect<BuffAddDamageByBuffAttack>},
      {BUF_AttackedBuffAdd, MakeEffect<BuffAddBuffByAttacked>},
      {BUF_AddTime, MakeEffect<BuffAddTime>},
      {BUF_SkillAdjust, MakeEffect<BuffSkillAdjust>},
      {BUF_ChangeFeature, MakeEffect<BuffChangeFeature>},
      {BUF_Threat, MakeEffect<BuffChangeThreat>},
      {BUF_AttributeChangeByType, MakeEffect<BuffAttributeChangeByType>},
      {Buf_ConditionalAttributeChange, MakeEffect<BuffConditionalAttributeChange>},
      {BUF_ScreenGrayEffect, MakeEffect<BuffScreenEffect>},
      {BUF_Healing, MakeEffect<BuffHealing>},
      {BUF_CoolingReduction, MakeEffect<BuffCoolingReduction>},
      {BUF_DamageAndHard, MakeEffect<BuffDamageAndHard>},
      {BUF_SkillCDReduce, MakeEffect<BuffSkillCDReduce>},
      {BUF_ChangeRideAttribute, MakeEffect<BuffChangeRideAttribute>},
      {BUF_ChangeSuperWeapon, MakeEffect<BuffChangeSuperWeapon>},
      {BUF_WeaponFadeOut, MakeEffect<BuffWeaponFadeOut>},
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
