#pragma once

namespace engine {

/// Registers the classes of this folder that scripts compute with.
void registerMath();

}  // namespace engine
