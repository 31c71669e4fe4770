#include "engine/ui/Ui.h"

namespace engine {

void registerUiControls() {}

}  // namespace engine
