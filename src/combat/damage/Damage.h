#pragma once
#include "Ground.h"

namespace brelm {

/// The systems and components of blows and buffs, and what scripts may read of them.
void registerDamage();

}  // namespace brelm
