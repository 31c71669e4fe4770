#pragma once

namespace brelm {

/// Makes the managers of windows, views, widget events and their tools known to templates and scripts.
void registerWindows();
/// Only the names of layers, priorities and the like, for whoever reads templates without running them.
void registerWindowTypes();

}  // namespace brelm
