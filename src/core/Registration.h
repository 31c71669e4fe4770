#pragma once

namespace brelm {

/// Enters the core systems of this folder, and what scripts may use of it.
void registerCore();

}  // namespace brelm
