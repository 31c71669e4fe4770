#include "core/MissingSystem.h"
#include "core/PendingRender.h"
#include "core/TimerSys.h"

namespace brelm {

void missingSystem(const std::string& name) { pending((name + "::" + name).c_str()); }

void TimerSys::SendHeartPackage() { pending("TimerSys::SendHeartPackage"); }

bool ResetMainCamera() {
  pending("Camera::main");
  return true;
}

}  // namespace brelm
