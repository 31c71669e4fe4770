#pragma once
#include "engine/math/Vector2.h"
#include "engine/scene/SceneObject.h"

namespace engine {

class Camera;

/// A finger or a mouse button, from when it comes down until it is let go.
class UiTouch : public Object {
 public:
  /// The buttons of the mouse: left, right, middle.
  static constexpr int kMouseButtons[] = {-1, -2, -3};

  /// That of the finger.
  int id = 0;
  /// In pixels from the bottom left, and the way since the frame before. When a drag starts that is the whole way
  /// until then.
  Vector2 position, delta;
  /// The one on which it came down, and the camera that saw it there; none when there was nothing.
  LifePtr<SceneObject> object;
  Ptr<Camera> camera;
  bool isDragging = false;
  /// What lies under it now, while it drags.
  Ptr<SceneObject> over;

  /// Where it points to on the flat face of an object, in the object's own space. Tells whether it points there at all.
  bool placeOn(const Transform& face, Vector2& place) const;

 private:
  friend class UiTouchRouter;
  Vector2 start_;
};

}  // namespace engine
