#pragma once

namespace engine {

/// Registers the classes and asset kinds of this folder, and the animation step of the frame.
void registerAnimation();

}  // namespace engine
