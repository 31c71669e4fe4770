#pragma once

namespace brelm {

/// Makes known by name what the start-up calls of the update. Once per process.
void registerUpdate();

}  // namespace brelm
