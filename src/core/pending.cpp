#include "core/MissingSystem.h"
#include "core/PendingRender.h"

namespace brelm {

void missingSystem(const std::string& name) { pending((name + "::" + name).c_str()); }

bool ResetMainCamera() {
  pending("Camera::main");
  return true;
}

}  // namespace brelm
