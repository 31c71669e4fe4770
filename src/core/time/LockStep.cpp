/*
 * Answers which frame the map goes by and whether a battle is cut off, and passes log lines to the
 * battle's writer if one is set.
 */
#include "core/time/LockStep.h"

#include "core/settings/Constants.h"
#include "engine/scene/Clock.h"

namespace brelm {

int LockStep::Frame() { return IsOn() ? Current().frame : Clock::frameCount(); }

bool LockStep::IsInterrupted() {
  // The stage has to be asked too, because isReconnecting stays set once the battle runs again.
  const Battle& battle = Current();
  return (battle.stage == ENLockStepStage::Enter || battle.stage == ENLockStepStage::StateSync) &&
         battle.isReconnecting && battle.frame > 0;
}

bool LockStep::IsLogging() { return Constants::ENABLE_LOCKSTEP_LOG(); }
void LockStep::WriteLog(const std::string& line) {
  if (const auto& write = Current().writeLog) write(line);
}

}  // namespace brelm
