#include "core/GameRoot.h"
#include "core/MissingSystem.h"
#include "core/TimerSys.h"

namespace brelm {

void missingSystem(const std::string& name) { pending((name + "::" + name).c_str()); }

void GameRoot::RevertTimeScale(const TimeScaleEvent&) { pending("GameRoot::RevertTimeScale"); }

void TimerSys::SendHeartPackage() { pending("TimerSys::SendHeartPackage"); }

}  // namespace brelm
