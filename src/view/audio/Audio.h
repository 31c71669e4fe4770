#pragma once

namespace brelm {

/// Enters the systems of sound and vibration, and makes them and their components known to scripts and templates.
void registerAudio();

}  // namespace brelm
