#pragma once

namespace brelm {

/// Makes the lists known to templates and scripts.
void registerLists();

}  // namespace brelm
