#include "ui/widgets/Widgets.h"

namespace brelm {

void registerWidgets() { registerTabs(); }

}  // namespace brelm
