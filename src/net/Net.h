#pragma once

#include "Ground.h"

namespace brelm {

/// Enters the core systems of this folder and makes its classes known to scripts.
void registerNet();

}  // namespace brelm
