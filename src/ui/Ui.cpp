#include "ui/Ui.h"

#include "core/ByName.h"
#include "core/RegisterSystem.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/HeadObjectSys.h"

namespace brelm {

void registerUi() {
  RegisterSystem<HeadObjectSys>();
  registerService<BrelmWindowMgr, TCoreSystem>("BrelmWindowMgr")
      .method("InitWindowConfigDic", &BrelmWindowMgr::InitWindowConfigDic);
}

}  // namespace brelm
