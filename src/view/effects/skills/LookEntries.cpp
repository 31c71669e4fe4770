#include "view/effects/skills/LookEntries.h"

#include "combat/skills/CSkill.h"
#include "lua/CacheLuaVariable.h"
#include "net/lockstep/LockStep.h"

namespace brelm {

void GhostEffectHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  QueueCopies(skill.m_ghostEffect, EffectType::GhostEffect, skillSeq, fightLogic);
}

void MeshDisappearHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  QueueCopies(skill.m_meshDisappearList, EffectType::MeshDisappearEffect, skillSeq, fightLogic);
}

void LightDownEffectHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  if (skill.m_lightChangeEffectList.empty() || LockStep::IsOn() ||
      CacheLuaVariable::GetMapTypeState(MapKind::WORLDBOSS) || CacheLuaVariable::GetMapTypeState(MapKind::ARENA))
    return;
  QueueCopies(skill.m_lightChangeEffectList, EffectType::LightDownEffect, skillSeq, fightLogic);
}

}  // namespace brelm
