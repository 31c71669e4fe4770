#include "combat/damage/Blow.h"

#include "actors/SceneActor.h"
#include "net/lockstep/LockStep.h"

namespace brelm {

void Blow::LogMiss(BlowVerdict verdict, const SceneActor* attacker, const SceneActor& victim, int damageId) {
  static constexpr const char* kReasons[] = {"hits",       "untouchable",    "ignores damage", "out of view",
                                             "too strong", "invincible",     "spared by camp", "exempt",
                                             "dead",       "without damage", "guarded",        "absorbed"};
  if (verdict == BlowVerdict::Hits || !LockStep::IsLogging()) return;
  LockStep::Log(victim.m_uniqueID, " Miss:", kReasons[static_cast<int>(verdict)], " dmgID:", damageId,
                " atker:", attacker ? attacker->m_uniqueID : 0);
}

}  // namespace brelm
