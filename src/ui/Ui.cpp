#include "ui/Ui.h"

#include "core/systems/ByName.h"
#include "core/systems/RegisterSystem.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/hud/Hud.h"
#include "ui/lists/Lists.h"
#include "ui/models/ModelViews.h"
#include "ui/widgets/Widgets.h"

namespace brelm {

void registerUi() {
  registerLists();
  registerWidgets();
  registerHud();
  registerModelViews();
  registerService<BrelmWindowMgr, TCoreSystem>("BrelmWindowMgr")
      .method("InitWindowConfigDic", &BrelmWindowMgr::InitWindowConfigDic);
}

}  // namespace brelm
