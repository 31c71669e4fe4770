#pragma once
#include "Ground.h"
#include "engine/base/Object.h"
#include "engine/base/Ptr.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"

namespace engine {
class Camera;
class Transform;
}  // namespace engine

namespace brelm {

/// The camera of a 3D list. It draws over the windows, and only where the list's area is on the screen.
class Brelm3DScrollViewCamera : public Object {
 public:
  Brelm3DScrollViewCamera();
  ~Brelm3DScrollViewCamera() override;

  void Init(const Ptr<Transform>& root, const Vector2& size, int itemLayer, int eventLayer);
  /// Fits it to where the area is now.
  void InitCameraRect();

  Ptr<Camera> m_camera;
  /// In pixels.
  Vector3 m_screenTopLeft, m_screenBotRight;

 private:
  Ptr<Transform> m_rootTrans;
  Vector2 m_size;
};

}  // namespace brelm
