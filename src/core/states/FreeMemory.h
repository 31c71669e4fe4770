#pragma once

namespace brelm {

/// Lets go of the assets that nothing uses any more, and of all that the scripts no longer reach.
void FreeUnusedMemory();

}  // namespace brelm
