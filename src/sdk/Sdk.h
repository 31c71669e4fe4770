#pragma once

namespace brelm {

/// Enters the core systems of this folder and makes its components known by name.
void registerSdk();

}  // namespace brelm
