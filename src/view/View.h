#pragma once

namespace brelm {

/// Enters the core systems of this folder.
void registerView();

}  // namespace brelm
