/*
 * Draws a window named after the first camera found below its object, with a slider for that
 * camera's field of view. The slider stops at 1 and 179, as a perspective needs an angle between 0
 * and 180 degrees.
 */
#include "tools/CameraControlTestMono.h"

#include "engine/device/DebugGui.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

void CameraControlTestMono::onDebugGui() {
  const auto camera = object()->componentInChildren<Camera>();
  if (!camera) return;
  const DebugGui::Group window(DebugGui::Kind::Window, camera->object()->name());
  camera->fieldOfView = DebugGui::slider("Field of view", camera->fieldOfView, 1, 179);
}

}  // namespace brelm
