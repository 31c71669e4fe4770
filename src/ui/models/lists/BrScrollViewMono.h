#pragma once
#include "Ground.h"
#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace engine {
class BoxCollider;
}  // namespace engine

namespace brelm {

class Brelm3DScrollViewCamera;

/// The base of lists that a camera of their own draws. They sit on an area of a window, whose box collider says how
/// large they are. The camera is switched with the window.
///
/// The items lie on the windows' layer. What overhangs the area is cut off only where the template puts the area
/// beyond the far plane of the windows' camera, so that the list's camera is the only one to see it.
class BrScrollViewMono : public Component {
 public:
  /// The layer of the items.
  static constexpr int m_mask = 21;

  BrScrollViewMono();
  ~BrScrollViewMono() override;

  void InitLayer();
  void InitCamera();
  virtual void Release() {}

  void onLateFrame() override;
  void onDestroy() override;

  Ptr<Brelm3DScrollViewCamera> m_3DScrollViewCamera;

 protected:
  /// False, with a line in the log, for an area without a collider.
  bool TakeArea(const Ptr<Transform>& area);
  Vector2 AreaSize() const;

  Ptr<Transform> m_rootTrans;

 private:
  void SetScrollViewCameraDepth();
  void OnUIViewOpenClose(const Ptr<Object>& isOpen, const Ptr<Object>& windowName);

  Ptr<BoxCollider> m_boxCollider;
  Ptr<Camera> m_camera;
  /// The layer on which its camera looks for what a finger touches.
  int m_layerMask = 0;
  std::string m_windowName;
};

}  // namespace brelm
