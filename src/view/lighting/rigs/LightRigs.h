#pragma once

namespace brelm {

/// Makes the sets of lights and the sun's flare known to scenes and templates.
void registerLightRigs();

}  // namespace brelm
