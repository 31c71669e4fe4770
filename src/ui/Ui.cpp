#include "ui/Ui.h"

#include "core/RegisterSystem.h"
#include "ui/HeadObjectSys.h"

namespace brelm {

void registerUi() { RegisterSystem<HeadObjectSys>(); }

}  // namespace brelm
