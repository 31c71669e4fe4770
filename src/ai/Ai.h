#pragma once

namespace brelm {

/// Makes the agent, the tree files and all their tasks known.
void registerAi();

}  // namespace brelm
