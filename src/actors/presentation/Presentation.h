#pragma once

namespace brelm {

/// Registers the classes of this room and of those below it.
void registerActorPresentation();

}  // namespace brelm
