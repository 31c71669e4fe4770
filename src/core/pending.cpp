#include "core/GameRoot.h"
#include "core/MissingSystem.h"

namespace brelm {

void missingSystem(const std::string& name) { pending((name + "::" + name).c_str()); }

void GameRoot::RevertTimeScale(const TimeScaleEvent&) { pending("GameRoot::RevertTimeScale"); }

}  // namespace brelm
