#include "view/effects/SfxVerticalBillboard.h"

#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"

namespace brelm {

void SfxVerticalBillboard::onFrame() {
  const Ptr<Camera> camera = Camera::main();
  if (!camera) return;
  transform()->lookAt(camera->transform()->position());
  transform()->setEulerAngles({0, transform()->eulerAngles().y, 0});
}

}  // namespace brelm
