#pragma once
#include <string>

#include "engine/base/Ptr.h"

namespace engine {

class Camera;
class Shader;

/// The step of a frame in which cameras draw. For each, by depth:
///   1. `onBeforeCull` of the components on its object; the camera chooses what it will draw: renderers that are
///   switched
///      on, on a layer of its mask, of the present level of detail, and seen
///   2. `onWillBeDrawn` of the components on each of these renderers' objects
///   3. the notice for all cameras, then `onBeforeRender` on its object
///   4. the target is cleared; command buffers and draws: by queue, sorting order, distance (opaque things near ones
///      first, transparent ones far ones first), creation
///   5. `onImagePass` of each component on its object, from a picture of its own into the next
///   6. `onAfterRender`
/// An error in a callback is logged with its object, and the step goes on.
class RenderStep {
 public:
  /// All enabled cameras.
  static void run();

 private:
  friend class Camera;
  class Pass;
  static void draw(const Ptr<Camera>& camera, const Ptr<Shader>& replacement, const std::string& tag);
};

}  // namespace engine
