#pragma once

namespace brelm {

/// Registers the numbers and vectors of battles, so that scripts can make them and compute with them.
void registerBattleMath();

}  // namespace brelm
