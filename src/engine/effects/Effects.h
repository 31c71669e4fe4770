#pragma once

namespace engine {

/// Registers the classes of this folder. Rendering and widgets must be registered before.
void registerEffects();

}  // namespace engine
