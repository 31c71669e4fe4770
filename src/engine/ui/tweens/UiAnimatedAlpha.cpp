/*
 * Writes alpha to the object's own UiRect late in each frame, over whatever was set before.
 */
#include "engine/ui/tweens/UiAnimatedAlpha.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/widgets/UiRect.h"

namespace engine {

void UiAnimatedAlpha::onLateFrame() {
  if (const auto rect = object()->component<UiRect>()) rect->setAlpha(alpha);
}

}  // namespace engine
