#include "engine/ui/Ui.h"

namespace engine {

void registerUi() {
  registerUiWidgets();
  registerUiControls();
}

}  // namespace engine
