#pragma once

namespace brelm {

/// Enters the core systems of this folder, and makes known by name what the start-up calls.
void registerUi();

}  // namespace brelm
