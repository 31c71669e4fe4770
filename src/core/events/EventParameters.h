#pragma once
#include "core/events/EventArg.h"

namespace brelm {

/// Throws InvalidArgument when one of the two objects is not what schema/enums/EEventType.tsv tells of the event.
/// Numbers that only scripts know, and events without types, pass.
void checkEventParameters(uint32_t event, EventArg param1, EventArg param2);

}  // namespace brelm
