#include "ui/Ui.h"

#include "core/systems/RegisterSystem.h"
#include "ui/windows/Windows.h"
#include "ui/HeadObjectSys.h"

namespace brelm {

void registerUi() {
  RegisterSystem<HeadObjectSys>();
  registerWindows();
}

}  // namespace brelm
