/*
 * Hands out the settings object that processState keeps for this type.
 */
#include "ai/BehaviorWorkspace.h"

#include "Ground.h"

namespace brelm {

BehaviorWorkspace& BehaviorWorkspace::Current() { return processState<BehaviorWorkspace>(); }

}  // namespace brelm
