#pragma once
#include "schema/enums/LockStepActionType.h"

namespace brelm {

struct FrameAction;

/// Carries out an action that only the server originates; false for all other types. There may be no payload.
bool applyServerAction(LockStepActionType type, const FrameAction* info);

}  // namespace brelm
