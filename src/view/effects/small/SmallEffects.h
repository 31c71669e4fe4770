#pragma once
#include "Ground.h"

namespace brelm {

/// Makes the components of this room known to templates and scripts.
void registerSmallEffects();

}  // namespace brelm
