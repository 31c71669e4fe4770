#pragma once

namespace brelm {

/// Registers the classes of this folder.
void registerMap();

}  // namespace brelm
