#include "view/effects/skills/CFXHandle.h"

#include "combat/skills/CSkill.h"
#include "combat/skills/entries/CFx.h"

namespace brelm {

void CFXHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  for (Ptr<CFx>& prototype : skill.m_cfx) {
    CFx& fx = TakeIdle(prototype);
    fx.Reset();
    fx.m_skillLevel = skill.m_level;
    if (fx.m_hitFx) fx.m_hitFx->m_skillSeq = skillSeq;
    Queue(fx, EffectType::CFXEffect, skillSeq, fightLogic);
  }
}

}  // namespace brelm
