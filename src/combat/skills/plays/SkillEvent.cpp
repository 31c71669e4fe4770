/*
 * Carries a combo to the skill state; a null combo is stored too, but has no frame to be stamped.
 */
#include "combat/skills/plays/SkillEvent.h"

#include "actors/states/ActorStateType.h"
#include "combat/skills/combos/CCombo.h"
#include "core/time/TimeScaleSys.h"

namespace brelm {

int SkillEvent::GetStateType() const { return ActorStateType::Skill; }

void SkillEvent::SetCombo(const Ptr<CCombo>& combo) {
  _m_combo = combo;
  if (combo) combo->m_initFrame = TimeScaleSys::FrameCount();
}

}  // namespace brelm
