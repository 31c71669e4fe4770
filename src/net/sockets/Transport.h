#pragma once

#include "Ground.h"

namespace brelm {

enum class Transport { TCP, UDP };

}  // namespace brelm
