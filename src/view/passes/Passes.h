#pragma once

namespace brelm {

/// Makes decals and the switch of a camera's depth known to scenes and templates.
void registerPasses();

}  // namespace brelm
