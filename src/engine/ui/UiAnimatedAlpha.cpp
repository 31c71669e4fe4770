#include "engine/ui/UiAnimatedAlpha.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/UiRect.h"

namespace engine {

void UiAnimatedAlpha::onLateFrame() {
  if (const auto rect = object()->component<UiRect>()) rect->setAlpha(alpha);
}

}  // namespace engine
