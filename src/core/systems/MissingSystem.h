#pragma once
#include "Ground.h"

namespace brelm {

/// A phase should create this core system, but the program does not have its class yet.
void missingSystem(const std::string& name);

}  // namespace brelm
