#include "combat/damage/Blow.h"

#include "actors/SceneActor.h"
#include "core/logging/FileLog.h"
#include "core/logging/LogTopics.h"
#include "core/time/LockStep.h"

namespace brelm {

void Blow::LogMiss(BlowVerdict verdict, const SceneActor* attacker, const SceneActor& victim, int damageId) {
  static constexpr const char* kReasons[] = {"hits",       "untouchable",    "ignores damage", "out of view",
                                             "too strong", "invincible",     "spared by camp", "exempt",
                                             "dead",       "without damage", "guarded",        "absorbed"};
  if (verdict == BlowVerdict::Hits || !(LockStep::IsLogging() || FileLog::Enable() || LogTopics::Shared().blows))
    return;
  const std::string line = concat(victim.m_uniqueID, " Miss:", kReasons[static_cast<int>(verdict)], " dmgID:", damageId,
                                  " atker:", attacker ? attacker->m_uniqueID : 0);
  // The one is for shared battles only.
  LockStep::Log(line);
  FileLog::Push(line);
  if (LogTopics::Shared().blows) Log::plain(line);
}

}  // namespace brelm
