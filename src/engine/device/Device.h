#pragma once

namespace engine {

/// Lets input and the debug controls take part in the frame.
void registerDevice();

}  // namespace engine
