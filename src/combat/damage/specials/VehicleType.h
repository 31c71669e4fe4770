#pragma once
#include "Ground.h"

namespace brelm {

/// A crossbow cart, a war chariot, a catapult.
enum class VehicleType { None = 0, NuPao = 1, HuZhanChe = 2, TouShiChe = 3 };

}  // namespace brelm
