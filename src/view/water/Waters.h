#pragma once

namespace brelm {

/// Makes water and mirrors known to scenes and templates.
void registerWaters();

}  // namespace brelm
