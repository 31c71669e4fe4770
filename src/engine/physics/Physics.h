#pragma once

namespace engine {

/// Registers the classes of this folder, and has contacts found after each fixed step.
void registerPhysics();

}  // namespace engine
