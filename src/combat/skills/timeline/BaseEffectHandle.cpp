#include "combat/skills/timeline/BaseEffectHandle.h"

#include "actors/GameActorMgr.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"

namespace brelm {

void BaseEffectHandle::Queue(BaseEffectInfo& entry, EffectType type, int skillSeq,
                             ActorFightLogicComponent& fightLogic) {
  entry.m_type = type;
  entry.m_skillSeq = skillSeq;
  entry.m_SkillStartPlayTime = GameActorMgr::m_fActorTime();
  fightLogic.QueueEffect(&entry);
}

}  // namespace brelm
