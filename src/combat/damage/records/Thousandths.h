#pragma once
#include "core/settings/Constants.h"
#include "math/VInt.h"

namespace brelm {

/// A table's thousandths, or its milliseconds, as units. Exact.
constexpr VInt FromThousandths(int32_t value) { return VInt(value) * Constants::VALUE_RATIO_VINT; }

/// The same by way of a float, which rounds large values. Which of the two a column takes is a rule of the battle.
constexpr VInt FromThousandthsAsFloat(int32_t value) {
  return VInt(Constants::VALUE_RATIO * static_cast<float>(value));
}

}  // namespace brelm
