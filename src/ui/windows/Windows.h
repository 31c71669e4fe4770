#pragma once

namespace brelm {

/// Makes the managers of windows, views, widget events and their tools known to templates and scripts.
void registerWindows();

}  // namespace brelm
