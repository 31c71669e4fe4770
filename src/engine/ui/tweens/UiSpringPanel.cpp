/*
 * Moves the object and takes the same step off the panel's clip offset: 5 to the right gives -5
 * there.
 */
#include "engine/ui/tweens/UiSpringPanel.h"

#include "engine/scene/Transform.h"
#include "engine/ui/widgets/UiPanel.h"

namespace engine {

void UiSpringPanel::moveTo(const Vector3& place) {
  // Taken before the move, since afterwards the difference would be zero.
  const Vector2 way = (place - transform()->localPosition()).xy();
  transform()->setLocalPosition(place);
  if (const auto panel = object()->component<UiPanel>()) panel->clipOffset -= way;
}

}  // namespace engine
