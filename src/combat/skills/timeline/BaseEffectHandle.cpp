/*
 * Stamps an entry with kind, play and start time before queueing it, because QueueEffect checks
 * the kind and the window counts from that start.
 */
#include "combat/skills/timeline/BaseEffectHandle.h"

#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/time/ActorClock.h"

namespace brelm {

void BaseEffectHandle::Queue(BaseEffectInfo& entry, EffectType type, int skillSeq,
                             ActorFightLogicComponent& fightLogic) {
  entry.m_type = type;
  entry.m_skillSeq = skillSeq;
  entry.m_SkillStartPlayTime = ActorClock::Now();
  fightLogic.QueueEffect(&entry);
}

}  // namespace brelm
