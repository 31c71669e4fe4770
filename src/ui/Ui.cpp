#include "ui/Ui.h"

#include "core/systems/RegisterSystem.h"
#include "ui/windows/Windows.h"
#include "ui/HeadObjectSys.h"
#include "ui/lists/Lists.h"
#include "ui/widgets/Widgets.h"

namespace brelm {

void registerUi() {
  registerLists();
  registerWidgets();
  RegisterSystem<HeadObjectSys>();
  registerWindows();
}

}  // namespace brelm
