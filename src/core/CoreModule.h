#pragma once

namespace brelm {

/// Makes the components of this folder known by name, to scenes, templates and scripts. Once per process.
void registerCore();

}  // namespace brelm
