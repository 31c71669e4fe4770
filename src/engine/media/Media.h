#pragma once

namespace engine {

/// Registers the classes and asset kinds of this folder. Rendering and widgets must be registered before.
void registerMedia();

}  // namespace engine
