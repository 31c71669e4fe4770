#pragma once

namespace brelm {

/// Enters the core systems of this folder, and makes known by name what scripts and assets may use of it. Once per
/// process.
void registerCore();

}  // namespace brelm
