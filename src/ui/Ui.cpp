/*
 * Registers the interface's parts in a fixed order, from windows through to model views.
 */
#include "ui/Ui.h"

#include "ui/hud/Hud.h"
#include "ui/lists/Lists.h"
#include "ui/models/ModelViews.h"
#include "ui/widgets/Widgets.h"
#include "ui/windows/Windows.h"

namespace brelm {

void registerUi() {
  registerWindows();
  registerLists();
  registerWidgets();
  registerHud();
  registerModelViews();
}

}  // namespace brelm
