#include "ui/Ui.h"

#include "core/systems/ByName.h"
#include "core/systems/RegisterSystem.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/hud/HeadObjectSys.h"

namespace brelm {

void registerUi() {
  RegisterSystem<HeadObjectSys>();
  registerService<BrelmWindowMgr, TCoreSystem>("BrelmWindowMgr")
      .method("InitWindowConfigDic", &BrelmWindowMgr::InitWindowConfigDic);
}

}  // namespace brelm
