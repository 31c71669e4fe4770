/*
 * Chooses one level of each enabled group for a camera and marks the renderers of the others with
 * the number of the pass.
 */
#include "engine/render/shapes/LodGroup.h"

#include "engine/render/Active.h"
#include "engine/render/Camera.h"
#include "engine/render/QualitySettings.h"
#include "engine/scene/Transform.h"

namespace engine {

void LodGroup::onEnable() { Active<LodGroup>::add(this); }
void LodGroup::onDisable() { Active<LodGroup>::remove(this); }

float LodGroup::largestScale() const {
  const Vector3& scale = transform()->scale();
  return std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z), 1e-6f});
}

int LodGroup::levelFor(const Camera& camera) const {
  // With three levels a forced 5 gives 2; without levels the result is -1, which `hideOthers` has
  // to rule out.
  if (forced_ >= 0) return std::min(forced_, levelCount() - 1);
  const float distance = Vector3::distance(transform()->toWorldPoint(center), camera.transform()->position());
  const float seen =
      camera.orthographic ? camera.orthographicSize : distance * std::tan(camera.fieldOfView / 2 * kDegreesToRadians);
  // Half the object's height is compared with half the picture's. Size 2 at scale and bias 1 gives
  // 1; with an orthographic size of 5, a level of height 0.25 needs 1.25 and is passed over, one
  // of 0.1 needs 0.5 and is shown.
  const float height = size * largestScale() / 2 * QualitySettings::current().lodBias;
  int level = 0;
  while (level < levelCount() && height < levels_[level].height * seen) ++level;
  return level;
}

void LodGroup::hideOthers(const Camera& camera, uint32_t pass) {
  for (const Ptr<LodGroup>& group : Active<LodGroup>::all()) {
    if (!group) continue;
    const int shown = group->levelFor(camera);
    const auto mark = [&](int level, uint32_t hiddenIn) {
      for (const Ptr<Renderer>& renderer : group->levels_[level].renderers) {
        if (renderer) renderer->hiddenIn_ = hiddenIn;
      }
    };
    // All levels are marked before the shown one is cleared, so a renderer that belongs to several
    // levels stays visible.
    for (int level = 0; level < group->levelCount(); ++level) mark(level, pass);
    if (shown >= 0 && shown < group->levelCount()) mark(shown, 0);
  }
}

}  // namespace engine
