#pragma once

namespace brelm {

/// Between two battles on one map: the report takes its last figures, then actors, caches and statistics go.
void ClearPlayerAndFightInfo();

}  // namespace brelm
