#pragma once

namespace engine {

/// Registers the classes of this folder, and has cameras draw in every frame.
void registerRender();

}  // namespace engine
