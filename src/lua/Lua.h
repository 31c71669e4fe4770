#pragma once

namespace brelm {

/// Makes the module's systems and classes known, with all that scripts may call. Once at the start.
void registerLua();

}  // namespace brelm
