/*
 * Names the reason why a blow did no harm and passes it to the logs. VerdictOnState finds the
 * reasons that lie in the victim's state, other gates bring their own, and LogMiss turns a verdict
 * into one line of text.
 */
#include "combat/damage/Blow.h"

#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/data/CreatureData.h"
#include "core/logging/FileLog.h"
#include "core/logging/LogTopics.h"
#include "core/time/LockStep.h"

namespace brelm {

namespace {

std::string nameOf(const SceneActor& actor) {
  const auto& creature = actor.GetCreatureData();
  return concat(actor.m_uniqueID, " ", creature ? creature->m_name : "");
}

}  // namespace

BlowVerdict Blow::VerdictOnState(const SceneActor& victim) {
  // The victim must have an attributeComponent. The first state that applies wins, so a dead actor
  // who is also invincible is reported as invincible.
  const ActorAttributeComponent& state = *victim.attributeComponent;
  return state.m_isInvincible()                     ? BlowVerdict::Invincible
         : state.IsInCombineSkill                   ? BlowVerdict::InCombineSkill
         : state.IsInPeerless                       ? BlowVerdict::InPeerless
         : victim.StateType == ActorStateType::Dead ? BlowVerdict::Dead
                                                    : BlowVerdict::Hits;
}

bool Blow::IsLoggingMisses() { return LockStep::IsLogging() || FileLog::Enable() || LogTopics::Shared().blows; }

void Blow::LogMiss(BlowVerdict verdict, const SceneActor* attacker, const SceneActor& victim, int damageId) {
  // Indexed by the verdict's number, so the order must follow BlowVerdict: OutOfView is 6 and
  // gives the seventh text.
  static constexpr const char* kReasons[] = {
      "hits",        "invincible", "in a combined skill", "in the Peerless", "dead",           "ignores damage",
      "out of view", "too strong", "spared by camp",      "exempt",          "without damage", "guarded",
      "absorbed"};
  // Leaves before the line is built when nobody reads it.
  if (verdict == BlowVerdict::Hits || !IsLoggingMisses()) return;
  const std::string line =
      concat("Frame ", LockStep::Frame(), ": ", nameOf(victim), " Miss:", kReasons[static_cast<int>(verdict)],
             " dmgID:", damageId, " atker:", attacker ? nameOf(*attacker) : "0");
  // The one is for shared battles only.
  LockStep::Log(line);
  FileLog::Push(line);
  if (LogTopics::Shared().blows) Log::plain(line);
}

}  // namespace brelm
